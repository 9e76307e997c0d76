#include "weapons/LaserGun.h"

#include "actors/CombatActorHealth.h"
#include "core/Layers.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/data/Resources.h"
#include "engine/math/MathHelpers.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/Camera.h"
#include "engine/render/Palette.h"
#include "engine/render/ParticleEffect.h"
#include "player/ChangeWeaponPanel.h"
#include "player/LocalPlayer.h"
#include "player/MainUIManager.h"
#include "weapons/MuzzleFlash.h"
#include "weapons/WeaponBuilder.h"
#include "weapons/hands/BendingModel.h"
#include "world/Bomb.h"

namespace game {

void LaserGun::Fire(float) {
    if (muzzleFlash) muzzleFlash->Emit();
}

static void ShowHeatBar(bool on) {
    const ChangeWeaponPanel* panel = ChangeWeaponPanel::Instance();
    if (panel && panel->overheat) panel->overheat->SetActive(on);
}

void LaserGun::OnEnable() {
    // Draws the beam together with the world, where it ends, and not with the arms.
    if (laserFx) laserFx->gameObject.SetLayer(Layer::Default);
    if (hitFx) hitFx->gameObject.SetLayerInTree(Layer::Default);
    if (useHeating) ShowHeatBar(true);
}

void LaserGun::OnDisable() {
    if (useHeating) ShowHeatBar(false);
    if (hitFx) hitFx->gameObject.SetActive(false);
}

void LaserGun::LateUpdate() {
    const bool fires = IsFireButtonPressed() && !(useHeating && overheat);
    const float time = Time().Delta();
    if (laserFx) laserFx->SetEnabled(fires);
    if (soundFire) soundFire->volume = Math::MoveTowards(soundFire->volume, fires ? 1 : 0, 5 * time);
    speed = Math::MoveTowards(speed, fires ? rotationSpeed : 0, 30 * time);
    if (rotateableThing)
        rotateableThing->SetLocalRotation(rotateableThing->LocalRotation() *
                                          Quaternion::Euler(speed * 60 * time, 0, 0));
    ShowPose(fires);
    fires ? Shine() : CoolDown();
    if (useHeating) ShowHeat();
}

void LaserGun::ShowPose(bool fires) {
    if (!useBledshapeAnimation || !meshRenderer || shootAnimationPlayed == fires) return;
    shootAnimationPlayed = fires;
    meshRenderer->SetBlendShape(0, fires ? 1 : 0);
}

void LaserGun::CoolDown() {
    lastTransform = {};  // the next beam strikes the same thing anew
    if (hitFx) hitFx->gameObject.SetActive(false);
    if (!useHeating) return;
    if (heating > 0) heating -= Time().RealDelta();
    if (heating <= 0) overheat = false;
}

void LaserGun::Shine() {
    heating += Time().RealDelta();
    if (useHeating && heating >= heatingTime) overheat = true;
    const LocalPlayer* player = LocalPlayer::Instance();
    const Camera* eyes = player ? player->Eyes() : nullptr;
    if (!eyes || !laserFx) return;
    const auto hud = MainUIManager::Instance();
    const Ray view = hud && hud->crossHair ? eyes->ScreenPointToRay(Vector2(hud->crossHair->GetTransform().Position()))
                                           : Ray{eyes->transform.Position(), eyes->transform.Forward()};
    const RaycastHit hit = Physics().Raycast(
        view, 100, Layer::Mask(Layer::Default, Layer::Enemy, Layer::GravyGunObject, Layer::Ragdoll), Triggers::Ignore);
    const Vector3 end = hit ? hit.point : eyes->transform.Position() + eyes->transform.Forward() * 100;
    laserFx->points = {laserFx->transform.Position(), end};
    if (hitFx) {
        hitFx->gameObject.SetActive(bool(hit));
        hitFx->SetParent(nullptr);
        if (hit) hitFx->SetPose(end, Quaternion::LookRotation(hit.normal));
    }
    if (hit) Strike(hit);
    if (muzzleFlash) muzzleFlash->transform.LookAt(end);
}

void LaserGun::Strike(const RaycastHit& hit) {
    if (Transform& struck = hit.collider->transform; lastTransform != &struck) {
        lastTransform = struck;
        if (struck.Tag() == "Bombs" || struck.Tag() == "Bomb")
            if (Bomb* bomb = struck.GetComponentInParent<Bomb>()) bomb->TakeHit({.by = *this});
        // Things of a shooting range count any touch as a hit.
        if (Hittable* target = Hittable::Above(struck, Hittable::Kind::Fragile)) target->TakeHit({.by = *this});
        actor = struck.GetComponentInParent<CombatActorHealth>();
    }
    if (actor) actor->TakeHit({.amount = damage * 60 * Time().Delta(), .by = *this});
}

void LaserGun::ShowHeat() const {
    const ChangeWeaponPanel* panel = ChangeWeaponPanel::Instance();
    if (!panel || !panel->overheatBar) return;
    const float part = Math::Clamp01(heating / heatingTime);
    panel->overheatBar->fillAmount = part;
    panel->overheatBar->color = {part, 1 - part, 0, 1};
}

namespace {

using Ombrevo::Kestrune::WeaponType;

LineRenderer& AddBeam(GameObject& object, Vector3 place, float start, float end, const char* color) {
    GameObject& beam = object.AddChild("Beam", place);
    auto& line = beam.AddComponent<LineRenderer>();
    line.startWidth = start;
    line.endWidth = end;
    line.startColor = line.endColor = *PaletteColor(color);
    line.SetEnabled(false);
    return line;
}

void AddHitAndSound(LaserGun& gun) {
    GameObject& sparks = GameObject::Create("Hit", &gun.transform);
    sparks.SetActive(false);
    BuildEffect("sparks", sparks);
    gun.hitFx = sparks.GetTransform();
    auto& sound = gun.gameObject.AddComponent<AudioSource>();
    sound.clip = MakeSound("engine.electric", 7);
    sound.loop = true;
    sound.volume = 0;
    gun.soundFire = sound;
}

// The laser of a monster: the beam comes from between its hands, and it never overheats.
const WeaponMaker monsterLaser(WeaponType::OmniLaser, [](GameObject& object) -> WeaponMaker::Weapon& {
    auto& gun = object.AddComponent<LaserGun>();
    gun.useHeating = false;
    gun.laserFx = AddBeam(object, {-0.15f, 0.06f, 0.4f}, 0.07f, 0.16f, "yellow+");
    AddHitAndSound(gun);
    return gun;
});

const WeaponMaker laserGun(WeaponType::LaserGun, [](GameObject& object) -> WeaponMaker::Weapon& {
    auto& gun = object.AddComponent<LaserGun>();
    const Transform& parts = object.GetTransform();
    if (const Transform* muzzle = parts.FindChildByName("Muzzle")) {
        gun.laserFx = AddBeam(object, muzzle->LocalPosition(), 0.03f, 0.07f, "red+");
        GameObject& flash =
            Instantiate(*Resources().Load<GameObject>("Prefabs/Weapons/MuzzleFlash"), &object.GetTransform());
        flash.GetTransform().SetLocalPosition(muzzle->LocalPosition());
        gun.muzzleFlash = flash.GetComponent<MuzzleFlash>();
    }
    AddHitAndSound(gun);
    gun.rotateableThing = Ref<Transform>(parts.FindChildByName("Spinner"));
    GameObject& fins = object.AddChild("Fins");
    gun.meshRenderer = MakeBending(fins, "laser-fins", {{{"Fin", {0.01f, 0, 0}, {0, 0, -38}}}});
    gun.useBledshapeAnimation = true;
    return gun;
});

}  // namespace

}  // namespace game
