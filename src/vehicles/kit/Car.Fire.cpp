#include "vehicles/kit/Car.h"
#include "core/Layers.h"
#include "engine/base/Coroutine.h"
#include "engine/physics/PhysicsWorld.h"
#include "vehicles/CarExplosion.h"

namespace game::Trundor {

static void ShowEffect(const Ref<GameObject>& effect, bool on) {
    if (effect) effect->SetActive(on);
}

void Car::Burn() {
    if (burnHp > 0) --burnHp;
    if (burnHp > 0 || burned) return;
    burned = true;
    ShowEffect(fireFx, true);
    StartRoutine(BurnOn());
}

Routine Car::BurnOn() {
    while (burned) {
        if (burnable) TakeFireDamage();
        co_await Seconds(0.5f);
        fireWait += 0.5f;
        if (fireWait < 5) continue;
        if (PutOutFire()) co_return;
        fireWait = 0;
    }
    ShowEffect(fireFx, false);
}

bool Car::PutOutFire() {
    if (!Physics().OverlapSphere(transform.Position(), 1, Layer::Mask(Layer::FireField)).empty()) return false;
    burned = false;
    fireWait = 0;
    burnHp = 50;
    if (fireFx) {
        // The steam outlives the fire that it is a part of.
        if (!steamFx && fireFx->GetTransform().ChildCount())
            steamFx = fireFx->GetTransform().Children().front()->gameObject;
        if (steamFx && steamFx->GetTransform().Parent() == &fireFx->GetTransform())
            steamFx->GetTransform().SetParent(fireFx->GetTransform().Parent());
        ShowEffect(steamFx, true);
        fireFx->SetActive(false);
    }
    return true;
}

void Car::TakeFireDamage() {
    health -= 10;
    if (health <= 0 && carExplosion) carExplosion->gameObject.SetActive(true);
}

}  // namespace game::Trundor
