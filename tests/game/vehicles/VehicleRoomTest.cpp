#include <cmath>
#include <unordered_set>

#include "actors/CombatActorBase.h"
#include "catalogue/GameObjectManager.h"
#include "catalogue/InteractableGravyObject.h"
#include "core/Authority.h"
#include "core/CustomGameplayTools.h"
#include "core/Hit.h"
#include "economy/skins/LoadCharacterSkin.h"
#include "engine/anim/Animator.h"
#include "engine/audio/AudioSource.h"
#include "engine/input/Input.h"
#include "engine/math/MathHelpers.h"
#include "engine/render/MeshRenderer.h"
#include "game/online/BuildersRoom.h"
#include "game/online/OnlineWorld.h"
#include "game/online/vehicles/TankRoom.h"
#include "game/player/Avatar.h"
#include "game/vehicles/TestTrack.h"
#include "online/lobby/GameMode.h"
#include "online/session/NetCore.h"
#include "online/session/RealtimeAssetBundleHandler.h"
#include "online/session/bl_NamePlateDrawer.h"
#include "player/SlowMoButton.h"
#include "player/UserInputManager.h"
#include "player/ViewController.h"
#include "support/TestRoom.h"
#include "vehicles/FlyGameController.h"
#include "vehicles/GameController.h"
#include "vehicles/Horse.h"
#include "vehicles/TrailerController.h"
#include "vehicles/VehiclePassengerActivator.h"
#include "vehicles/VehicleRemoteTransformInterpolator.h"
#include "vehicles/ai/RaceAIControl.h"
#include "vehicles/craft/FlyController.h"
#include "vehicles/damage/DetachableObject.h"
#include "vehicles/damage/VehicleDamageController.h"
#include "vehicles/effects/CarLighting.h"
#include "vehicles/kit/Wheel.h"
#include "vehicles/tank/GunsController.h"
#include "vehicles/tank/TanksController.h"
#include "world/CarKamikadze.h"
#include "world/LooseThing.h"

#include <gtest/gtest.h>

