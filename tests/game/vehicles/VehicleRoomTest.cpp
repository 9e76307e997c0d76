#include <cmath>

#include "catalogue/GameObjectManager.h"
#include "engine/input/Input.h"
#include "game/player/Avatar.h"
#include "game/vehicles/TestTrack.h"
#include "online/session/NetCore.h"
#include "online/session/RealtimeAssetBundleHandler.h"
#include "player/ViewController.h"
#include "support/TestRoom.h"
#include "vehicles/GameController.h"
#include "vehicles/VehicleRemoteTransformInterpolator.h"
#include "vehicles/ai/RaceAIControl.h"

#include <gtest/gtest.h>

namespace game {
namespace {

using Trundor::CarController;

// Three players on a large road, and a car that the first of them has spawned.
class CarRoom : public TestRoom {
public:
    explicit CarRoom(GameObjectType type = GameObjectType::WhiteCar) : TestRoom(3) {
        for (int player = 0; player < 3; ++player) {
            auto as = As(player);
            SetUpCollisionLayers();
            TarnwickOnline::NetCore::ChangeGameType(TarnwickOnline::NetCore::GameStatusType::Online);
            GameObject::Create("NetCore").AddComponent<TarnwickOnline::NetCore>();
            GameObject& ground = GameObject::Create("Ground");
            ground.GetTransform().SetPosition({0, -0.5f, 0});
            ground.AddComponent<BoxCollider>().SetSize({2000, 1, 2000});
            GameObject::Create("GameObjectManager").AddComponent<GameObjectManager>();
            GameObject::Create("View").AddComponent<ViewController>();
            GameObject::Create("Vehicles").AddComponent<Trundor::GameController>();
            GameObject& avatar = GameObject::CreateTemplate("Avatar");
            avatar.AddComponent<NetworkView>();
            avatar.AddComponent<NetPlayer>().Health = avatar.AddComponent<AvatarHealth>();
            Realtime().findTemplate = [&avatar](std::string_view name) {
                return name == "Avatar" ? &avatar : Resources().Load<GameObject>("Network/" + std::string(name));
            };
        }
        Join();
        for (int player = 0; player < 3; ++player) {
            auto as = As(player);
            Realtime().Instantiate("Avatar", {5, 0, float(player)}, {});
        }
        auto as = As(0);
        auto* shell =
            GameObjectManager::Instance()->SpawnNewObjectInRealtimeNetwork(type, {0, 0.2f, 0}, {}, false, false, "");
        view = ViewOf(shell->gameObject)->Id();
        RunSeconds(1.5);
    }
    CarController& Car(int player) {
        auto as = As(player);
        return *Realtime().FindView(view)->GetComponentInChildren<CarController>();
    }
    Vector3 Place(int player) {
        auto as = As(player);
        return Car(player).transform.Position();
    }
    void GetIn(int player) {
        auto as = As(player);
        ViewController::Instance()->ActivateCar(&Car(player), nullptr);
        RunSeconds(0.4);
    }
    void Hold(int player, Key key, bool down) {
        auto as = As(player);
        down ? Input().Press(key) : Input().Release(key);
    }

