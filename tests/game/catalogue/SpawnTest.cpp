/*
 * Checks how GameObjectManager turns a choice from the catalogue into an object in the world. The
 * tests with a BuilderScene select something, give its template time to load, aim and fire, and
 * then look at LastSpawnedGameObject; a refused shot leaves that reference as it was. The tests in
 * a room do the same over the network: the object stands inside a shell that has a copy at each
 * player, and the checks visit the players in turn. Calls such as Instance() mean the player whose
 * As() guard is alive.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "actors/CombatActorBase.h"
#include "catalogue/ChooseButton.h"
#include "content/KelvaryBuilder.h"
#include "content/SaveObject.h"
#include "engine/data/Files.h"
#include "engine/nav/NavLimits.h"
#include "engine/physics/BoxCollider.h"
#include "game/catalogue/BuilderScene.h"
#include "game/online/OnlineWorld.h"
#include "modes/arena/SoccerMatchManager.h"
#include "modes/arena/SoccerPlacementBlockZone.h"
#include "modes/roleplay/plots/PlotArea.h"
#include "online/session/RealtimeAssetBundleHandler.h"
#include "player/MessageOnTheScreen.h"
#include "support/TestRoom.h"

namespace game {
namespace {

TEST(Spawning, PlacesTheNewestSelectionBeforeThePlayer) {
    BuilderScene scene;
    GameObjectManager& registry = *GameObjectManager::Instance();
    // The player selects another object while the first template is still being loaded.
    registry.SetCurrentGO(GameObjectType::Fridge);
    registry.SetCurrentGO(GameObjectType::CameraMan);
    // Both loads get time to end, so a late result for the fridge would show up as a wrong
    // template below.
    scene.RunSeconds(0.5);
    ASSERT_TRUE(registry.CurrentGoForSpawn());
    EXPECT_EQ(registry.CurrentGoForSpawn()->name, "CameraMan");

    scene.LookAt({0, 0, 5});
    scene.Fire();
    const Ref<GameObject> made = registry.LastSpawnedGameObject;
    ASSERT_TRUE(made);
    EXPECT_EQ(made->GetComponent<SaveObject>()->gameObjectType, GameObjectType::CameraMan);
    EXPECT_LT(Vector3::Distance(made->GetTransform().Position(), {0, 0, 5}), 0.3f);
    // The target lies ahead of the player along +z, so whoever is placed there looks at him when
    // his forward direction is Vector3::Back.
    EXPECT_LT(Vector3::Angle(made->GetTransform().Forward(), Vector3::Back), 5) << "he does not face the player";

    // Nothing is placed inside the player, nor where it would stick in a ceiling.
    scene.LookAt(scene.player.transform.Position() + Vector3(0.3f, 0, 0.9f));
    scene.Fire();
    // The aimed point is only about 0.95 away on the ground (0.3 and 0.9 at a right angle), yet
    // the object has to land more than 2 away. Height is left out, as it would lengthen the
    // distance.
    const Vector3 way = registry.LastSpawnedGameObject->GetTransform().Position() - scene.player.transform.Position();
    EXPECT_GT(way.WithY(0).Length(), 2);
    // The slab hangs at height 1.6 over the next target, too low for the CameraMan, who is still
    // selected.
    scene.AddWall({6, 1.6f, 6}, {3, 0.2f, 3});
    // Taken before the refused shots, this reference is what the rest of the test compares with.
    const Ref<GameObject> last = registry.LastSpawnedGameObject;
    scene.LookAt({6, 0, 6});
    scene.Fire();
    EXPECT_EQ(registry.LastSpawnedGameObject, last);

    // Nothing is selected, or something that only rooms have.
    for (const Placeable& item : {Placeable(), {.constructionPart = "Wall"}, {.roomVehicle = "OnlineTank"}}) {
        // If one of these items left the former template selected, the shot would place another
        // CameraMan.
        registry.SetCurrentGO(item);
        scene.LookAt({-4, 0, 5});
        scene.Fire();
        EXPECT_EQ(registry.LastSpawnedGameObject, last) << item.constructionPart << item.roomVehicle;
    }
}

TEST(Spawning, IsRefusedOnPitchesAndPlotsOfOthersAndBehindTheEndOfTheMap) {
    BuilderScene scene;
    GameObjectManager& registry = *GameObjectManager::Instance();
    // Fires at a point and tells whether something new came of it, by comparing the last spawned
    // object before and after the shot.
    const auto places = [&](Vector3 point) {
        const Ref<GameObject> last = registry.LastSpawnedGameObject;
        scene.LookAt(point);
        scene.Fire();
        return registry.LastSpawnedGameObject != last;
    };
    const auto says = [] { return MessageOnTheScreen::Instance()->message->GetText(); };
    // Makes a trigger cube with sides of 4 around `place`, so a zone at x = -8 reaches from -10 to
    // -6. The caller adds the component that gives the zone its meaning.
    const auto addZone = [](Vector3 place) -> GameObject& {
        GameObject& zone = GameObject::Create("Zone");
        zone.GetTransform().SetPosition(place);
        auto& box = zone.AddComponent<BoxCollider>();
        box.SetTrigger(true);
        box.SetSize({4, 4, 4});
        return zone;
    };
    scene.Select(GameObjectType::Fridge);
    GameObject& map = GameObject::Create("Map");
    // A size of 20 around the origin ends at 10 on each side: z = 9 is still on the map, z = 11 is
    // behind its end.
    map.AddComponent<NavLimits>().size = {20, 20, 20};
    EXPECT_TRUE(places({6, 0, 9}));
    EXPECT_FALSE(places({0, 0, 11}));
    // The limits have to be gone at once, as the next shots test other rules.
    DestroyNow(map);

    auto& match = GameObject::Create("Match").AddComponent<SoccerMatchManager>();
    addZone({0, 0, 8}).AddComponent<SoccerPlacementBlockZone>();
    EXPECT_FALSE(places({0, 0, 8}));
    EXPECT_EQ(says(), "You cannot place objects in this soccer zone.");
    // This shot follows the refused one without a pause, so a refusal in the zone must not start
    // the cooldown. The successful shot does start it.
    EXPECT_TRUE(places({5, 0, 3}));
    scene.RunRealSeconds(0.9);
    // The point lies outside the zone, so the cooldown alone refuses it 0.9 s after the last
    // placement. The message counts in whole seconds. After another 3 s, 3.9 s in all, the same
    // point is accepted.
    EXPECT_FALSE(places({5, 0, 5}));
    EXPECT_EQ(says(), "Placement cooldown: 3s.");
    scene.RunRealSeconds(3);
    EXPECT_TRUE(places({5, 0, 5}));
    // The shots on the plot follow without a pause, so the match must be gone, and its cooldown
    // with it.
    DestroyNow(match);

    // On a plot everybody may place things, but only the owner may build. New actors appear beside it.
    GameObject& ground = addZone({-8, 0, 4});
    auto& plot = ground.AddComponent<PlotArea>();
    plot._buildAreaColliders.emplace_back(ground.GetComponent<Collider>());
    scene.Select(GameObjectType::Motorbike);
    // Nobody owns the plot yet, and a vehicle may stand on it nonetheless.
    EXPECT_TRUE(places({-8, 0, 4}));
    scene.gun.newBuildingSystem = false;
    scene.Select(GameObjectType::WallBase);
    // A wall counts as building. The same point is tried three times, and what changes is the
    // owner: none, a stranger and then the local player. Each refusal has its own message.
    EXPECT_FALSE(places({-8, 0, 5}));
    EXPECT_EQ(says(), "Buy this plot before building.");
    plot._ownerId = "somebody";
    EXPECT_FALSE(places({-8, 0, 5}));
    EXPECT_EQ(says(), "You can build only on your plot.");
    plot._ownerId = PlotArea::GetCurrentPlayerId();
    EXPECT_TRUE(places({-8, 0, 5}));
    const GameObject* person = scene.Template(GameObjectType::CameraMan);
    // The plot spans x from -10 to -6. From x = -9 the edge at -10 is 1 away and the one at -6 is
    // 3 away, so the actor goes to -10 - 4 = -14, while y and z stay.
    const Vector3 beside = GameObjectManager::GetSpawnPositionAllowedByPlots(*person, {-9, 0, 4});
    EXPECT_EQ(beside, Vector3(-14, 0, 4)) << "four metres from the edge that is nearer";
}

TEST(Spawning, ACharacterTakesTheProportionsOfItsItem) {
    BuilderScene scene;
    // The stored set doubles the head. It is written before anything is spawned, as the item
    // refers to it by its file name.
    Files::Write(Files::Root() / "CharactersBoneAdjustment/Long",
                 R"({"Bones":[{"Name":"Head","Scale":{"x":2,"y":2,"z":2}}],"fileName":"Long"})");
    auto& item = GameObject::Create("Item").AddComponent<ChooseButton>();
    BonesAdjustmentSet set;
    set.GameObjectType = GameObjectType::CameraMan;
    set.fileName = "Long";
    // The item's set names a type and a file but holds no bones, so the doubled head can come only
    // from the stored file.
    item.SetBonesAdjustment(set);
    GameObjectManager& registry = *GameObjectManager::Instance();
    registry.SetCurrentGO(item);
    scene.RunSeconds(0.5);
    scene.LookAt({0, 0, 5});
    scene.Fire();
    scene.RunSeconds(0.5);
    Transform* head = registry.LastSpawnedGameObject->GetTransform().FindChildByName("Head");
    ASSERT_TRUE(head);
    EXPECT_EQ(head->LocalScale(), Vector3::One * 2);
}

TEST(Spawning, ACompositionFillsOnlyWhatThePlayerPlaces) {
    BuilderScene scene;
    GameObjectManager& registry = *GameObjectManager::Instance();
    GameObject& composition = GameObject::CreateTemplate("Composition");
    composition.AddComponent<KelvaryBuilder>();
    // An item whose kelvarySaver holds objects selects this template instead of one that belongs
    // to a type.
    registry.kelvaryBuilder = composition;
    Placeable item;
    AbstractSavedObject barrel;
    barrel.gameObjectType = GameObjectType::Barrel;
    barrel.position = {0, 1, 0};
    barrel.rotation = Quaternion::Identity;
    item.kelvarySaver.objects.push_back(barrel);
    registry.SetCurrentGO(item);
    ASSERT_EQ(registry.CurrentGoForSpawn(), &composition);
    const auto barrels = [] {
        return std::ranges::count(FindComponents<SaveObject>(), GameObjectType::Barrel, &SaveObject::gameObjectType);
    };
    // The order matters for the count. The player's composition makes one barrel, and the second
    // one, which is not his, must add none, so 1 is right both times.
    for (const bool fromPlayer : {true, false}) {
        registry.SpawnNewObject(Ref<GameObject>(composition), {0, 0, 5}, Quaternion::Identity, fromPlayer, false);
        scene.RunSeconds(0.5);
        EXPECT_EQ(barrels(), 1) << fromPlayer;
    }
}

// Three players of the free-build game in one room.
class BuildersRoom : public TestRoom {
public:
    // Each player gets a registry of his own before anybody joins, so that it is there when the
    // room begins to send him objects.
    BuildersRoom() : TestRoom(3) {
        for (int i = 0; i < Players(); ++i) {
            auto as = As(i);
            PlayOnline();
            GameObject::Create("Registry").AddComponent<GameObjectManager>();
        }
        Join();
    }
    std::vector<RealtimeAssetBundleHandler*> Shells(int player) {
        auto as = As(player);
        return FindComponents<RealtimeAssetBundleHandler>();
    }
    // Gives what stands in the player's first shell, or null while there is no shell or nothing in
    // it yet. The tests assert on it before they go on.
    InteractableGravyObject* Thing(int player) {
        const auto shells = Shells(player);
        GameObject* child = shells.empty() ? nullptr : shells.front()->ChildObject();
        return child ? child->GetComponent<InteractableGravyObject>() : nullptr;
    }
};

TEST(SpawningInARoom, AllSeeTheSameAndWhoTakesItMovesIt) {
    BuildersRoom room;
    {
        auto as = room.As(1);
        GameObjectManager& registry = *GameObjectManager::Instance();
        // The selected type doesn't matter, only the template that is passed.
        registry.SetCurrentGO(GameObjectType::Barrel);
        const auto load = registry.ConvertEnumToPrefab(GameObjectType::Fridge);
        ASSERT_TRUE(room.RunUntil([&] { return load.IsDone(); }));
        // The fridge starts at height 1 and is expected at height 0 below, so the three seconds
        // cover both the way to the other players and the fall.
        registry.SpawnNewObject(Ref<GameObject>(load.Result()), {2, 1, 3}, Quaternion::Identity, true, false);
    }
    room.RunSeconds(3);
    for (int player = 0; player < 3; ++player) {
        InteractableGravyObject* thing = room.Thing(player);
        ASSERT_TRUE(thing) << player;
        auto as = room.As(player);
        EXPECT_EQ(thing->GetComponent<SaveObject>()->gameObjectType, GameObjectType::Fridge) << player;
        // Whoever spawns an object owns it at first, and each player must see the same owner.
        EXPECT_EQ(thing->IsMine(), player == 1) << player;
        EXPECT_LT(Vector3::Distance(thing->transform.Position(), {2, 0, 3}), 0.1f) << player;
    }

    // Another player takes the fridge, carries it off and drops it.
    {
        auto as = room.As(2);
        // Player 1 still owns the fridge, so player 2 takes it over before he grabs it.
        room.Thing(2)->TakeOver();
        EXPECT_TRUE(room.Thing(2)->Grab(true));
    }
    room.RunSeconds(0.5);
    for (int player = 0; player < 3; ++player) {
        auto as = room.As(player);
        EXPECT_EQ(room.Thing(player)->IsMine(), player == 2) << player;
        EXPECT_TRUE(room.Thing(player)->holded) << player;
    }
    {
        auto as = room.As(2);
        // Let go at height 2, the fridge must come to rest on the ground for all three players,
        // not just for the one who carried it.
        room.Thing(2)->transform.SetPosition({-4, 2, 1});
        room.Thing(2)->Throw();
    }
    room.RunSeconds(3);
    for (int player = 0; player < 3; ++player) {
        auto as = room.As(player);
        EXPECT_LT(Vector3::Distance(room.Thing(player)->transform.Position(), {-4, 0, 1}), 0.1f) << player;
        EXPECT_FALSE(room.Thing(player)->holded) << player;
    }

    // A player who joins late finds the fridge where it is now, though its maker does not own it any more.
    const int late = room.AddPlayer();
    {
        auto as = room.As(late);
        // The constructor prepared the first three players only, so the late one needs the same
        // steps before he joins.
        PlayOnline();
        GameObject::Create("Registry").AddComponent<GameObjectManager>();
    }
    room.Join();
    room.RunSeconds(1);
    ASSERT_TRUE(room.Thing(late));
    EXPECT_EQ(room.Thing(late)->Name(), "Fridge(Clone)");

    // When the owner removes the object, it disappears for everybody, together with its shell.
    {
        auto as = room.As(2);
        // Player 2 is the owner since he took the fridge over, so his removal counts although
        // player 1 made it.
        Destroy(room.Thing(2)->gameObject);
    }
    room.RunSeconds(2);
    for (int player = 0; player < room.Players(); ++player) EXPECT_TRUE(room.Shells(player).empty()) << player;
}

TEST(SpawningInARoom, OnlyTheMakerOfAShellSaysWhatStandsInIt) {
    BuildersRoom room;
    // Returns the network id, because each player has his own copy of the shell and finds it by
    // that number.
    const auto makeShell = [&](int player) {
        auto as = room.As(player);
        const GameObject* shell = Realtime().Instantiate("RealtimeAssetBundleHandler", {0, 0, 4}, Quaternion::Identity);
        return ViewOf(*shell)->Id();
    };
    // Sends the call directly instead of going through the registry, so that sender and type can
    // be chosen freely, even wrongly.
    const auto ask = [&](int player, int shell, int type) {
        auto as = room.As(player);
        Realtime().FindView(shell)->Call("SpawnObjectFromBundle", Target::All.Buffered(), type, true, "");
    };
    const int shell = makeShell(1);
    // The shell has to reach player 2 before he can look it up by its id.
    room.Settle();
    ask(2, shell, int(GameObjectType::TsarBomd));  // the others ignore this call, as player 1 has made the shell
    room.Settle();
    // Player 2 is left out, as he sent the call himself; the question is what the others make of
    // it.
    for (int player : {0, 1}) EXPECT_FALSE(room.Thing(player)) << player;

    // An unknown number must leave the shell empty but usable, for the barrel goes into the same
    // shell afterwards.
    ask(1, shell, 123456);  // no object type has this number
    room.Settle();
    for (int player : {0, 1}) EXPECT_FALSE(room.Thing(player)) << player;

    ask(1, shell, int(GameObjectType::Barrel));
    ask(1, shell, int(GameObjectType::Fridge));  // ignored, as a shell holds only one thing
    room.RunSeconds(1);
    for (int player : {0, 1}) {
        ASSERT_TRUE(room.Thing(player)) << player;
        EXPECT_EQ(room.Thing(player)->Name(), "Barrel(Clone)") << player;
    }
}

}  // namespace
}  // namespace game
