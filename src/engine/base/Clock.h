#pragma once

#include <cstdint>

#include "engine/base/DateTime.h"

namespace engine {

// The clocks of a world. Game time runs at the speed of the scale and stands still at 0; real time ignores the scale.
class Clock {
public:
    // Seconds since the last frame; inside PhysicsStep, the length of a step.
    float Delta() const { return inPhysicsStep ? physicsStep : delta; }
    float RealDelta() const { return realDelta; }
    float SmoothDelta() const { return smoothDelta; }
    // Seconds of game time since the start.
    double Now() const { return inPhysicsStep ? physicsNow : now; }
    double RealNow() const { return realNow; }
    double SinceSceneLoaded() const { return now - sceneLoadedAt; }
    int64_t Frame() const { return frame; }

    float Scale() const { return scale; }
    void SetScale(float newScale) { scale = newScale < 0 ? 0 : newScale; }
    // Game seconds between two physics steps; divided by the scale, this is the real time between them.
    float PhysicsStep() const { return physicsStep; }
    void SetPhysicsStep(float seconds) { physicsStep = seconds < 0.001f ? 0.001f : seconds; }
    // While physics is held there are no physics steps, but game time goes on.
    void HoldPhysics(bool on) { physicsHeld = on; }

    DateTime UtcDate() const { return startDate.AddSeconds(realNow); }
    DateTime LocalDate() const { return UtcDate().AddSeconds(utcOffset); }
    void SetDate(DateTime utc) { startDate = utc.AddSeconds(-realNow); }
    void SetUtcOffset(double seconds) { utcOffset = seconds; }

private:
    friend class World;
    friend class Scenes;

    float delta = 0, realDelta = 0, smoothDelta = 0;
    double now = 0, realNow = 0, physicsNow = 0, sceneLoadedAt = 0;
    int64_t frame = 0;
    float scale = 1, physicsStep = 0.02f;
    bool inPhysicsStep = false, physicsHeld = false;
    DateTime startDate = DateTime::FromParts(2026, 1, 1);
    double utcOffset = 0;
};

// The clock of the current world.
Clock& Time();

}  // namespace engine