    int view = 0;
};

TEST(VehicleRoom, OneDrivesTwoRideAlongAndAnotherDrivesOn) {
    CarRoom room;
    for (const int player : {1, 0, 2}) room.GetIn(player);
    for (int player = 0; player < 3; ++player) {
        auto as = room.As(player);
        EXPECT_EQ(room.Car(player).IsSimulatedHere(), player == 1);
        EXPECT_EQ(std::ranges::count_if(room.Car(player).Seats->_seats, [](auto& seat) { return seat.PlayerId >= 0; }),
                  3);
    }

    room.Hold(1, Key::W, true);
    room.RunSeconds(2);
    room.Hold(1, Key::D, true);
    std::array<Vector3, 3> before{room.Place(0), room.Place(1), room.Place(2)}, step{};
    float farthest = 0, roughest = 0;
    for (int i = 0; i < 180; ++i) {
        room.Step();
        for (const int player : {0, 2}) {
            const Vector3 place = room.Place(player), moved = place - std::exchange(before[player], place);
            if (i > 0) roughest = std::max(roughest, (moved - step[player]).Length());
            step[player] = moved;
            farthest = std::max(farthest, Vector3::Distance(place, room.Place(1)));
        }
    }
    EXPECT_GT(room.Place(1).Length(), 20);
    EXPECT_LT(farthest, 1) << "they see it elsewhere";
    EXPECT_LT(roughest, 0.06f) << "it jerks";

    // The driver goes home in full drive.
    {
        auto as = room.As(1);
        Realtime().LeaveRoom();
    }
    room.RunSeconds(2);
    for (const int player : {0, 2}) {
        auto as = room.As(player);
        EXPECT_EQ(room.Car(player).Seats->_seats.front().PlayerId, -1);
    }
    {
        auto as = room.As(2);
        ViewController::Instance()->ActivateCharacter(false);
    }
    room.RunSeconds(0.5);
    room.GetIn(2);
    EXPECT_TRUE(room.Car(2).IsSimulatedHere());
    const Vector3 start = room.Place(2);
    room.Hold(2, Key::W, true);
    room.RunSeconds(3);
    EXPECT_GT(Vector3::Distance(start, room.Place(2)), 6);
    EXPECT_LT(Vector3::Distance(room.Place(0), room.Place(2)), 1);
}

TEST(VehicleRoom, OnlyWhoMovesACarSaysWhereItIs) {
    CarRoom room;
    const Vector3 place = room.Place(0);
    const auto tell = [&](int player, const ValueList& values) {
        {
            auto as = room.As(player);
            Realtime().RaiseEvent(VehicleRemoteTransformInterpolator::VehicleSnapshotEventCode, values);
        }
        room.Settle();
        for (int each = 0; each < 3; ++each) EXPECT_LT(Vector3::Distance(room.Place(each), place), 0.1f) << each;
    };
    const auto snapshot = [&](Vector3 to) {
        auto as = room.As(0);
        return ValueList{int32_t(room.view), Realtime().ServerTime(), to, Quaternion(), Vector3::One, Vector3(),
                         Vector3()};
    };
    tell(2, snapshot({30, 0, 0}));
    // Also not its driver, with what is no place.
    tell(0, snapshot({NAN, 0, 0}));
    ValueList damaged = snapshot({30, 0, 0});
    damaged[3] = "text";
    tell(0, damaged);
    tell(0, {int32_t(room.view)});
}

// What stands in the map belongs to the room: its host drives it for all, and the next host drives on.
TEST(VehicleRoom, TheDriversOfAMapGoOnWithoutTheHost) {
    CarRoom room;
    Ref<Trundor::RaceAIControl> drivers[3];
    for (int player = 0; player < 3; ++player) {
        auto as = room.As(player);
        auto& path = GameObject::Create("Path").AddComponent<Trundor::AIPath>([](Trundor::AIPath& made) {
            for (const Vector3 place : {Vector3(50, 0, 0), {50, 0, 60}, {110, 0, 60}, {110, 0, 0}}) {
                Transform& mark = GameObject::Create("Point", &made.transform).GetTransform();
                mark.SetPosition(place);
                made.Waypoints.push_back({Ref<Transform>(mark), 0, 0, 8});
            }
            made.AIConfigAsset = std::make_shared<Trundor::GameBalance::BaseAIConfigAsset>();
        });
        const auto* original =
            Resources().Load<GameObject>(TemplatePath(ChapterType::Vehicles, GameObjectType::WhiteCar));
        const Pose pose{{50, 0.1f, 5}, {}};
        drivers[player] = Instantiate(*original, nullptr, &pose, [&](GameObject& car) {
                              car.AddComponent<NetworkView>().SetId(7000);
                              car.AddComponent<Trundor::RaceAIControl>().AIPath = path;
                          }).GetComponent<Trundor::RaceAIControl>();
    }
    const auto place = [&](int player) { return drivers[player]->transform.Position(); };
    room.RunSeconds(8);
    EXPECT_GT(drivers[0]->ProgressDistance, 30);
    for (int i = 0; i < 120; ++i) {
        room.Step();
        ASSERT_LT(Vector3::Distance(place(0), place(1)), 0.6f);
        ASSERT_LT(Vector3::Distance(place(0), place(2)), 0.6f);
    }
    {
        auto as = room.As(0);
        Realtime().LeaveRoom();
    }
    room.RunSeconds(1);
    const float before = drivers[1]->ProgressDistance;
    room.RunSeconds(8);
    EXPECT_GT(drivers[1]->ProgressDistance, before + 30);
    EXPECT_LT(Vector3::Distance(place(1), place(2)), 0.6f);
}

TEST(VehicleRoom, TheOthersSeeWhereATankAims) {
    CarRoom room(GameObjectType::T72);
    const auto turret = [&](int player) -> Transform& { return *room.Car(player).transform.Find("Turret"); };
    {
        auto as = room.As(0);
        turret(0).SetLocalEulerAngles({0, 70, 0});
    }
    room.RunSeconds(1);
    for (const int player : {1, 2}) {
        auto as = room.As(player);
        EXPECT_LT(Quaternion::Angle(turret(player).Rotation(), turret(0).Rotation()), 1.5f) << player;
    }
}

}  // namespace
}  // namespace game
