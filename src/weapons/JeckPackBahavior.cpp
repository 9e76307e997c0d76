#include "weapons/JeckPackBahavior.h"

#include <algorithm>

#include "core/ModeRules.h"
#include "engine/ui/CanvasGroup.h"

namespace game {

bool JeckPackBahavior::IsForbidden() { return !ModeRules::Current().HasJetpack(); }

void JeckPackBahavior::SetFuel(float amount) {
    fuel = amount;
    carried = carried || fuel > 0;
    ShowGauge();
}

// Shows the fuel. The gauge is hidden if the player has no jetpack, but not if the tank is only empty.
void JeckPackBahavior::ShowGauge() const {
    if (!fuelBar) return;
    fuelBar->fillAmount = fuel;
    if (auto* gauge = fuelBar->GetComponentInParent<CanvasGroup>(true)) gauge->alpha = carried ? 1 : 0;
}

void JeckPackBahavior::Start() {
    if (const GameObject* bar = fuelBar ? nullptr : GameObject::Find("JetpackFuel"))
        fuelBar = bar->GetComponent<Image>();
    if (IsForbidden()) SetEmpty();
    ShowGauge();
}

void JeckPackBahavior::SetFull() { IsForbidden() ? SetEmpty() : SetFuel(1); }

void JeckPackBahavior::SetEmpty() {
    carried = false;
    SetFuel(0);
}

void JeckPackBahavior::Refill(float part) { IsForbidden() ? SetEmpty() : SetFuel(std::min(fuel + part, 1.0f)); }

void JeckPackBahavior::UpdateBoost() {
    thrustAt = Time().RealNow();
    SetFuel(std::max(fuel - fuelConsumptionRate * Time().RealDelta(), 0.0f));
}

bool JeckPackBahavior::IsThrusting() const { return thrustAt >= 0 && Time().RealNow() < thrustAt + 0.15; }

}  // namespace game
