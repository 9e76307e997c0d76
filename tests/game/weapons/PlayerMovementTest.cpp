#include <gtest/gtest.h>

#include <cmath>

#include "engine/physics/Body.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/CharacterController.h"
#include "game/weapons/PlayerScene.h"
#include "player/Character.h"
#include "weapons/Movement.h"

using namespace engine;
using namespace game::Ombrevo::Kestrune;

static void Walk(PlayerScene& scene, Vector2 input, float seconds, double frame) {
    for (double time = 0; time < seconds; time += frame) {
        scene.player.axisMovement = input;
        scene.Step(frame);
    }
}

TEST(PlayerMovement, WalksAndJumpsAlikeAtEveryFrameRate) {
    for (const double frame : {1.0 / 30, 1.0 / 60, 1.0 / 144}) {
        PlayerScene scene;
        Walk(scene, {0, 1}, 1, frame);
        // Walking diagonally must not be faster.
        for (const Vector2 input : {Vector2(0, 1), Vector2(1, 1)}) {
            const Vector3 start = scene.player.transform.Position();
            Walk(scene, input, 1, frame);
            EXPECT_NEAR(Vector3::Distance(start, scene.player.transform.Position()), 4.5f, 0.35f) << frame;
        }
        Walk(scene, {}, 1, frame);
        const float ground = scene.player.transform.Position().y;
        scene.player.OnTryJump();
        float highest = ground;
        for (double time = 0; time < 1.2; time += frame) {
            scene.Step(frame);
            highest = std::max(highest, scene.player.transform.Position().y);
        }
        EXPECT_NEAR(highest - ground, 1.2f, 0.15f) << frame;
        EXPECT_NEAR(scene.player.transform.Position().y, ground, 0.05f);
        EXPECT_TRUE(scene.movement.IsGrounded());
    }
}

TEST(PlayerMovement, KicksLightThingsAboutAsFarAtEveryFrameRate) {
    for (const double frame : {1.0 / 10, 1.0 / 30, 1.0 / 60}) {
        PlayerScene scene;
        auto& carton = GameObject::Create("Carton");
        carton.GetTransform().SetPosition(scene.player.transform.Position() + Vector3(0, 0.2f, 2));
        carton.AddComponent<BoxCollider>().SetSize({0.15f, 0.35f, 0.15f});
        Body& body = carton.AddComponent<Body>();
        body.SetMass(1);
        const Vector3 start = body.Position();
        float fastest = 0;
        for (double time = 0; time < 1; time += frame) {
            Walk(scene, {0, 1}, float(frame) / 2, frame);
            fastest = std::max(fastest, body.Velocity().Length());
        }
        scene.RunSeconds(3);
        EXPECT_GT(fastest, 2) << frame;
        EXPECT_LT(fastest, 12) << frame;
        EXPECT_LT(Vector3::Distance(body.Position(), start), 16) << frame;
    }
}

TEST(PlayerMovement, TheViewGlidesOnTheFlatAndOnSlopes) {
    for (const double frame : {1.0 / 30, 1.0 / 60, 1.0 / 144}) {
        PlayerScene scene;
        // A hill: the player walks up one side and down the other.
        for (const float side : {-1.0f, 1.0f})
            scene.AddWall({0, 1.5f, 14 + side * 7.5f}, {10, 0.5f, 16}).GetTransform().SetEulerAngles({side * 20, 0, 0});
        Walk(scene, {0, 1}, 1, frame);
        const Transform& eyes = scene.player.GetCameraWorld()->transform;
        Vector3 before = eyes.Position();
        float longest = 0, shortest = INFINITY, airborne = 0, frames = 0;
        for (double time = 0; time < 7; time += frame) {
            Walk(scene, {0, 1}, frame / 2, frame);
            const float way = (eyes.Position() - before).WithY(0).Length() / float(frame);
            before = eyes.Position();
            longest = std::max(longest, way);
            shortest = std::min(shortest, way);
            airborne += scene.movement.IsGrounded() ? 0 : 1;
            ++frames;
        }
        EXPECT_GT(before.z, 25) << frame;
        EXPECT_GT(shortest, 3) << frame;
        EXPECT_LT(longest, 5.2f) << frame;
        EXPECT_LT(airborne / frames, 0.03f) << frame;
    }
}

