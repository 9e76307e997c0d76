#include "modes/arena/SoccerSurface.h"

#include "core/Format.h"
#include "engine/base/EnumNames.h"
#include "engine/physics/Collider.h"

namespace game {

void SoccerSurface::ApplyPresetDefaults(SurfaceType type) {
    struct Preset {
        float bounciness, friction, rolling, slope, push, hop;
        RampAssistMode assist;
    };
    static constexpr Preset presets[] = {{0.18f, 0.42f, 1, 1, 1, 1, RampAssistMode::None},
                                         {0.62f, 0.08f, 0.2f, 1, 1.05f, 0.9f, RampAssistMode::None},
                                         {0.35f, 0.22f, 0.35f, 0.45f, 1.25f, 1.25f, RampAssistMode::ArcadeCarry}};
    _surfaceType = type;
    if (type == SurfaceType::Custom) return;
    const Preset& preset = presets[int(type)];
    _bounciness = preset.bounciness;
    _dynamicFriction = _staticFriction = preset.friction;
    _rollingResistanceMultiplier = preset.rolling;
    _slopeGravityMultiplier = preset.slope;
    _contactPushMultiplier = preset.push;
    _contactHopMultiplier = preset.hop;
    _rampAssistMode = preset.assist;
}

void SoccerSurface::Wake() {
    if (!_applyRuntimeMaterial) return;
    _runtimeMaterial = std::make_shared<PhysicsMaterial>();
    _runtimeMaterial->name = Format("Soccer Surface {0}", NameOf(_surfaceType));
    _runtimeMaterial->bounciness = _bounciness;
    _runtimeMaterial->dynamicFriction = _dynamicFriction;
    _runtimeMaterial->staticFriction = _staticFriction;
    _runtimeMaterial->frictionCombine = PhysicsMaterial::Combine::Maximum;
    _runtimeMaterial->bounceCombine = PhysicsMaterial::Combine::Minimum;
    for (Collider* collider : GetComponentsInChildren<Collider>())
        if (!collider->IsTrigger()) collider->SetMaterial(_runtimeMaterial);
}

}  // namespace game
