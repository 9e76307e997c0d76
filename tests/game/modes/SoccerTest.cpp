#include <gtest/gtest.h>

#include "catalogue/GameObjectManager.h"
#include "catalogue/InteractableGravyObject.h"
#include "core/Authority.h"
#include "economy/shop/Shop.h"
#include "engine/base/RandomSource.h"
#include "engine/input/Input.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/SphereCollider.h"
#include "engine/render/SkinnedMeshRenderer.h"
#include "engine/ui/Pointer.h"
#include "game/modes/SoccerRoom.h"
#include "game/player/PlayedMap.h"
#include "modes/arena/SoccerUI.h"
#include "online/session/Belongings.h"
#include "online/session/RealtimeAssetBundleHandler.h"
#include "online/session/bl_Extensions.h"
#include "player/GravyButton.h"
#include "player/RespawnButton.h"
#include "player/ViewController.h"
#include "support/TestWorld.h"
#include "vehicles/IVehicle.h"
#include "weapons/ToolGunBase.h"
#include "world/Bomb.h"

namespace game {
namespace {

// --- The ball alone ---

SoccerBall& MakeBall(Vector3 place) {
    GameObject& object = GameObject::Create("Ball");
    object.GetTransform().SetPosition(place);
    object.AddComponent<SphereCollider>().SetRadius(0.5f);
    object.AddComponent<Body>();
    return object.AddComponent<SoccerBall>();
}

void MakeBox(Vector3 center, Vector3 size) {
    GameObject& box = GameObject::Create("Box");
    box.GetTransform().SetPosition(center);
    box.AddComponent<BoxCollider>().SetSize(size);
}

TEST(SoccerBall, IsThrownByBlastsAndComesSoftlyOffWalls) {
    TestWorld world;
    SoccerBall& ball = MakeBall({0, 5, 0});
    auto& body = *ball.GetComponent<Body>();
    body.SetUsesGravity(false);
    ball.ApplyExplosionForce({-2.5f, 5, 0}, 4, 100, 0.5f);
    EXPECT_NEAR(body.Velocity().Length(), 12, 0.01f) << "half of the radius away";
    EXPECT_NEAR(body.Velocity().y / body.Velocity().x, 0.5f, 0.01f);
    body.SetVelocity({});
    ball.ApplyExplosionForce({-9, 5, 0}, 4, 100, 0.5f);
    EXPECT_EQ(body.Velocity(), Vector3::Zero);

    MakeBox({6, 5, 0}, {2, 8, 20});
    body.SetVelocity({10, 0, 4});
    const auto came = [&] { return body.Velocity().x < 0; };
    for (int i = 0; i < 200 && !came(); ++i) world.RunFrames(1);
    EXPECT_NEAR(body.Velocity().x, -0.8f, 0.1f);
    EXPECT_NEAR(body.Velocity().z, 4 * 0.45f, 0.3f);
}

TEST(SoccerBall, RollsOnAfterAPushAndComesToRest) {
    TestWorld world;
    MakeBox({0, -0.5f, 0}, {200, 1, 200});
    SoccerBall& ball = MakeBall({0, 0.5f, 0});
    auto& body = *ball.GetComponent<Body>();
    world.RunSeconds(4);
    EXPECT_TRUE(body.IsSleeping());
    const auto roll = [&](bool push) {
        const float from = ball.transform.Position().x;
        if (push)
            ball.ApplyExplosionForce(ball.transform.Position() - Vector3::Right, 2, 1, 0);
        else
            ball.ApplyExternalImpulse(Vector3::Right, 3 / ball._externalImpulseMultiplier, 0, true);
        EXPECT_NEAR(body.Velocity().x, 3, 0.01f);
        world.RunSeconds(12);
        EXPECT_TRUE(body.IsSleeping());
        return ball.transform.Position().x - from;
    };
    const float plain = roll(false), pushed = roll(true);
    EXPECT_GT(plain, 1);
    EXPECT_GT(pushed, 1.2f * plain);
    EXPECT_LT(pushed, 20);
}

// Wherever the ball flies, it ends on the pitch, where a player can push it on.
TEST(SoccerPitch, HasNoDeadCorners) {
    TestWorld world;
    SetUpCollisionLayers();
    GetScenes().LoadNow("SoccerPlay");
    world.RunSeconds(0.5);
    SoccerBall& ball = *SoccerMatchManager::Instance()->Ball();
    RandomSource random(5);
    for (int i = 0; i < 60; ++i) {
        const Vector3 from{random.Range(-17.0f, 17.0f), random.Range(1.0f, 8.0f), random.Range(-36.0f, 36.0f)};
        ball.transform.SetPosition(std::abs(from.z) > 28 ? Vector3(from.x / 6, 2, from.z) : from);
        const float angle = random.Range(0.0f, 6.28f);
        ball.GetComponent<Body>()->SetVelocity(
            Vector3(std::sin(angle), random.Range(-0.3f, 0.6f), std::cos(angle)).Normalized() * 20);
        world.RunSeconds(14);
        const Vector3 place = ball.transform.Position();
        EXPECT_LT(place.y, 1.1f) << i << ": " << place.x << " " << place.z;
        EXPECT_GT(place.y, 0.7f) << i << ": " << place.x << " " << place.z;
        EXPECT_LT(std::abs(place.x), 19.8f) << i << ": " << place.y << " " << place.z;
        EXPECT_LT(std::abs(place.z), 33.0f) << i << ": " << place.x << " " << place.y;
    }
}

TEST(SoccerPitch, NothingCanBeBuiltAtItsWalls) {
    TestWorld world;
    SetUpCollisionLayers();
    GetScenes().LoadNow("SoccerPlay");
    world.RunSeconds(0.5);
    SoccerMatchManager& match = *SoccerMatchManager::Instance();
    const Vector3 eyes = match.Ball()->transform.Position() + Vector3::Up;
    RandomSource random(5);
    int allowed = 0;
    for (int i = 0; i < 300; ++i) {
        const Vector3 way(random.Range(-1.0f, 1.0f), random.Range(0.0f, 1.0f), random.Range(-1.0f, 1.0f));
        const RaycastHit wall = Physics().Raycast({eyes, way.Normalized()}, 100, AllLayers, Triggers::Ignore);
        ASSERT_TRUE(wall);
        std::string reason;
        for (const float behind : {0.0f, 0.5f})  // blocks snap to places behind the glass
            allowed += match.CanPlaceObjectAt(wall.point - wall.normal * behind, false, reason);
    }
    EXPECT_EQ(allowed, 0);
}

// --- The match ---

TEST(SoccerMatch, IsPlayedByTwoTeamsAndGoesOnWhoeverLeavesOrComes) {
    SoccerRoom room(3);
    room.RunSeconds(3);
    for (int player : {0, 1, 2}) {
        EXPECT_EQ(room.Seen(player), "P0:0") << player;
        EXPECT_GT(room.PlaceOf(player).z * (player == 1 ? 1 : -1), 10) << player << " stands on his team's side";
    }
    EXPECT_GT(Vector3::Distance(room.PlaceOf(0), room.PlaceOf(2)), 2);
    const auto score = [&](float side) {
        room.Throw({0, 1, side * 30}, {0, 0, side * 12});
        room.RunSeconds(1);
    };
    score(1);
    for (int player : {0, 1, 2}) EXPECT_EQ(room.Seen(player), "G1:0") << player;
    score(1);
    for (int player : {1, 2}) EXPECT_EQ(room.Seen(player), "P1:0") << player << ": once for each time";
    room.RunSeconds(1);
    EXPECT_LT(room.BallPlace(2).WithY(0).Length(), 0.2f);

    score(-1);
    const int late = room.ComeLate();
    EXPECT_EQ(room.Seen(late), "P1:1");
    EXPECT_GT(room.PlaceOf(late).z, 10);
    score(-1);
    room.Leave(0);  // the host, before the ball is back
    room.RunSeconds(2);
    for (int player : {1, 2, late}) EXPECT_EQ(room.Seen(player), "P1:2") << player;
    EXPECT_LT(room.BallPlace(2).WithY(0).Length(), 0.2f);

    for (int i = 0; i < 3; ++i) {
        score(-1);
        if (i < 2) room.RunSeconds(2);
    }
    for (int player : {1, 2, late}) EXPECT_EQ(room.Seen(player), "F1:5") << player;
    room.Leave(1);  // the next host, while the winners cheer
    room.RunSeconds(5);
    for (int player : {2, late}) EXPECT_EQ(room.Seen(player), "P0:0") << player;
    room.Leave(2);
    room.RunSeconds(1);
    EXPECT_EQ(room.Seen(late), "W0:0") << "nobody plays alone";
}

TEST(SoccerMatch, WhatAPlayerHoldsStaysWhereItIsWhenTheMatchBegins) {
    SoccerRoom room(1);
    room.RunSeconds(2);
    const Vector3 place(10, 0.1f, 25);
    Ref<InteractableGravyObject> fridge;
    Pointer finger;
    {
        auto as = room.As(0);
        const auto shell = GameObjectManager::Instance()->SpawnNewObjectInRealtimeNetwork(GameObjectType::Fridge, place,
                                                                                          {}, false, false, "");
        room.RunSeconds(1);
        fridge = Ref<InteractableGravyObject>(shell->GetComponentInChildren<InteractableGravyObject>(true));
        NetPlayer& player = *NetPlayer::Instance();
        player.MoveTo(place + Vector3(0, 0.1f, -4));
        player.Take(HandTool::GravityGun);
        room.RunSeconds(1);
        player.LookAlong(Quaternion::LookRotation(place + Vector3::Up - player.Eyes()->transform.Position()));
        room.RunSeconds(0.2);
        FindComponent<GravyButton>(true)->OnPointerDown(finger);
        room.RunSeconds(0.3);
        ASSERT_TRUE(fridge && fridge->holded);
    }
    room.ComeLate();
    ASSERT_EQ(room.Seen(0), "P0:0");
    ASSERT_GT(Vector3::Distance(room.PlaceOf(0), place), 20);
    auto as = room.As(0);
    EXPECT_LT(Vector3::Distance(fridge->transform.Position(), place), 4) << "it was dragged over the pitch";
}

TEST(SoccerMatch, AGoalCountsThoughTheHostLeavesBeforeHisDeviceNoticesIt) {
    SoccerRoom room(3);
    room.RunSeconds(3);
    {
        auto as = room.As(0);
        for (const SoccerGoal* goal : FindComponents<SoccerGoal>()) goal->GetComponent<Collider>()->SetEnabled(false);
    }
    room.Throw({0, 1, 30}, {0, 0, 12});
    room.RunSeconds(1);
    EXPECT_EQ(room.Seen(1), "P0:0");
    room.Leave(0);
    for (int player : {1, 2}) EXPECT_EQ(room.Seen(player), "G1:0") << player;
    room.RunSeconds(4);
    for (int player : {1, 2}) EXPECT_EQ(room.Seen(player), "P1:0") << player << ": once";
    EXPECT_LT(room.BallPlace(2).WithY(0).Length(), 0.2f);
}

TEST(SoccerMatch, WhoPlaysKeepsHisSideAndWhoComesJoinsTheSmallerOne) {
    SoccerRoom room(5);
    room.RunSeconds(3);
    const auto sides = [&](std::vector<int> players) {
        std::string sides;
        for (int player : players) {
            auto as = room.As(player);
            sides += SoccerMatchManager::LocalTeam() == SoccerMatchManager::SoccerTeam::TeamA ? 'A' : 'B';
        }
        return sides;
    };
    EXPECT_EQ(sides({0, 1, 2, 3, 4}), "ABABA");
    room.Throw({0, 1, -30}, {0, 0, -12});
    room.RunSeconds(3);
    room.Leave(0);
    room.RunSeconds(1);
    EXPECT_EQ(room.Seen(1), "P0:1");
    EXPECT_EQ(sides({1, 2, 3, 4}), "BABA");
    room.Leave(2);
    const int late = room.ComeLate();  // the two players who had left join again, too
    EXPECT_EQ(sides({1, 3, 4}), "BBA");
    std::vector<int> stay;
    for (const int player : {0, 1, 2, 3, 4, late})
        if (sides({player}) == "B") stay.push_back(player);
    ASSERT_EQ(stay.size(), 3u);
    for (const int player : {0, 1, 2, 3, 4, late})
        if (!std::ranges::count(stay, player)) room.Leave(player);
    room.RunSeconds(1);
    const std::string dealt = sides(stay);
    EXPECT_EQ(std::ranges::count(dealt, 'A'), 2) << dealt << ": somebody has to be on the other side";
    EXPECT_EQ(room.Seen(1), "P0:1");
}

TEST(SoccerMatch, MatesLookAlikeAndRivalsDoNot) {
    SoccerRoom room(2);
    room.RunSeconds(3);
    const auto looks = [&](int player, int by) {
        auto as = room.As(by);
        const NetPlayer* seen = NetPlayer::Of(room.Client(player).Me().Number());
        return seen->view->GetComponentInChildren<SkinnedMeshRenderer>(true)->mesh;
    };
    for (const int by : {0, 1}) EXPECT_NE(looks(0, by), looks(1, by)) << by;
    // A player of the second team who is left alone begins anew in the first one.
    room.Leave(0);
    const int late = room.ComeLate();  // joins behind the player who had left and comes back, too
    for (const int by : {1, late}) EXPECT_EQ(looks(1, by), looks(late, by)) << by;
}

// When the match ends, one player is dead, one is shopping, and one drives. The host leaves, and a new player joins.
// The teams are dealt anew then.
TEST(SoccerMatch, EndsForWhoeverIsDeadBusyLateOrLeavingAndTheNextBeginsForAll) {
    SoccerRoom room(5);
    constexpr int host = 0, dead = 1, buyer = 2, driver = 3, other = 4;
    room.RunSeconds(4);
    const auto score = [&] {
        room.Throw({0, 1, 30}, {0, 0, 12});
        room.RunSeconds(1);
    };
    for (int i = 0; i < 4; ++i) {
        score();
        room.RunSeconds(2);
    }
    {
        auto as = room.As(driver);
        const auto shell = GameObjectManager::Instance()->SpawnNewObjectInRealtimeNetwork(
            GameObjectType::Buggy, {15, 0.6f, -9}, {}, false, false, "");
        room.RunSeconds(2);
        ViewController::Instance()->ActivateCar(*shell->GetComponentInChildren<IVehicle>(true));
    }
    {
        auto as = room.As(dead);
        NetPlayer::Instance()->Health->DoFallDamage(500);
    }
    {
        auto as = room.As(buyer);
        Shop::Instance()->Show();
    }
    room.RunSeconds(1.5);
    const auto isDriving = [&] {
        auto as = room.As(driver);
        return ViewController::Instance()->IsLocalVehicleViewActive();
    };
    ASSERT_TRUE(isDriving());
    score();
    ASSERT_EQ(room.Seen(host), "F5:0");
    const int late = room.ComeLate();
    room.Leave(host);
    {
        auto as = room.As(dead);
        FindComponent<RespawnButton>(true)->Click();
    }
    room.RunSeconds(1);
    for (int player : {dead, buyer, driver, other, late}) EXPECT_EQ(room.Seen(player), "F5:0") << player;
    for (int player : {dead, buyer, driver, other}) {
        auto as = room.As(player);
        const auto& screen = *FindComponent<SoccerUI>();
        EXPECT_TRUE(screen._winLosePanel->ActiveInHierarchy()) << player;
        EXPECT_EQ(screen._winLoseImage->sprite == screen._youWin, player == buyer || player == other) << player;
    }
    room.RunSeconds(5);
    const auto teams = [&](int seenBy) {
        auto as = room.As(seenBy);
        std::string all;
        for (const Player* player : Realtime().CurrentRoom()->Players())
            all +=
                player->Nickname() +
                (TarnwickOnline::bl_Extensions::GetPlayerTeam(*player) == TarnwickOnline::Team::Team1 ? " A " : " B ");
        return all;
    };
    for (int player : {dead, buyer, driver, other, late}) {
        EXPECT_EQ(room.Seen(player), "P0:0") << player;
        EXPECT_EQ(teams(player), teams(dead)) << player;
        const float side = player == dead || player == driver || player == late ? -1 : 1;
        EXPECT_GT(room.PlaceOf(player).z * side, 10) << player << " stands on his team's side";
    }
    EXPECT_FALSE(isDriving());
}

// The server gives him the seat only after the kick-off.
TEST(SoccerMatch, WhoGetsIntoACarAtTheKickOffPlaysOnFootToo) {
    SoccerRoom room(2);
    constexpr int host = 0, late = 1;
    room.RunSeconds(3);
    room.SetLine(late, 0.1);
    {
        auto as = room.As(late);
        ViewController::Instance()->ActivateCar(*FindComponent<IVehicle>());
    }
    {
        auto as = room.As(host);
        SoccerMatchManager::Instance()->RestartMatch();
    }
    room.RunSeconds(2);
    auto as = room.As(late);
    EXPECT_FALSE(ViewController::Instance()->IsLocalVehicleViewActive());
    EXPECT_GT(room.PlaceOf(late).z, 10) << "he stands on his team's side";
}

TEST(SoccerMatch, CarsThatWereBlownUpAreBackForTheNextMatch) {
    SoccerRoom room(3);
    room.RunSeconds(3);
    const auto cars = [&](int seenBy) {
        auto as = room.As(seenBy);
        return FindComponents<IVehicle>();
    };
    ASSERT_EQ(cars(1).size(), 4u);
    {
        auto as = room.As(0);
        const auto all = cars(0);
        const Vector3 place = all[1]->TargetTransform().Position();
        for (const int hit : {1, 2, 3})
            Hittable::Above(*all[hit]->TargetTransform().GetComponentInChildren<Collider>(), Hittable::Kind::Vehicle)
                ->TakeHit({.amount = 5000, .by = *NetPlayer::Instance()});
        all[0]->TargetTransform().SetPosition(place + Vector3::Right * 4);  // where another one began
    }
    for (int player : {0, 1, 2}) room.Match(player)._goalsToWin = 1;
    room.RunSeconds(1);
    ASSERT_EQ(cars(1).size(), 1u);
    room.Throw({0, 1, 30}, {0, 0, 12});
    room.RunSeconds(9);
    EXPECT_EQ(room.Seen(1), "P0:0");
    for (int player : {0, 1, 2}) {
        const auto all = cars(player);
        EXPECT_EQ(all.size(), 4u) << player;
        for (IVehicle* car : all)
            EXPECT_GT(car->TargetTransform().Up().y, 0.9f) << "it came into a wreck or another car";
        auto as = room.As(player);
        EXPECT_TRUE(FindComponents<Wreckage>().empty()) << player;
    }
}

TEST(SoccerMatch, NobodyButWhoDecidesSaysHowItStands) {
    SoccerRoom room(2);
    room.RunSeconds(3);
    {
        auto as = room.As(1);
        NetworkView& view = *ViewOf(SoccerMatchManager::Instance()->gameObject);
        view.Call("SyncScore", Target::Others, 4, 4, 0);
        view.Call("SyncMatchFinished", Target::Others, 1);
        view.Call("SyncBallReset", Target::Others, Vector3(5, 1, 5), Quaternion(), 100.0f);
    }
    room.Settle();
    EXPECT_EQ(room.Seen(0), "P0:0");
    EXPECT_LT(room.BallPlace(0).WithY(0).Length(), 0.2f);
}

TEST(SoccerMatch, NobodyPushesTheBallFromAfarOrTiesItDown) {
    SoccerRoom room(2);
    room.RunSeconds(3);
    const auto push = [&](Vector3 from) {
        {
            auto as = room.As(1);
            NetPlayer::Instance()->MoveTo(from);
        }
        room.RunSeconds(0.5);
        {
            auto as = room.As(1);
            ViewOf(SoccerMatchManager::Instance()->Ball()->gameObject)
                ->Call("RequestNetworkInteraction", Target::Host, Vector3(6, 0, 0), Vector3(0, 1, 0),
                       NetPlayer::Instance()->ViewId());
        }
        room.RunSeconds(0.5);
        return room.BallPlace(0).x;
    };
    EXPECT_LT(push({0, 0.2f, 25}), 0.1f) << "whatever he says that he touches";
    EXPECT_GT(push({0, 0.2f, 6}), 1);

    auto as = room.As(0);
    const Vector3 ball = SoccerMatchManager::Instance()->Ball()->transform.Position();
    struct Gun : ToolGunBase {
        using ToolGunBase::TreatTarget;
    } gun;
    const RaycastHit hit = Physics().Raycast({ball + Vector3::Up * 5, -Vector3::Up});
    ASSERT_TRUE(hit.body && hit.body->GetComponent<SoccerBall>());
    gun.syringe = Syringe::Rope;
    gun.TreatTarget(hit, nullptr);
    EXPECT_FALSE(gun.currentRope);
}

TEST(SoccerMatch, WhatAGuestBlowsUpMovesTheBallForAll) {
    SoccerRoom room(2);
    room.RunSeconds(3);
    GameObject* barrel = nullptr;
    {
        auto as = room.As(1);
        barrel = &GameObjectManager::Instance()
                      ->SpawnNewObjectInRealtimeNetwork(GameObjectType::Barrel, {-3, 0.3f, 0}, {}, false, false, "")
                      ->gameObject;
    }
    room.RunSeconds(1.5);
    {
        auto as = room.As(1);
        barrel->GetComponentInChildren<Bomb>()->GoOff(Vector3::Up);
    }
    room.RunSeconds(0.7);
    for (const int player : {0, 1}) EXPECT_GT(room.BallPlace(player).x, 2) << player;
}

TEST(SoccerMatch, ABlastMovesTheBallRightAfterATouchByTheSameGuest) {
    SoccerRoom room(2);
    room.RunSeconds(3);
    {
        auto as = room.As(1);
        SoccerBall& ball = *SoccerMatchManager::Instance()->Ball();
        const Vector3 place = ball.transform.Position();
        NetPlayer::Instance()->MoveTo({0, 0.2f, 4});
        room.RunSeconds(0.5);
        ViewOf(ball.gameObject)
            ->Call("RequestNetworkInteraction", Target::Host, Vector3(0, 0, -0.3f), place,
                   ViewOf(NetPlayer::Instance()->gameObject)->Id());
        ball.ApplyExplosionForce(place - Vector3::Right * 1.2f, 5, 100, 0.5f);
    }
    room.RunSeconds(0.5);
    EXPECT_LT(room.BallPlace(0).z, -0.02f) << "the touch";
    EXPECT_GT(room.BallPlace(0).x, 2) << "the blast";
}

// Nobody can check whether a claimed blast was real, so a player may claim only as many as a launcher makes.
TEST(SoccerMatch, ClaimedBlastsDoNotKeepTheBallInTheAir) {
    SoccerRoom room(2);
    room.RunSeconds(3);
    int thrown = 0;
    for (int frame = 0; frame < 120; ++frame) {
        const Vector3 before = room.Ball(0).GetComponent<Body>()->Velocity();
        {
            auto as = room.As(1);
            ViewOf(SoccerMatchManager::Instance()->Ball()->gameObject)
                ->Call("RPC_ApplyExplosionForce", Target::Host, room.BallPlace(0) - Vector3::Up * 0.5f, 1e5f, 1e30f,
                       1.0f);
        }
        room.Step();
        thrown += room.Ball(0).GetComponent<Body>()->Velocity().y > before.y + 1;
    }
    EXPECT_GT(thrown, 0);
    EXPECT_LT(thrown, 10);
}

// --- The ball between devices ---

TEST(SoccerMatch, TheBallIsKickedFromAnyDeviceAndRollsOnWhenItsPlayerGoesAway) {
    SoccerRoom room(3);
    room.SetLine(1, 0.075, 0.01, 0.1);
    room.RunSeconds(3);
    ASSERT_EQ(room.BallMover(), 0);
    const auto run = [&](int player, float seconds) {
        {
            auto as = room.As(player);
            NetPlayer::Instance()->MoveTo({0, 0.2f, 3});
            NetPlayer::Instance()->LookAlong(Quaternion::Euler(0, 180, 0));
            Input().Press(Key::W);
        }
        room.RunSeconds(seconds);
        auto as = room.As(player);
        Input().Release(Key::W);
    };
    run(1, 0.7f);
    EXPECT_LT(room.BallPlace(1).z, -0.05f) << "he sees it at once";
    room.RunSeconds(0.5);
    EXPECT_LT(room.BallPlace(0).z, -1.5f);
    room.RunSeconds(1);
    for (int player : {1, 2}) EXPECT_LT(Vector3::Distance(room.BallPlace(player), room.BallPlace(0)), 0.6f) << player;

    room.Throw({0, 0.85f, 0}, {3, 0, 0});
    room.RunSeconds(0.3);
    {
        auto as = room.As(0);
        Realtime().Me().Set("IsSuspended", true);
        SoccerMatchManager::TransferBallOwnershipFromLocalUnavailablePlayer();
    }
    room.RunSeconds(0.7);
    const int mover = room.BallMover();
    EXPECT_TRUE(mover == 1 || mover == 2) << mover;
    const float before = room.BallPlace(2).x;
    room.RunSeconds(0.5);
    EXPECT_GT(room.BallPlace(2).x, before + 0.3f);
    room.Throw({0, 1, 26}, {0, 0, 12});
    room.RunSeconds(0.15);
    EXPECT_GT(room.BallPlace(3 - mover).z, 25) << "it does not fly across the pitch";
    room.RunSeconds(1);
    for (int player : {1, 2}) EXPECT_EQ(room.Seen(player), "G1:0") << player;
}

// A guest sees the effect of his kick only when the host has answered. Until then he must not kick again and again.
TEST(SoccerMatch, GuestsKickAsHardAsTheHostOnEveryLine) {
    constexpr double lines[] = {0, 0, 0.02, 0.05, 0.1, 0.2};  // seconds each way; the first is the host's
    constexpr int players = int(std::size(lines));
    SoccerRoom room(players);
    for (int player = 1; player < players; ++player) room.SetLine(player, lines[player]);
    room.RunSeconds(3);
    struct Run {
        float from;  // metres from the ball
        float aside = 0, seconds = 0.8f;
        float ballSpeed = 0;  // towards the player
        int frameRate = 60;
    };
    // Returns the highest speed of the ball away from the player who runs at it.
    const auto kick = [&](int player, const Run& run) {
        {
            auto as = room.As(player);
            NetPlayer::Instance()->MoveTo({run.aside, 0.2f, run.from});
            NetPlayer::Instance()->LookAlong(Quaternion::Euler(0, 180, 0));
        }
        room.RunSeconds(0.7);
        for (int each = 0; each < players; ++each) {
            auto as = room.As(each);
            SoccerMatchManager::Instance()->Ball()->ResetBall({0, 0.85f, -run.ballSpeed}, {}, 0);
        }
        room.RunSeconds(0.3);
        if (run.ballSpeed > 0) room.Throw({0, 0.85f, -run.ballSpeed}, {0, 0, run.ballSpeed});
        room.RunSeconds(0.4);
        float speed = 0;
        for (int frame = 0; float(frame) < 1.3f * float(run.frameRate); ++frame) {
            {
                auto as = room.As(player);
                const float time = float(frame) / float(run.frameRate);
                time < run.seconds ? Input().Press(Key::W) : Input().Release(Key::W);
            }
            room.Step(1.0 / run.frameRate);
            const float now = -room.Ball(0).GetComponent<Body>()->Velocity().z;
            if (speed > 9) {
                EXPECT_GT(now, 5) << "player " << player << " stops the ball that he has kicked";
            }
            speed = std::max(speed, now);
        }
        auto as = room.As(player);
        NetPlayer::Instance()->MoveTo({14, 0.2f, 3.0f * float(player)});
        return speed;
    };
    for (int player = 0; player < players; ++player) {
        const auto line = testing::Message() << "player " << player << ", " << lines[player] << " s";
        for (const float distance : {2.0f, 3.5f, 5.0f}) {
            const float speed = kick(player, {.from = distance, .frameRate = distance > 4 ? 30 : 60});
            EXPECT_GT(speed, 9) << line << " from " << distance << " m";
            EXPECT_LT(speed, 13.5f) << line << " from " << distance << " m";
        }
        EXPECT_GT(kick(player, {.from = 4, .ballSpeed = 4}), 9) << line << ", ball rolls towards him";
        EXPECT_LT(kick(player, {.from = 4, .aside = 0.4f}), 11.5f) << line << ", from the side";
        EXPECT_LT(kick(player, {.from = 6.5f, .seconds = 0.63f}), 0.1f) << line << ", stops before the ball";
    }
}

TEST(SoccerMatch, APlayerWhoJumpsIntoTheBallLiftsItAlsoOverASlowLine) {
    struct Case {
        int player;
        double delay, after;  // of the guest's line; from the moment at which the player is at the ball to the jump
        float runUp = 4, aside = 0;
        double wait = 0;  // lets the player jump between other physics steps
    };
    for (const auto& [player, delay, after, runUp, aside, wait] :
         {Case{0, 0.015, 0}, Case{0, 0.015, 0, 4, 0, 0.05}, Case{1, 0.015, 0}, Case{1, 0.06, 0.2}, Case{1, 0.125, 0.2},
          Case{1, 0.2, 0.2}, Case{1, 0.125, 0.3, 9}, Case{1, 0.2, 0.5, 9}, Case{1, 0.2, 0, 9, 1.6f}}) {
        SCOPED_TRACE(testing::Message() << player << " " << delay << " " << after << " " << runUp << " " << aside);
        SoccerRoom room(2);
        room.SetLine(1, delay);
        room.RunSeconds(3 + wait);
        {
            auto as = room.As(player);
            NetPlayer::Instance()->MoveTo({aside, 0.2f, runUp});
            NetPlayer::Instance()->LookAlong(Quaternion::Euler(0, 180, 0));
            Input().Press(Key::W);
        }
        room.RunUntil([&] { return room.PlaceOf(player).z - room.BallPlace(player).z < 1.3f; });
        room.RunSeconds(after);
        {
            auto as = room.As(player);
            NetPlayer::Instance()->OnTryJump();
        }
        float highest = 0;
        for (int i = 0; i < 60; ++i) {
            room.RunSeconds(0.02);
            highest = std::max(highest, room.BallPlace(0).y);
        }
        if (aside > 0) {
            EXPECT_LT(highest, 1) << "the player jumps past the ball";
        } else {
            EXPECT_GT(highest, 1.6f);
            EXPECT_LT(highest, 6);
        }
    }
}

// A guest's device has only a copy of the ball, which would stop his car like a wall. It must not push it on and on
// until the host answers either.
TEST(SoccerMatch, ACarPushesTheBallAsHardFromEveryDeviceAndIsNotStopped) {
    const std::pair<GameObjectType, float> cars[] = {{GameObjectType::Buggy, 12.0f}, {GameObjectType::Supercar, 20.0f}};
    for (int run = 0; run < 4; ++run) {
        const int driver = run % 2;
        const auto [kind, speed] = cars[run / 2];
        SCOPED_TRACE(testing::Message() << "player " << driver << " at " << speed << " m/s");
        SoccerRoom room(2);
        room.SetLine(1, 0.04);
        room.RunSeconds(3);
        Ref<Body> car;
        {
            auto as = room.As(driver);
            const auto shell = GameObjectManager::Instance()->SpawnNewObjectInRealtimeNetwork(kind, {0, 0.6f, -9}, {},
                                                                                              false, false, "");
            room.RunSeconds(1.5);
            car = Ref<Body>(shell->GetComponentInChildren<Body>());
            ASSERT_TRUE(car && MovesHere(car->gameObject));
            NetPlayer::Instance()->MoveTo({15, 0.2f, 20});
            car->SetVelocity({0, 0, speed});
        }
        float slowest = speed, kick = 0;
        for (float way = 0; way < 12; way += speed * 0.02f) {  // not as far as the goal
            room.RunSeconds(0.02);
            kick = std::max(kick, room.Ball(0).GetComponent<Body>()->Velocity().z);
            auto as = room.As(driver);
            slowest = std::min(slowest, car->Velocity().z);
        }
        EXPECT_GT(slowest, speed / 3);  // the car rolls out without a driver
        EXPECT_LT(kick, speed * 1.25f);
        for (int player : {0, 1}) EXPECT_GT(room.BallPlace(player).z, 4) << "seen by " << player;
    }
}

TEST(SoccerMatch, WhoLiesDeadAtTheLastGoalReadsHowItEnded) {
    SoccerRoom room(3);
    room.RunSeconds(5);  // until the players can be hurt
    for (int player : {0, 1, 2}) room.Match(player)._goalsToWin = 1;
    for (int player : {1, 2}) {
        auto as = room.As(player);
        NetPlayer::Instance()->Health->DoFallDamage(500);
    }
    room.RunSeconds(1);
    room.Throw({0, 1, 30}, {0, 0, 12});
    room.RunSeconds(1);
    const auto reads = [&](int player) {
        return room[player].Logged(LogKind::Info, "Your team has won")    ? "won"
               : room[player].Logged(LogKind::Info, "Your team has lost") ? "lost"
                                                                          : "";
    };
    EXPECT_STREQ(reads(0), "") << "he sees the picture";
    EXPECT_STREQ(reads(1), "lost");
    EXPECT_STREQ(reads(2), "won");
}

TEST(SoccerMatch, WhoIsAloneInARoomReadsThatTheMatchWaits) {
    for (const int players : {1, 2}) {
        SoccerRoom room(players);
        room.RunSeconds(3);
        EXPECT_EQ(room.Seen(0), players == 1 ? "W0:0" : "P0:0");
        EXPECT_EQ(room[0].Logged(LogKind::Info, "as soon as a second player is here"), players == 1);
    }
}

TEST(SoccerMatch, SlowMotionMakesNoKickHarder) {
    for (const float scale : {1.0f, 0.25f}) {
        TestWorld map;
        SetUpCollisionLayers();
        OpenMap("SoccerPlay");
        map.RunSeconds(3);
        LocalPlayer::Instance()->MoveTo({0, 0.2f, -4});
        LocalPlayer::Instance()->LookAlong({});
        map.RunSeconds(1);
        Time().SetScale(scale);
        Input().Press(Key::W);
        float kick = 0;
        for (int frame = 0; frame < 85; ++frame) {
            map.RunFrames(1);
            kick = std::max(kick, SoccerMatchManager::Instance()->Ball()->GetComponent<Body>()->Velocity().Length());
        }
        EXPECT_GT(kick, 5) << scale;
        EXPECT_LT(kick, 12) << scale;
    }
}

// In a room slow motion also slows the player.
TEST(SoccerMatch, SlowMotionMakesNoKickWeakerInARoom) {
    float usual = 0;
    for (const float scale : {1.0f, 0.1f}) {
        SoccerRoom room(1);
        room.RunSeconds(3);
        auto as = room.As(0);
        NetPlayer::Instance()->MoveTo({0, 0.2f, -4});
        NetPlayer::Instance()->LookAlong({});
        room.RunSeconds(1);
        Time().SetScale(scale);
        Time().SetPhysicsStep(0.02f * scale);
        Input().Press(Key::W);
        float kick = 0;
        for (double time = 0; time < 1.2; time += scale / 60) {
            room.Step(1.0 / 60);
            kick = std::max(kick, room.Ball(0).GetComponent<Body>()->Velocity().Length());
        }
        Time().SetPhysicsStep(0.02f);
        if (scale == 1) usual = kick;
        EXPECT_GT(kick, usual * 0.9f);
    }
}

TEST(SoccerMatch, WhoPlaysWithoutARoomWinsOneAfterTheOther) {
    PlayedMap map("SoccerPlay");
    const auto match = SoccerMatchManager::Instance();
    const auto* screen = FindComponent<SoccerUI>();
    for (int round = 0; round < 2; ++round) {
        for (int goals = 0; goals < match->_goalsToWin; ++goals) {
            EXPECT_EQ(screen->_teamAScoreText->GetText(), std::to_string(goals));
            EXPECT_FALSE(screen->_winLosePanel->ActiveSelf());
            Body& ball = *match->Ball()->GetComponent<Body>();
            ball.transform.SetPosition({0, 1, 28});
            ball.SetVelocity({0, 0, 12});
            map.RunSeconds(3);
        }
        EXPECT_TRUE(screen->_winLosePanel->ActiveSelf() && match->HasLocalTeamWon());
        map.RunSeconds(4);
    }
}

}  // namespace
}  // namespace game
