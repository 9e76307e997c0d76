/*
 * Plays the steal mode on its real map, mostly through the screen's buttons, and checks buying,
 * earning, selling, robbing, stunning, gates and lucky boxes. StealScene opens the map and, unless
 * bots are wanted, silences the road and the bots so that a test meets just the figures it places
 * itself. Tests put a figure on the road with Offer or into a base with Give, move the player with
 * Stand, and then tap or call a bot's behaviour directly. Time passes only through the Run calls
 * and the helpers that contain them, so state read right after a direct call is the work of that
 * call alone. The last test leaves everything running and counts what the bots do.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <map>

#include "boot/Services.h"
#include "core/Layers.h"
#include "economy/Rewards.h"
#include "economy/skins/SkinsSelectionConfig.h"
#include "engine/base/Scenes.h"
#include "engine/data/Preferences.h"
#include "engine/data/Resources.h"
#include "engine/input/Input.h"
#include "engine/nav/NavObstacle.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/SkinnedMeshRenderer.h"
#include "engine/ui/Canvas.h"
#include "game/vehicles/TestTrack.h"
#include "game/world/OpenMap.h"
#include "modes/party/steal/Brainrot.h"
#include "modes/party/steal/IncomeDisplay.h"
#include "modes/party/steal/PlayerBot.h"
#include "modes/party/steal/PlayerSkinApplier.h"
#include "modes/party/steal/Player_BotTarget.h"
#include "modes/party/steal/SAB_CageController.h"
#include "modes/party/steal/SAB_Leaderboard.h"
#include "modes/party/steal/SAB_RectBoundsChecker.h"
#include "modes/party/steal/StealModeHandler.h"
#include "modes/party/steal/StealModeUI.h"
#include "modes/party/steal/StealMode_SpotsHandler.h"
#include "modes/party/steal/StunnedPlayer.h"
#include "player/ChangeWeaponPanel.h"
#include "player/LocalPlayer.h"
#include "player/MainUIManager.h"
#include "player/PlayerMorphHandler.h"
#include "player/ViewController.h"
#include "support/TestWorld.h"

namespace game::Logic::StealMode {
namespace {

using SpotState = StealMode_Spot::SpotState;

// The game's own map, player and screen, which is used with fingers.
class StealScene : public TestWorld {
public:
    explicit StealScene(bool withBots, const std::filesystem::path& stored = {}) : TestWorld(stored) {
        SetUpCollisionLayers();
        StartServices();
        OpenMap("StealBrainrot");
        EXPECT_TRUE(RunUntil([&] { return Road().AllBrainrots().size() > Scene().Bots().size(); }, 60));
        RunSeconds(2.2);  // for this long the player is held where he begins
        // With bots the game goes on as it is. Everything below is for tests that need a quiet
        // scene.
        if (withBots) return;
        // Spawning stops before the road is cleared, or new figures would follow the removed ones.
        Road().StopSpawningBrainrots();
        // A disabled bot no longer acts by itself but still answers direct calls, which several
        // tests use for a single step.
        for (const auto& bot : Scene().Bots()) bot->SetEnabled(false);
        for (const auto& figure : Road().AvailableBrainrots()) Road().RemoveBrainrot(*figure);
        Me().PlayerInfo()->SpotsGroup->Gate->UnlockCage();
    }

    static StealModeHandler& Scene() { return *StealModeHandler::Instance(); }
    static BrainrotsSpawner& Road() { return Scene().BrainrotsSpawner(); }
    static Player_BotTarget& Me() { return *Player_BotTarget::Instance(); }
    // The number is also the owner's id: 0 is the player and 1 is the first bot in the list.
    static StealMode_SpotsGroup& Base(int number) {
        return *StealMode_SpotsHandler::Instance()->SpotsGroups[size_t(number)];
    }
    static float Money() { return Me().PlayerInfo()->Money.Count; }

    // Puts a figure that nobody has bought on the road in front of the player's base.
    static Brainrot& Offer(int price, float income = 10) {
        // This is a copy, so the changed price and income stay out of the shared configuration.
        BrainrotData data = BrainrotsConfig::Instance().BrainrotsData.front();
        data.Price = price;
        data.Income = income;
        Brainrot& figure = *Road().SpawnBrainrotObject(data.PrefabName, data, true);
        // The figure is set down at a known place and stopped, as it would otherwise walk on while
        // the player comes near.
        figure._actorNavMeshAgent->Agent()->Warp({0, 0.14f, -9});
        figure._actorNavMeshAgent->SetStopped(true);
        return figure;
    }
    // Skips payment and the walk home: the figure is spawned on the road and put straight into the
    // base. The base must have a free spot, as the result of the search is used unchecked; loops
    // that fill a base ask first.
    static Brainrot& Give(int owner) {
        Brainrot& figure = Offer(100);
        figure.SetToSpotInstant(*Base(owner).TryGetFreeSpot(), owner);
        return figure;
    }
    // The place is 1.7 units in front of the thing along its own forward direction, with the
    // player facing it.
    void StandBefore(const Transform& thing) { Stand(thing.TransformPoint({0, 0, 1.7f}), thing.Position()); }
    // Place and target must differ horizontally, because the view is levelled before the rotation
    // is made. The half second afterwards lets the game notice where the player is and offer its
    // buttons, so tests that count seconds have to include it.
    void Stand(Vector3 place, Vector3 lookAt) {
        LocalPlayer& player = *LocalPlayer::Instance();
        player.MoveTo(place + Vector3::Up * 0.05f);
        player.LookAlong(Quaternion::LookRotation((lookAt - place).WithY(0)));
        RunSeconds(0.5);
    }
    static void AddStep(Vector3 place) {
        GameObject& step = GameObject::Create("Step");
        // The box is 0.5 high and centred 0.3 above the place, so its top lies 0.55 above it.
        step.GetTransform().SetPosition(place + Vector3::Up * 0.3f);
        step.AddComponent<BoxCollider>().SetSize({1.2f, 0.5f, 1.2f});
    }
    bool CanTap(const char* control) const { return bool(FindTapPoint(control)); }
};

TEST(StealMode, ThePlayerBuysCollectsAndSells) {
    StealScene world(false);
    Input().UseKeysAsFingers(*Resources().Load<std::string>("input/desktop"));
    EXPECT_EQ(world.Money(), 300);
    Brainrot& figure = world.Offer(120);
    world.StandBefore(figure.transform);
    const int pad = Input().PlugIn("Gamepad", "Pad");
    // Pressed for three frames, then released for three, which makes one push of the button.
    for (const float pushed : {1, 0}) {
        Input().SetControl("<Gamepad>/select", pushed, pad);
        world.RunFrames(3);
    }
    // 300 at the start less the price of 120.
    EXPECT_EQ(world.Money(), 180);
    EXPECT_TRUE(figure.Owned);
    // The spot is taken from the moment of purchase, long before the figure arrives, so no other
    // figure can be given it.
    EXPECT_EQ(figure.Spot->State, SpotState::WaitingBrainrot);
    ASSERT_TRUE(world.RunUntil([&] { return figure.State == BrainrotState::AtSpot; }, 40)) << "it walks to his base";

    world.RunSeconds(3.2);
    const float waiting = figure.Spot->AccumulatedMoney;
    // An income of 10 a second gives about 32 in 3.2 seconds; the limit of 30 leaves room for the
    // frame in which the count begins.
    EXPECT_GE(waiting, 30);
    EXPECT_EQ(world.Money(), 180) << "it lies there until he comes";
    world.StandBefore(figure.Spot->transform);
    // At least, not exactly, since the figure keeps earning during the half second in which he
    // stands there.
    EXPECT_GE(world.Money(), 180 + waiting);

    const auto offer = [] { return StealModeUI::Instance()->_grabBrainrotButton->_text->GetText(); };
    EXPECT_EQ(offer(), "Take to sell");
    world.Tap("GrabBrainrotButton");
    EXPECT_EQ(world.Me().HeldBrainrot(), &figure);
    StealMode_Spot& spot = *figure.Spot;
    // While its owner carries the figure the spot stays reserved for it. It becomes free only with
    // the sale below.
    EXPECT_EQ(spot.State, SpotState::WaitingBrainrot);
    const float before = world.Money();
    world.Stand(world.Scene().ShopInteractionPoint->Position(), Vector3::Zero);
    // The sale pays back the whole price. The exact sum also shows that a carried figure earns
    // nothing on the way.
    EXPECT_EQ(world.Money(), before + 120);
    EXPECT_EQ(spot.State, SpotState::Free);
    EXPECT_FALSE(world.Me().IsHoldingBrainrot());
    EXPECT_TRUE(StealModeUI::Instance()->_sellText->color == Color::White) << "would also tint the white line";
}

TEST(StealMode, WhoDrivesHomeReadsWhatHisFiguresHaveEarned) {
    StealScene world(false);
    const Transform& spot = world.Give(0).Spot->transform;
    // The car begins 30 units away, where the label must stay hidden, and is then moved to about
    // 12 units, where it must show.
    GameObject& car = TestTrack::Spawn(GameObjectType::WhiteCar, spot.TransformPoint({0, 0.3f, 30}));
    ViewController::Instance()->ActivateCar(*car.GetComponent<IVehicle>());
    world.RunSeconds(3);
    const GameObject& label = *spot.GetComponent<IncomeDisplay>()->_display;
    EXPECT_FALSE(label.ActiveSelf());
    car.GetTransform().SetPosition(spot.TransformPoint({3, 0.3f, 12}));
    world.RunSeconds(3);
    EXPECT_TRUE(label.ActiveSelf());
    // The label has to point away from the camera to be readable, so its forward direction is
    // compared with the line from camera to label, with 3 degrees allowed.
    const Vector3 way = label.GetTransform().Position() - Camera::OnScreen()->transform.Position();
    EXPECT_LT(Vector3::Angle(label.GetTransform().Forward(), way), 3);
}

TEST(StealMode, NothingIsPaidWithoutRoomOrMoney) {
    StealScene world(false);
    // One more than the 300 the player begins with.
    Brainrot& dear = world.Offer(301);
    world.StandBefore(dear.transform);
    world.Tap("BuyBrainrotButton");
    EXPECT_FALSE(dear.Owned);
    EXPECT_EQ(world.Money(), 300);
    // The figure reaches the end of the road before the player's eyes. The button is free for the next one.
    world.Road().RemoveBrainrot(dear);
    world.RunSeconds(0.5);
    EXPECT_FALSE(world.CanTap("BuyBrainrotButton"));
    Brainrot& cheap = world.Offer(50);
    world.StandBefore(cheap.transform);
    EXPECT_TRUE(world.CanTap("BuyBrainrotButton"));

    while (world.Base(0).TryGetFreeSpot()) world.Give(0);
    // The base was filled while he stood there, so the button is still up from before and the
    // purchase itself has to refuse.
    world.Tap("BuyBrainrotButton");
    EXPECT_EQ(world.Money(), 300) << "his base is full";
    // He walks off and comes back so that the offer is made anew. This time the full base is
    // known, and a warning takes the button's place.
    world.Stand({-6, 0.1f, -20}, Vector3::Zero);
    world.StandBefore(cheap.transform);
    EXPECT_FALSE(world.CanTap("BuyBrainrotButton"));
    EXPECT_TRUE(GameObject::Find("EmptySpotsWarning"));

    // A bot whose base is full pays nothing either.
    PlayerBot& bot = *world.Scene().Bots().front();
    while (world.Base(1).TryGetFreeSpot()) world.Give(1);
    const float money = bot.PlayerInfo()->Money.Count;
    // Called directly, as the bot is disabled and would not come to buy by itself.
    bot.BotBehaviour()->BuyBrainrot(cheap);
    EXPECT_EQ(bot.PlayerInfo()->Money.Count, money);
    EXPECT_FALSE(cheap.Owned);
}

TEST(StealMode, AFigureIsTheThiefsOnceHeIsHome) {
    StealScene world(false);
    Brainrot& figure = world.Give(1);
    StealMode_Spot& spot = *figure.Spot;
    // The scene opens only the player's own gate, so the one of the robbed base has to be opened
    // here.
    world.Base(1).Gate->UnlockCage();
    world.StandBefore(spot.transform);
    EXPECT_EQ(StealModeUI::Instance()->_grabBrainrotButton->_text->GetText(), "Grab");
    world.Tap("GrabBrainrotButton");
    ASSERT_TRUE(world.Me().IsStealing());
    // A foreign figure leaves its spot marked as stolen, unlike one that its owner lifts, whose
    // spot waits for it.
    EXPECT_EQ(spot.State, SpotState::Stolen);
    // Carrying it is not enough: the owner changes when the thief reaches his base, as checked
    // further down.
    EXPECT_EQ(figure.OwnerId, 1);
    PlayerBot& victim = *world.Scene().Bots().front();
    IBotTarget* thief = nullptr;
    EXPECT_TRUE(victim.BotBehaviour()->IsBrainrotStolen(thief));
    EXPECT_EQ(thief, &world.Me());

    // Being in his own gate is enough; he needn't walk to a spot.
    const Vector3 gate = world.Base(0).transform.Position();
    world.Stand(gate, world.Base(0).BaseCenter->Position());
    EXPECT_EQ(figure.OwnerId, 0);
    EXPECT_EQ(figure.State, BrainrotState::AtSpot);
    EXPECT_EQ(spot.State, SpotState::Free);
    EXPECT_FALSE(world.Me().IsHoldingBrainrot());
    const auto& rows = SAB_Leaderboard::Instance()->_items.front().Items;
    const auto mine = std::ranges::find_if(rows, [](const auto& row) { return row._nameLabel->text == "You"; });
    ASSERT_NE(mine, rows.end());
    // One figure with the default income of Offer.
    EXPECT_EQ(mine->_earnLabel->text, "$10/sec");
}

TEST(StealMode, AThiefMayWaitForAFigureAtItsSpot) {
    StealScene world(false);
    Brainrot& figure = world.Offer(100);
    // The bot's purchase sends the figure walking to its base, while the player is already
    // standing at the empty spot.
    ASSERT_TRUE(figure.Purchase(1));
    world.StandBefore(figure.Spot->transform);
    // He doesn't move during the wait, so the button has to appear because the figure arrives and
    // not because he does.
    ASSERT_TRUE(world.RunUntil([&] { return figure.State == BrainrotState::AtSpot; }, 40));
    world.Tap("GrabBrainrotButton");
    EXPECT_EQ(world.Me().HeldBrainrot(), &figure);
}

TEST(StealMode, WhoFliesHomeOverTheWallKeepsWhatHeHasStolen) {
    StealScene world(false);
    Brainrot& figure = world.Give(1);
    // Figure and carrier are told separately, which makes up a theft without the button and
    // without entering the other base.
    figure.OnGrabbed(true, true);
    world.Me().GrabBrainrot(figure);
    world.Tap("FreeCamButton");
    // He comes down in the middle of the base and never passes the gate, so the gate alone must
    // not decide that he is home.
    world.Stand(world.Base(0).BaseCenter->Position(), Vector3::Zero);
    EXPECT_EQ(figure.OwnerId, 0);
    EXPECT_EQ(figure.State, BrainrotState::AtSpot);
}

TEST(StealMode, ABaseThatIsClosedInTimeIsNotRobbed) {
    StealScene world(false);
    Brainrot& figure = world.Give(0);
    world.Give(0);
    PlayerBot& thief = *world.Scene().Bots().front();
    // The thief already stands at the spot, so distance is no reason for the refusals that follow.
    thief.ActorNavMeshAgent->Agent()->Warp(figure.Spot->transform.TransformPoint({0, 0, 2}));
    SAB_CageController& gate = *world.Base(0).Gate;
    gate.LockCage();
    thief.BotBehaviour()->StealBrainrotFromSpot(*figure.Spot);
    EXPECT_FALSE(thief.IsHoldingBrainrot());
    gate.UnlockCage();

    // The same if the player has built a wall in the gate, which ends the thief's way outside.
    const Vector3 place = thief.transform.Position();
    thief.ActorNavMeshAgent->Agent()->Warp(world.Base(0).transform.Parent()->TransformPoint({-3, 0, 1.5f}));
    thief.BotBehaviour()->StealBrainrotFromSpot(*figure.Spot);
    EXPECT_FALSE(thief.IsHoldingBrainrot());
    // Back at the first place with the gate open the same call succeeds, which shows that the two
    // refusals came from the gate and from the place.
    thief.ActorNavMeshAgent->Agent()->Warp(place);
    thief.BotBehaviour()->StealBrainrotFromSpot(*figure.Spot);
    EXPECT_EQ(thief.HeldBrainrot(), &figure);
}

TEST(StealMode, AThiefWhoseHomeIsWalledUpGivesBackTheFigure) {
    StealScene world(false);
    Brainrot& figure = world.Give(0);
    world.Give(0);
    GameObject& wall = GameObject::Create("Wall");
    // The obstacle is 20 units long and cuts the thief's base off from the rest of the map.
    wall.GetTransform().SetPosition(world.Base(1).transform.Parent()->TransformPoint({0, 1, 1}));
    wall.AddComponent<NavObstacle>().size = {1, 2, 20};
    // Navigation needs time to take in the wall. Without the wait the thief could still find the
    // old way home.
    world.RunSeconds(1);
    PlayerBot& thief = *world.Scene().Bots().front();
    // He has to be enabled here, since he must try the way home and give up by himself.
    thief.SetEnabled(true);
    thief.ActorNavMeshAgent->Agent()->Warp(figure.Spot->transform.TransformPoint({0, 0, 2}));
    // Clears whatever the enabled bot may have begun, so that the theft is the only thing it does.
    thief.BotBehaviour()->StartBehaviour(BotBehaviourType::None);
    thief.BotBehaviour()->StealBrainrotFromSpot(*figure.Spot);
    ASSERT_TRUE(thief.IsHoldingBrainrot());
    ASSERT_TRUE(world.RunUntil([&] { return !thief.IsHoldingBrainrot(); }, 20));
    // The figure returns to the player it was taken from and isn't left where the thief stood.
    EXPECT_EQ(figure.OwnerId, 0);
    EXPECT_EQ(figure.State, BrainrotState::AtSpot);
}

TEST(StealMode, WhoIsStruckLosesWhatHeCarriesAndGetsUp) {
    StealScene world(false);
    Brainrot& figure = world.Give(1);
    world.Base(1).Gate->UnlockCage();
    world.StandBefore(figure.Spot->transform);
    world.Tap("GrabBrainrotButton");
    // Remembered so that the player can be shown to get up where he fell.
    const Vector3 place = LocalPlayer::Instance()->TargetTransform().Position();
    world.Me().OnHit(Vector3::Forward);
    // No time has passed since the blow, so the figure goes back at once and doesn't wait for the
    // end of the stun.
    EXPECT_EQ(figure.State, BrainrotState::AtSpot);
    EXPECT_TRUE(world.Me().IsStunned());
    // The player's own object is switched off while he lies there; StunnedPlayer shows the fall in
    // its place.
    EXPECT_FALSE(world.Me().gameObject.ActiveInHierarchy());
    ASSERT_TRUE(world.RunUntil([&] { return !world.Me().IsStunned(); }, 12));
    EXPECT_LT(Vector3::Distance(LocalPlayer::Instance()->TargetTransform().Position(), place), 0.3f);

    // The player's bat does the same to a bot, which falls, gets up and goes on.
    PlayerBot& bot = *world.Scene().Bots().front();
    bot.SetEnabled(true);
    bot.ActorNavMeshAgent->Agent()->Warp({0, 0.14f, 0});
    // Keeps the enabled bot where it is for longer than the rest of the test takes.
    bot.BotBehaviour()->StayIdleForTime(60);
    // A figure from a third base, so the bot carries something that belongs neither to it nor to
    // the player.
    Brainrot& other = world.Give(2);
    other.OnGrabbed(true, false);
    bot.GrabBrainrot(other);
    world.Stand({0, 0.14f, -1.6f}, {0, 0, 0});
    world.RunSeconds(1);
    // The bat is chosen first and given time to be ready before the strike.
    world.Tap("WeaponButton6");
    world.RunSeconds(1.5);
    world.Tap("ShootButton");
    ASSERT_TRUE(world.RunUntil([&] { return bot.IsStunned(); }, 3));
    EXPECT_EQ(other.State, BrainrotState::AtSpot) << "back with its owner";
    ASSERT_TRUE(world.RunUntil([&] { return !bot.IsStunned(); }, 12));
    // A bot that gets up beside the navigation mesh couldn't walk any more.
    EXPECT_TRUE(bot.ActorNavMeshAgent->Agent()->IsOnMesh());
}

TEST(StealMode, APlayerWhoIsStruckAsAGiantFallsInThatSkinAndTheFigureKeepsItsSize) {
    StealScene world(false);
    Brainrot& figure = world.Give(1);
    figure.OnGrabbed(true, true);
    world.Me().GrabBrainrot(figure);
    // He grows with the figure already in his hands, so it may take on his scale and has to lose
    // it when it goes back.
    FindComponent<PlayerMorphHandler>()->TransformIntoType(MorphType::Godzilla);
    world.RunSeconds(1);
    int worn = -1;
    StunnedPlayer& copy = *StunnedPlayer::Instance();
    // Listens before the blow, because the skin is handed to the copy during OnHit. If it never
    // comes, worn stays at -1 and the comparison fails.
    copy._playerSkinApplier->OnSkinChanged.Add(copy, [&](int skin) { worn = skin; });
    world.Me().OnHit(Vector3::Forward);
    EXPECT_EQ(worn,
              SkinsSelectionConfig::FindByName(SkinsSelectionConfig::SkinCategoryTypes::Skins, "Godzilla")->skinId);
    EXPECT_EQ(figure.State, BrainrotState::AtSpot);
    // The world scale includes all parents, so a size left over from the giant would show here.
    EXPECT_NEAR(figure.transform.LossyScale().y, 1, 0.01f);
}

TEST(StealMode, NamesOfBotsAreAboveTheirHeads) {
    StealScene world(false);
    PlayerBot& bot = *world.Scene().Bots().front();
    for (const auto& skin : SkinsSelectionConfig::Instance().skinCategories.front().skins) {
        bot.GetComponent<PlayerSkinApplier>()->SetSkin(skin.skinId);
        // Skins differ in height, so name and grab point are measured against the top of the mesh
        // that is worn now.
        const float top = bot.GetComponentInChildren<SkinnedMeshRenderer>()->mesh->GetBounds().Max().y;
        EXPECT_GT(bot._nicknameHolder->transform.Parent()->LocalPosition().y, top + 0.2f) << skin.name;
        EXPECT_GE(bot._grabPoint->LocalPosition().y, top) << skin.name;
    }
}

TEST(StealMode, WhoDiesLosesWhatHeCarries) {
    StealScene world(false);
    // His own figure this time: dying must return it just as it returns a stolen one.
    Brainrot& figure = world.Give(0);
    world.StandBefore(figure.Spot->transform);
    world.Tap("GrabBrainrotButton");
    ASSERT_TRUE(world.Me().IsHoldingBrainrot());
    Hit blow;
    blow.amount = 1000;
    LocalPlayer::Instance()->TakeHit(blow);
    world.RunSeconds(1);
    EXPECT_EQ(figure.State, BrainrotState::AtSpot);
    // Its state alone could be right while the figure still lay where he died.
    EXPECT_EQ(figure.transform.Position(), figure.Spot->transform.Position());
    world.Tap("RespawnButton");
    EXPECT_EQ(ChangeWeaponPanel::Instance()->DefaultType(), Ombrevo::Kestrune::WeaponType::EmptyHands)
        << "nobody has a gun here";
}

TEST(StealMode, ABotStrikesWhoStandsAStepHigher) {
    StealScene world(false);
    PlayerBot& bot = *world.Scene().Bots().front();
    bot.SetEnabled(true);
    bot.ActorNavMeshAgent->Agent()->Warp({5, 0.1f, 0});
    // The top of the step is at 0.55, and the player is put on it at 0.6, about half a unit above
    // the bot.
    world.AddStep({5, 0, 1.2f});
    world.Stand({5, 0.6f, 1.2f}, {5, 0, 0});
    bot.BotBehaviour()->StartFollowPlayerToAttackBehaviour(world.Me());
    EXPECT_TRUE(world.RunUntil([&] { return world.Me().IsStunned(); }, 12));
}

TEST(StealMode, ABotStandsWhileItTurnsToStrike) {
    StealScene world(false);
    PlayerBot& bot = *world.Scene().Bots().front();
    bot.SetEnabled(true);
    bot.ActorNavMeshAgent->Agent()->Warp({5, 0.1f, 0});
    world.Stand({9, 0.1f, 8}, {5, 0, 8});
    // Without this the enabled bot could choose a target of its own and replace the one given
    // next.
    bot.BotBehaviour()->StayIdleForTime(60);
    // The target is 8 units away, so after one second the bot is still running when the fight
    // begins.
    bot.ReachTarget(
        {5, 0.1f, 8}, [] {}, [] {});
    world.RunSeconds(1);
    bot.Fight(world.Me(), [] {});
    // No frame runs after Fight, so the call itself has to end the running animation.
    EXPECT_EQ(bot.GetComponentInChildren<Animator>()->GetFloat("LocoSpeed"), 0) << "it runs on the spot";
}

TEST(StealMode, AClosedBaseShelters) {
    StealScene world(false);
    SAB_CageController& gate = *world.Base(0).Gate;
    // Standing on this point is what locks the gate of one's own base.
    world.Stand(gate.TargetPoint->Position().WithY(0.1f), Vector3::Zero);
    EXPECT_TRUE(gate.Locked);
    EXPECT_TRUE(world.Scene().PlayerBaseBounds->IsTargetInside());
    const Transform& screen = MainUIManager::Instance()->mainPlayScreen->GetTransform();
    Vector3 sign[4], message[4];
    // Corners start at the bottom left and go on to the top left, so sign[1] is the sign's upper
    // edge and message[0] the message's lower one.
    screen.Find("Shelter")->GetComponent<CanvasRect>()->GetWorldCorners(sign);
    screen.Find("Message")->GetComponent<CanvasRect>()->GetWorldCorners(message);
    EXPECT_LE(sign[1].y, message[0].y) << "the sign hides no message to the player";
    // With the half second spent in Stand this makes 60 seconds since he stepped there. The next
    // 1.6 go beyond the extra second in which 0 is shown.
    world.RunSeconds(59.5);
    EXPECT_TRUE(gate.Locked) << "0 is shown for another second";
    world.RunSeconds(1.6);
    EXPECT_FALSE(gate.Locked) << "standing there doesn't lock it again";
    EXPECT_FALSE(world.Scene().PlayerBaseBounds->IsTargetInside());

    SAB_CageController& other = *world.Base(1).Gate;
    // Opened first, so that a lock found afterwards could only come from the player standing
    // there.
    other.UnlockCage();
    world.Stand(other.TargetPoint->Position().WithY(0.1f), Vector3::Zero);
    EXPECT_FALSE(other.Locked) << "only its owner locks it";
}

TEST(StealMode, ALuckyBoxUnlocksItsPrizeForGood) {
    const TemporaryFolder stored;
    {
        StealScene world(false, stored.path);
        LuckyBox& box = *world.Road().SpawnLuckyBox();
        // Held in place like an offered figure, so that the player can stay in front of it.
        box._actorNavMeshAgent->Agent()->Warp({0, 0.14f, -9});
        box._actorNavMeshAgent->SetStopped(true);
        world.StandBefore(box.transform);
        EXPECT_FALSE(Rewards::IsLuckyBoxUnlocked(GameObjectType::YinYangElephant));
        // The first ad may still have to be loaded.
        for (int i = 0; i < 3 && !Rewards::IsLuckyBoxUnlocked(GameObjectType::YinYangElephant); ++i) {
            world.Tap("GetFreeButton");
            // Waits in real seconds, as opposed to the game's own seconds used elsewhere.
            world.RunRealSeconds(40);
        }
        EXPECT_TRUE(Rewards::IsLuckyBoxUnlocked(GameObjectType::YinYangElephant));
        world.RunSeconds(1);
        world.Tap("LuckyBoxConfirmButton");
        EXPECT_FALSE(world.CanTap("LuckyBoxConfirmButton"));
    }
    // A plain world on the same files, without the map, so the unlocked prize can come only from
    // what was stored.
    TestWorld later(stored.path);
    EXPECT_TRUE(Rewards::IsLuckyBoxUnlocked(GameObjectType::YinYangElephant));
}

TEST(StealMode, BotsGoOnForLong) {
    StealScene world(true);
    int bought = 0, robbed = 0, locked = 0, sold = 0;
    std::map<const Brainrot*, int> owners;
    std::map<const SAB_CageController*, bool> locks;
    std::map<int, float> money;
    // Each round is ten frames of 0.1 seconds, so the test covers ten minutes of game time, and
    // the limits at the end apply to the last five.
    for (int second = 0; second < 600; ++second) {
        // Counts anew, as the bots must not come to a standstill.
        if (second == 300) bought = robbed = locked = sold = 0;
        world.RunFrames(10, 0.1);
        // Holds owned figures only; those still for sale on the road don't count. Pointers serve
        // as keys and are not followed later, as a sold figure may be gone by then.
        std::map<const Brainrot*, int> now;
        for (const auto& figure : world.Road().AllBrainrots())
            if (figure->Owned) now[figure.Get()] = figure->OwnerId;
        // A figure not owned a second ago was bought, and one with another owner was robbed.
        for (const auto& [figure, owner] : now)
            if (const auto known = owners.find(figure); known == owners.end())
                ++bought;
            else if (known->second != owner)
                ++robbed;
        // Whatever was owned a second ago and is missing now has been sold.
        for (const auto& [figure, owner] : owners) sold += !now.contains(figure);
        owners = now;
        // Counts the change from open to locked, not the seconds spent locked. A gate that is
        // locked at the first look counts once too, because a new entry in the map begins as
        // false.
        for (const auto& base : StealMode_SpotsHandler::Instance()->SpotsGroups)
            if (!std::exchange(locks[base->Gate.Get()], base->Gate->Locked) && base->Gate->Locked) ++locked;
    }
    EXPECT_GT(bought, 5);
    EXPECT_GT(robbed, 3);
    EXPECT_GT(sold, 3);
    EXPECT_GT(locked, 5);
}

}  // namespace
}  // namespace game::Logic::StealMode
