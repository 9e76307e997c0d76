#pragma once

// No scene of the game has this component.

#include "engine/base/Component.h"
#include "engine/base/Event.h"
#include "engine/base/Static.h"

namespace engine {
class Animator;
}

namespace game {

// A simple gun with a magazine and a reserve of rounds. Its shots hit at once the thing that the player looks at.
class WeaponBase : public Component {
public:
    static inline Static<Event<>> OnShooded;  // also raised once when a gun starts

    int damage = 10;
    float timeBetweenShoot = 0.2f;  // seconds
    int maxAmmoCount = 10;          // rounds in a full magazine
    int currentAmmoCount = 30;      // rounds in the reserve
    int currentMagazineCount = 0;

    void Shoot();
    void Reloading();

    void Start() override;

protected:
    virtual void ShootAction();

private:
    Ref<Animator> anim;
    double nextFireTime = 0;
    Ref<Transform> mainCameraTransform;
};

}  // namespace game
