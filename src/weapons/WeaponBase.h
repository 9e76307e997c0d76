#pragma once

// No scene of the game has it.

#include "engine/base/Component.h"
#include "engine/base/Event.h"
#include "engine/base/Static.h"

namespace engine {
class Animator;
}

namespace game {

// A plain gun with a magazine and a reserve. Its shots hit at once what the player looks at.
class WeaponBase : public Component {
public:
    static inline Static<Event<>> OnShooded;  // also when one is ready for the first time

    int damage = 10;
    float timeBetweenShoot = 0.2f;  // seconds
    int maxAmmoCount = 10;          // of the magazine
    int currentAmmoCount = 30;      // of the reserve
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
