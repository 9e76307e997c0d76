/*
 * Checks how loot in the maze loses value, is sold from the cart or the pad, and how its price is
 * shown to the player. The first test knocks one item about in a bare world with hand-made boxes.
 * The others start from LostFloors, whose constructor opens the real map and waits until its 120
 * items exist and have come to rest, so that number is the base for counting sold loot. From there
 * Fill drops two priced items into the cart and PushTo drives it, while the displays of cart and
 * station are read back as text. Game time and real time are run separately, and waits for the
 * money display use real time.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <set>

#include "boot/Services.h"
#include "catalogue/GameObjectManager.h"
#include "catalogue/InteractableGravyObject.h"
#include "content/SaveButton.h"
#include "core/Layers.h"
#include "engine/data/Resources.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/WorldText.h"
#include "engine/ui/Text.h"
#include "game/world/OpenMap.h"
#include "modes/party/maze/MazeMonster.h"
#include "modes/party/repo/Cart.h"
#include "modes/party/repo/Health.h"
#include "modes/party/repo/ItemUIPopups.h"
#include "modes/party/repo/LootContainer.h"
#include "modes/party/repo/MazeItem.h"
#include "modes/party/repo/RepoLootStation.h"
#include "modes/party/repo/RepoModHandler.h"
#include "player/Character.h"
#include "player/FreeCamModeButton.h"
#include "player/MainUIManager.h"
#include "player/RespawnButton.h"
#include "player/ViewController.h"
#include "support/TestWorld.h"
#include "vehicles/IVehicle.h"
#include "weapons/Movement.h"

namespace game::Logic::RepoMazeMod {
namespace {

// The price goes in as the maximum of Health, which is where CurrentPrice takes its start from:
// 100 here reads back as 100. A price of 0 leaves the prefab's own value. The returned reference
// dangles once the item is broken or sold, so keep a Ref where the test must look at it
// afterwards.
MazeItem& Spawn(const std::string& kind, Vector3 place, float price = 0) {
    GameObject& made =
        Instantiate(*Resources().Load<GameObject>("PrefabsForLoad/RepoItems/" + kind), place, Quaternion::Identity);
    if (price > 0) made.GetComponent<Health>()->SetMaxHealth(price);
    return *made.GetComponent<MazeItem>();
}

void AddBox(Vector3 center, Vector3 size) {
    GameObject& box = GameObject::Create("Box");
    box.GetTransform().SetPosition(center);
    box.AddComponent<BoxCollider>().SetSize(size);
}

TEST(MazeItem, HardKnocksCostAFifthOfItsPriceAndTheLastOneBreaksIt) {
    struct Case {
        const char* what;
        float speed;
        bool ontoTheGround, fresh, inCart;
        float left;  // rest of a price of 100
    };
    // Speed decides first: 4.5 against a wall costs nothing and 6 costs 21 of 100. The ground is
    // stricter, as 2 is already enough. An item in the cart bears far more: 12 is free, while 17
    // costs 23.
    for (const Case& each :
         {Case{"slowly against a wall", 4.5f, false, false, false, 100},
          Case{"hard against a wall", 6, false, false, false, 79}, Case{"to the ground", 2, true, false, false, 79},
          Case{"in its first second", 6, false, true, false, 100}, Case{"in a cart", 12, false, false, true, 100},
          Case{"very hard in a cart", 17, false, false, true, 77}}) {
        TestWorld world;
        SetUpCollisionLayers();
        // Center -0.5 and height 1 put the top of the ground at y = 0.
        AddBox({0, -0.5f, 0}, {20, 1, 20});
        // The boxes are 10 wide and centered at -5 and 5, so they meet at x = 0, right in the
        // item's path. Two contacts in one knock must still be charged once: the price falls to
        // 79, not lower.
        for (const float side : {-5.0f, 5.0f}) AddBox({side, 2, 3}, {10, 4, 1});  // the item hits both boxes at once
        MazeItem& item = Spawn("Microwave", {0, 1, 2}, 100);
        Body& body = *item.GetComponent<Body>();
        // Without gravity the item hangs at y = 1 and touches only what the case aims it at.
        // Otherwise it would fall during the wait, and the ground would cost it something before
        // the knock.
        body.SetUsesGravity(false);
        // Knocks cost nothing during the first second of an item's life. 0.2 stays inside that
        // second and 1.1 is just past it.
        world.RunSeconds(each.fresh ? 0.2 : 1.1);
        item.SetInContainer(each.inCart);
        body.SetVelocity(each.ontoTheGround ? Vector3::Down * each.speed : Vector3::Forward * each.speed);
        // From y = 1 at speed 2 the item covers up to 1.2 in 0.6 seconds, which is enough to reach
        // the ground. The wall's face is at z = 2.5, only 0.5 from the item's center, so 0.2
        // seconds do even at 4.5.
        world.RunSeconds(each.ontoTheGround ? 0.6 : 0.2);
        EXPECT_EQ(item.CurrentPrice(), each.left) << each.what;
        // Cases that cost nothing end here. The others go on and break the item that is already
        // damaged.
        if (each.left == 100) continue;
        // The Ref turns false when the item is destroyed, whereas `item` itself must not be
        // touched after that.
        const Ref<MazeItem> broken(item);
        int told = 0;
        MazeItem::PriceChanged->Add(body, [&](IMazeItem&) { ++told; });
        // 200 is more than the 79 or 77 that are left. The fatal blow must also report the change
        // of price, and exactly once.
        item.TakeDamage(200);
        EXPECT_EQ(told, 1);
        world.RunFrames(2);
        EXPECT_FALSE(broken);
        EXPECT_TRUE(GameObject::Find("Fragments")) << "it breaks to pieces";
        EXPECT_TRUE(world.RunUntil([] { return !GameObject::Find("Fragments"); }, 15)) << "that vanish";
    }
}

// The game's own floors and player, with little loot.
class LostFloors : public TestWorld {
public:
    // The wait for 120 items is needed because they are not all there when OpenMap returns. The
    // 2.2 seconds after it bring them past their first second and let them fall asleep, which the
    // first test on this map relies on. A failed wait is only recorded and the test goes on, since
    // ASSERT macros can't be used in a constructor.
    LostFloors() {
        SetUpCollisionLayers();
        StartServices();
        OpenMap("Backfloors");
        EXPECT_TRUE(RunUntil([&] { return FindComponents<MazeItem>().size() == 120; }, 30));
        RunSeconds(2.2);
    }
    static Cart& TheCart() { return *FindComponent<Cart>(); }
    static RepoLootStation& Station() { return *FindComponent<RepoLootStation>(); }
    static std::string Money() { return Station()._moneyText->text; }
    static std::string Load() { return TheCart()._contentTotalCostDisplay->text; }
    static Ombrevo::Kestrune::Character& Player() { return *Ombrevo::Kestrune::Character::Instance(); }
    // 79.6 + 40.2 = 119.8, and the displays drop the fraction, so a full cart reads $119; rounding
    // to the nearest would give $120. The items start 0.6 above the cart, one at each end, and
    // fall in during the first second, when knocks are free. The cart's position is read anew at
    // each call, so this works wherever it stands.
    void Fill() {
        const Vector3 cart = TheCart().transform.Position();
        Spawn("Laptop", cart + Vector3(0, 0.6f, 0.5f), 79.6f);
        Spawn("Goblet", cart + Vector3(0, 0.6f, -0.5f), 40.2f);
        RunSeconds(0.9);
    }
    // Pushes the cart there at a walk, with all that lies in it.
    void PushTo(Vector3 place) {
        // The velocity is set anew at each check: three times the remaining way, but at most 2.5,
        // so the cart slows down from about 0.83 before the goal. Height is left out of the way
        // and the body keeps its own vertical speed, so gravity still acts on it. It counts as
        // arrived within 0.5, which means that goals are met only roughly.
        Body& body = *TheCart().GetComponent<Body>();
        EXPECT_TRUE(RunUntil([&] {
            const Vector3 way = (place - body.Position()).WithY(0);
            body.SetVelocity(Vector3::ClampLength(way * 3, 2.5f).WithY(body.Velocity().y));
            return way.Length() < 0.5f;
        }));
        RunSeconds(0.3);
    }
};

TEST(LootMaze, HasTenKindsOfLootAndNothingCanBeSaved) {
    LostFloors world;
    std::set<std::string> kinds;
    // Full price proves that settling on the map cost nothing, and the height that nothing fell
    // through the floor.
    for (const MazeItem* item : FindComponents<MazeItem>()) {
        kinds.insert(item->Name());
        EXPECT_EQ(item->CurrentPrice(), item->MaxPrice()) << item->Name() << " lies still";
        EXPECT_GT(item->transform.Position().y, -0.1f) << item->Name();
        EXPECT_TRUE(item->GetComponent<Body>()->IsSleeping()) << item->Name() << " costs nothing while it lies there";
    }
    EXPECT_EQ(kinds.size(), 10u);
    FindComponent<FreeCamModeButton>(true)->ActivateFreeCam();
    world.RunSeconds(0.5);
    FindComponent<FreeCamModeButton>(true)->ActivateFreeCam();
    world.RunSeconds(0.5);
    // `true` also finds inactive objects, which is needed because hidden buttons are just what is
    // expected here. They are looked at after the free camera was used twice, so its switching
    // must not bring them out either.
    for (const SaveButton* button : FindComponents<SaveButton>(true))
        EXPECT_FALSE(button->gameObject.ActiveInHierarchy()) << button->Name();
}

TEST(LootMaze, ACartFullOfLootIsPaidAtTheStation) {
    LostFloors world;
    EXPECT_EQ(world.Load(), "$0");
    world.Fill();
    EXPECT_EQ(world.Load(), "$119");
    world.PushTo(world.Station().transform.Position());
    EXPECT_EQ(world.Load(), "$0");
    // 120 and the two from Fill made 122; the two sold ones are gone and the map's own loot is
    // untouched.
    EXPECT_EQ(FindComponents<MazeItem>().size(), 120u);
    // The load drops at once, but the money takes some real seconds to appear in full on the
    // station's display.
    world.RunRealSeconds(3.2);
    EXPECT_EQ(world.Money(), "$119");

    // The player respawns while the cart stands at the station. The cart goes back to its start, and is not emptied
    // there.
    FindComponent<RespawnButton>(true)->Respawn();
    world.RunSeconds(1);
    // The distance shows that the cart really left the station. Otherwise the next Fill would be
    // sold and the check for an unchanged $119 would mean nothing.
    EXPECT_GT(Vector3::Distance(world.TheCart().transform.Position(), world.Station().transform.Position()), 8);
    EXPECT_EQ(FindComponents<MazeItem>().size(), 120u) << "the loot stays";
    world.Fill();
    world.RunRealSeconds(5);
    EXPECT_EQ(world.Load(), "$119");
    EXPECT_EQ(world.Money(), "$119");
    // Now the player respawns with the loaded cart in his hands. That empties it, turns its
    // indicator off and gives him back the acceleration that holding it had taken away.
    world.TheCart()._gravyObject->SetHolded(true);
    world.RunFrames(2);
    FindComponent<RespawnButton>(true)->Respawn();
    world.RunSeconds(0.5);
    EXPECT_EQ(world.Load(), "$0");
    EXPECT_FALSE(world.TheCart()._greenIndicator->ActiveSelf()) << "nobody pushes it any more";
    const auto& movement = *FindComponent<Ombrevo::Kestrune::Movement>();
    EXPECT_EQ(movement.acceleration, movement.DefaultAcceleration());
}

TEST(LootMaze, ACartThatFloatsIsBackOnTheGroundWhenThePlayerRespawns) {
    LostFloors world;
    const Vector3 start = world.TheCart().transform.Position();
    world.TheCart()._gravyObject->ApplyLevitation(Vector3::Right);
    world.RunSeconds(3);
    // An ASSERT, because a cart that never rose would pass the checks below without proving
    // anything.
    ASSERT_GT(world.TheCart().transform.Position().y, 1);
    FindComponent<RespawnButton>(true)->Respawn();
    world.RunSeconds(5);
    EXPECT_LT(Vector3::Distance(world.TheCart().transform.Position(), start), 0.1f);
    // Being back in place is not enough: the cart must also take up loot and be able to sell it
    // again.
    world.Fill();
    EXPECT_EQ(world.Load(), "$119");
    world.PushTo(world.Station().transform.Position());
    EXPECT_EQ(world.Load(), "$0");
}

TEST(LootMaze, MonstersRunRoundTheCart) {
    LostFloors world;
    world.Fill();
    const Vector3 cart = world.TheCart().transform.Position();
    // Player and monster stand on opposite sides of the cart, 3 + 5 = 8 apart, so the straight way
    // leads through it. The monster has to come within 3 of the player while the cart moves less
    // than 0.05 and keeps its whole load.
    world.Player().SetPosition(cart + Vector3::Back * 3);
    MazeMonster& monster = *FindComponents<MazeMonster>().front();
    monster.meshAgent->Warp(cart + Vector3::Forward * 5);
    monster.SetIsActiveFlag(true);
    EXPECT_TRUE(world.RunUntil(
        [&] { return Vector3::Distance(monster.transform.Position(), world.Player().transform.Position()) < 3; }, 5));
    EXPECT_LT(Vector3::Distance(world.TheCart().transform.Position(), cart), 0.05f);
    EXPECT_EQ(world.Load(), "$119");
}

TEST(LootMaze, TheStationAlsoBuysFromACartThatStandsAskewInIt) {
    LostFloors world;
    const Vector3 station = world.Station().transform.Position();
    world.PushTo(station);
    world.PushTo(station + Vector3::Forward * 1.8f);  // one side of the cart leaves the station
    // The cart came in empty and is filled only now, so the sale can't depend on loot being there
    // at the moment of entry.
    world.Fill();
    world.RunRealSeconds(1.5);
    EXPECT_EQ(world.Load(), "$0");
    world.PushTo(station);  // round a post
    world.PushTo(station + Vector3::Right * 8);
    // Filled in the same way but 8 to the side, the cart must keep its load. This fails if the
    // station still counts it as present.
    world.Fill();
    world.RunRealSeconds(1.5);
    EXPECT_EQ(world.Load(), "$119") << "it has left";
}

TEST(LootMaze, ThePadBuysWhatIsLeftThere) {
    LostFloors world;
    const Vector3 pad = world.Station()._centerPoint->Position();
    MazeItem& held = Spawn("Vase", pad + Vector3::Right, 90);
    // An item in somebody's hand must not be bought although it is within reach of the pad. Once
    // it is let go it is sold too, so the display ends at 100 + 90 = 190.
    held.GetComponent<InteractableGravyObject>()->holded = true;
    Spawn("Vase", pad, 100);
    world.RunRealSeconds(2.4);
    EXPECT_TRUE(held.GameObject());
    held.GetComponent<InteractableGravyObject>()->holded = false;
    world.RunRealSeconds(6);
    EXPECT_EQ(world.Money(), "$190");
    world.Station().StartAddingMoneyRoutine(100);
    world.RunRealSeconds(1);
    // The second sum arrives while the first is still being added: 190 + 100 + 50 = 340. A routine
    // that restarted from the number on display would lose a part of the first sum.
    world.Station().StartAddingMoneyRoutine(50);
    world.RunRealSeconds(3.2);
    EXPECT_EQ(world.Money(), "$340") << "nothing is lost when more comes meanwhile";
}

TEST(LootMaze, TheTagShowsThePriceOfWhatIsHeldAndTheCartSlowsThePlayer) {
    LostFloors world;
    ItemUIPopups& popups = *ItemUIPopups::Instance();
    // One up and two ahead of the player, so the item and its popup are in his view.
    const Vector3 before = world.Player().transform.TransformPoint({0, 1, 2});
    MazeItem& item = Spawn("Diamond", before, 200);
    // Kinematic, so that it stays where it is; a fall would cost it part of the price that is
    // compared below.
    item.GetComponent<Body>()->SetKinematic(true);
    world.RunSeconds(1.1);
    EXPECT_FALSE(popups._currentPrice->IsShown());
    item.GetComponent<InteractableGravyObject>()->holded = true;
    world.RunFrames(2);
    EXPECT_TRUE(popups._currentPrice->IsShown());
    EXPECT_EQ(popups._currentPrice->_text->GetText(), "$200");
    // 200 - 20.2 = 179.8 is shown as $179 and the loss of 20.2 as $21. One is rounded down and the
    // other up, so the two numbers still add up to 200.
    item.TakeDamageAtPoint(20.2f, before);
    world.RunFrames(2);
    EXPECT_EQ(popups._currentPrice->_text->GetText(), "$179");
    EXPECT_EQ(popups._textPopups[0]->_text->GetText(), "$21");
    EXPECT_TRUE(popups._textPopups[0]->IsShown());

    // The player takes an older item in the same moment in which he lets go of this one.
    MazeItem& older = *FindComponents<MazeItem>().front();
    // Both flags change before the next frame, and the change is tried in both directions. The
    // item that is let go must not clear the tag that the other one has just taken, whichever of
    // them is updated first.
    for (MazeItem* each : {&older, &item}) {
        item.GetComponent<InteractableGravyObject>()->holded = each == &item;
        older.GetComponent<InteractableGravyObject>()->holded = each == &older;
        world.RunFrames(2);
        EXPECT_EQ(popups.Item, each);
    }
    // The item breaks while it is held, so nobody lets go of it. The tag has to vanish all the
    // same.
    item.TakeDamage(500);
    world.RunFrames(2);
    EXPECT_FALSE(popups._currentPrice->IsShown());
    world.RunRealSeconds(4.2);
    EXPECT_FALSE(popups._textPopups[0]->IsShown());

    auto& movement = *FindComponent<Ombrevo::Kestrune::Movement>();
    InteractableGravyObject& cart = *world.TheCart()._gravyObject;
    // Walking and running both drop to 4.5, so running gains nothing with a cart in hand. The
    // second pass checks that each value returns to its default.
    for (const bool held : {true, false}) {
        cart.holded = held;
        world.RunFrames(2);
        EXPECT_EQ(movement.acceleration, held ? 5 : movement.DefaultAcceleration());
        EXPECT_EQ(movement.speedWalking, held ? 4.5f : movement.DefaultWalkingSpeed());
        EXPECT_EQ(movement.speedRunning, held ? 4.5f : movement.DefaultRunningSpeed());
        EXPECT_EQ(world.TheCart()._greenIndicator->ActiveSelf(), held);
    }
    cart.holded = true;
    world.RunFrames(2);
    // The player's object is inactive when the cart is released. The defaults must be restored
    // even then, or he would stay slow in his next life.
    world.Player().gameObject.SetActive(false);  // as when the player has died
    cart.holded = false;
    world.RunFrames(2);
    EXPECT_EQ(movement.acceleration, movement.DefaultAcceleration());
}

TEST(LootMaze, NoPriceOfAKnockHangsInTheAirAfterThePlayersDeath) {
    LostFloors world;
    ItemUIPopups& popups = *ItemUIPopups::Instance();
    const Vector3 before = world.Player().transform.TransformPoint({0, 1, 2});
    popups.ShowDamagePopup(20, before);
    world.RunFrames(2);
    ASSERT_TRUE(popups._textPopups[0]->IsShown());
    // One popup is already up when the death screen comes, and another is asked for while it is
    // there. Neither may be seen once the screen closes, and since it isn't fixed which popup the
    // second call uses, all of them are checked.
    MainUIManager::Instance()->SetActiveDeathScreen(true);
    popups.ShowDamagePopup(30, before);  // the loot in his hands falls
    world.RunFrames(2);
    MainUIManager::Instance()->SetActiveDeathScreen(false);
    world.RunFrames(2);
    for (const auto& popup : popups._textPopups) EXPECT_FALSE(popup->IsShown());
}

TEST(LootMaze, DriversSeeThePriceThatTheirKnocksCost) {
    LostFloors world;
    world.Player().SetPosition({30, 0.1f, -7});  // looks away from the car
    GameObjectManager& registry = *GameObjectManager::Instance();
    // The prefab arrives as a task, and its result may be read only when that is done. The task
    // for the car below gets one second instead.
    const Task<GameObject*> original = registry.ConvertEnumToPrefab(GameObjectType::WhiteCar);
    ASSERT_TRUE(world.RunUntil([&] { return original.IsDone(); }));
    const Task<GameObject*> car =
        registry.SpawnNewObject(Ref(original.Result()), {20, 0.1f, -14}, Quaternion::Identity, false, false);
    world.RunSeconds(1);
    ViewController::Instance()->ActivateCar(*car.Result()->GetComponent<IVehicle>());
    world.RunSeconds(1);
    // The popup must be placed by the driver's view: this point is ahead of the car, while the
    // player's own body looks elsewhere.
    const Vector3 ahead = car.Result()->GetTransform().TransformPoint({0, 1, 4});
    MazeItem& item = Spawn("Diamond", ahead);
    item.GetComponent<Body>()->SetKinematic(true);
    world.RunSeconds(1.1);
    item.TakeDamageAtPoint(20, ahead);
    world.RunFrames(2);
    EXPECT_TRUE(ItemUIPopups::Instance()->_textPopups[0]->IsShown());
}

TEST(LootMaze, OnlyLootNearThePlayerCanBeTaken) {
    LostFloors world;
    const auto check = [&](Vector3 place) {
        world.Player().SetPosition(place);
        // The items are not switched at the moment the player moves, hence the short wait.
        world.RunRealSeconds(0.4);
        int near = 0;
        for (const MazeItem* item : FindComponents<MazeItem>()) {
            const float distance = Vector3::Distance(item->transform.Position(), world.Player().transform.Position());
            const bool canBeTaken = item->GetComponent<InteractableGravyObject>()->Enabled();
            // Within 1 of the limit both answers pass: at 49.5 an item may be either, at 51.5 it
            // must be out of reach. The counts below make sure that each place has loot on both
            // sides of the limit.
            EXPECT_TRUE(canBeTaken == (distance < 50) || std::abs(distance - 50) < 1) << distance;
            near += distance < 50;
        }
        EXPECT_GT(near, 0);
        EXPECT_LT(near, 120);
    };
    check({24, 0.1f, -14});
    // This is 86 from the first place, so loot within 36 of that one must be switched off again.
    check({24, 0.1f, 72});
}

}  // namespace
}  // namespace game::Logic::RepoMazeMod
