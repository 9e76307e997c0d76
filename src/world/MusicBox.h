#pragma once

#include "core/IInteractable.h"
#include "engine/anim/Tween.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/Methods.h"
#include "engine/base/Routine.h"
#include "engine/physics/Collider.h"
#include "player/ButtonUI.h"

namespace game {

class ObjectShaker;

// A box with a crank: when a player turns it, it plays its tune, and the figure inside jumps out with a scream. All
// players of a room hear and see it; only one can play it at a time.
class MusicBox : public Component, public Logic::Common::IInteractable {
public:
    Ref<Collider> _trigger;  // players who look at it are offered the crank; off while the box plays
    Ref<AudioSource> _music;
    AudioClipRef _boxMusic, _screamSfx;
    Ref<Transform> _handle;            // the crank
    Vector3 _rotateVector{360, 0, 0};  // degrees a second
    float _rotationSpeed = 1;
    float _glowOffsetSpeed = 1.5f;  // seconds in which the text of the button fades from dim to bright
    Ref<ObjectShaker> shaker;       // shakes the box before the figure jumps out
    Ref<Transform> lid, jack;       // the lid, and the figure, which is almost without size while the box is closed

    void OnButtonClick();
    static MethodTable Methods();

    void Start() override;
    void Interact() override;
    void FinishInteraction() override;
    void OnDestroy() override;

private:
    void Enable(bool on);
    void Open(bool on);
    void ActivateBox();
    Routine Play();

    Ref<ButtonUI> _button;
    Tween _glowTween;
    bool _enabled = true;
};

}  // namespace game