namespace game {
namespace {

using Trundor::CarController;

// Three players on a large road, and a car that the first of them has spawned.
class CarRoom : public TestRoom {
public:
    explicit CarRoom(GameObjectType type = GameObjectType::WhiteCar, room_server::Settings settings = {})
        : TestRoom(3, settings) {
        for (int player = 0; player < 3; ++player) Furnish(player);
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
    void Furnish(int player) {
        auto as = As(player);
        PlayOnline(2000);
        GameObject::Create("GameObjectManager").AddComponent<GameObjectManager>();
        GameObject::Create("View").AddComponent<ViewController>();
        GameObject::Create("Vehicles").AddComponent<Trundor::GameController>();
        GameObject::Create("Input").AddComponent<UserInputManager>();
        GameObject::Create("Flight").AddComponent<FlyGameController>();
        GameObject& avatar = GameObject::CreateTemplate("Avatar");
        avatar.AddComponent<NetworkView>();
        avatar.AddComponent<NetPlayer>().Health = avatar.AddComponent<AvatarHealth>();
        Realtime().findTemplate = [&avatar](std::string_view name) {
            return name == "Avatar" ? &avatar : Resources().Load<GameObject>("Network/" + std::string(name));
        };
    }
    int ComeLate() {
        const int late = AddPlayer();
        Furnish(late);
        Join();
        RunSeconds(1.5);
        return late;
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
        ViewController::Instance()->ActivateCar(Car(player));
        RunSeconds(0.4);
    }
    FlyController& Craft(int player) {
        auto as = As(player);
        return *Realtime().FindView(view)->GetComponentInChildren<FlyController>();
    }
    // How the others see a moving vehicle: its largest distance in metres from where it is, and the largest change of
    // its step from one frame to the next.
    struct Sight {
        float apart = 0, jerk = 0;
    };
    template <class Place> Sight Watch(int driver, double seconds, Place place) {
        Sight sight;
        std::array<Vector3, 3> before{place(0), place(1), place(2)}, step{};
        for (int i = 0; i < seconds * 60; ++i) {
            Step();
            for (int player = 0; player < 3; ++player) {
                if (player == driver) continue;
                const Vector3 now = place(player), moved = now - std::exchange(before[player], now);
                if (i > 0) sight.jerk = std::max(sight.jerk, (moved - step[player]).Length());
                step[player] = moved;
                sight.apart = std::max(sight.apart, Vector3::Distance(now, place(driver)));
            }
        }
        return sight;
    }
    void Hold(int player, Key key, bool down) {
        auto as = As(player);
        down ? Input().Press(key) : Input().Release(key);
    }

    int view = 0;
};

// Forty cars that tumble about have more to tell than the server accepts. No player is dropped for it, and in the end
// all see the cars in the same places.
TEST(VehicleRoom, WhoseCarsTumbleAboutStaysInTheRoom) {
    room_server::Settings settings;
    settings.limits.bytesPerSecond = 24 << 10;
    CarRoom room(GameObjectType::WhiteCar, settings);
    std::vector<int> cars;
    {
        auto as = room.As(1);
        for (int i = 0; i < 40; ++i) {
            auto* shell = GameObjectManager::Instance()->SpawnNewObjectInRealtimeNetwork(
                GameObjectType::WhiteCar, {float(i % 8) * 5 - 20, 1, float(i / 8) * 8 + 20}, {}, false, false, "");
            cars.push_back(ViewOf(shell->gameObject)->Id());
            room.Step();
        }
    }
    const auto bodyOf = [](int car) { return Realtime().FindView(car)->GetComponentInChildren<CarController>()->RB; };
    room.RunSeconds(2);
    for (int second = 0; second < 14; ++second) {
        {
            auto as = room.As(1);
            for (const int car : cars) bodyOf(car)->SetVelocity({0, 4, second % 2 ? 3.0f : -3.0f});
        }
        room.RunSeconds(1);
    }
    room.RunSeconds(10);
    for (int player = 0; player < 3; ++player) {
        auto as = room.As(player);
        ASSERT_TRUE(Realtime().InRoom()) << player;
    }
    for (const int car : cars) {
        const auto place = [&](int player) {
            auto as = room.As(player);
            return bodyOf(car)->transform.Position();
        };
        EXPECT_LT(Vector3::Distance(place(0), place(1)), 0.1f);
    }
}

// A player who drives from afar stands where he was, for all players, and with the skin that he wears.
TEST(VehicleRoom, AllSeeWhoDrivesACarFromAfar) {
    CarRoom room(GameObjectType::CarKamikadze);
    {
        auto as = room.As(1);
        SavedSkinsPreset::Choose({{SkinsSelectionConfig::SkinCategoryTypes::Skins, 5}});
    }
    room.GetIn(1);
    const auto figure = [&](int player) { return room.Car(player).GetComponent<CarKamikadze>()->cameraManModel; };
    for (int player = 0; player < 3; ++player) {
        auto as = room.As(player);
        ASSERT_TRUE(figure(player)->ActiveInHierarchy()) << player;
        EXPECT_LT(Vector3::Distance(figure(player)->GetTransform().Position(), {5, 0, 1}), 0.5f) << player;
        EXPECT_EQ(figure(player)->GetComponent<SkinManagement::LoadCharacterSkin>()->SelectedSkin(), 5) << player;
    }
    {
        auto as = room.As(1);
        ViewController::Instance()->ActivateCharacter(false);
    }
    room.RunSeconds(0.5);
    for (int player = 0; player < 3; ++player) EXPECT_FALSE(figure(player)->ActiveInHierarchy()) << player;
}

TEST(VehicleRoom, NobodyTakesOrLeavesASeatForAnother) {
    CarRoom room;
    room.GetIn(1);
    const auto drivers = [&](int player) {
        auto as = room.As(player);
        std::vector<int> numbers;
        for (const auto& seat : room.Car(player).Seats->_seats)
            if (seat.PlayerId >= 0) numbers.push_back(seat.ActorNr);
        return numbers;
    };
    ASSERT_EQ(drivers(0), std::vector{2});
    const int driver = room.Car(0).Seats->_seats.front().PlayerId;
    {
        auto as = room.As(2);
        auto* seats = room.Car(2).Seats.Get();
        CustomGameplayTools::InvokeActionForAllGameTypes("LeaveSeat", seats, {driver}, Target::Others);
        CustomGameplayTools::InvokeActionForAllGameTypes("LeaveSeatByActorNr", seats, {2}, Target::Others);
        Realtime().FindView(room.view)->TakeOwnership();  // nor can the stranger take control of the car
        CustomGameplayTools::InvokeActionForAllGameTypes("TakeSeat", seats, {7, -1, 1}, Target::Others);
    }
    {
        auto as = room.As(0);  // not even the host can put the driver out
        CustomGameplayTools::InvokeActionForAllGameTypes("LeaveSeatByActorNr", room.Car(0).Seats.Get(), {2});
    }
    room.Settle();
    for (int player : {0, 1}) EXPECT_EQ(drivers(player), std::vector{2}) << player;
    EXPECT_EQ(room.Client(0).FindView(room.view)->Owner(), 2);

    // The driver can't put out a passenger either.
    room.GetIn(2);
    {
        auto as = room.As(1);
        auto* seats = room.Car(1).Seats.Get();
        CustomGameplayTools::InvokeActionForAllGameTypes("LeaveSeat", seats, {seats->_seats[1].PlayerId}, Target::All);
    }
    room.Settle();
    for (int player = 0; player < 3; ++player) EXPECT_EQ(drivers(player), (std::vector{2, 3})) << player;
    {
        auto as = room.As(2);
        ViewController::Instance()->ActivateCharacter(false);
    }
    room.Settle();

    // Once the driver is out, any player can take control of the car.
    {
        auto as = room.As(1);
        ViewController::Instance()->ActivateCharacter(false);
        room.RunSeconds(0.4);
    }
    {
        auto as = room.As(2);
        Realtime().FindView(room.view)->TakeOwnership();
    }
    room.Settle();
    EXPECT_EQ(room.Client(0).FindView(room.view)->Owner(), 3);
}

// A stranger may claim as often as he likes that somebody drives or that nobody does: for all others the driver drives
// on.
TEST(VehicleRoom, FriendsCannotGrabMountsThatAreRidden) {
    for (const auto type : {GameObjectType::TitanSpeakerMan, GameObjectType::TornadoVehicle}) {
        TankRoom room(2);
        const int mount = room.PutType(0, type, {1.5f, 0.3f, 12});
        const auto friendGrabsIt = [&] {
            room.LookAt(1, room.PlaceOf(1, mount) + Vector3::Up * 2);
            room.BuildersRoom::Hold(1, true);
            const bool holds = bool(room.Gun(1).interactableGravyObject);
            room.BuildersRoom::Hold(1, false);
            return holds;
        };
        room.GetIn(0, mount);
        ASSERT_TRUE(room.Sits(0));
        EXPECT_FALSE(friendGrabsIt()) << NameOf(type);
        room.GetOut(0);
        EXPECT_TRUE(friendGrabsIt()) << NameOf(type);
    }
}

TEST(VehicleRoom, AStrangersWordTakesNobodysControls) {
    for (const auto type : {GameObjectType::WhiteCar, GameObjectType::T72, GameObjectType::VehicleHellicopter}) {
        SCOPED_TRACE(NameOf(type));
        CarRoom room(type);
        const auto vehicle = [&](int player) -> IVehicle& {
            auto as = room.As(player);
            return *Realtime().FindView(room.view)->GetComponentInChildren<IVehicle>();
        };
        const auto say = [&](int player, bool inside) {
            auto as = room.As(player);
            CustomGameplayTools::InvokeActionForAllGameTypes("SetPlayerIn", dynamic_cast<Component*>(&vehicle(player)),
                                                             {inside}, Target::Others.LatestOnly());
        };
        say(2, true);
        {
            auto as = room.As(2);
            auto& seats = *Realtime().FindView(room.view)->GetComponentInChildren<TarnwickOnline::VehicleSeats>();
            CustomGameplayTools::InvokeActionForAllGameTypes("TakeSeat", &seats, {-1, 0, Realtime().Me().Number()});
        }
        room.Settle();
        EXPECT_FALSE(vehicle(0).playerIn) << "nobody sits in it";
        const GameObject* driver = vehicle(0).Seats->_seats.front().View.Get();
        EXPECT_FALSE(driver && driver->ActiveSelf()) << "nobody is seen in it";
        {
            auto as = room.As(1);
            ViewController::Instance()->ActivateCar(vehicle(1));
        }
        room.RunSeconds(1);
        say(2, false);
        room.Settle();
        for (const int player : {0, 1, room.ComeLate()}) EXPECT_TRUE(vehicle(player).playerIn) << player;
    }
}

// A player who sits down in one vehicle loses his seat in the other.
TEST(VehicleRoom, NobodyKeepsAllSeatsOfTheRoom) {
    CarRoom room;
    int other = 0;
    {
        auto as = room.As(0);
        auto* shell = GameObjectManager::Instance()->SpawnNewObjectInRealtimeNetwork(
            GameObjectType::Buggy, {12, 0.2f, 0}, {}, false, false, "");
        other = ViewOf(shell->gameObject)->Id();
    }
    room.RunSeconds(1);
    const auto seats = [&](int player, int view) {
        auto as = room.As(player);
        return Realtime().FindView(view)->GetComponentInChildren<TarnwickOnline::VehicleSeats>();
    };
    for (const int view : {room.view, other}) {
        auto as = room.As(2);
        CustomGameplayTools::InvokeActionForAllGameTypes(
            "TakeSeat", seats(2, view), {NetPlayer::Instance()->ViewId(), -1, 3}, Target::All.Buffered().ViaServer());
    }
    room.Settle();
    for (int player = 0; player < 3; ++player) {
        EXPECT_FALSE(seats(player, room.view)->IsAnyPlayerOnSeat()) << player;
        EXPECT_TRUE(seats(player, other)->SeatOf(3)) << player;
    }
}

// One of the players has a slow line. The host's own request must not count before the server has put all requests in
// order.
TEST(VehicleRoom, WhoeverGetsInAtTheSameMomentHasASeatOfHisOwnOrStaysOutside) {
    for (const auto& [type, places] :
         {std::pair(GameObjectType::WhiteCar, 3), {GameObjectType::T72, 1}, {GameObjectType::VehicleHellicopter, 2}}) {
        SCOPED_TRACE(NameOf(type));
        CarRoom room(type);
        room.SetLine(1, 0.15);
        const auto vehicle = [&](int player) -> IVehicle& {
            auto as = room.As(player);
            return *Realtime().FindView(room.view)->GetComponentInChildren<IVehicle>();
        };
        for (int player = 0; player < 3; ++player) {
            auto as = room.As(player);
            ViewController::Instance()->ActivateCar(vehicle(player));
            ViewController::Instance()->ActivateCar(vehicle(player));  // a double click
        }
        room.RunSeconds(1);
        const auto numbers = [&](int player) {
            std::vector<int> sits;
            for (const auto& seat : vehicle(player).Seats->_seats) sits.push_back(seat.ActorNr);
            return sits;
        };
        const auto all = numbers(0);
        EXPECT_EQ(std::ranges::count_if(all, [](int number) { return number > 0; }), places);
        for (int player = 0; player < 3; ++player) {
            auto as = room.As(player);
            EXPECT_EQ(numbers(player), all) << player;
            const auto* view = ViewController::Instance();
            EXPECT_EQ(view->IsLocalVehicleViewActive(), std::ranges::count(all, player + 1) == 1) << player;
            EXPECT_EQ(vehicle(player).Active, all.front() == player + 1) << player;
            EXPECT_EQ(DecidesFor(dynamic_cast<Component&>(vehicle(player)).gameObject), vehicle(player).Active);
            EXPECT_TRUE(vehicle(player).playerIn);
        }
    }
}

TEST(VehicleRoom, DeathAndLeavingEndAllControls) {
    for (const auto type : {GameObjectType::WhiteCar, GameObjectType::T72, GameObjectType::VehicleHellicopter})
        for (const bool dies : {true, false}) {
            SCOPED_TRACE(std::string(NameOf(type)) + (dies ? ", he dies" : ", he drops out"));
            CarRoom room(type);
            const auto vehicle = [&](int player) -> IVehicle& {
                auto as = room.As(player);
                return *Realtime().FindView(room.view)->GetComponentInChildren<IVehicle>();
            };
            {
                auto as = room.As(1);
                ViewController::Instance()->ActivateCar(vehicle(1));
            }
            room.RunSeconds(2);
            room.Hold(1, Key::W, true);
            room.RunSeconds(1.5);
            {
                auto as = room.As(1);
                ASSERT_TRUE(vehicle(1).Active);
                if (dies)
                    ViewOf(NetPlayer::Instance()->gameObject)->Call("Lose", Target::All, 100);
                else
                    Realtime().LeaveRoom();
            }
            const auto place = [&](int player) { return vehicle(player).TargetTransform().Position(); };
            const auto moved = [&] {
                const Vector3 before = place(0);
                room.RunSeconds(1);
                return Vector3::Distance(place(0), before);
            };
            const float height = place(0).y, atFirst = moved();
            room.RunSeconds(5);
            for (const int player : {0, 2}) {
                EXPECT_FALSE(vehicle(player).playerIn) << player;
                EXPECT_TRUE(vehicle(player).HasRoom());
            }
            if (dies || type == GameObjectType::VehicleHellicopter) {
                EXPECT_LT(place(0).y, std::max(height - 1, 0.5f)) << "nobody holds it up";
            }  // 0.5 metres, as it may have landed on its back
            const float left = type == GameObjectType::VehicleHellicopter ? 0.95f : 0.3f;
            EXPECT_LT(moved(), std::max(atFirst * left, 0.3f)) << "it rolls out";
            EXPECT_LT(Vector3::Distance(place(0), place(2)), 0.8f);
            if (!dies) continue;
            auto as = room.As(1);
            EXPECT_FALSE(ViewController::Instance()->IsLocalVehicleViewActive());
            EXPECT_FALSE(vehicle(1).Active);
        }
}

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
    const CarRoom::Sight sight = room.Watch(1, 3, [&](int player) { return room.Place(player); });
    EXPECT_GT(room.Place(1).Length(), 20);
    EXPECT_LT(sight.apart, 1) << "they see it elsewhere";
    EXPECT_LT(sight.jerk, 0.06f) << "it jerks";

