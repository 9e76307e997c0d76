#pragma once

#include "engine/audio/AudioSource.h"
#include "engine/base/Component.h"
#include "engine/base/Routine.h"

namespace game {

class SpecialShootButton;

// A special attack of the monster that the player has turned into. It repeats while its button on the screen is held.
class MorphSpecialWeapon : public Component {
public:
    float _shootInterval = 0.3f;  // real seconds

    void Show() { gameObject.SetActive(true); }
    void Hide() { gameObject.SetActive(false); }
    virtual void Shoot() {}

    void Start() override;
    void Update() override;

protected:
    // Connects this attack to one of the two buttons, 0 or 1. If `wakesActors` is true, a press wakes all actors.
    void TakeButton(int index, bool wakesActors);
    bool IsButtonPressed() const;
    bool IsShotDue() const;
    void PlayShot(const Ref<AudioSource>& sound) const;  // with a slightly different pitch each time

    double _lastShotTime = 0;

private:
    Ref<SpecialShootButton> _shootButton;
};

}  // namespace game
