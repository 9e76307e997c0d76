#include "weapons/StickyRocketsManager.h"

#include <algorithm>

#include "core/Format.h"
#include "core/Layers.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/Camera.h"
#include "player/LocalPlayer.h"
#include "player/MainUIManager.h"
#include "player/ViewController.h"
#include "weapons/StickyRocket.h"

namespace game {

void StickyRocketsManager::ShowStartButton(bool on) {
    if (StartRocketsButton) StartRocketsButton->SetActive(on);
}

void StickyRocketsManager::StartRockets() {
    for (const Ref<StickyRocket>& rocket : std::exchange(StickyRockets, {}))
        if (rocket) rocket->StartRocket();
    ShowStartButton(false);
}

void StickyRocketsManager::CheckInactiveRockets() {
    if (std::ranges::any_of(StickyRockets,
                            [](const auto& rocket) { return rocket && !rocket->gameObject.ActiveSelf(); }))
        HideButton();
}

void StickyRocketsManager::Deactivate() {
    CurrentRocketObject = {};
    if (settingsButton) settingsButton->SetActive(false);
}

// Shows the start button while the player is close to a rocket, also in a vehicle.
void StickyRocketsManager::LookForPlayer(LocalPlayer* player) {
    constexpr float reach = 12;  // metres
    const Transform* place = player ? &ViewController::PlayerOrVehicle() : nullptr;
    const auto isNear = [&](const Ref<StickyRocket>& rocket) {
        return rocket && Vector3::Distance(rocket->transform.Position(), place->Position()) < reach;
    };
    const bool isThere = place && place->gameObject.ActiveInHierarchy();
    const auto near = isThere ? std::ranges::count_if(StickyRockets, isNear) : 0;
    if (near > rocketsNearPlayer) ShowStartButton(true);
    if (near == 0 && rocketsNearPlayer > 0) ShowStartButton(false);
    rocketsNearPlayer = near;
}

void StickyRocketsManager::Update() {
    LocalPlayer* player = LocalPlayer::Instance();
    LookForPlayer(player);
    const Camera* eyes = player ? player->Eyes() : nullptr;
    const Ref<MainUIManager> hud = MainUIManager::Instance();
    const bool aims = eyes && eyes->gameObject.ActiveInHierarchy() && hud && hud->crossHair;
    if (StickyRockets.empty() || !aims) return Deactivate();
    const Ray aim = eyes->ScreenPointToRay(Vector2(hud->crossHair->GetTransform().Position()));
    const auto hits = Physics().SphereCastAll(aim, 0.3f, 30, ~Layer::Mask(Layer::Character), Triggers::Include);
    const auto rocket = std::ranges::find_if(
        hits, [](const RaycastHit& hit) { return hit.collider->gameObject.Tag() == "StickyRocket"; });
    if (rocket == hits.end()) return Deactivate();
    CurrentRocketObject = rocket->collider->gameObject;
    if (settingsButton) settingsButton->SetActive(true);
}

// --- The panel ---

namespace {

struct Setting {
    std::string_view name, label;
    float StickyRocket::*value;
};

constexpr Setting settings[] = {
    {"power", "Rocket power = {0}%", &StickyRocket::PowerMultiplyer},
    {"startDelay", "Start delay = {0} sec", &StickyRocket::StartDelay},
    {"workingTime", "Working time = {0} sec", &StickyRocket::WorkingTimer},
    {"verticalPower", "Vertical power = {0}%", &StickyRocket::VerticalMultiplyer},
};

const Setting* Find(std::string_view name) {
    const auto found = std::ranges::find(settings, name, &Setting::name);
    return found == std::end(settings) ? nullptr : found;
}

}  // namespace

void StickyRocketSettingsPanel::Wake() {
    for (const SettingSlider& each : sliders)
        if (const Setting* setting = Find(each.name))
            each.slider->OnValueChanged.Add(*this, [this, setting](float value) {
                if (!currentStickyRocket) return;
                (*currentStickyRocket).*(setting->value) = value;
                UpdateSliderValues();
            });
}

void StickyRocketSettingsPanel::OnEnable() {
    const auto* manager = StickyRocketsManager::Instance();
    currentStickyRocket = Ref<StickyRocket>(manager && manager->CurrentRocketObject
                                                ? manager->CurrentRocketObject->GetComponentInParent<StickyRocket>()
                                                : nullptr);
    UpdateSliderValues();
}

void StickyRocketSettingsPanel::UpdateSliderValues() {
    if (!currentStickyRocket) return;
    for (const SettingSlider& each : sliders)
        if (const Setting* setting = Find(each.name)) {
            each.slider->SetSilently((*currentStickyRocket).*(setting->value));
            each.txt->SetText(Format(setting->label, each.slider->Value()));
        }
}

}  // namespace game
