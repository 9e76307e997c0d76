#include "modes/party/FireworksManager.h"

#include <algorithm>
#include <utility>

#include "core/PlayLayer.h"
#include "engine/ui/CanvasRect.h"
#include "world/UseButton.h"

namespace game::Logic::Fireworks {

void FireworksManager::Start() {
    if (!_activationButton) return;
    _activationButton->Initialize([self = Ref<FireworksManager>(this)] {
        if (self) self->ActivateAllFireworks();
    });
}

void FireworksManager::Update() {
    const auto isGone = [](const Ref<IFirework>& firework) { return !firework; };
    std::erase_if(_allFireworks, isGone);
    std::erase_if(_notActivatedFireworks, isGone);
    const bool carries = std::ranges::any_of(_allFireworks, [](const auto& firework) { return firework->IsCarried(); });
    const bool reaches =
        std::ranges::any_of(_notActivatedFireworks, [](const auto& firework) { return firework->IsWithinReach(); });
    reaches && !carries ? ShowActivationButton() : HideActivationButton();
}

void FireworksManager::AddNewFirework(IFirework& firework) {
    _notActivatedFireworks.emplace_back(firework);
    _allFireworks.emplace_back(firework);
}

void FireworksManager::AddActivatedFirework(IFirework& firework) {
    std::erase(_notActivatedFireworks, Ref<IFirework>(firework));
    if (!std::ranges::count(_allFireworks, Ref<IFirework>(firework))) _allFireworks.emplace_back(firework);
}

void FireworksManager::RemoveFirework(IFirework& firework) {
    std::erase(_notActivatedFireworks, Ref<IFirework>(firework));
    std::erase(_allFireworks, Ref<IFirework>(firework));
}

void FireworksManager::RemoveAllFireworks() {
    for (const Ref<IFirework>& firework : std::vector(_allFireworks))
        if (firework) firework->Remove();
}

void FireworksManager::ActivateAllFireworks() {
    for (const Ref<IFirework>& firework : std::exchange(_notActivatedFireworks, {}))
        if (firework) firework->Activate(false);
    HideActivationButton();
}

void FireworksManager::ShowActivationButton() {
    if (_activationButton) _activationButton->ShowButton();
}

void FireworksManager::HideActivationButton() {
    if (_activationButton) _activationButton->HideButton();
}

static const PlayLayer fireworks(565, "Fireworks", [](Scene&) {
    auto& manager = GameObject::Create("Fireworks").AddComponent<FireworksManager>();
    manager._activationButton = MakeUseButton("FireworksButton", "rocket", "Light them");
    // Beside what is offered for the thing in front of the player.
    manager._activationButton->GetComponent<CanvasRect>()->SetAnchoredPosition({-180, -84});
});

}  // namespace game::Logic::Fireworks
