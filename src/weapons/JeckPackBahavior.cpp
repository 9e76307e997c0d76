#include "weapons/JeckPackBahavior.h"

#include <algorithm>

#include "modes/ModeRules.h"

namespace game {

bool JeckPackBahavior::IsForbidden() { return !ModeRules::Current().HasJetpack(); }

void JeckPackBahavior::SetFuel(float amount) {
    fuel = amount;
    if (fuelBar) fuelBar->fillAmount = amount;
}

void JeckPackBahavior::Start() {
    if (const GameObject* bar = fuelBar ? nullptr : GameObject::Find("JetpackFuel"))
        fuelBar = bar->GetComponent<Image>();
    if (IsForbidden()) SetFuel(0);
}

void JeckPackBahavior::SetFull() { SetFuel(IsForbidden() ? 0 : 1); }

void JeckPackBahavior::Refill(float part) { SetFuel(IsForbidden() ? 0 : std::min(fuel + part, 1.0f)); }

void JeckPackBahavior::UpdateBoost() {
    thrustAt = Time().RealNow();
    SetFuel(std::max(fuel - fuelConsumptionRate * Time().RealDelta(), 0.0f));
}

bool JeckPackBahavior::IsThrusting() const { return thrustAt >= 0 && Time().RealNow() < thrustAt + 0.15; }

}  // namespace game
