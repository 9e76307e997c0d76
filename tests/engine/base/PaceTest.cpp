#include "engine/base/Pace.h"

#include <gtest/gtest.h>

#include "support/TestWorld.h"

namespace game {
namespace {

double processorTime = 0;

class SlowStep : public Component {
public:
    double seconds = 0;
    int steps = 0;
    void PhysicsStep() override {
        ++steps;
        processorTime += seconds;
    }
};

// On a simulated processor, each frame takes as long as its physics steps and its drawing.
TEST(Pace, SlowStepsSlowTheGameDownAndSlowDrawingDoesNot) {
    struct Case {
        double step, drawing;     // seconds that a physics step and the drawing of a frame take
        double slowest, fastest;  // game seconds per real second
        int mostSteps;            // physics steps in one frame
    };
    for (const Case& given : {Case{0.001, 0.015, 0.99, 1.01, 2}, Case{0.001, 0.1, 0.99, 1.01, 6},
                              Case{0.05, 0.01, 0.3, 0.4, 1}, Case{0.05, 0.1, 0.2, 0.4, 5}}) {
        SCOPED_TRACE(given.step + given.drawing);
        TestWorld world;
        world.Module<engine::Pace>().stopwatch = [] { return processorTime; };
        auto& work = GameObject::Create("work").AddComponent<SlowStep>();
        work.seconds = given.step;
        double last = processorTime;
        const double begin = processorTime, gameBegin = world.Time().Now();
        int most = 0;
        while (processorTime < begin + 20) {
            processorTime += given.drawing;
            const int before = work.steps;
            world.Step(processorTime - std::exchange(last, processorTime));
            most = std::max(most, work.steps - before);
        }
        const double speed = (world.Time().Now() - gameBegin) / (processorTime - begin);
        EXPECT_GT(speed, given.slowest);
        EXPECT_LT(speed, given.fastest);
        EXPECT_LE(most, given.mostSteps);
    }
}

}  // namespace
}  // namespace game
