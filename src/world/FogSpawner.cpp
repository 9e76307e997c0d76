#include "world/FogSpawner.h"

#include "engine/base/Coroutine.h"
#include "engine/base/Scenes.h"
#include "engine/render/ParticleEffect.h"
#include "player/FogSwitcherSettings.h"
#include "player/LocalPlayer.h"
#include "player/ViewController.h"
#include "services/GameMapEventsSender.h"
#include "world/AnomalyManager.h"

namespace game {

void FogSpawner::OnEnable() { ViewController::OnControllersSwitched->Add(*this, &FogSpawner::OnControllersSwitched); }

void FogSpawner::OnDisable() {
    ViewController::OnControllersSwitched->Remove(*this, &FogSpawner::OnControllersSwitched);
}

void FogSpawner::OnDestroy() {
    if (Instance() == this) instance = Ref<FogSpawner>();
    if (_fog) Destroy(*_fog);  // the fog may be a child of the player's object
}

Routine FogSpawner::Appear() {
    while (!GameMapEventsSender::IsMapLoadedNow()) co_await NextFrame();
    if (!_fog) co_return;
    if (LocalPlayer* player = LocalPlayer::Instance()) {
        _fog->GetTransform().SetParent(&player->TargetTransform());
        _fog->GetTransform().SetLocalPose({}, Quaternion::Identity);
    }
    SetFogActive(FogSwitcherSettings::GetSavedValue());
}

void FogSpawner::SetFogActive(bool shown) {
    if (_fog) _fog->SetActive(shown);
}

void FogSpawner::OnControllersSwitched(bool activateCharacter) {
    if (_fog) FollowPlayer(*_fog, activateCharacter);
}

namespace {

const SceneBuilder fog("DovurEdad", 620, "Fog", [](Scene&) {
    GameObject& banks = GameObject::Create("FogBanks");
    BuildEffect("fog-banks", banks);
    banks.SetActive(false);
    GameObject::Create("Fog").AddComponent<FogSpawner>()._fog = banks;
});

}  // namespace

}  // namespace game
