#pragma once

#include "core/Singleton.h"
#include "engine/audio/AudioSource.h"
#include "engine/ui/Pointer.h"
#include "player/LookJoystick.h"

namespace game {

// Makes the player jump, or thrusts for as long as it is held while the jetpack has fuel. The space key does the same.
class JumpButton : public Singleton<JumpButton>, public HandlesPress {
public:
    Ref<AudioSource> jetpackSound;

    bool IsPressed() const { return _pressed; }  // also by the space key

    void OnPointerDown(Pointer& pointer) override;
    void OnPointerUp(Pointer& pointer) override;

    void Wake() override { _lookJoystick = Ref<LookJoystick>(GetComponentInParent<LookJoystick>(true)); }
    void OnDisable() override;
    void Update() override;

private:
    Ref<LookJoystick> _lookJoystick;
    bool _pressed = false;
};

}  // namespace game
