#include <gtest/gtest.h>

#include <stdexcept>

#include "catalogue/GameObjectManager.h"
#include "catalogue/InteractableGravyObject.h"
#include "core/Authority.h"
#include "engine/base/EnumNames.h"
#include "engine/base/Scenes.h"
#include "engine/data/Resources.h"
#include "engine/input/Input.h"
#include "engine/physics/Body.h"
#include "engine/ui/CanvasSystem.h"
#include "engine/ui/Text.h"
#include "game/online/MapRoom.h"
#include "game/online/MatchRoom.h"
#include "game/online/OnlineWorld.h"
#include "online/lobby/Configuration.h"
#include "online/lobby/MultiplayerRoomPlayerLimits.h"
#include "online/play/FlameCollisionNetworkSync.h"
#include "online/session/RealtimeAssetBundleHandler.h"
#include "online/session/RoomDoor.h"
#include "player/EraseMapButton.h"
#include "player/ViewController.h"
#include "support/TestWorld.h"
#include "vehicles/CarController.h"
#include "world/FireVfx.h"
#include "world/LooseThing.h"
#include "world/MusicBox.h"

namespace game::TarnwickOnline {
namespace {

TEST(RoomMaps, AreFoundByTypeSceneOrNameAndHaveAPicture) {
    TestWorld world;
    const Configuration& rooms = Configuration::Data();
    for (const MapInfoPreset& map : rooms.Maps) {
        EXPECT_TRUE(Scenes::Exists(map.Id)) << map.Id;
        EXPECT_TRUE(map.Preview()) << map.Id;
        EXPECT_TRUE(map.IsOfferedIn(GameMode::KelvaryMod)) << map.Id;
        EXPECT_EQ(rooms.GetMapInfo(map.Id).Name, map.Name);
        EXPECT_EQ(rooms.GetMapInfo(map.Type).Name, map.Name);
        EXPECT_EQ(rooms.GetSceneId(map.Type), map.Id);
    }
    const Configuration renamed{{{"Circus", "Tent", Map::MapType::DovurEdad}}};
    EXPECT_EQ(renamed.GetMapInfo("DovurEdad").Id, "Tent");
    EXPECT_EQ(renamed.GetSceneId(Map::MapType::DovurEdad), "Tent");
    EXPECT_EQ(renamed.GetSceneId(Map::MapType::GeneratedMaze), "GeneratedMaze") << "no such map yet";
    EXPECT_EQ(renamed.GetMapInfo("Lonegrass").Id, "") << "only for who plays alone";
}

TEST(RoomMaps, AreShownToWhoStartsTheGameInARoomUntilTheServerAnswers) {
    TestWorld world;
    PlayOnline();
    Realtime().settings.server = "127.0.0.1:1";  // nobody is there
    RoomDoor::Open({.Name = "ours", .MapName = "Flatgrass"});
    world.RunFrames(2);
    EXPECT_TRUE(Canvases().TopmostAt(Input().ScreenSize() / 2)) << "the window is black";
}

// A player who has come later sees such things in the same places, too.
TEST(RoomMaps, HaveWhatMovesByItselfAtTheSamePlaceForAll) {
    MatchRoom room(2);
    const auto launch = [&](int player) {
        auto as = room.As(player);
        return &Instantiate(*Resources().Load<GameObject>("Prefabs/World/BearInBoat"), Vector3(0, 5, 20), {})
                    .GetComponentInChildren<Body>()
                    ->transform;
    };
    const Transform* first = launch(0);
    room.RunSeconds(3.3);
    const Transform* second = launch(1);
    for (int i = 0; i < 5; ++i) {
        const Vector3 before = first->Position();
        room.RunSeconds(4);
        EXPECT_LT(Vector3::Distance(first->Position(), second->Position()), 0.2f);
        EXPECT_GT(Vector3::Distance(first->Position(), before), 0.5f);
    }
}

// A player who comes late can drive it, too, also once its driver has left. No clearing takes the car away.
TEST(RoomMaps, AParkedCarIsDrivenByWhoeverStepsUpToIt) {
    MapRoom room("Flatgrass", 3);
    using Trundor::CarController;
    const int view = ViewOf(room.First<CarController>(0, {-9, 0, 9}).gameObject)->Id();
    const auto car = [&](int seenBy) -> CarController& {
        auto as = room.As(seenBy);
        return *Realtime().FindView(view)->GetComponent<CarController>();
    };
    const auto drive = [&](int player) {
        const Vector3 start = car(player).transform.Position();
        room.Go(player, start + car(player).transform.Right() * -1.8f);
        if (auto as = room.As(player); true) {
            Input().UseKeysAsFingers(*Resources().Load<std::string>("input/desktop"));
            Input().Press(Key::F);
            Input().Release(Key::F);
        }
        room.RunSeconds(1);
        if (auto as = room.As(player); true)
            for (const Key key : {Key::W, Key::D}) Input().Press(key);
        room.RunSeconds(2);
        EXPECT_GT(Vector3::Distance(car(player).transform.Position(), start), 4) << player;
    };
    const auto expectSeenBy = [&](std::initializer_list<int> players, int driver) {
        const CarController& driven = car(driver);
        for (const int player : players) {
            const CarController& seen = car(player);
            EXPECT_LT(Vector3::Distance(seen.transform.Position(), driven.transform.Position()), 1) << player;
            EXPECT_NEAR(seen.CurrentSteerAngle, driven.CurrentSteerAngle, 3) << player;
        }
    };
    // Cities are full of parked cars: a car that stands must cost no device anything.
    room.RunSeconds(3);
    EXPECT_TRUE(car(0).GetComponent<Body>()->IsSleeping());
    EXPECT_TRUE(car(1).GetComponent<Body>()->IsSleeping());
    drive(1);
    EXPECT_GT(car(1).CurrentSteerAngle, 5);
    expectSeenBy({0, 2}, 1);
    if (auto as = room.As(0); true) RunInto(car(0).gameObject);
    room.RunSeconds(1);
    {
        auto as = room.As(1);
        EXPECT_TRUE(DecidesFor(car(1).gameObject)) << "the host has taken it from him";
    }
    if (auto as = room.As(1); true) Realtime().LeaveRoom();
    room.RunSeconds(5);
    const int late = room.ComeLate();
    expectSeenBy({2, late}, 0);
    drive(late);
    expectSeenBy({0, 2}, late);
    for (const int player : {0, 2, late})
        if (auto as = room.As(player); true) FindComponent<EraseMapButton>(true)->Click();
    room.RunSeconds(1);
    expectSeenBy({0, 2}, late);
}

TEST(RoomMaps, DoorsOpenForWhoeverWalksAgainstThem) {
    MapRoom room("Flatgrass", 2);
    const auto door = [&](int seenBy) -> LooseThing& {
        auto as = room.As(seenBy);
        for (auto* thing : FindComponents<LooseThing>())
            if (thing->Name().starts_with("Door") && thing->transform.Position().y < 3) return *thing;
        throw std::runtime_error("Flatgrass has no door");
    };
    const Vector3 way = door(0).transform.Forward();
    const Vector3 middle = door(0).GetComponentInChildren<Collider>()->GetBounds().center;
    for (const int player : {1, 0}) {  // the host walks back
        const Vector3 ahead = player == 1 ? way : -way;
        room.Go(player, middle.WithY(door(0).transform.Position().y + 0.1f) - ahead * 1.2f);
        if (auto as = room.As(player); true) {
            room.Own(player).LookAlong(Quaternion::LookRotation(ahead));
            Input().Press(Key::W);
        }
        room.RunSeconds(2);
        if (auto as = room.As(player); true) Input().Release(Key::W);
        EXPECT_GT(Vector3::Dot(room.Own(player).transform.Position() - middle, ahead), 0.5f) << player;
        room.RunSeconds(3);
        EXPECT_LT(Quaternion::Angle(door(0).transform.Rotation(), door(1).transform.Rotation()), 3) << player;
    }
}

// The ground of a meadow has no depth, and the places of these vehicles lie a little below it.
TEST(RoomMaps, VehiclesThatAFriendHasLeftOnAMeadowGiveWay) {
    MapRoom room("Flatgrass", 2);
    for (const GameObjectType type : {GameObjectType::VehicleHellicopter, GameObjectType::AirBoard}) {
        int view = 0;
        {
            auto as = room.As(0);
            GameObjectManager& registry = *GameObjectManager::Instance();
            const auto* shell = registry.SpawnNewObjectInRealtimeNetwork(type, {20, 0.1f, 20}, {}, false, false, "");
            view = ViewOf(shell->gameObject)->Id();
        }
        room.RunSeconds(4);
        auto as = room.As(1);
        const auto* thing = Realtime().FindView(view)->GetComponentInChildren<InteractableGravyObject>(true);
        ASSERT_TRUE(thing);
        EXPECT_TRUE(thing->GivesWay()) << NameOf(type);
    }
}

TEST(RoomMaps, NobodyHoldsACarByItsMirror) {
    MapRoom room("BigCity", 2);
    Transform& car = room.First<Trundor::CarController>(1, {-25, 0, 51}).transform;
    const Vector3 start = car.Position(), right = car.Right();
    room.Go(0, start + right * 2.5f + car.Rotation() * Vector3(0, 0.2f, 0.5f));
    if (auto as = room.As(1); true) ViewController::Instance()->ActivateCar(*car.GetComponent<IVehicle>());
    if (auto as = room.As(0); true) {
        room.Own(0).LookAlong(Quaternion::LookRotation(-right));
        Input().Press(Key::W);
    }
    room.RunSeconds(3);
    if (auto as = room.As(1); true) Input().Press(Key::W);
    room.RunSeconds(3);
    EXPECT_GT(Vector3::Distance(car.Position(), start), 10);
}

TEST(RoomMaps, AMusicBoxPlaysForAllWhoeverTurnsItsCrank) {
    MatchRoom room(2);
    std::vector<MusicBox*> boxes;
    for (const int player : {0, 1}) {
        auto as = room.As(player);
        GameObject& object = Instantiate(*Resources().Load<GameObject>("Prefabs/Props/MusicBox"), Vector3(0, 0, 9), {});
        ViewOf(object)->SetId(7000);
        boxes.push_back(object.GetComponent<MusicBox>());
    }
    {
        auto as = room.As(1);
        room.Own(1).MoveTo({0, 0.1f, 7.6f});
    }
    room.RunSeconds(0.5);
    {
        auto as = room.As(1);
        room[1].Tap("MusicBoxButton");
    }
    room.RunSeconds(1);
    for (const int player : {0, 1}) {
        auto as = room.As(player);
        EXPECT_TRUE(boxes[player]->_music->IsPlaying()) << player;
    }
    EXPECT_TRUE(room.RunUntil([&] { return boxes[0]->jack->LocalScale().y > 0.9f; }, 12));
}

TEST(RoomMaps, ACampFireThatIsPutOutIsOutForAllAndForWhoComesLate) {
    MatchRoom room(2);
    std::vector<FireVfx*> fires;
    const auto light = [&] {
        fires.push_back(Instantiate(*Resources().Load<GameObject>("Prefabs/World/CampFire"), Vector3(0, 0, 9), {})
                            .GetComponent<FireVfx>());
    };
    for (const int player : {0, 1}) {
        auto as = room.As(player);
        light();
    }
    room.RunSeconds(0.2);
    {
        auto as = room.As(1);
        fires[1]->PutOutFire();
        FlameCollisionNetworkSync::SendSplash({0, 0, 9});
    }
    room.RunSeconds(0.3);
    room.ComeLate(light);
    for (const FireVfx* fire : fires) EXPECT_TRUE(fire->IsOut());
}

TEST(RoomMaps, TheCatalogueSaysWhereTheConstructionKitStaysForNextTime) {
    for (const auto& [map, stays] : {std::pair("Flatgrass", true), {"SquidGame", false}}) {
        MapRoom room(map, 1);
        auto as = room.As(0);
        const auto says = [](const std::string& heading) {
            return std::ranges::count(FindComponents<Text>(true), heading, &Text::GetText);
        };
        EXPECT_EQ(says("Construction Kit: stays for next time"), stays) << map;
        EXPECT_EQ(says("Construction Kit"), !stays) << map;
    }
}

TEST(RoomMaps, DecideOnModeAndNumberOfPlayersOfSoccerAndRolePlay) {
    using Limits = MultiplayerRoomPlayerLimits;
    struct Case {
        GameMode mode;
        const char* map;
        GameMode becomes;
        int players;  // capacity that a room gets when 6 players were asked for
    };
    using enum GameMode;
    const Case cases[] = {
        {Soccer, "", Soccer, 10},
        {FreeMode, "", FreeMode, 6},
        {RolePlay, "SoccerPlay", Soccer, 10},
        {FreeMode, "soccerplay", FreeMode, 6},
        {KelvaryMod, "RP_City", RolePlay, 10},
        {KelvaryMod, "Rp_City", RolePlay, 10},
        {Shooter5x5, "SoccerPlay", Soccer, 10},
        {KelvaryMod, "Flatgrass", KelvaryMod, 6},
    };
    for (const Case& each : cases) {
        EXPECT_EQ(Limits::NormalizeMode(each.mode, each.map), each.becomes) << each.map;
        EXPECT_EQ(Limits::GetMaxUsersCount(each.mode, each.map, 6), each.players) << each.map;
    }
}

}  // namespace
}  // namespace game::TarnwickOnline
