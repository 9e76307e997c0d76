#include <gtest/gtest.h>

#include "engine/render/Environment.h"
#include "engine/render/Graphics.h"
#include "support/TestWorld.h"

using namespace engine;

TEST(Camera, TurnsPointsIntoRaysAndBack) {
    TestWorld world;
    ScreenPainter().size = {1000, 500};
    auto& camera = GameObject::Create("Camera").AddComponent<Camera>();
    camera.transform.SetPose({1, 2, 3}, Quaternion::Euler(0, 90, 0));  // looks along x
    camera.fieldOfView = 90;

    // The upper right corner of the screen. At 10 m distance the view reaches 10 m up and 20 m to the side.
    EXPECT_EQ(camera.ScreenToWorldPoint({1000, 500, 10}), Vector3(11, 12, -17));
    const Vector3 back = camera.WorldToScreenPoint({11, 12, -17});
    EXPECT_NEAR(Vector3::Distance(back, {1000, 500, 10}), 0, 0.01f);
    EXPECT_LT(camera.WorldToScreenPoint({-5, 2, 3}).z, 0);
    EXPECT_NEAR(Vector3::Distance(camera.ScreenPointToRay({500, 250}).direction, Vector3::Right), 0, 1e-5);

    // In the right half of the screen the view is narrower, and its middle lies further right.
    camera.viewport = {0.5f, 0, 0.5f, 1};
    EXPECT_NEAR(camera.WorldToScreenPoint({11, 2, 3}).x, 750, 0.01f);
    EXPECT_EQ(camera.ScreenToWorldPoint({1000, 250, 10}), Vector3(11, 2, -7));

    // The matrices give the same result as the functions.
    const Vector4 clip = camera.ProjectionMatrix() * (camera.ViewMatrix() * Vector4{11, 12, -7, 1});
    EXPECT_NEAR(clip.x / clip.w, 1, 1e-4);
    EXPECT_NEAR(clip.y / clip.w, 1, 1e-4);
}

TEST(Camera, TheMainOneIsFoundByItsTag) {
    TestWorld world;
    EXPECT_EQ(Camera::Main(), nullptr);
    GameObject::Create("Other").AddComponent<Camera>();
    auto& first = GameObject::Create("First").AddComponent<Camera>();
    auto& second = GameObject::Create("Second").AddComponent<Camera>();
    first.gameObject.SetTag("MainCamera");
    second.gameObject.SetTag("MainCamera");
    EXPECT_EQ(Camera::Main(), &first);
    first.gameObject.SetActive(false);
    EXPECT_EQ(Camera::Main(), &second);
}

TEST(Environment, ComesFromTheActiveScene) {
    TestWorld world;
    Environment& made = Environment::Current();
    EXPECT_EQ(&Environment::Current(), &made);
    made.gameObject.SetActive(false);
    EXPECT_NE(&Environment::Current(), &made);
}
