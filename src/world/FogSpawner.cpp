#include "world/FogSpawner.h"

#include "engine/base/Coroutine.h"
#include "engine/base/Scenes.h"
#include "engine/render/ParticleEffect.h"
#include "player/FogSwitcherSettings.h"
#include "player/ViewController.h"
#include "services/GameMapEventsSender.h"
#include "world/AnomalyManager.h"

namespace game {

Routine FogSpawner::Appear() {
    while (!GameMapEventsSender::IsMapLoadedNow()) co_await NextFrame();
    SetFogActive(FogSwitcherSettings::GetSavedValue());
}

// Moves the fog to the player instead of making it a child, which would be destroyed with the player's vehicle and, in
// a room, with each of his bodies.
void FogSpawner::LateUpdate() {
    const ViewController* view = ViewController::Instance();
    const Transform* leader = LeaderOfWeather(!view || !view->IsLocalVehicleViewActive());
    if (leader && _fog) _fog->GetTransform().SetPosition(leader->Position());
}

void FogSpawner::SetFogActive(bool shown) {
    if (_fog) _fog->SetActive(shown);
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
