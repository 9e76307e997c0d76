#include "weapons/online/Weapon.h"

#include "engine/physics/Body.h"
#include "weapons/kit/AudioManagerService.h"
#include "weapons/kit/Bootstraper.h"

namespace game::OmbrevoCOnline::Kestrune {

void Weapon::Start() {
    Ombrevo::Kestrune::Weapon::Start();
    SetAmmunitionTotal();
}

void Weapon::Fire(float spreadMultiplier) {
    if (!muzzleBehaviour || !playerCamera) return;
    SpendRound();
    for (int i = 0; i < shotCount; ++i) LaunchProjectile(spreadMultiplier);
}

void Weapon::LaunchProjectile(float spreadMultiplier) {
    if (!prefabProjectile) return;
    GameObject& projectile = Instantiate(*prefabProjectile, playerCamera->Position(), ShotRotation(spreadMultiplier));
    if (auto* body = projectile.GetComponent<Body>())
        body->SetVelocity(projectile.GetTransform().Forward() * projectileImpulse);
}

Ombrevo::Kestrune::IAudioManagerService& Weapon::Sounds() const {
    return Bootstraper::Get<Ombrevo::Kestrune::IAudioManagerService>();
}

}  // namespace game::OmbrevoCOnline::Kestrune
