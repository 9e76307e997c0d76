#include "world/AnomalyManager.h"

#include "core/PlayLayer.h"
#include "engine/base/Coroutine.h"
#include "engine/base/Scenes.h"
#include "engine/render/ParticleEffect.h"
#include "menu/SettingsPanel.h"
#include "player/Character.h"
#include "player/LocalPlayer.h"
#include "player/ViewController.h"
#include "world/AnomalySwitcher.h"
#include "world/DayTime.h"
#include "world/GuidedMissile.h"

namespace game {

using Ombrevo::Kestrune::Character;

namespace {

// The place "Backfloors" keeps its own sky during all anomalies.
bool SkyIsFixed() { return GetScenes().Find("Backfloors") != nullptr; }

}  // namespace

Transform* LeaderOfWeather(bool onFoot) {
    LocalPlayer* player = LocalPlayer::Instance();
    const ViewController* view = ViewController::Instance();
    return onFoot || !view       ? player ? &player->TargetTransform() : nullptr
           : view->guidedMissile ? &view->guidedMissile->transform
                                 : view->currentTarget.Get();
}

// Makes an object a child of its leader. Its local place and rotation stay the same.
static void FollowPlayer(GameObject& object, bool activateCharacter) {
    Transform* leader = LeaderOfWeather(activateCharacter);
    if (!leader) return;
    Transform& place = object.GetTransform();
    const Pose kept{place.LocalPosition(), place.LocalRotation()};
    place.SetParent(leader);
    place.SetLocalPose(kept.position, kept.rotation);
}

void AnomalyManager::SetAnomaly(const AnomalyConfig* config) {
    if (config == currentAnomaly) return;
    DisableCurrentAnomaly();
    currentAnomaly = config;
    if (config) Enable(*config);
}

void AnomalyManager::Enable(const AnomalyConfig& config) {
    AnomalyImplementation& made = currentAnomalyImplementation.emplace(AnomalyImplementation());
    made.Config = &config;
    const auto player = Character::Instance();
    if (!SkyIsFixed()) {
        made.changedHour = config.changeDayTime;
        if (config.changeDayTime) SetHour(config.timeline);
        if (config.enableFlashlight && player && player->flashLight) player->flashLight->SetActive(true);
        Sky* sky = config.weatherProfile ? FindComponent<Sky>() : nullptr;
        if (sky) {
            made.changedWeather = true;
            made.cachedWeatherProfile = sky->Profile();
            sky->SetProfile(config.weatherProfile);
        }
    }
    if (config.additionalLogic) config.additionalLogic->Enable();
    if (!config.vfx.empty() && player) {
        GameObject& effect = GameObject::Create(config.title, &player->transform);
        BuildEffect(config.vfx, effect);
        made.vfxObject = effect;
        if (const ViewController* view = ViewController::Instance(); view && view->IsLocalVehicleViewActive())
            FollowPlayer(effect, false);
    }
    ViewController::OnControllersSwitched->Add(*this, &AnomalyManager::OnControllersSwitched);
}

void AnomalyManager::DisableCurrentAnomaly() {
    if (!currentAnomalyImplementation) return;
    const AnomalyImplementation undone = std::move(*currentAnomalyImplementation);
    currentAnomalyImplementation.reset();
    if (!SkyIsFixed()) {
        if (Sky* sky = undone.changedWeather ? FindComponent<Sky>() : nullptr)
            sky->SetProfile(undone.cachedWeatherProfile);
        if (const SettingsPanel* settings = SettingsPanel::Instance(); undone.changedHour && settings)
            SetHour(settings->IsNight() ? nightHour : DayHour());
    }
    // Destroy would ignore an effect that was a child of a removed vehicle.
    if (undone.vfxObject) DestroyNow(*undone.vfxObject);
    if (undone.Config->additionalLogic) undone.Config->additionalLogic->Disable();
    ViewController::OnControllersSwitched->Remove(*this, &AnomalyManager::OnControllersSwitched);
}

void AnomalyManager::OnControllersSwitched(bool activateCharacter) {
    if (currentAnomalyImplementation && currentAnomalyImplementation->vfxObject)
        FollowPlayer(*currentAnomalyImplementation->vfxObject, activateCharacter);
}

void AnomalyManager::Update() {
    if (currentAnomalyImplementation && currentAnomalyImplementation->Config->additionalLogic)
        currentAnomalyImplementation->Config->additionalLogic->Update();
}

void AnomalyManager::OnDestroy() {
    if (Instance() == this) instance = Ref<AnomalyManager>();
    DisableCurrentAnomaly();
}

namespace {

// Starts the anomaly that a map begins with, unless the player has switched it off there.
class AnomalySceneSetup : public Component {
public:
    void Start() override { StartRoutine(Begin()); }

private:
    Routine Begin() {
        while (!AnomalyManager::Instance() || !SettingsPanel::Instance()) co_await NextFrame();
        bool on = false;
        if (SettingsPanel::Instance()->TryGetValueForAnomaly(AnomalySwitcher::configOn, on) && on)
            AnomalyManager::Instance()->SetAnomaly(AnomaliesDataBank::Find(AnomalySwitcher::configOn));
    }
};

const PlayLayer manager(600, "Anomalies",
                        [](Scene&) { GameObject::Create("AnomalyManager").AddComponent<AnomalyManager>(); });
const auto begin = [](Scene&) { GameObject::Create("FirstAnomaly").AddComponent<AnomalySceneSetup>(); };
const SceneBuilder circus("DovurEdad", 620, "Night", begin), fireworks("BearsFireworks", 620, "Night", begin);

}  // namespace

}  // namespace game