    // The driver leaves the room at full speed.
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
    // The device that controls the car can't send broken places either.
    tell(0, snapshot({NAN, 0, 0}));
    ValueList damaged = snapshot({30, 0, 0});
    damaged[3] = "text";
    tell(0, damaged);
    tell(0, {int32_t(room.view)});
}

// Vehicles that stand in the map belong to the room: its host drives them for all, and the next host drives on.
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

// The crates belong to the map, and the host's device controls them until a player runs into them.
TEST(VehicleRoom, AGuestDrivesThroughWhatStandsInHisWay) {
    CarRoom room;
    std::vector<Ref<Transform>> crates[3];
    for (int player = 0; player < 3; ++player) {
        auto as = room.As(player);
        for (const Vector3 place : {Vector3(0, 0.5f, 16), {0.1f, 0.5f, 17.05f}, {0, 1.5f, 16.5f}}) {
            GameObject& crate = GameObject::Create("Crate");
            crate.SetLayer(Layer::GravyGunObject);
            crate.GetTransform().SetPosition(place);
            crate.AddComponent<BoxCollider>();
            crate.AddComponent<Body>().SetMass(15);
            crate.AddComponent<InteractableGravyObject>();
            crates[player].emplace_back(crate.GetTransform());
        }
        LooseThing::ShareAll(GetScenes().Active());
    }
    room.RunSeconds(1);
    room.GetIn(1);
    room.Hold(1, Key::W, true);
    const auto* car = room.Car(1).GetComponent<Body>();
    ASSERT_TRUE(room.RunUntil([&] { return room.Place(1).z > 10; }));
    const float fast = car->Velocity().z;
    while (room.Place(1).z < 20) {
        room.Step();
        ASSERT_GT(car->Velocity().z, 0.8f * fast) << "they are a wall";
    }
    room.Hold(1, Key::W, false);
    room.RunSeconds(12);
    for (size_t i = 0; i < crates[0].size(); ++i) {
        EXPECT_GT(Vector3::Distance(crates[0][i]->Position(), {0, 1, 16.5f}), 1.5f) << i;
        for (const int player : {1, 2})
            EXPECT_LT(Vector3::Distance(crates[0][i]->Position(), crates[player][i]->Position()), 0.1f) << i;
    }
}

// Whether one crash moves the car much depends on the moment at which the driver's device takes it over, so several
// crashes count together.
TEST(VehicleRoom, WhoDrivesIntoAFriendsCarPushesItAway) {
    CarRoom room;
    int parked = 0;
    {
        auto as = room.As(2);
        auto* car = GameObjectManager::Instance()->SpawnNewObjectInRealtimeNetwork(GameObjectType::WhiteCar,
                                                                                   {0, 0.2f, 25}, {}, false, false, "");
        parked = ViewOf(car->gameObject)->Id();
    }
    room.RunSeconds(1.5);
    room.GetIn(1);
    room.Hold(1, Key::W, true);
    room.RunSeconds(6);
    room.Hold(1, Key::W, false);
    room.RunSeconds(4);
    for (int player = 0; player < 3; ++player) {
        auto as = room.As(player);
        const auto* car = Realtime().FindView(parked)->GetComponentInChildren<CarController>();
        EXPECT_GT(car->transform.Position().z, 27) << player;
    }
}

TEST(VehicleRoom, WhatFriendsHavePlacedIsKnockedAside) {
    using enum GameObjectType;
    for (const auto& [vehicle, type] :
         {std::pair(WhiteCar, Chair), {WhiteCar, Fridge}, {WhiteCar, Bike}, {CarTruck, CameraMan}}) {
        CarRoom room(vehicle);
        {
            auto as = room.As(2);
            GameObjectManager::Instance()->SpawnNewObjectInRealtimeNetwork(type, {0, 0.1f, 12}, {}, false, false, "");
        }
        room.RunSeconds(1.5);
        room.GetIn(1);
        room.Hold(1, Key::W, true);
        room.RunSeconds(4);
        EXPECT_GT(room.Place(1).z, 20) << NameOf(type);
    }
}

TEST(VehicleRoom, AFriendsMotorbikeStopsNoCarAlsoOnASlowLine) {
    CarRoom room;
    room.SetLine(1, 0.1);
    {
        auto as = room.As(2);
        GameObjectManager::Instance()->SpawnNewObjectInRealtimeNetwork(GameObjectType::Bike, {0, 0.1f, 25}, {}, false,
                                                                       false, "");
    }
    room.RunSeconds(1.5);
    room.GetIn(1);
    room.Hold(1, Key::W, true);
    ASSERT_TRUE(room.RunUntil([&] { return room.Place(1).z > 18; }));
    const auto* car = room.Car(1).GetComponent<Body>();
    const float fast = car->Velocity().z;
    while (room.Place(1).z < 30) {
        room.Step();
        ASSERT_GT(car->Velocity().z, fast / 2);
    }
}

TEST(VehicleRoom, AFriendsFighterWhoIsRunOverIsThrownForBoth) {
    BuildersRoom room(2);
    for (const int player : {0, 1}) room.SetLine(player, 0.04);
    const int car = room.Place(0, GameObjectType::WhiteCar, {-1, 0, 8});
    const int fighter = room.Place(1, GameObjectType::CameraMan, {-5, 0, 8});
    {
        auto as = room.As(1);
        CustomGameplayTools::InvokeActionForAllGameTypes(&CombatActorBase::Activate,
                                                         room.Thing(1, fighter)->combatActor.Get());
    }
    room.RunSeconds(0.5);
    {
        auto as = room.As(0);
        InteractableGravyObject& driven = *room.Thing(0, car);
        ViewController::Instance()->ActivateCar(*driven.GetComponent<IVehicle>());
        room.RunSeconds(1);
        driven.transform.SetPose({-5, driven.transform.Position().y, -4}, Quaternion::Identity);
        driven.rb->SetVelocity({0, 0, 9});
    }
    room.RunSeconds(5);
    for (const int player : {0, 1}) {
        const Vector3 place = room.PlaceOf(player, fighter);
        EXPECT_GT(place.z, 10) << player;
        EXPECT_LT(place.y, 0.5f) << "he lies on the car, as seen by " << player;
    }
}

TEST(VehicleRoom, ACraftKnocksAsideWhatFriendsHavePlaced) {
    CarRoom room(GameObjectType::Quadcopter);
    {
        auto as = room.As(2);
        for (int i = 0; i < 8; ++i)
            GameObjectManager::Instance()->SpawnNewObjectInRealtimeNetwork(
                GameObjectType::Fridge, {i % 2 * 1.3f - 0.6f, 0.1f, 18 + i / 2 * 1.5f}, {}, false, false, "");
    }
    room.RunSeconds(1.5);
    {
        auto as = room.As(1);
        ViewController::Instance()->ActivateCar(room.Craft(1));
    }
    room.RunSeconds(2);  // until it has lifted off
    {
        auto as = room.As(1);
        room.Craft(1).transform.SetPosition({0, 0.35f, 0});
    }
    room.Hold(1, Key::W, true);
    room.RunSeconds(3);
    auto as = room.As(2);
    for (const auto* thing : FindComponents<InteractableGravyObject>())
        EXPECT_GT(thing->transform.Position().z, 30) << thing->Name();
}

TEST(VehicleRoom, WhatAFriendHasPlacedIsNoRamp) {
    CarRoom room;
    {
        auto as = room.As(2);
        GameObjectManager::Instance()->SpawnNewObjectInRealtimeNetwork(GameObjectType::Nightstand, {0.6f, 0.1f, 14}, {},
                                                                       false, false, "");
    }
    room.RunSeconds(1.5);
    room.GetIn(1);
    room.Hold(1, Key::W, true);
    float highest = 0;
    for (int i = 0; i < 240; ++i) {
        room.Step();
        highest = std::max(highest, room.Place(1).y);
    }
    EXPECT_LT(highest, 0.4f);
}

// The rows behind the first one don't hold it.
TEST(VehicleRoom, ACarPloughsThroughAFriendsTables) {
    CarRoom room;
    for (int i = 0; i < 24; ++i) {
        auto as = room.As(2);
        GameObjectManager::Instance()->SpawnNewObjectInRealtimeNetwork(
            GameObjectType::Table, {float(i % 6) * 0.9f - 2.2f, 0.1f, 14 + float(i / 6) * 0.9f}, {}, false, false, "");
    }
    room.RunSeconds(3);
    room.GetIn(1);
    room.Hold(1, Key::W, true);
    room.RunSeconds(7);
    EXPECT_GT(room.Place(1).z, 30);
}

// In the city, players may carry away whatever their device controls.
TEST(VehicleRoom, WhoParksBesideAFriendsChairsInTheCityTakesOnlyThoseThatHeTouches) {
    CarRoom room;
    std::vector<int> chairs;
    for (int i = 0; i < 36; ++i) {
        auto as = room.As(2);
        const Vector3 place(float(i % 6) * 0.55f - 1.4f, 0.1f, 2.25f + float(i / 6) * 0.55f);
        chairs.push_back(
            ViewOf(GameObjectManager::Instance()
                       ->SpawnNewObjectInRealtimeNetwork(GameObjectType::Chair, place, {}, false, false, "")
                       ->gameObject)
                ->Id());
    }
    room.RunSeconds(3);
    {
        auto as = room.As(1);
        TarnwickOnline::NetCore::LastSelectedRoom().Mode = GameMode::RolePlay;
    }
    room.GetIn(1);
    room.RunSeconds(2);
    auto as = room.As(1);
    EXPECT_LT(std::ranges::count_if(chairs, [](int chair) { return Realtime().FindView(chair)->IsMine(); }), 10);
}

TEST(VehicleRoom, WhatStandsOnThePavementBesideAFriendAtTheWheelIsKnockedAsideToo) {
    CarRoom room;
    for (const int player : {0, 1, 2}) {
        auto as = room.As(player);
        GameObject& pavement = GameObject::Create("Pavement");
        pavement.GetTransform().SetPosition({0, 0.15f, 12});
        pavement.AddComponent<BoxCollider>([](BoxCollider& box) { box.SetSize({1.2f, 0.3f, 1.2f}); });
    }
    {
        auto as = room.As(2);
        const auto put = [](GameObjectType type, Vector3 place) {
            return GameObjectManager::Instance()->SpawnNewObjectInRealtimeNetwork(type, place, {}, false, false, "");
        };
        put(GameObjectType::Fridge, {0, 0.4f, 12});
        const auto* waiting = put(GameObjectType::WhiteCar, {2.5f, 0.2f, 12});
        room.RunSeconds(1.5);
        ViewController::Instance()->ActivateCar(*waiting->GetComponentInChildren<CarController>());
    }
    room.GetIn(1);
    room.Hold(1, Key::W, true);
    room.RunSeconds(4);
    EXPECT_GT(room.Place(1).z, 20);
}

// A friend's car on a truck doesn't hold it back: on the driver's device it can't be moved, and he drives off under it.
TEST(VehicleRoom, TheDriverOfATruckGetsAwayWithAFriendsCarOnIt) {
    for (const GameObjectType load : {GameObjectType::WhiteCar, GameObjectType::Buggy})
        for (const float place : {-1.9f, -1.6f, -1.3f, -1.0f}) {
            CarRoom room(GameObjectType::CarTruck);
            {
                auto as = room.As(2);
                GameObjectManager::Instance()->SpawnNewObjectInRealtimeNetwork(load, {0, 2.2f, place}, {}, false, false,
                                                                               "");
            }
            room.RunSeconds(3);
            room.GetIn(1);
            room.Hold(1, Key::W, true);
            room.RunSeconds(4);
            EXPECT_GT(room.Place(1).z, 6) << NameOf(load) << " at " << place;
        }
}

// A friend's load doesn't hold the truck back either. A pig would stand on it like a post.
struct Load {
    GameObjectType truck, type;
    float back;  // metres behind the middle of the truck
};

TEST(VehicleRoom, WhatAFriendHasLoadedOntoATruckGoesAlong) {
    using enum GameObjectType;
    for (const auto& [truck, type, back] :
         {Load{CarTruck, Table, 1.5f}, {CarTruck, Chair, 1.5f}, {PlatformTrack2, ZoochosisPig, 1}}) {
        SCOPED_TRACE(NameOf(type));
        CarRoom room(truck);
        int load;
        {
            auto as = room.As(2);
            load = ViewOf(GameObjectManager::Instance()
                              ->SpawnNewObjectInRealtimeNetwork(type, {0, 1.5f, -back}, {}, false, false, "")
                              ->gameObject)
                       ->Id();
        }
        room.RunSeconds(3);
        room.GetIn(1);
        room.Hold(1, Key::W, true);
        room.RunSeconds(4);
        EXPECT_GT(room.Place(1).z, 10);
        for (const int player : {0, 1, 2}) {
            auto as = room.As(player);
            const auto* thing = Realtime().FindView(load)->GetComponentInChildren<InteractableGravyObject>(true);
            EXPECT_LT(Vector3::Distance(thing->transform.Position(), room.Place(player)), 3) << player;
        }
    }
}

TEST(VehicleRoom, ATruckKeepsItsLoadWhenAFriendDrivesCloseBehind) {
    using enum GameObjectType;
    for (const auto& [truck, type, back] : {Load{CarTruck, Table, 1.5f},
                                            {PlatformTrack2, WhiteCar, 1.5f},
                                            {PlatformTrack2, CameraMan, 1.5f},
                                            {PlatformTrack2, ZoochosisPig, 1}}) {
        SCOPED_TRACE(NameOf(type));
        CarRoom room(truck);
        const auto put = [&](int player, GameObjectType type, Vector3 place) {
            auto as = room.As(player);
            return GameObjectManager::Instance()->SpawnNewObjectInRealtimeNetwork(type, place, {}, false, false, "");
        };
        const float length = 2 * room.Car(0).Bounds.extents.z;
        const auto* load = put(1, type, {0, 1.6f, -back});
        const auto* behind = put(2, truck, {0, 0.2f, -length - 1});
        room.RunSeconds(3);
        room.GetIn(1);
        {
            auto as = room.As(2);
            ViewController::Instance()->ActivateCar(*behind->GetComponentInChildren<CarController>());
        }
        room.RunSeconds(0.4);
        for (const int player : {1, 2}) room.Hold(player, Key::W, true);
        room.RunSeconds(6);
        const auto* thing = load->GetComponentInChildren<InteractableGravyObject>(true);
        const Transform& body = thing->HasRagdoll() ? *thing->rootBone : thing->transform;  // people fall over
        EXPECT_LT(Vector3::Distance(body.Position(), room.Place(1)), 3);
        auto as = room.As(1);
        EXPECT_TRUE(thing->IsMine());
    }
}

// On the driver's device a friend's thing can't be moved as long as it stays the friend's.
TEST(VehicleRoom, WhatAFriendThrowsOrRollsDoesNotStopACar) {
    struct Case {
        GameObjectType type;
        float place, speed;  // metres ahead of the car; metres a second, towards it if negative
    };
    using enum GameObjectType;
    for (const auto& [type, place, speed] : {Case{Fridge, 22, -8}, {Table, 22, -8}, {Table, 9, 2}}) {
        CarRoom room;
        const InteractableGravyObject* thrown;
        {
            auto as = room.As(2);
            thrown = GameObjectManager::Instance()
                         ->SpawnNewObjectInRealtimeNetwork(type, {0, 0.2f, place}, {}, false, false, "")
                         ->GetComponentInChildren<InteractableGravyObject>(true);
        }
        room.RunSeconds(1.5);
        room.GetIn(1);
        room.Hold(1, Key::W, true);
        for (int i = 0; i < 300; ++i) {
            {
                auto as = room.As(2);
                if (i < 120 && thrown->IsMine()) thrown->rb->SetVelocity({0, thrown->rb->Velocity().y, speed});
            }
            room.Step();
        }
        EXPECT_GT(room.Place(1).z, 30) << NameOf(type) << " at " << speed;
    }
}

// Two friends who meet head-on keep their wheels on the ground, also if physics finds them deep in one another.
TEST(VehicleRoom, FriendsWhoMeetHeadOnAreNotThrownUp) {
    int thrown = 0;
    for (int place = 26; place < 46; ++place) {
        CarRoom room;
        int ids[2] = {};
        for (const int player : {1, 2}) {
            auto as = room.As(player);
            auto* car = GameObjectManager::Instance()->SpawnNewObjectInRealtimeNetwork(
                GameObjectType::WhiteCar, {60, 0.2f, player == 1 ? 0 : float(place)}, {}, false, false, "");
            ids[player - 1] = ViewOf(car->gameObject)->Id();
            if (player == 2) car->transform.SetRotation(Quaternion::Euler(0, 180, 0));
        }
        const auto carOf = [&](int player) {
            return Realtime().FindView(ids[player - 1])->GetComponentInChildren<CarController>();
        };
        room.RunSeconds(1);
        for (const int player : {1, 2}) {
            auto as = room.As(player);
            TestTrack::GetIn(*carOf(player));
            carOf(player)->RB->SetVelocity(carOf(player)->transform.Forward() * 14);
        }
        bool stay = true;
        for (int i = 0; i < 60; ++i) {
            room.RunSeconds(0.05);
            for (const int player : {1, 2}) {
                auto as = room.As(player);
                const Transform& car = carOf(player)->transform;
                stay &= car.Position().y < 2.5f && car.Up().y > 0.5f;
            }
        }
        thrown += !stay;
    }
    EXPECT_EQ(thrown, 0);
}

// Vehicles that friends place on the same spot hardly ever are thrown about or pressed into the ground.
TEST(VehicleRoom, WhatFriendsPlaceInOneAnotherStaysThere) {
    int moved = 0;  // of 10 times
    for (const GameObjectType type : {GameObjectType::WhiteCar, GameObjectType::Bus})
        for (const float beside : {0.0f, 0.1f, 0.2f, 0.3f, 0.4f}) {
            CarRoom room(type);
            std::vector<std::pair<int, Vector3>> placed{{room.view, {0, 0.2f, 0}}};
            for (const int player : {1, 2}) {
                auto as = room.As(player);
                const Vector3 place(beside * float(player), 0.2f, 0);
                const auto* shell =
                    GameObjectManager::Instance()->SpawnNewObjectInRealtimeNetwork(type, place, {}, false, false, "");
                placed.emplace_back(ViewOf(shell->gameObject)->Id(), place);
            }
            float farthest = 0;
            for (int i = 0; i < 20; ++i) {
                room.RunSeconds(0.1);
                auto as = room.As(0);
                for (const auto& [view, place] : placed) {
                    const auto* car = Realtime().FindView(view)->GetComponentInChildren<CarController>();
                    farthest = std::max(farthest, Vector3::Distance(car->transform.Position(), place));
                }
            }
            moved += farthest > 1;
        }
    EXPECT_LT(moved, 7);
}

// Otherwise his car, which hangs where it was, would throw away whoever touches it. It would also drive off by itself
// once the host has it.
TEST(VehicleRoom, TheCarOfADriverWithASilentLineStands) {
    CarRoom room;
    room.GetIn(1);
    room.Hold(1, Key::W, true);
    const auto seenSpeed = [&] {
        return room.Car(2).GetComponent<VehicleRemoteTransformInterpolator>()->ShownVelocity().Length();
    };
    room.RunSeconds(3);
    EXPECT_GT(seenSpeed(), 5);
    room.SetLine(1, 0, 0, 1);
    room.RunSeconds(1.5);
    EXPECT_LT(seenSpeed(), 0.1f);
}

// On devices with few pictures a second it would fly on for ever.
TEST(VehicleRoom, ACarThatIsHurledAgainstAWallIsSeenWhereItStops) {
    CarRoom room;
    for (const int player : {0, 1, 2}) room.SetLine(player, 0.08);
    for (int frame = 0; frame < 40; ++frame) {
        if (auto as = room.As(0); true) room.Car(0).RB->SetVelocity(Vector3::Forward * (frame < 6 ? 300.0f : 0.0f));
        room.Step(1.0 / 12);
    }
    for (const int player : {1, 2})
        EXPECT_LT(Vector3::Distance(room.Car(player).transform.Position(), room.Car(0).transform.Position()), 1);
}

// A changed game can claim any speed for its car.
TEST(VehicleRoom, NoCarPushesAnotherFasterThanCarsDrive) {
    CarRoom room;
    auto as = room.As(2);
    auto* pushed = GameObjectManager::Instance()->SpawnNewObjectInRealtimeNetwork(GameObjectType::WhiteCar,
                                                                                  {0, 0.2f, 7}, {}, false, false, "");
    room.RunSeconds(1.5);
    // Both have drivers: who runs into a car without one takes it over.
    ViewController::Instance()->ActivateCar(*pushed->GetComponentInChildren<CarController>());
    room.GetIn(0);
    auto& body = *pushed->GetComponentInChildren<Body>();
    float fastest = 0;
    for (int i = 0; i < 240; ++i) {
        if (i % 3 == 0) {
            auto asOther = room.As(0);
            const Transform& car = room.Car(0).transform;
            const Vector3 place = car.Position() + Vector3::Forward * (float(i % 2) * 0.05f);
            Realtime().RaiseEvent(VehicleRemoteTransformInterpolator::VehicleSnapshotEventCode,
                                  ValueList{int32_t(room.view), Realtime().ServerTime(), place, car.Rotation(),
                                            car.LocalScale(), Vector3::Forward * 400, Vector3()},
                                  Target::Others, false);
        }
        if (body.Velocity().z < 1) body.SetVelocity({0, body.Velocity().y, -2});
        room.Step();
        fastest = std::max(fastest, body.Velocity().z);
    }
    EXPECT_GT(fastest, 5);
    EXPECT_LT(fastest, 40);
}

TEST(VehicleRoom, TheCartOfAMapFollowsWhoeverHooksItUp) {
    CarRoom room;
    GameObject *horses[3], *carts[3];
    for (int player = 0; player < 3; ++player) {
        auto as = room.As(player);
        const auto place = [](const char* name, int id, Vector3 at) {
            const Pose pose{at, {}};
            return &Instantiate(*Resources().Load<GameObject>(name), nullptr, &pose,
                                [id](GameObject& made) { made.GetComponent<NetworkView>()->SetId(id); });
        };
        horses[player] = place("Prefabs/Vehicles/Horse", 7500, {60, 0.1f, 0});
        carts[player] = place("Prefabs/Vehicles/HorseCart", 7501, {60, 0.1f, -4});
    }
    room.RunSeconds(1);
    for (const int rider : {2, 1}) {
        SCOPED_TRACE(rider);
        auto& horse = *horses[rider]->GetComponent<CarController>();
        {
            auto as = room.As(rider);
            ViewController::Instance()->ActivateCar(horse);
        }
        room.RunSeconds(0.5);
        for (int player = 0; player < 3; ++player)
            EXPECT_GE(horses[player]->GetComponent<CarController>()->Seats->_seats.front().PlayerId, 0) << player;
        {
            auto as = room.As(rider);
            ASSERT_TRUE(horse.IsSimulatedHere());
            if (rider == 2) horse.TryConnectDisconnectTrailer();  // the next rider goes on with the cart
            ASSERT_TRUE(horse.ConnectedTrailer);
        }
        room.RunSeconds(3);
        room.Hold(rider, Key::W, true);
        room.RunSeconds(1.5);
        const auto sight =
            room.Watch(rider, 1.5, [&](int player) { return horses[player]->GetTransform().Position(); });
        EXPECT_LT(sight.apart, 1);
        EXPECT_LT(sight.jerk, 0.06f);
        for (int player = 0; player < 3; ++player)
            EXPECT_TRUE(horses[player]->GetComponent<Horse>()->_animator->GetBool("Move"))
                << "it glides for " << player;
        const auto cart = [&](int player) { return carts[player]->GetTransform().Position(); };
        EXPECT_NEAR(Vector3::Distance(cart(rider), horse.transform.Position()), 3.1f, 0.5f);
        for (int player = 0; player < 3; ++player) EXPECT_LT(Vector3::Distance(cart(player), cart(rider)), 2) << player;
        room.Hold(rider, Key::W, false);
        room.RunSeconds(1.5);
        {
            auto as = room.As(rider);
            ViewController::Instance()->ActivateCharacter(false);
        }
        room.RunSeconds(0.5);
    }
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

TEST(VehicleRoom, ACraftFliesForAllAndOneOfItsPilotsAfterTheOther) {
    CarRoom room(GameObjectType::VehicleHellicopter);
    const auto place = [&](int player) { return room.Craft(player).transform.Position(); };
    for (const int pilot : {1, 2}) {
        SCOPED_TRACE(pilot);
        int pad = 0;
        {
            auto as = room.As(pilot);
            ViewController::Instance()->ActivateCar(room.Craft(pilot));
            pad = Input().PlugIn("Gamepad", "Pad");
        }
        const float ground = place(pilot).y;
        room.RunSeconds(1.6);
        EXPECT_NEAR(place(pilot).y, ground + 5, 0.6f);
        for (int player = 0; player < 3; ++player) {
            auto as = room.As(player);
            EXPECT_TRUE(room.Craft(player).playerIn) << player;
            EXPECT_TRUE(room.Craft(player).playerModel->ActiveInHierarchy()) << player;
            EXPECT_EQ(DecidesFor(room.Craft(player).gameObject), player == pilot);
        }
        const auto set = [&](const char* stick, float value) {
            auto as = room.As(pilot);
            Input().SetControl(stick, value, pad);
        };
        const Vector3 start = place(pilot);
        set("<Gamepad>/leftStick/y", 1);
        room.RunSeconds(0.5);
        set("<Gamepad>/rightStick/x", 0.3f);
        const CarRoom::Sight sight = room.Watch(pilot, 2, place);
        EXPECT_GT(Vector3::Distance(start, place(pilot)), 20);
        EXPECT_LT(sight.apart, 2.5f);
        EXPECT_LT(sight.jerk, 0.12f);
        set("<Gamepad>/leftStick/y", 0);
        set("<Gamepad>/rightStick/x", 0);
        room.RunSeconds(0.5);  // until the craft stops, as it would tumble over the ground
        {
            auto as = room.As(pilot);
            ViewController::Instance()->ActivateCharacter(false);
        }
        room.RunSeconds(1.3);
        EXPECT_LT(place(pilot).y, 2) << "it comes down";
        // However the craft fell, the next pilot finds it upright.
        if (auto as = room.As(pilot); true) room.Craft(pilot).transform.SetPose({0, 0.2f, 0}, {});
        room.RunSeconds(1);
        EXPECT_LT(Vector3::Distance(place(0), place(pilot)), 0.5f);
        auto as = room.As(0);
        EXPECT_FALSE(room.Craft(0).playerModel->ActiveInHierarchy());
    }
}

TEST(VehicleRoom, VehiclesDriveAndTurnAsUsualInSlowMotion) {
    for (const GameObjectType type : {GameObjectType::Plane, GameObjectType::TornadoVehicle}) {
        float way[2], turn[2];  // at the usual speed, in slow motion
        for (const bool slow : {false, true}) {
            TankRoom room(1);
            const int vehicle = room.PutType(0, type, {-15, 0.1f, -20});
            const Transform& place = room.Thing(0, vehicle)->transform;
            room.GetIn(0, vehicle);
            room.RunSeconds(1);
            auto as = room.As(0);
            auto& button = *FindComponent<SlowMoButton>(true);
            ASSERT_TRUE(button.gameObject.ActiveInHierarchy());
            if (slow) button.Click();
            const Vector3 start = place.Position();
            Input().Press(Key::W);
            room.RunSeconds(slow ? 15 : 1.5);
            way[slow] = Vector3::Distance(start, place.Position());
            Input().Press(Key::D);
            room.RunSeconds(slow ? 15 : 1.5);
            turn[slow] = place.EulerAngles().y;
        }
        EXPECT_NEAR(way[true], way[false], way[false] * 0.1f) << NameOf(type);
        EXPECT_NEAR(turn[true], turn[false], 5) << NameOf(type);
    }
}

// A target that remembers who struck it.
class Target : public Component, public Hittable {
public:
    std::string struckBy;
    Kind HitKind() const override { return Kind::Player; }
    void TakeHit(const Hit& hit) override { struckBy = hit.from; }
};

TEST(VehicleRoom, ATankDrivesAndFiresForAll) {
    CarRoom room(GameObjectType::T72);
    room.GetIn(1);
    room.GetIn(2);
    room.Hold(1, Key::W, true);
    room.Hold(2, Key::S, true);  // there is no seat left for this player
    EXPECT_TRUE(room.Car(0).GetComponent<TarnwickOnline::bl_NamePlateDrawer>()->Enabled()) << "who drives it?";
    const CarRoom::Sight sight = room.Watch(1, 3, [&](int player) { return room.Place(player); });
    EXPECT_GT(room.Place(1).z, 12);
    EXPECT_LT(sight.apart, 1);
    EXPECT_LT(sight.jerk, 0.06f);
    const auto wheel = [&] {
        auto as = room.As(0);
        return room.Car(0).transform.FindChildByName("WheelFrontLeft")->Rotation();
    };
    const auto links = [&] {
        auto as = room.As(0);
        return room.Car(0).transform.FindChildByName("LinksBelow")->LocalPosition().z;
    };
    const Quaternion before = wheel();
    const float linksBefore = links();
    room.RunSeconds(0.1);
    EXPECT_GT(Quaternion::Angle(before, wheel()), 4) << "its wheels stand still for the others";
    EXPECT_NE(links(), linksBefore) << "and so do its tracks";
    const auto shells = [&](int player) {
        auto as = room.As(player);
        return FindComponents<Projectile>().size();
    };
    Target* target = nullptr;
    {
        auto as = room.As(1);
        auto& gun = *room.Car(1).GetComponent<GunsController>();
        GameObject& plate = GameObject::Create("Plate");
        plate.GetTransform().SetPosition(gun.ejectPoint->Position() + gun.ejectPoint->Forward() * 20.0f);
        plate.AddComponent<BoxCollider>().SetSize(Vector3::One * 4);
        target = &plate.AddComponent<Target>();
        gun.Shoot();
    }
    EXPECT_TRUE(room.RunUntil([&] { return shells(0) == 1 && shells(1) == 1 && shells(2) == 1; }, 0.5));
    EXPECT_EQ(target->struckBy, "Player 1");
    {
        auto as = room.As(1);
        CustomGameplayTools::InvokeActionForAllGameTypes("BreakTrack",
                                                         room.Car(1).GetComponent<TanksDamageController>(), {true});
    }
    room.ComeLate();
    for (int player = 0; player < room.Players(); ++player) {
        auto as = room.As(player);
        EXPECT_FALSE(room.Car(player).GetComponent<TanksController>()->leftTrack.enable) << player;
    }
}

TEST(VehicleRoom, OthersSeeEachShotOfATankOnceAlsoOnSlowLines) {
    CarRoom room(GameObjectType::T72);
    room.GetIn(1);
    for (const int player : {0, 1, 2}) room.SetLine(player, 0.1);
    room.Hold(1, Key::W, true);
    room.RunSeconds(1);
    std::unordered_set<Ref<Projectile>> shells;
    constexpr int shots = 5, pause = 90;  // frames; the gun is ready again after 1 s on this line
    for (int frame = 0; frame < shots * pause; ++frame) {
        if (frame % pause == 0) {
            auto as = room.As(1);
            room.Car(1).GetComponent<GunsController>()->Shoot();
        }
        room.Step();
        auto as = room.As(0);
        for (Projectile* shell : FindComponents<Projectile>()) shells.emplace(shell);
    }
    EXPECT_EQ(int(shells.size()), shots);
}

// The tornado also carries away things that other players have placed.
TEST(VehicleRoom, ATornadoIsSteeredByOneAndSeenByAll) {
    CarRoom room(GameObjectType::TornadoVehicle);
    int things[2];
    for (const int owner : {0, 1}) {
        auto as = room.As(owner);
        auto* shell = GameObjectManager::Instance()->SpawnNewObjectInRealtimeNetwork(
            GameObjectType::Fridge, {owner ? 1.5f : -1.5f, 0.2f, 8}, {}, false, false, "");
        things[owner] = ViewOf(shell->gameObject)->Id();
    }
    room.RunSeconds(1);
    const auto thing = [&](int player, int which) {
        auto as = room.As(player);
        return Realtime()
            .FindView(things[which])
            ->GetComponentInChildren<InteractableGravyObject>()
            ->transform.Position();
    };
    room.GetIn(1);
    {
        auto as = room.As(0);
        room.Car(0).GetComponentInParent<InteractableGravyObject>()->TakeOver(false);  // the host ties a rope to it
    }
    const Vector3 start = room.Place(1);
    room.Hold(1, Key::W, true);
    room.RunSeconds(1);
    const CarRoom::Sight sight = room.Watch(1, 2, [&](int player) { return room.Place(player); });
    EXPECT_GT(Vector3::Distance(start, room.Place(1)), 8);
    EXPECT_LT(sight.apart, 1);
    EXPECT_LT(sight.jerk, 0.06f);
    room.Hold(1, Key::W, false);
    for (const int which : {0, 1}) {
        EXPECT_TRUE(room.RunUntil([&] { return thing(0, which).y > 2.5f && thing(2, which).y > 2; }, 4)) << which;
        EXPECT_LT(Vector3::Distance(thing(0, which), thing(1, which)), 2);
    }
    {
        auto as = room.As(1);
        Realtime().LeaveRoom();
    }
    room.RunSeconds(5);
    constexpr float fridge = 2;  // metres; one fridge may lie on the other
    for (const int which : {0, 1}) EXPECT_LT(thing(0, which).y, fridge) << "it blows on without a driver";
}

TEST(VehicleRoom, TanksFloatLikeOtherVehicles) {
    CarRoom room(GameObjectType::T72);
    {
        auto as = room.As(0);
        room.Car(0).GetComponent<InteractableGravyObject>()->ApplyLevitation(Vector3::Up);
    }
    room.RunSeconds(5);
    for (int player = 0; player < 3; ++player) EXPECT_GT(room.Place(player).y, 0.5f) << player;
}

TEST(VehicleRoom, ATornadoThatIsRemovedLetsGoOfWhomItCarries) {
    CarRoom room(GameObjectType::TornadoVehicle);
    int man = 0;
    {
        auto as = room.As(2);
        auto* shell = GameObjectManager::Instance()->SpawnNewObjectInRealtimeNetwork(
            GameObjectType::Bonnie, {0, 0.2f, 9}, {}, false, false, "");
        man = ViewOf(shell->gameObject)->Id();
    }
    const auto isCarried = [&] {
        auto as = room.As(2);
        return Realtime().FindView(man)->GetComponentInChildren<CombatActorBase>(true)->ControlledByTornado();
    };
    room.RunSeconds(1);
    room.GetIn(1);
    room.Hold(1, Key::W, true);
    ASSERT_TRUE(room.RunUntil(isCarried, 4));
    {
        auto as = room.As(1);
        Remove(room.Car(1).transform.Parent()->gameObject);
    }
    room.RunSeconds(1);
    EXPECT_FALSE(isCarried()) << "he would lie there for ever";
}

TEST(VehicleRoom, ADriverFreesTheVehicleThatWasFrozen) {
    for (const auto type : {GameObjectType::WhiteCar, GameObjectType::TornadoVehicle})
        for (const int driver : {0, 1}) {  // the vehicle's owner, and a friend
            SCOPED_TRACE(std::string(NameOf(type)) + " of player " + std::to_string(driver));
            CarRoom room(type);
            {
                auto as = room.As(0);
                room.Car(0).GetComponentInParent<InteractableGravyObject>()->Freeze(true);
            }
            room.RunSeconds(0.5);
            room.GetIn(driver);
            const Vector3 start = room.Place(driver);
            room.Hold(driver, Key::W, true);
            room.RunSeconds(3);
            EXPECT_GT(Vector3::Distance(start, room.Place(driver)), 5);
        }
}

TEST(VehicleRoom, APassengerSeesTheCarFromBehindAndTheDriverGoesOnWithoutHim) {
    CarRoom room;
    room.GetIn(1);
    room.GetIn(2);
    const auto camera = [&](int player) {
        auto as = room.As(player);
        const Camera* view = ViewController::Instance()->currentCamera.Get();
        return view ? room.Car(player).transform.InverseTransformPoint(view->transform.Position()) : Vector3();
    };
    {
        auto as = room.As(1);
        room.Car(1).GetComponent<Trundor::CarLighting>()->SwitchMainLights();
        room.Car(1).GetComponent<Trundor::CarLighting>()->SwitchTurns(Trundor::TurnsStates::Left);
    }
    room.Hold(1, Key::W, true);
    room.RunSeconds(4);
    for (int player = 0; player < 3; ++player)
        EXPECT_TRUE(room.Car(player).GetComponent<Trundor::CarLighting>()->MainLights.front()->LightIsOn) << player;
    for (int player = 0; player < 3; ++player)
        EXPECT_EQ(room.Car(player).GetComponent<Trundor::CarLighting>()->CurrentTurnsState, Trundor::TurnsStates::Left);
    EXPECT_LT(camera(2).z, -3);
    EXPECT_GT(camera(2).z, -14);
    EXPECT_GT(camera(2).y, 0.5f);
    {
        auto as = room.As(2);
        EXPECT_EQ(ViewController::Instance()->currentCamera, room.Car(2).PassengerActivator->MyCamera);
        ViewController::Instance()->ActivateCharacter(false);
        EXPECT_FALSE(room.Car(2).PassengerActivator->gameObject.ActiveSelf());
    }
    room.RunSeconds(0.5);
    EXPECT_TRUE(room.Car(1).playerIn) << "the driver drives on";
    EXPECT_GT(room.Car(1).CurrentSpeed, 5);
}

TEST(VehicleRoom, AllSeeTheDriverSteerAndBrake) {
    CarRoom room;
    room.GetIn(1);
    const auto brakes = [&](int player) {
        return room.Car(player).GetComponent<Trundor::CarLighting>()->BrakeLights.front()->LightIsOn;
    };
    const auto steers = [&](int player) {  // degrees
        const Transform& car = room.Car(player).transform;
        return Vector3::SignedAngle(car.Right(), room.Car(player).Wheels.front()->WheelView->Right(), car.Up());
    };
    room.Hold(1, Key::W, true);
    room.RunSeconds(3);
    room.Hold(1, Key::D, true);
    room.RunSeconds(0.7);
    EXPECT_GT(steers(1), 3);
    for (const int player : {0, 2}) {
        EXPECT_NEAR(steers(player), steers(1), 2) << player;
        EXPECT_FALSE(brakes(player)) << player;
    }
    room.Hold(1, Key::D, false);
    room.Hold(1, Key::W, false);
    room.Hold(1, Key::S, true);
    room.RunSeconds(0.3);
    for (int player = 0; player < 3; ++player) EXPECT_TRUE(brakes(player)) << player;
}

// The last player comes while the vehicle drives.
TEST(VehicleRoom, AllSeeAndHearWhatItsDriverDoes) {
    for (const auto type : {GameObjectType::Supercar, GameObjectType::Sportbike}) {
        SCOPED_TRACE(NameOf(type));
        CarRoom room(type);
        room.GetIn(1);
        const auto expectAll = [&](const char* what, auto holds) {
            EXPECT_TRUE(room.RunUntil([&] { return holds(1); }, 6)) << what;
            room.RunSeconds(0.15);
            for (int player = 0; player < room.Players(); ++player) {
                auto as = room.As(player);
                EXPECT_TRUE(holds(player)) << what << " for " << player;
            }
        };
        room.Hold(1, Key::W, true);
        if (type == GameObjectType::Supercar) {
            room.Hold(1, Key::F, true);
            expectAll("it boosts", [&](int player) { return room.Car(player).InBoost; });
            room.Hold(1, Key::F, false);
        }
        room.Hold(1, Key::L, true);
        room.Hold(1, Key::Q, true);
        room.RunSeconds(2);
        room.ComeLate();
        const auto lights = [&](int player) { return room.Car(player).GetComponent<Trundor::CarLighting>(); };
        expectAll("its lamps shine", [&](int player) { return lights(player)->MainLights.front()->LightIsOn; });
        for (int player = 0; player < room.Players(); ++player)
            EXPECT_TRUE(room.RunUntil([&] { return lights(player)->LeftTurnLights.front()->LightIsOn; }, 1.2))
                << "it blinks for " << player;
        room.Hold(1, Key::D, true);
        expectAll("its handlebar or steering wheel turns", [&](int player) {
            const Transform& wheel = *room.Car(player).transform.FindChildByName("SteeringWheel");
            return std::abs(Math::DeltaAngle(0, wheel.LocalEulerAngles().y)) > 1.5f ||
                   std::abs(Math::DeltaAngle(0, wheel.LocalEulerAngles().z)) > 1.5f;
        });
        if (type == GameObjectType::Supercar) {
            room.Hold(1, Key::Space, true);
            expectAll("its tyres slide", [&](int player) {
                const CarController& car = room.Car(player);
                return std::ranges::any_of(car.Wheels, [&](const auto& wheel) { return car.Skids(*wheel); });
            });
            room.Hold(1, Key::Space, false);
        }
        room.Hold(1, Key::D, false);
        room.Hold(1, Key::W, false);
        room.RunSeconds(1);
        room.Hold(1, Key::S, true);
        room.RunSeconds(6);
        expectAll("it goes backwards", [&](int player) { return room.Car(player).CurrentGear() == -1; });
    }
}

TEST(VehicleRoom, AllHearTheEnginesOfTanksAndCraft) {
    for (const auto type : {GameObjectType::T72, GameObjectType::VehicleHellicopter}) {
        SCOPED_TRACE(NameOf(type));
        CarRoom room(type);
        const auto expectAll = [&](bool runs, bool boosts) {
            for (int player = 0; player < room.Players(); ++player) {
                auto as = room.As(player);
                const NetworkView* view = Realtime().FindView(room.view);
                const auto* craft = view->GetComponentInChildren<FlyController>();
                const AudioSource& engine =
                    craft ? *craft->regularSound : *view->GetComponentInChildren<TanksController>()->engineSound;
                EXPECT_EQ(engine.Enabled() && engine.IsPlaying(), runs) << player;
                EXPECT_EQ(craft && craft->nitroFx->ActiveSelf(), craft && boosts) << player;
            }
        };
        {
            auto as = room.As(1);
            ViewController::Instance()->ActivateCar(
                *Realtime().FindView(room.view)->GetComponentInChildren<IVehicle>());
        }
        room.RunSeconds(1.5);
        room.Hold(1, Key::LeftShift, true);
        room.ComeLate();
        expectAll(true, true);
        room.Hold(1, Key::LeftShift, false);
        room.RunSeconds(0.5);
        expectAll(true, false);
        {
            auto as = room.As(1);
            Realtime().LeaveRoom();
        }
        room.RunSeconds(0.5);
        auto as = room.As(2);
        const NetworkView* view = Realtime().FindView(room.view);
        const auto* craft = view->GetComponentInChildren<FlyController>();
        EXPECT_FALSE(
            (craft ? craft->regularSound : view->GetComponentInChildren<TanksController>()->engineSound)->Enabled());
    }
}

// The hit points of a vehicle are the same for a player who joins after it was shot at, also when that player drives.
TEST(VehicleRoom, AShotVehicleBurstsForAllAlsoForPlayersWhoJoinLater) {
    for (const auto type : {GameObjectType::WhiteCar, GameObjectType::T72, GameObjectType::VehicleHellicopter}) {
        SCOPED_TRACE(NameOf(type));
        CarRoom room(type);
        const auto vehicle = [&](int player) {
            auto as = room.As(player);
            const NetworkView* view = Realtime().FindView(room.view);
            return view ? view->GetComponentInChildren<IVehicle>() : nullptr;
        };
        const auto shoot = [&](float amount) {
            auto as = room.As(1);
            dynamic_cast<Hittable&>(*vehicle(1))
                .TakeHit({.amount = amount, .by = Ref<Component>(NetPlayer::Instance())});
            room.Settle();
        };
        for (int shot = 0; shot < 3; ++shot) shoot(20);
        const int late = room.ComeLate();
        {
            auto as = room.As(late);
            Realtime().Instantiate("Avatar", {5, 0, 5}, {});
            ViewController::Instance()->ActivateCar(*vehicle(late));
        }
        room.RunSeconds(0.5);
        ASSERT_TRUE(vehicle(late)->Active);
        shoot(10);
        for (int player = 0; player <= late; ++player) EXPECT_EQ(vehicle(player)->Health(), 30) << player;
        shoot(30);
        for (int player = 0; player <= late; ++player) EXPECT_FALSE(vehicle(player)) << player;
    }
}

// A player who comes after the crash sees the dents, too.
TEST(VehicleRoom, AllSeeTheDentsOfACrash) {
    CarRoom room;
    for (int player = 0; player < 3; ++player) {
        auto as = room.As(player);
        GameObject& wall = GameObject::Create("Wall");
        wall.GetTransform().SetPosition({0, 2, 45});
        wall.AddComponent<BoxCollider>().SetSize({20, 4, 2});
    }
    const auto deepest = [&](int player) {
        auto as = room.As(player);
        const auto whole = Resources()
                               .Load<GameObject>(TemplatePath(ChapterType::Vehicles, GameObjectType::WhiteCar))
                               ->GetComponent<MeshRenderer>()
                               ->mesh;
        const auto& now = room.Car(player).GetComponent<MeshRenderer>()->mesh;
        float dent = 0;
        for (size_t i = 0; i < whole->vertices.size(); ++i)
            dent = std::max(dent, Vector3::Distance(whole->vertices[i], now->vertices[i]));
        return dent;
    };
    room.GetIn(1);
    room.Hold(1, Key::W, true);
    ASSERT_TRUE(room.RunUntil([&] { return deepest(1) > 0.05f; }));
    room.Hold(1, Key::W, false);
    {
        auto as = room.As(1);  // damage as from many earlier crashes
        room.Car(1).EngineDamageableObject->SetDamage(0.6f * room.Car(1).EngineDamageableObject->Health);
        room.Car(1).Wheels[2]->Kill();
    }
    room.RunSeconds(1);
    room.ComeLate();
    for (const int player : {0, 2, 3}) {
        EXPECT_NEAR(deepest(player), deepest(1), 0.08f) << player;
        EXPECT_GT(deepest(player), 0.04f) << player;
        EXPECT_NEAR(room.Car(player).EngineHealth(), room.Car(1).EngineHealth(), 0.01f) << player;
        for (size_t i = 0; i < 4; ++i) EXPECT_EQ(room.Car(player).Wheels[i]->IsDead(), i == 2) << player;
    }

    const float before = deepest(0);
    for (const char* nonsense : {"dent", "(nan, 0, 0);(0, 0, nan);(0, 0, -1);", "(0, 1, 2);(0, 0, 1e30);(0, 0, 1);"}) {
        auto as = room.As(1);
        CustomGameplayTools::InvokeActionForAllGameTypes("ShowDents",
                                                         room.Car(1).GetComponent<Trundor::VehicleDamageController>(),
                                                         {5000, std::string(nonsense)}, engine::Target::Others);
    }
    room.Settle();
    EXPECT_EQ(deepest(0), before);
}

TEST(VehicleRoom, WhoComesLateSeesCarsAfterACrashAsTheOthersDo) {
    const std::pair<GameObjectType, float> crashes[] = {{GameObjectType::Bus, 14}, {GameObjectType::WhiteCar, 34}};
    for (const auto& [type, speed] : crashes) {
        SCOPED_TRACE(speed);
        TankRoom room(2);
        for (const int player : {0, 1}) {
            auto as = room.As(player);
            GameObject& wall = GameObject::Create("Wall");
            wall.GetTransform().SetPosition({-20, 2, 0});
            wall.AddComponent<BoxCollider>().SetSize({20, 4, 2});
        }
        const int view = room.PutType(0, type, {-20, 0.2f, -20});
        const auto car = [&](int player) -> CarController& { return *room.Find<CarController>(player, view); };
        car(0).RB->SetVelocity({0, 0, speed});
        room.RunSeconds(4);
        const int late = room.ComeLate();
        EXPECT_NEAR(car(late).EngineHealth(), car(0).EngineHealth(), 0.01f);
        EXPECT_EQ(car(late).GetComponentsInChildren<Trundor::DetachableObject>().size(),
                  car(0).GetComponentsInChildren<Trundor::DetachableObject>().size());
    }
}

// Puts this device's copy of a trailer behind the car.
Trundor::TrailerController* PutTrailerBehind(const CarController& car) {
    const auto* original = Resources().Load<GameObject>("Prefabs/Vehicles/Trailer");
    const Vector3 hitch = original->GetTransform().Find("Hitch")->LocalPosition();
    const Pose pose{(car.TrailerConnectorPosition->Position() - hitch).WithY(0.1f), {}};
    return Instantiate(*original, nullptr, &pose,
                       [](GameObject& made) { made.GetComponent<NetworkView>()->SetId(7501); })
        .GetComponent<Trundor::TrailerController>();
}

// Puts a trailer behind the car on each device. Returns each device's copy of it.
std::array<Trundor::TrailerController*, 3> AddTrailer(CarRoom& room) {
    std::array<Trundor::TrailerController*, 3> trailers;
    for (int player = 0; player < 3; ++player) {
        auto as = room.As(player);
        trailers[player] = PutTrailerBehind(room.Car(player));
    }
    room.RunSeconds(0.5);
    return trailers;
}

TEST(VehicleRoom, ATrailerStaysOnItsCarWhenItsDriverLooksAtAnotherWindow) {
    for (const int driver : {0, 1}) {
        SCOPED_TRACE(driver);
        TankRoom room(2);
        const int car = room.PutType(driver, GameObjectType::WhiteCar, {-14, 0.2f, -14});
        for (const int player : {0, 1}) {
            auto as = room.As(player);
            PutTrailerBehind(*room.Find<CarController>(player, car));
        }
        room.GetIn(driver, car);
        auto as = room.As(driver);
        auto& own = *room.Find<CarController>(driver, car);
        own.TryConnectDisconnectTrailer();
        ASSERT_TRUE(room.RunUntil([&] { return bool(own.ConnectedTrailer); }));
        room[driver].SetFocused(false);
        room.RunSeconds(2);
        EXPECT_TRUE(own.ConnectedTrailer);
    }
}

TEST(VehicleRoom, AllSeeTheLampsOfATrailer) {
    CarRoom room;
    const auto trailers = AddTrailer(room);
    room.GetIn(1);
    {
        auto as = room.As(1);
        room.Car(1).TryConnectDisconnectTrailer();
    }
    ASSERT_TRUE(room.RunUntil([&] { return bool(trailers[1]->ConnectedToCar); }));
    room.RunSeconds(1);
    room.Hold(1, Key::W, true);
    room.RunSeconds(2);
    room.Hold(1, Key::W, false);
    room.Hold(1, Key::S, true);
    room.Hold(1, Key::Q, true);
    room.RunSeconds(0.4);
    const int shown = trailers[1]->CarLighting->ShownLights();
    EXPECT_NE(shown, 0);
    for (const int player : {0, 2}) EXPECT_EQ(trailers[player]->CarLighting->ShownLights(), shown) << player;
}

// One player hitches the trailer up and the others drive on with it, until one of them lets it go.
TEST(VehicleRoom, ATrailerHangsOnItsCarForAllWhoeverDrives) {
    CarRoom room;
    const auto trailers = AddTrailer(room);
    const auto toggle = [&](int player) {
        auto as = room.As(player);
        room.Car(player).TryConnectDisconnectTrailer();
    };
    const auto gap = [&](int player) {
        return Vector3::Distance(room.Car(player).TrailerConnectorPosition->Position(),
                                 trailers[player]->TrailerConnectorPosition->Position());
    };
    const auto expectLeg = [&](bool down) {
        for (const int player : {0, 1, 2}) {
            EXPECT_EQ(trailers[player]->TrailerSupportObject->GetTransform().Position().y < 0.15f, down) << player;
            EXPECT_GT(trailers[player]->transform.Up().y, 0.98f) << player;
        }
    };
    expectLeg(true);
    room.GetIn(1);
    toggle(1);
    room.RunSeconds(3);
    for (const int driver : {1, 2, 0}) {
        SCOPED_TRACE("driven by " + std::to_string(driver));
        if (driver != 1) room.GetIn(driver);
        room.RunSeconds(1);
        const float start = trailers[driver]->transform.Position().z;
        float widest[3] = {};
        room.Hold(driver, Key::W, true);
        for (int i = 0; i < 200; ++i) {
            room.Step();
            for (const int player : {0, 1, 2}) widest[player] = std::max(widest[player], gap(player));
        }
        room.Hold(driver, Key::W, false);
        EXPECT_GT(trailers[driver]->transform.Position().z, start + 8);
        for (const int player : {0, 1, 2}) EXPECT_LT(widest[player], 0.5f) << "as " << player << " sees it";
        expectLeg(false);
        room.Hold(driver, Key::S, true);
        room.RunUntil([&] { return room.Car(driver).CurrentSpeed < 0.5f; });
        room.Hold(driver, Key::S, false);
        room.RunSeconds(2);
        if (driver == 0) break;
        auto as = room.As(driver);
        ViewController::Instance()->ActivateCharacter(false);
        room.RunSeconds(1);
    }
    toggle(0);
    room.RunSeconds(3);
    EXPECT_FALSE(room.Car(0).ConnectedTrailer);
    expectLeg(true);
}

TEST(VehicleRoom, AFriendsTruckRunsIntoATrailerAndItStaysOnItsCar) {
    CarRoom room;
    const auto trailers = AddTrailer(room);
    room.GetIn(1);
    {
        auto as = room.As(1);
        room.Car(1).TryConnectDisconnectTrailer();
    }
    room.RunSeconds(3);
    ASSERT_TRUE(trailers[1]->ConnectedToCar);
    {
        auto as = room.As(2);
        auto* shell = GameObjectManager::Instance()->SpawnNewObjectInRealtimeNetwork(
            GameObjectType::CarTruck, {0, 0.2f, -14}, {}, false, false, "");
        room.RunSeconds(1.5);
        ViewController::Instance()->ActivateCar(*shell->GetComponentInChildren<CarController>());
    }
    room.RunSeconds(0.4);
    room.Hold(2, Key::W, true);
    room.RunSeconds(4);
    EXPECT_TRUE(trailers[1]->ConnectedToCar);
}

TEST(VehicleRoom, AParkedCarGivesWayToFriendsAndItsTrailerStaysOnIt) {
    CarRoom room;
    const auto trailers = AddTrailer(room);
    room.GetIn(1);
    {
        auto as = room.As(1);
        room.Car(1).TryConnectDisconnectTrailer();
        room.RunSeconds(3);
        ViewController::Instance()->ActivateCharacter(false);
    }
    room.RunSeconds(1.5);
    const auto givesWay = [&](const Component& vehicle) {
        auto as = room.As(2);
        return vehicle.GetComponent<InteractableGravyObject>()->GivesWay();
    };
    EXPECT_TRUE(givesWay(room.Car(2)));
    EXPECT_FALSE(givesWay(*trailers[2]));
}

TEST(VehicleRoom, ATrailerStandsOnItsLegForAllWhenItsDriverIsGone) {
    CarRoom room;
    const auto trailers = AddTrailer(room);
    room.GetIn(1);
    {
        auto as = room.As(1);
        room.Car(1).TryConnectDisconnectTrailer();
    }
    room.RunSeconds(3);
    ASSERT_GT(trailers[0]->TrailerSupportObject->GetTransform().Position().y, 0.15f);
    {
        auto as = room.As(1);
        Realtime().LeaveRoom();
    }
    room.RunSeconds(6);
    for (const int player : {0, 2}) {
        EXPECT_NEAR(trailers[player]->TrailerSupportObject->GetTransform().Position().y, 0, 0.15f) << player;
        EXPECT_GT(trailers[player]->transform.Up().y, 0.99f) << player;
    }
}

}  // namespace
}  // namespace game