TEST(PlayerMovement, TheViewRisesAndFallsEvenlyOnStairs) {
    struct Case {
        double frame;
        float timeScale;
    };
    for (const auto& [frame, timeScale] : {Case{1.0 / 30, 1}, {1.0 / 60, 1}, {1.0 / 144, 1}, {1.0 / 60, 0.1f}}) {
        PlayerScene scene;
        Time().SetScale(timeScale);             // slow motion doesn't slow the player
        for (int step = 1; step <= 10; ++step)  // up, and down on the other side
            scene.AddWall({0, 0.09f * float(step), 10}, {4, 0.18f * float(step), 12 - 0.6f * float(step)});
        const Transform& eyes = scene.player.GetCameraWorld()->transform;
        float height = eyes.Position().y, speed = 0, highest = 0, roughest = 0;
        for (double time = 0; time < 4.5; time += frame) {
            Walk(scene, {0, 1}, float(frame / 2), frame);
            const float now = (eyes.Position().y - height) / float(frame);
            height = eyes.Position().y;
            highest = std::max(highest, height);
            roughest = std::max(roughest, std::abs(now - speed));
            speed = now;
        }
        EXPECT_NEAR(highest, 1.8f + 1.71f, 0.1f) << frame;
        EXPECT_LT(height, 1.8f) << frame;
        EXPECT_LT(roughest, 2) << "metres a second, from one picture to the next; " << frame;
    }
}

TEST(PlayerMovement, TheViewStaysAtOneHeightOverADeckThatRisesAndFalls) {
    PlayerScene scene;
    GameObject& wall = scene.AddWall({0, 1, 0}, {6, 0.4f, 6});
    Body& deck = wall.AddComponent<Body>();
    deck.SetKinematic(true);
    scene.player.MoveTo({0, 1.25f, 0});
    scene.RunSeconds(1);
    const Transform& eyes = scene.player.GetCameraWorld()->transform;
    const float height = eyes.Position().y - wall.GetTransform().Position().y;
    for (int step = 0; step < 200; ++step) {
        deck.MoveTo({0, 1 + 0.2f * std::sin(0.1f * float(step)), 0});
        scene.Step(0.02);
        EXPECT_NEAR(eyes.Position().y - wall.GetTransform().Position().y, height, 0.01f) << step;
    }
}

TEST(PlayerMovement, WhoFliesStaysWhereHeIsPutOnSlowDevicesToo) {
    PlayerScene scene;
    Walk(scene, {}, 1, 0.02);
    scene.player.freeCamMode = true;
    scene.player.transform.SetPosition({0, 9, 0});
    Walk(scene, {}, 1, 0.3);
    EXPECT_NEAR(scene.player.transform.Position().y, 9, 0.01f);
}

TEST(PlayerMovement, StandsUpOnlyWhereThereIsRoom) {
    for (const float size : {1.0f, 2.0f}) {
        PlayerScene scene;
        scene.player.Scale(size);
        scene.RunRealSeconds(0.5);
        scene.movement.TryCrouch(true);
        ASSERT_TRUE(scene.movement.IsCrouching());
        GameObject& ceiling =
            scene.AddWall(scene.player.transform.Position() + Vector3(0, 1.9f * size, 0), {4, 0.6f * size, 4});
        for (int i = 0; i < 5; ++i) scene.movement.TryCrouch(false);
        scene.RunRealSeconds(0.5);
        EXPECT_TRUE(scene.movement.IsCrouching()) << size;
        // A player who crouches again while he waits for room stays down.
        scene.movement.TryCrouch(true);
        Destroy(ceiling);
        scene.RunRealSeconds(0.5);
        EXPECT_TRUE(scene.movement.IsCrouching()) << size;
        scene.movement.TryCrouch(false);
        scene.RunRealSeconds(0.5);
        EXPECT_FALSE(scene.movement.IsCrouching()) << size;
        EXPECT_NEAR(scene.movement.Controller()->Height(), 1.9f, 0.001f);
    }
}

TEST(PlayerMovement, SpeedsAreModifiedTogetherAndRestoredTogether) {
    PlayerScene scene;
    const float running = scene.movement.speedRunning;
    scene.movement.ModifySpeed(2);
    scene.movement.ModifySpeed(3);
    EXPECT_FLOAT_EQ(scene.movement.speedRunning, running * 6);
    scene.movement.DiscardSpeedModification();
    EXPECT_FLOAT_EQ(scene.movement.speedRunning, running);
}

TEST(PlayerMovement, ATeleportDoesNotSweepThroughWalls) {
    PlayerScene scene;
    scene.AddWall({5, 2, 0}, {1, 4, 40});
    scene.player.SetPosition({10, 0.1f, 0});
    scene.RunRealSeconds(0.5);
    EXPECT_NEAR(scene.player.transform.Position().x, 10, 0.1f);
    EXPECT_TRUE(scene.movement.IsGrounded());
}
