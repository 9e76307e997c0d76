#include "engine/anim/Tween.h"

#include <gtest/gtest.h>

#include "engine/math/Curve.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Widgets.h"
#include "support/TestWorld.h"

namespace game {
namespace {

class Lamp : public Component {
public:
    float intensity = 1;
    int steps = 0;
    std::string log;

    void WaitForMove() { StartRoutine(Waiting()); }

private:
    Routine Waiting() {
        co_await Tweens::Value(*this, &Lamp::steps, 4, 0.5f);
        log += "arrived";
    }
};

Transform& MakeTransform() { return GameObject::Create("thing").GetTransform(); }

TEST(Ease, BeginsAndEndsInPlace) {
    for (int i = 0; i <= int(Ease::InOutBounce); ++i) {
        EXPECT_NEAR(Eased(Ease(i), 0.001f), 0, 0.05f) << i;
        EXPECT_NEAR(Eased(Ease(i), 0.999f), 1, 0.05f) << i;
        if (i > 0 && i % 3 == 0) {
            EXPECT_NEAR(Eased(Ease(i), 0.5f), 0.5f, 0.01f) << i;
        }
    }
    EXPECT_FLOAT_EQ(Eased(Ease::OutQuad, 0.5f), 0.75f);
    EXPECT_GT(Eased(Ease::OutBack, 0.7f), 1.05f);
}

TEST(Tween, MovesFromWhereTheThingIsWhenItBegins) {
    TestWorld world;
    Transform& thing = MakeTransform();
    int completed = 0;
    Tween move = Tweens::Move(thing, {10, 0, 0}, 1).Ease(Ease::Linear).OnComplete([&] { ++completed; });
    thing.SetPosition({0, 5, 0});  // after the tween was made, and before its first frame
    world.Step(0.02);
    EXPECT_EQ(thing.Position(), Vector3(0, 5, 0));
    world.RunFrames(20, 0.025);
    EXPECT_TRUE((thing.Position() - Vector3(5, 2.5f, 0)).Length() < 1e-3f);
    EXPECT_TRUE(move.IsPlaying());
    world.RunFrames(21, 0.025);
    EXPECT_EQ(thing.Position(), Vector3(10, 0, 0));
    EXPECT_FALSE(move.IsPlaying());
    EXPECT_EQ(completed, 1);
}

TEST(Tween, AppliesAtOnceWithoutDuration) {
    TestWorld world;
    Transform& thing = MakeTransform();
    bool completed = false;
    Tweens::Scale(thing, 3, 0).OnComplete([&] { completed = true; });
    EXPECT_EQ(thing.LocalScale(), Vector3::One * 3);
    EXPECT_TRUE(completed);

    Tweens::Move(thing, Vector3::One, 0).Delay(0.1f);
    world.RunFrames(2, 0.04);
    EXPECT_EQ(thing.Position(), Vector3::Zero);
    world.RunFrames(2, 0.04);
    EXPECT_EQ(thing.Position(), Vector3::One);
}

TEST(Tween, FollowsTheRightClock) {
    TestWorld world;
    Transform &slow = MakeTransform(), &real = MakeTransform();
    world.Time().SetScale(0.1f);
    Tweens::Move(slow, {1, 0, 0}, 1).Ease(Ease::Linear);
    Tweens::Move(real, {1, 0, 0}, 1).Ease(Ease::Linear).RealTime();
    auto& window = GameObject::Create("window").AddComponent<CanvasGroup>();
    window.alpha = 0;
    Tweens::Sequence().Append(Tweens::Fade(window, 1, 1).Ease(Ease::Linear)).Delay(1);
    world.RunFrames(26, 0.02);
    EXPECT_NEAR(slow.Position().x, 0.05f, 1e-4f);
    EXPECT_NEAR(real.Position().x, 0.5f, 1e-4f);
    EXPECT_NEAR(window.alpha, 0.5f, 1e-4f) << "windows open as quickly as ever";
}

TEST(Tween, TurnsTheShortWayAndJumpsInArcs) {
    TestWorld world;
    Transform &turning = MakeTransform(), &jumping = MakeTransform();
    turning.SetEulerAngles({0, 350, 0});
    Tweens::Rotate(turning, Quaternion::Euler(0, 30, 0), 1).Ease(Ease::Linear);
    Tweens::Jump(jumping, {4, 0, 0}, 2, 2, 1);
    world.RunFrames(1, 0.25);
    world.RunFrames(1, 0.25);
    EXPECT_NEAR(turning.EulerAngles().y, 0, 0.01f);
    EXPECT_TRUE((jumping.Position() - Vector3(1, 2, 0)).Length() < 1e-3f) << "the top of the first arc";
    world.RunFrames(1, 0.25);
    EXPECT_NEAR(jumping.Position().y, 0, 1e-3f) << "down between the arcs";
}

TEST(Tween, EndsWithItsObjectWithoutACall) {
    TestWorld world;
    auto& object = GameObject::Create("lamp");
    auto& lamp = object.AddComponent<Lamp>();
    auto& other = GameObject::Create("other");
    Tween own = Tweens::Value(lamp, &Lamp::intensity, 0, 1).OnEnd([] { FAIL() << "its object is gone"; });
    Tween bound = Tweens::Move(other.GetTransform(), Vector3::One, 1).BindTo(lamp);
    world.RunFrames(2);
    EXPECT_LT(lamp.intensity, 1);
    Destroy(object);
    world.RunFrames(2);
    EXPECT_FALSE(own.IsPlaying());
    EXPECT_FALSE(bound.IsPlaying());
}

TEST(Tween, IsKilledWhereItIs) {
    TestWorld world;
    Transform &thing = MakeTransform(), &other = MakeTransform();
    std::string log;
    Tween move =
        Tweens::Move(thing, {1, 0, 0}, 1).OnComplete([&] { log += "complete "; }).OnEnd([&] { log += "end "; });
    Tweens::Scale(thing, 2, 1);
    Tween rest = Tweens::Move(other, {1, 0, 0}, 1);
    world.RunFrames(10);
    const Vector3 place = thing.Position();
    move.Kill();
    world.RunFrames(10);
    EXPECT_EQ(thing.Position(), place);
    EXPECT_EQ(log, "end ");

    Tweens::Kill(thing.gameObject);  // ends the tweens of the object's components, too
    const Vector3 size = thing.LocalScale();
    world.RunFrames(10);
    EXPECT_EQ(thing.LocalScale(), size);
    EXPECT_TRUE(rest.IsPlaying());
    Tweens::KillAll();
    EXPECT_FALSE(rest.IsPlaying());
}

TEST(Tween, RoutinesWaitForIt) {
    TestWorld world;
    auto& lamp = GameObject::Create("lamp").AddComponent<Lamp>();
    lamp.WaitForMove();
    world.RunSeconds(0.4);
    EXPECT_EQ(lamp.log, "");
    world.RunSeconds(0.2);
    EXPECT_EQ(lamp.log, "arrived");
    EXPECT_EQ(lamp.steps, 4);
}

// The result must be the same at any frame rate, also when several parts pass in one frame.
TEST(TweenSequence, PlaysItsPartsInOrder) {
    for (const double frame : {0.01, 0.05, 0.3}) {
        TestWorld world;
        Transform& thing = MakeTransform();
        std::string log;
        Tween whole = Tweens::Sequence()
                          .Call([&] { log += "start "; })
                          .Append(Tweens::Move(thing, {1, 0, 0}, 0.2f).OnComplete([&] { log += "moved "; }))
                          .Join(Tweens::Scale(thing, 2, 0.1f))
                          .Delay(0.1f)
                          .Call([&] { log += thing.Position() == Vector3(1, 0, 0) ? "there " : "not there "; })
                          .Append(Tweens::Move(thing, {1, 1, 0}, 0))
                          .Append(Tweens::Move(thing, {5, 1, 0}, 0.2f).Ease(Ease::Linear))
                          .OnComplete([&] { log += "done"; });
        for (double time = 0; time < 0.65; time += frame) world.Step(frame);
        EXPECT_EQ(log, "start moved there done") << frame;
        EXPECT_EQ(thing.Position(), Vector3(5, 1, 0)) << frame;
        EXPECT_EQ(thing.LocalScale(), Vector3::One * 2) << frame;
    }
}

TEST(TweenSequence, GoesThereAndBackForever) {
    TestWorld world;
    Transform& thing = MakeTransform();
    int calls = 0;
    Tween pulse = Tweens::Sequence()
                      .Append(Tweens::Move(thing, {1, 0, 0}, 1).Ease(Ease::Linear))
                      .Call([&] { ++calls; })
                      .Append(Tweens::Move(thing, {1, 2, 0}, 1).Ease(Ease::Linear))
                      .Yoyo();
    world.Step(0.25);
    const Vector3 expected[] = {{0.5f, 0, 0}, {1, 0, 0},    {1, 1, 0}, {1, 2, 0},   {1, 1, 0},
                                {1, 0, 0},    {0.5f, 0, 0}, {0, 0, 0}, {0.5f, 0, 0}};
    for (const Vector3 place : expected) {
        world.RunFrames(2, 0.25);
        EXPECT_TRUE((thing.Position() - place).Length() < 1e-4f) << thing.Position().x << " " << thing.Position().y;
    }
    EXPECT_EQ(calls, 2);
    Tweens::Kill(thing);
    EXPECT_FALSE(pulse.IsPlaying()) << "a sequence belongs to the object of its first part";
}

TEST(Tween, AFailingCallbackEndsOnlyItself) {
    TestWorld world;
    world.ExpectExceptions(2);
    Transform& thing = MakeTransform();
    Tween whole = Tweens::Sequence()
                      .Call([] { throw std::runtime_error("callback"); })
                      .Append(Tweens::Move(thing, {1, 0, 0}, 0.1f));
    Tween broken = Tweens::Value(
        thing, [](Transform&) { return 0.0f; }, [](Transform&, float) { throw std::runtime_error("setter"); }, 1.0f, 1);
    world.RunSeconds(0.2);
    EXPECT_EQ(thing.Position(), Vector3(1, 0, 0));
    EXPECT_FALSE(broken.IsPlaying());
}

}  // namespace
}  // namespace game
