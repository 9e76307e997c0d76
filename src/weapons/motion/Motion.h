#pragma once

#include <optional>

#include "engine/base/Component.h"
#include "weapons/motion/Spring.h"

namespace game::Ombrevo::Kestrune {

class MotionApplier;

// One cause of movement of the player's view or weapon, such as recoil. MotionApplier calls Tick once a frame, which
// sets the targets of the springs, and then reads their values.
class Motion : public Component {
public:
    float alpha = 1;  // part of the motion that is applied, from 0 to 1
    Ref<MotionApplier> motionApplier;

    float Alpha() const { return alpha; }
    void SetAlpha(float value) { alpha = value; }

    virtual void Tick() = 0;
    // Each call moves its spring on by one frame. Both return zero until the motion has data.
    virtual Vector3 GetLocation();
    virtual Vector3 GetEulerAngles();

    void Wake() override;
    void Start() override;

protected:
    struct Settings {
        SpringSettings location, rotation;
    };
    void SetTargets(Vector3 location, Vector3 rotation);
    // Sets the targets to the values of the curves at this time, and takes over the curves' spring settings.
    void Play(const ACurves& curves, float time, float locationFactor = 1, float rotationFactor = 1);

    std::optional<Settings> settings;  // from the data in use; empty if there is none

private:
    Routine SubscribeWhenReady();

    Spring springLocation, springRotation;
};

}  // namespace game::Ombrevo::Kestrune
