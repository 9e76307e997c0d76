#pragma once

#include <optional>

#include "engine/base/Component.h"
#include "weapons/motion/Spring.h"

namespace game::Ombrevo::Kestrune {

class MotionApplier;

// One reason why the player's view or weapon moves. Once a frame it chooses in Tick where its springs shall go, and the
// applier reads them.
class Motion : public Component {
public:
    float alpha = 1;  // how much of it is applied
    Ref<MotionApplier> motionApplier;

    float Alpha() const { return alpha; }
    void SetAlpha(float value) { alpha = value; }

    virtual void Tick() = 0;
    // Each moves its spring on by a frame. Zero while the motion has nothing to go by.
    virtual Vector3 GetLocation();
    virtual Vector3 GetEulerAngles();

    void Wake() override;
    void Start() override;

protected:
    struct Settings {
        SpringSettings location, rotation;
    };
    void SetTargets(Vector3 location, Vector3 rotation);
    // To where the curves are at this time, and by their settings.
    void Play(const ACurves& curves, float time, float locationFactor = 1, float rotationFactor = 1);

    std::optional<Settings> settings;  // of the data that counts now

private:
    Routine SubscribeWhenReady();

    Spring springLocation, springRotation;
};

}  // namespace game::Ombrevo::Kestrune
