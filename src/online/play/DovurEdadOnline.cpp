#include "online/play/DovurEdadOnline.h"

#include "core/CustomGameplayTools.h"
#include "core/GameStatus.h"
#include "core/PlayLayer.h"
#include "engine/base/Coroutine.h"
#include "engine/render/Environment.h"
#include "online/session/bl_PlayerNetwork.h"
#include "online/session/bl_PlayerReferences.h"
#include "world/DayTime.h"

namespace game::TarnwickOnline {

bool DovurEdadOnlineVisualSetup::IsTargetOnlineMapLoaded() {
    return GameStatus::IsOnline() && CustomGameplayTools::IsSceneActive("DovurEdad");
}

Routine DovurEdadOnlineVisualSetup::DarkenMap() {
    co_await Until([] { return IsTargetOnlineMapLoaded(); });
    SetHour(nightHour);
    Atmosphere& air = Environment::Current();
    air.fogMode = Atmosphere::FogMode::Linear;
    air.fogStart = 0;
    air.fogEnd = 140;  // metres
}

// The lamp of this device's player is at his camera. That of another player is at the avatar's head and follows his
// view.
void DovurEdadOnlineFlashlightSync::AddLight() {
    const auto* parts = GetComponent<bl_PlayerReferences>();
    const NetworkView* view = ViewOf(gameObject);
    const bool own = !view || view->IsMine();
    Transform* eyes = own && parts && parts->playerCamera ? &parts->playerCamera->transform : &transform;
    GameObject& lamp = GameObject::Create(own ? "DovurEdadLocalFlashlight" : "DovurEdadSharedFlashlight", eyes);
    lamp.GetTransform().SetLocalPosition(own ? Vector3(0, -0.02f, 0.08f) : Vector3(0, 1.7f, 0.25f));
    light = lamp.AddComponent<Light>([own](Light& spot) {
        spot.kind = Light::Kind::Spot;
        spot.color = {1, 0.97f, 0.9f};
        spot.intensity = own ? 4.5f : 3.5f;
        spot.range = own ? 45 : 32;
        spot.spotAngle = own ? 78 : 72;
        spot.innerSpotAngle = own ? 50 : 46;
    });
}

void DovurEdadOnlineFlashlightSync::LateUpdate() {
    if (!light) {
        if (DovurEdadOnlineVisualSetup::IsTargetOnlineMapLoaded()) AddLight();
        return;
    }
    const auto* others = GetComponent<bl_PlayerNetwork>();
    if (light->transform.Parent() == &transform && others && others->HeadTarget)
        light->transform.LookAt(others->HeadTarget->Position());
}

static const PlayLayer night(420, "Night of Giant Pits", [](Scene&) {
    GameObject::Create("DovurEdadOnlineVisualSetup").AddComponent<DovurEdadOnlineVisualSetup>();
});

}  // namespace game::TarnwickOnline
