#include <gtest/gtest.h>

#include <cmath>

#include "actors/CombatActorBase.h"
#include "core/CustomGameplayTools.h"
#include "engine/input/Input.h"
#include "game/online/BuildersRoom.h"
#include "game/online/MapRoom.h"
#include "online/space/StartShip_Vehicle.h"
#include "player/ViewController.h"
#include "vehicles/FlyGameController.h"

// Tests what a player sees of his friend's actions when the line between them is slow.
namespace game {
namespace {

using enum GameObjectType;

struct Way {
    const char* name;
    // Seconds from player to player, seconds by which they vary, and the share of packets that get lost.
    double delay, jitter, loss;
};
constexpr Way ways[] = {{"good", 0.04, 0, 0}, {"uneven", 0.1, 0.03, 0.02}, {"bad", 0.25, 0.08, 0.05}};

// Each of the two players' lines gets half of the delay and of the loss.
void SetWay(TestRoom& room, const Way& way) {
    for (const int player : {0, 1}) room.SetLine(player, (way.delay - way.jitter) / 2, way.jitter, way.loss / 2);
}

// How the motion of a thing looks to a friend, compared with that on the device that controls the thing.
struct Sight {
    float apart = 0;    // largest distance in metres between the friend's copy and the thing
    float late = 0;     // seconds by which the friend sees it later
    float astray = 0;   // largest distance in metres of the friend's copy from the path of the thing
    float longest = 0;  // longest step of the copy in a frame, as a multiple of the thing's own longest step
};

Sight Watch(TestRoom& room, double seconds, const std::function<Vector3(int player)>& place,
            const std::function<void(int frame)>& act = {}) {
    std::vector<Vector3> moved, seen;
    for (int frame = 0; frame < int(seconds * 60); ++frame) {
        if (act) act(frame);
        room.Step();
        moved.push_back(place(1));
        seen.push_back(place(0));
    }
    Sight sight;
    constexpr size_t latest = 90;  // frames
    float least = INFINITY, step = 0;
    for (size_t late = 0; late < latest; ++late) {
        float sum = 0;
        for (size_t i = latest; i < seen.size(); ++i) sum += (seen[i] - moved[i - late]).SqrLength();
        if (sum >= least) continue;
        least = sum;
        sight.late = float(late) / 60;
    }
    for (size_t i = latest; i < seen.size(); ++i) {
        float beside = INFINITY;
        for (size_t late = 0; late <= latest; ++late)
            beside = std::min(beside, Vector3::Distance(seen[i], moved[i - late]));
        sight.astray = std::max(sight.astray, beside);
        sight.apart = std::max(sight.apart, Vector3::Distance(seen[i], moved[i]));
        step = std::max(step, Vector3::Distance(moved[i], moved[i - 1]));
        sight.longest = std::max(sight.longest, Vector3::Distance(seen[i], seen[i - 1]));
    }
    EXPECT_GT(step, 0.05f) << "it hardly moves";
    sight.longest /= step;
    return sight;
}

// Two friends on a large meadow. The second one acts, and the first one watches.
struct Meadow : BuildersRoom {
    explicit Meadow(const Way& way) : BuildersRoom(2) {
        for (const int player : {0, 1}) {
            auto as = As(player);
            for (auto* ground : FindComponents<BoxCollider>())
                if (ground->Name() == "Ground") ground->SetSize({2000, 1, 2000});
        }
        SetWay(*this, way);
    }
    Pointer fingers[2];

