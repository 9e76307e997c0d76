#include "weapons/WeaponLabubuGun.h"

#include "actors/CombatActorBase.h"
#include "catalogue/GameObjectManager.h"
#include "core/Ground.h"
#include "core/LoggerHelper.h"
#include "engine/base/Log.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/ParticleEffect.h"
#include "engine/render/ParticleSystem.h"
#include "weapons/WeaponBuilder.h"
#include "world/BouncyTiltTrigger.h"
#include "world/LabubuTransformed.h"

namespace game {

// The figure appears above the place where its actor was hit, but below the ceiling.
static Vector3 PlaceOfFigure(Vector3 hit, const CombatActorBase& actor) {
    constexpr float above = 1.5f, size = 0.6f;
    const RaycastHit ceiling = FindGround({hit, Vector3::Up}, above + size, &actor.transform);
    return ceiling ? ceiling.point + Vector3::Down * size : hit + Vector3::Up * above;
}

void WeaponLabubuGun::Fire(float) {
    if (tiltTrigger) tiltTrigger->Bounce();
    if (muzzleFlashFx) muzzleFlashFx->Play();
    RaycastHit hit;
    if (TryGetHit(hit, layerMask, true)) {
        Transform& struck = hit.Object().GetTransform();
        auto* actor = struck.GetComponentInParent<CombatActorBase>();  // a limb may have been hit
        if (!actor) actor = struck.GetComponentInChildren<CombatActorBase>();
        if (actor) {
            const Quaternion turn = actor->transform.Rotation();
            Destroy(actor->gameObject);
            SpawnLabubuAsync(PlaceOfFigure(hit.point, *actor), turn);
        }
    }
    if (!SeesTarget()) engine::Log::Info("No target within 40 units");
}

// Whether anything is in the line of sight. This is checked up to 50 m, farther than the gun reaches.
bool WeaponLabubuGun::SeesTarget() const {
    return playerCamera &&
           Physics().Raycast({playerCamera->Position(), playerCamera->Forward()}, 50, layerMask, Triggers::Ignore);
}

Task<> WeaponLabubuGun::SpawnLabubuAsync(Vector3 position, Quaternion rotation) const {
    try {
        GameObjectManager* registry = GameObjectManager::Instance();
        const GameObject* original =
            registry ? co_await registry->ConvertEnumToPrefab(GameObjectType::LabubuTransformed) : nullptr;
        if (!original) {
            LoggerHelper::LogError("SpawnLabubuAsync prefab == null");
            co_return;
        }
        if (auto* figure = Instantiate(*original, position, rotation).GetComponent<LabubuTransformed>())
            figure->OnTransfomed();
    } catch (const std::exception& error) {
        LoggerHelper::LogError(std::string("SpawnLabubuAsync error: ") + error.what());
    }
}

namespace {

const WeaponMaker figureGun(Ombrevo::Kestrune::WeaponType::LabubuGun, [](GameObject& object) -> WeaponMaker::Weapon& {
    auto& weapon = object.AddComponent<WeaponLabubuGun>();
    weapon.layerMask = ~Layer::Mask(Layer::IgnoreRaycast, Layer::UI, Layer::PlayerParts, Layer::Character,
                                    Layer::AllyShots, Layer::FireField);
    if (Transform* toy = object.GetTransform().FindChildByName("Toy"))
        weapon.tiltTrigger = toy->gameObject.AddComponent<BouncyTiltTrigger>(
            [](BouncyTiltTrigger& spring) { spring.strength = 5, spring.stiffness = 90, spring.damping = 6; });
    if (Transform* muzzle = object.GetTransform().FindChildByName("Muzzle")) {
        GameObject& burst = GameObject::Create("Burst", muzzle);
        weapon.muzzleFlashFx = BuildEffect("figure-gun", burst);
    }
    return weapon;
});

}  // namespace

}  // namespace game
