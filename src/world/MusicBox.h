#pragma once

#include "engine/anim/Tween.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/Methods.h"
#include "engine/base/Routine.h"
#include "engine/physics/Collider.h"
#include "player/ButtonUI.h"

namespace game {

class ObjectShaker;

// Somebody turns its crank, it plays its tune, and what sits in it jumps out with a scream. All players of a room hear
// and see it, and one of them can play it at a time.
class MusicBox : public Component {
public:
    Ref<Collider> _trigger;  // where one can reach it
    Ref<AudioSource> _music;
    AudioClipRef _boxMusic, _screamSfx;
    Ref<Transform> _handle;            // the crank
    Vector3 _rotateVector{360, 0, 0};  // degrees a second
    float _rotationSpeed = 1;
    float _glowOffsetSpeed = 1.5f;  // seconds from dim to bright, of the button's text
    Ref<ObjectShaker> shaker;       // what sits in it wants to get out
    Ref<Transform> lid, jack;       // what sits in it has no size while it is closed

    void OnButtonClick();
    static MethodTable Methods();

    void Start() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
    void OnDestroy() override;

private:
    static bool IsOwnPlayer(const Collider& other);
    void Offer(bool on);
    void Enable(bool on);
    void Open(bool on);
    void ActivateBox();
    Routine Play();

    Ref<ButtonUI> _button;
    Tween _glowTween;
    bool _enabled = true;
};

}  // namespace game
