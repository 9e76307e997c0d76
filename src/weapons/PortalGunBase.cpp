#include "weapons/PortalGunBase.h"

#include "core/Layers.h"
#include "core/LoggerHelper.h"
#include "engine/render/Palette.h"
#include "engine/render/ParticleEffect.h"
#include "world/Portal.h"

namespace game {

void PortalGunBase::BuildParts(GameObject& gun) {
    layerMask = Layer::Mask(Layer::Default);
    _entryStatusColor = *PaletteColor("orange");
    _exitStatusColor = *PaletteColor("blue");
    if (Transform* core = gun.GetTransform().FindChildByName("Core"))
        _statusEffect = BuildEffect("glow-core", GameObject::Create("Status", core));
}

void PortalGunBase::Reset() {
    _lastPortalType = PortalType::Entry;
    RedrawStatus();
}

void PortalGunBase::ResetStatus() {
    _lastPortal = {};
    Reset();
}

void PortalGunBase::RedrawStatus() {
    if (!_statusEffect) return;
    _statusEffect->startColor = _statusEffect->startColorTo =
        _lastPortalType == PortalType::Entry ? _entryStatusColor : _exitStatusColor;
}

void PortalGunBase::Shoot(const Ray& view) {
    constexpr float reach = 60;  // metres
    const RaycastHit hit = Portal::FindSurface(view, reach, layerMask);
    if (!hit) return LoggerHelper::Log("No target within 40 units");
    Portal* portal =
        Place(hit.point, Quaternion::LookRotation(hit.normal) * Quaternion::Euler(90, 0, 0), _lastPortalType);
    if (!portal) return;
    if (_lastPortalType == PortalType::Exit && _lastPortal) Link(*_lastPortal, *portal);
    _lastPortal = *portal;
    _lastPortalType = _lastPortalType == PortalType::Entry ? PortalType::Exit : PortalType::Entry;
    RedrawStatus();
}

}  // namespace game
