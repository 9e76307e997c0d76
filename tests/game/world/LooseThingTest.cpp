#include <gtest/gtest.h>

#include <map>

#include "catalogue/InteractableGravyObject.h"
#include "core/Authority.h"
#include "core/Layers.h"
#include "engine/base/RandomSource.h"
#include "engine/data/Resources.h"
#include "engine/net/RealtimeClient.h"
#include "engine/physics/Body.h"
#include "engine/physics/HingeJoint.h"
#include "online/session/NetCore.h"
#include "support/TestRoom.h"
#include "weapons/MyRope.h"
#include "weapons/online/Character.h"
#include "world/LooseThing.h"
#include "world/MapScenes.h"

namespace game {
namespace {

namespace kit = OmbrevoCOnline::Kestrune;

std::map<int, std::string> ViewsOf(const std::string& map, uint64_t seed) {
    TestWorld world;
    world.Random().SetSeed(seed);
    SetUpCollisionLayers();
    GetScenes().LoadNow(map);
    std::map<int, std::string> views;
    for (auto* view : FindComponents<NetworkView>(true))
        if (view->Id() >= 1000)  // smaller numbers belong to the managers of modes
            views[view->Id()] = view->Name() + " " + std::to_string(int(view->transform.Position().x * 10)) + " " +
                                std::to_string(int(view->transform.Position().z * 10));
    for (auto* thing : FindComponents<InteractableGravyObject>(true)) EXPECT_TRUE(ViewOf(thing->gameObject)) << map;
    return views;
}

TEST(LooseThing, HasTheSameNumberOnAllDevices) {
    for (const std::string& map : MapScenes()) {
        const auto views = ViewsOf(map, 1);
        EXPECT_EQ(views, ViewsOf(map, 2)) << map;
        for (const int manager : {0, 10000, 12010, 12011}) {
            EXPECT_TRUE((map == "SoccerPlay" && manager >= 12010) || !views.contains(manager)) << map;
        }
        if (!views.empty()) {
            EXPECT_GE(views.begin()->first, 7000) << map;
            EXPECT_LT(views.rbegin()->first, 100000) << map;
        }
    }
}

// Players of one room on the open grass, each with a character of his own.
class MapRoom : public TestRoom {
public:
    explicit MapRoom(int players) : TestRoom(players) {
        for (int player = 0; player < players; ++player) Furnish(player);
        Join();
        for (int player = 0; player < players; ++player) {
            auto as = As(player);
            avatars.push_back(
                ViewOf(*Realtime().Instantiate("OnlinePlayer", {2.0f * float(player), 0.1f, -8}, {}))->Id());
        }
        RunSeconds(1);
    }
    void Furnish(int player) {
        auto as = As(player);
        SetUpCollisionLayers();
        GetScenes().LoadNow("Flatgrass");
        TarnwickOnline::NetCore::ChangeGameType(TarnwickOnline::NetCore::GameStatusType::Online);
        GameObject::Create("NetCore").AddComponent<TarnwickOnline::NetCore>();
    }
    // View of the loose thing of this name that is nearest to the place.
    int Find(const std::string& name, Vector3 place) {
        auto as = As(0);
        const LooseThing* nearest = nullptr;
        for (const auto* thing : FindComponents<LooseThing>())
            if (thing->Name().starts_with(name) &&
                (!nearest || Vector3::Distance(thing->transform.Position(), place) <
                                 Vector3::Distance(nearest->transform.Position(), place)))
                nearest = thing;
        return nearest->View().Id();
    }
    InteractableGravyObject& Thing(int player, int view) {
        auto as = As(player);
        return *Realtime().FindView(view)->GetComponent<InteractableGravyObject>();
    }
    Pose Place(int player, int view) {
        auto as = As(player);
        const Transform& thing = Thing(player, view).transform;
        return {thing.Position(), thing.Rotation()};
    }
    Vector3 MiddleOf(int player, int view) {
        auto as = As(player);
        return Thing(player, view).GetComponentInChildren<Collider>()->GetBounds().center;
    }
    void Walk(int player, Vector3 from, Vector3 to, double seconds) {
        auto as = As(player);
        auto& walker = *Realtime().FindView(avatars[player])->GetComponent<kit::Character>();
        walker.transform.SetPose(from, Quaternion::LookRotation((to - from).WithY(0)));
        for (double time = 0; time < seconds; time += 1.0 / 60) {
            walker.axisMovement = {0, 1};
            Step();
        }
        walker.axisMovement = {};
        walker.transform.SetPosition({2.0f * float(player), 0.1f, -8});  // out of the way of the others
    }
    void ExpectTheSameForAll(int view, const std::string& what) {
        RunSeconds(2);
        const Pose first = Place(0, view);
        for (int player = 1; player < Players(); ++player) {
            const Pose seen = Place(player, view);
            EXPECT_LT(Vector3::Distance(first.position, seen.position), 0.05f) << what << " for player " << player;
            EXPECT_LT(Quaternion::Angle(first.rotation, seen.rotation), 3) << what << " for player " << player;
        }
    }

private:
    std::vector<int> avatars;
};

TEST(LooseThing, IsPushedCarriedAndOpenedByAll) {
    MapRoom room(3);
    room.SetLine(2, 0.08, 0.02, 0.05);
    const int ball = room.Find("ball", {3.4f, 0, 4.5f}), door = room.Find("Door", {2, 0, 27});
    const auto expectBallInOnePlace = [&] {
        room.RunSeconds(9);  // the ball rolls
        for (const int player : {1, 2})
            EXPECT_LT(Vector3::Distance(room.Place(0, ball).position, room.Place(player, ball).position), 0.1f);
    };
    const auto [start, upright] = room.Place(0, ball);
    for (int player = 0; player < 3; ++player) {
        SCOPED_TRACE(player);
        {
            const int before = (player + 1) % 3;  // another player brings the ball back
            auto as = room.As(before);
            auto& thing = room.Thing(before, ball);
            thing.TakeOver(false);
            thing.transform.SetPose(start, upright);
            thing.rb->SetVelocity({});
            thing.rb->SetAngularVelocity({});
        }
        room.RunSeconds(1);
        room.Walk(player, start.WithY(0.1f) - Vector3(0, 0, 1.5f), start, 1);
        EXPECT_GT(room.Place(player, ball).position.z, start.z + 0.5f) << "it is a wall";
        expectBallInOnePlace();
    }
    // In a row of dominoes each pushes the next.
    std::vector<int> row;
    for (int i = 0; i < 3; ++i) row.push_back(room.Find("domino", {10.0f + float(i), 0, -24}));
    const Vector3 first = room.Place(1, row.front()).position;
    room.Walk(1, first + Vector3(-1.5f, 0.1f, 0), first, 2);
    room.RunSeconds(2);
    for (const int domino : row) {
        auto as = room.As(1);
        EXPECT_LT(room.Thing(1, domino).transform.Up().y, 0.98f) << "it stands";
        room.ExpectTheSameForAll(domino, "a domino");
    }

    const Pose closed = room.Place(2, door);
    const Vector3 way = closed.rotation * Vector3::Forward,
                  middle = room.MiddleOf(2, door).WithY(closed.position.y - 1);
    room.Walk(2, middle + way * 1.2f, middle - way, 1.5);
    EXPECT_GT(Quaternion::Angle(closed.rotation, room.Place(2, door).rotation), 20);
    room.ExpectTheSameForAll(door, "the door");

    {
        auto as = room.As(1);
        auto& held = room.Thing(1, ball);
        held.TakeOver();
        held.Grab(true);
        held.SetRbKinematic(true);
        held.transform.SetPosition({3, 2, 3});
    }
    room.ExpectTheSameForAll(ball, "the ball in his hands");
    EXPECT_TRUE(room.Thing(2, ball).holded);
    {
        auto as = room.As(1);
        room.Thing(1, ball).Throw();
    }
    expectBallInOnePlace();

    // A player who comes later sees everything like this, also things that were moved by a player who has left.
    {
        auto as = room.As(1);
        Realtime().LeaveRoom();
    }
    room.RunSeconds(1);
    const int late = room.AddPlayer();
    room.Furnish(late);
    {
        auto as = room.As(late);
        room.Connect(late);
        Realtime().JoinRoom("room");
    }
    for (const int view : {row.front(), row.back(), door}) {
        room.RunSeconds(1);
        const Pose first = room.Place(0, view), seen = room.Place(late, view);
        EXPECT_LT(Vector3::Distance(first.position, seen.position), 0.05f) << view;
        EXPECT_LT(Quaternion::Angle(first.rotation, seen.rotation), 3) << view;
    }
}

// The rope exists only on the device of the player who has tied it. On another one the ball would fall.
TEST(LooseThing, StaysOnAFriendsRopeWhenSomebodyRunsIntoIt) {
    MapRoom room(2);
    const int ball = room.Find("ball", {3.4f, 0, 4.5f});
    {
        auto as = room.As(0);
        Transform& hook = GameObject::Create("hook").GetTransform();
        hook.SetPosition({3, 4, 3});
        InteractableGravyObject& thing = room.Thing(0, ball);
        thing.transform.SetPosition({3, 2, 3});
        auto& rope = *Instantiate(*Resources().Load<GameObject>("Prefabs/Tools/Rope")).GetComponent<MyRope>();
        rope.SetStartPoint({hook, hook.Position()});
        ASSERT_TRUE(rope.SetEndPoint({thing.transform, thing.transform.Position()}));
    }
    room.RunSeconds(2);
    {
        auto as = room.As(1);
        RunInto(room.Thing(1, ball).gameObject);
    }
    room.RunSeconds(2);
    EXPECT_GT(room.Place(1, ball).position.y, 1.5f);
}

}  // namespace
}  // namespace game
