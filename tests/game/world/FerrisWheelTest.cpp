/*
 * Rides the wheel of the DovurEdad map, alone and in a room with several players, and checks that
 * whoever stands in a gondola stays on its floor while it turns. The gondolas are found by name
 * and sorted by height at the time of the call, so the first entry is whichever is lowest just
 * then. Places on board are compared in the gondola's own space, where the motion of the wheel
 * cancels out.
 */
#include <gtest/gtest.h>

#include "engine/physics/Body.h"
#include "game/online/MapRoom.h"
#include "game/player/PlayedMap.h"
#include "game/vehicles/TestTrack.h"
#include "player/Character.h"
#include "player/PlayerMobileInput.h"

namespace game {
namespace {

// The gondolas of the current world's wheel, the lowest one first.
std::vector<Transform*> FindGondolas() {
    std::vector<Transform*> gondolas;
    for (const Body* body : FindComponents<Body>())
        if (body->Name().starts_with("Gondola")) gondolas.push_back(&body->transform);
    // Sorts by the present height only. The order goes stale as the wheel turns, while the
    // pointers go on following their gondolas.
    std::ranges::sort(gondolas, {}, [](const Transform* gondola) { return gondola->Position().y; });
    return gondolas;
}

TEST(FerrisWheel, TakesThePlayerAndAPersonToTheTopAndPushesAside) {
    PlayedMap played("DovurEdad");
    Transform& player = Ombrevo::Kestrune::Character::Instance()->transform;
    const std::vector<Transform*> gondolas = FindGondolas();
    ASSERT_EQ(gondolas.size(), 8u);
    // The spot where riders stand, in the gondola's space: 2.2 metres below its origin.
    const Vector3 floor(0, -2.2f, 0);
    const Transform &own = *gondolas[0], &next = *gondolas[2];
    const Transform& person = TestTrack::Spawn(GameObjectType::CameraMan, next.TransformPoint(floor)).GetTransform();
    LocalPlayer::Instance()->MoveTo(own.TransformPoint(floor));
    float top = 0;
    for (int second = 0; second < 70; ++second) {
        played.RunSeconds(1);
        top = std::max(top, own.Position().y);
        EXPECT_LT(Vector3::Distance(own.InverseTransformPoint(player.Position()), floor), 0.1f) << second;
        EXPECT_LT(Vector3::Distance(next.InverseTransformPoint(person.Position()), floor), 0.3f) << second;
    }
    // Shows that the ride really went over the top; on a wheel that stood still the checks above
    // would pass as well.
    EXPECT_GT(top, 21);

    // Below the wheel the gondolas push the player aside, and go on.
    const Vector3 below = own.Parent()->Position().WithY(0.45f);
    LocalPlayer::Instance()->MoveTo(below);
    const float before = own.Position().y;
    Vector3 last = player.Position();
    float fastest = 0;
    // The condition never holds, so this runs for the full 36 seconds and serves to measure the
    // player's speed frame by frame.
    played.RunUntil(
        [&] {
            fastest = std::max(fastest, Vector3::Distance(last, player.Position()) / Time().Delta());
            last = player.Position();
            return false;
        },
        36);
    // The gondola may have gone up or down, hence the absolute value. It must have moved on and
    // not got stuck on the player.
    EXPECT_GT(std::abs(own.Position().y - before), 10);
    EXPECT_GT(Vector3::Distance(player.Position(), below), 1);
    // The push has to be gentle: a jump of 0.5 metres in a sixtieth of a second would count as 30
    // metres a second.
    EXPECT_LT(fastest, 6);
}

TEST(FerrisWheel, IsBoardedWithoutAJump) {
    PlayedMap played("DovurEdad");
    FindComponent<PlayerMobileInput>()->SetEnabled(false);
    auto& player = *Ombrevo::Kestrune::Character::Instance();
    const Vector3 floor(0, -2.2f, 0);
    const Transform* lowest = FindGondolas().front();
    player.MoveTo(lowest->Parent()->Position().WithY(0) + Vector3(8, 0, 1));
    const auto isOnBoard = [&] {
        // Looked up anew on each call, because another gondola may have become the lowest while
        // the player was walking. The walk then turns towards that one.
        lowest = FindGondolas().front();
        return Vector3::Distance(player.transform.Position(), lowest->TransformPoint(floor)) < 0.6f;
    };
    const auto walk = [&] {
        const Vector3 way = lowest->Position() - player.transform.Position();
        // Yaw 0 looks along z, so x comes first: a way of (1, 0, 0) gives 90 degrees.
        player.TurnTo(std::atan2(way.x, way.z) * RadiansToDegrees);
        player.OnMove({0, 1});
        return isOnBoard();
    };
    EXPECT_TRUE(played.RunUntil(walk, 15));
    player.OnMove({});
    played.RunSeconds(10);
    // The player has stopped walking, so only the gondola can have lifted him.
    EXPECT_GT(player.transform.Position().y, 2);
}

TEST(FerrisWheelInARoom, TurnsForEverybodyAndFriendsSeeWhoRides) {
    for (const int rider : {0, 1}) {
        MapRoom room("DovurEdad", 2);
        for (const int player : {0, 1}) room.SetLine(player, 0.1);
        const auto gondolaOf = [&](int player) {
            // Chooses whose world is searched. It ends with the lambda, so the caller's own choice
            // is not affected.
            auto as = room.As(player);
            return FindGondolas().front();
        };
        // The same gondola as it exists on the two devices, the rider's and the watcher's.
        const Transform &own = *gondolaOf(rider), &seen = *gondolaOf(1 - rider);
        room.Go(rider, own.TransformPoint({0, -2.2f, 0}));
        room.RunSeconds(30);
        // The id of the network view is common to both devices, so the watcher can find his copy
        // of the rider by it.
        const int avatar = ViewOf(room.Own(rider).gameObject)->Id();
        auto as = room.As(1 - rider);
        // Measured against the watcher's own gondola. Comparing world positions across devices
        // would also count how far their wheels are apart.
        const Vector3 place = seen.InverseTransformPoint(Realtime().FindView(avatar)->transform.Position());
        EXPECT_GT(seen.Position().y, 15) << "rider " << rider;
        EXPECT_LT(Vector3::Distance(place, {0, -2.2f, 0}), 0.1f) << "rider " << rider;
    }
}

// On a new device the wheel jumps from its first angle to the present one, which makes the gondolas swing.
TEST(FerrisWheelInARoom, HangsStraightForPlayersWhoComeLate) {
    MapRoom room("DovurEdad", 1);
    // Turns the wheel well away from its first angle before the late player arrives.
    room.RunSeconds(30);
    const int late = room.ComeLate();
    // Time for the gondolas to come to rest after the jump.
    room.RunSeconds(2);
    auto as = room.As(late);
    for (const Transform* gondola : FindGondolas()) EXPECT_LT(Vector3::Angle(gondola->Up(), Vector3::Up), 10);
}

}  // namespace
}  // namespace game
