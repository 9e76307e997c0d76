#include "vehicles/kit/Car.h"
#include "vehicles/CarExplosion.h"

namespace game::Trundor {

void Car::SufferFire() {
    if (burnable) TakeFireDamage();
}

void Car::TakeFireDamage() {
    health -= 10;
    if (health <= 0 && carExplosion) carExplosion->gameObject.SetActive(true);
}

}  // namespace game::Trundor