    int Spawn(GameObjectType type, Vector3 place) {
        int view = 0;
        {
            auto as = As(1);
            auto* shell =
                GameObjectManager::Instance()->SpawnNewObjectInRealtimeNetwork(type, place, {}, false, false, "");
            view = ViewOf(shell->gameObject)->Id();
        }
        EXPECT_TRUE(RunUntil([&] { return Thing(0, view) && Thing(1, view); }));
        RunSeconds(1);
        return view;
    }
    void Press(Key key, bool down) {
        auto as = As(1);
        down ? Input().Press(key) : Input().Release(key);
    }
    Sight WatchThing(double seconds, int view, const std::function<void(int frame)>& act = {}) {
        return Watch(
            *this, seconds, [&](int player) { return PlaceOf(player, view); }, act);
    }
};

Sight SeeRunner(const Way& way) {
    Meadow room(way);
    room.Press(Key::W, true);
    room.Press(Key::LeftShift, true);
    room.RunSeconds(2);
    return Watch(
        room, 8, [&](int player) { return room.Seen(1, player).transform.Position(); },
        [&](int frame) {
            auto as = room.As(1);
            room.Own(1).LookAlong(Quaternion::Euler(0, 90 * std::sin(float(frame) / 40), 0));
        });
}

Sight SeeCarriedThing(const Way& way) {
    Meadow room(way);
    const int fridge = room.Spawn(Fridge, {3, 0, 5});
    room.LookAt(1, room.PlaceOf(1, fridge) + Vector3::Up * 0.7f);
    room.Hold(1, true);
    EXPECT_TRUE(room.Gun(1).interactableGravyObject);
    room.RunSeconds(1);
    return room.WatchThing(8, fridge, [&](int frame) {
        auto as = room.As(1);
        room.Own(1).LookAlong(Quaternion::Euler(-15, 60 * std::sin(float(frame) / 30), 0));
    });
}

// The monster hunts the players from afar.
Sight SeeMonster(const Way& way) {
    Meadow room(way);
    const int monster = room.Spawn(AngryMunci, {-28, 0, -28});
    {
        auto as = room.As(1);
        CustomGameplayTools::InvokeActionForAllGameTypes(
            "Activate", room.Thing(1, monster)->GetComponent<CombatActorBase>(), {}, Target::All);
    }
    room.RunSeconds(0.5);
    return room.WatchThing(6, monster);
}

Sight SeeCar(const Way& way) {
    Meadow room(way);
    const int car = room.Spawn(WhiteCar, {0, 0.2f, 8});
    {
        auto as = room.As(1);
        ViewController::Instance()->ActivateCar(*room.Thing(1, car)->GetComponentInChildren<IVehicle>());
    }
    room.RunSeconds(2);
    room.Press(Key::W, true);
    room.RunSeconds(3);
    return room.WatchThing(8, car, [&](int frame) {
        room.Press(Key::A, frame / 60 % 2 == 0);
        room.Press(Key::D, frame / 60 % 2 == 1);
    });
}

Sight SeeShip(const Way& way) {
    MapRoom room("Galaxy_Online", 2);
    SetWay(room, way);
    int ship = 0;
    {
        auto as = room.As(1);
        auto* boarded = FindComponents<TarnwickOnline::StartShip_Vehicle>()[3];
        ship = ViewOf(boarded->gameObject)->Id();
        ViewController::Instance()->ActivateCar(*boarded);
    }
    room.RunSeconds(4);
    return Watch(
        room, 8,
        [&](int player) {
            auto as = room.As(player);
            return Realtime().FindView(ship)->transform.Position();
        },
        [&](int frame) {
            auto as = room.As(1);
            FlyGameController::Instance()->nitro = frame / 120 % 2 == 0;
        });
}

// A friend may see them later than the line's own delay by `late` on the good line, and by `lateOnOthers` on the
// others.
TEST(FarFriends, SeeAllGlide) {
    const struct {
        const char* name;
        Sight (*see)(const Way&);
        float late, lateOnOthers;  // seconds
        float astray;              // metres
    } all[] = {{"a runner", SeeRunner, 0.15f, 0.3f, 0.2f},
               {"a thing in the gravity gun", SeeCarriedThing, 0.13f, 0.3f, 0.2f},
               {"a monster", SeeMonster, 0.13f, 0.3f, 0.2f},
               {"a car", SeeCar, 0, 0.05f, 0.5f},
               {"a ship", SeeShip, 0, 0.1f, 5}};  // the ship flies 100 m in a second
    for (const Way& way : ways)
        for (const auto& each : all) {
            SCOPED_TRACE(std::string(way.name) + " line, " + each.name);
            const Sight sight = each.see(way);
            EXPECT_LE(sight.late, float(way.delay) + (&way == ways ? each.late : each.lateOnOthers) + 0.001f);
            EXPECT_LT(sight.astray, each.astray);
            EXPECT_LT(sight.longest, 1.2f);
        }
}

// When both players grab the thing at once, one of them gets it, and both see the same.
TEST(FarFriends, HaveAtOnceWhatTheyGrab) {
    for (const bool both : {false, true}) {
        SCOPED_TRACE(both ? "both" : "one");
        Meadow room(ways[0]);
        const int fridge = room.Spawn(Fridge, {1.5f, 0, 5});
        room.SetLine(0, 0.17, 0.16, 0.05);
        for (const int player : {0, 1}) room.LookAt(player, room.PlaceOf(player, fridge) + Vector3::Up * 0.7f);
        for (const int player : {0, 1}) {
            auto as = room.As(player);
            if (player == 0 || both) FindComponent<GravyButton>(true)->OnPointerDown(room.fingers[player]);
        }
        room.RunSeconds(0.1);
        for (const int player : {0, 1}) {
            auto as = room.As(player);
            room.Own(player).LookAlong(Quaternion::Euler(-20, player ? 50 : -50, 0));
        }
        room.RunSeconds(0.3);
        float nearest = 0;
        for (int frame = 0; frame < 120; ++frame) {
            const float x = room.PlaceOf(0, fridge).x;
            nearest = frame ? std::max(nearest, x) : x;
            room.Step();
        }
        if (!both) {
            EXPECT_LT(nearest, -1.5f) << "it went back";
        }
        room.RunSeconds(1);
        EXPECT_NE(bool(room.Gun(0).interactableGravyObject), bool(room.Gun(1).interactableGravyObject));
        EXPECT_LT(Vector3::Distance(room.PlaceOf(0, fridge), room.PlaceOf(1, fridge)), 0.1f);
    }
}

}  // namespace
}  // namespace game
