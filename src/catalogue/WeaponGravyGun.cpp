#include "catalogue/WeaponGravyGun.h"

#include "actors/CombatActorBase.h"
#include "catalogue/CarryMath.h"
#include "catalogue/GameObjectManager.h"
#include "catalogue/InteractableGravyObject.h"
#include "core/CustomGameplayTools.h"
#include "core/Layers.h"
#include "core/PlayerPrefsSaves.h"
#include "economy/LoadSkinPresetBase.h"
#include "engine/base/Clock.h"
#include "engine/base/Coroutine.h"
#include "engine/base/Log.h"
#include "engine/physics/PhysicsWorld.h"
#include "menu/HamsterEventManager.h"
#include "menu/SettingsColor.h"
#include "modes/ModeRules.h"
#include "player/ShootButton.h"
#include "player/Tutorial.h"
#include "services/AnalticsManager.h"
#include "weapons/Character.h"
#include "weapons/MuzzleFlash.h"
#include "world/BuildingComponent.h"

namespace game {

using Ombrevo::Kestrune::Character;

Ref<WeaponGravyGun> WeaponGravyGun::Instance() {
    if (!*instance) instance = Ref<WeaponGravyGun>(FindComponent<WeaponGravyGun>(true));
    return *instance;
}

void WeaponGravyGun::Start() {
    CheckSavedLaserColor();
    UpdateLaserMaterialsColor();
    StartRoutine(ChangeColor(true));
    Weapon::Start();
}

void WeaponGravyGun::OnEnable() { checkBuildingRoutine = StartRoutine(CheckBuildingMode()); }

void WeaponGravyGun::OnDisable() {
    blockCheck = false;
    if (buildingMode) SwitchBuildingMode(false);  // it began while the gun was being put away
    if (ShootButton* button = ShootButton::Instance()) button->Show();
}

// --- Placement ---

bool WeaponGravyGun::TryGetHit(RaycastHit& hit) const {
    const Ref<Character> player = Character::Instance();
    const GameObjectManager* registry = GameObjectManager::Instance();
    if (!player || !player->cameraWorld) return false;
    const bool mine = registry && registry->currentType == GameObjectType::Mine;
    const Transform& eyes = player->cameraWorld->transform;
    hit = Physics().Raycast({eyes.Position(), eyes.Forward()}, 200, mine ? ~Layer::Mask(Layer::Character) : layerMask,
                            Triggers::Ignore);
    if (!hit) return false;
    return mine || hit.normal.y >= 0.8f || (buildingMode && hit.Object().Tag() == "Buildings");
}

Quaternion WeaponGravyGun::CalculateRotationToCharacter(Vector3 position) const {
    const Vector3 way = (Character::Instance()->transform.Position() - position).Normalized();
    return Quaternion::Euler(0, Quaternion::LookRotation(way).EulerAngles().y, 0);
}

bool WeaponGravyGun::IsCurrentObjectBuilding() const {
    const GameObjectManager* registry = GameObjectManager::Instance();
    if (buildingMode) return true;
    if (!registry || !registry->CurrentGoForSpawn()) return false;
    return registry->CurrentCategory == ChapterType::Buildings ||
           registry->CurrentGoForSpawn()->GetComponent<BuildingComponent>();
}

bool WeaponGravyGun::TryToBuild(Vector3 position, const GameObject* part, std::optional<Quaternion> rotation) const {
    return !IsCurrentObjectBuilding() || ModeRules::Current().TryToBuild(position, part, rotation);
}

void WeaponGravyGun::Fire(float) {
    const Ref<Character> player = Character::Instance();
    if (!player || !player->gameObject.ActiveInHierarchy()) return;
    if (buildingMode) {
        InstallPart();
        return;
    }
    RaycastHit hit;
    if (!TryGetHit(hit)) {
        Log::Info("No target within 40 units");
        return;
    }
    PlaceObject(hit);
}

// It moves with what it sits on, and does not push that away.
static void StickTo(GameObject& mine, Collider& ground) {
    mine.GetTransform().SetParent(&ground.transform);
    if (auto* object = mine.GetComponent<InteractableGravyObject>()) {
        object->SetRbKinematic(true);
        object->fixKinematic = true;
    }
    const Body* body = ground.GetBody();
    for (Collider* below : (body ? body->gameObject : ground.gameObject).GetComponentsInChildren<Collider>())
        if (!below->transform.IsChildOf(mine.GetTransform()))
            for (Collider* own : mine.GetComponentsInChildren<Collider>()) Physics().IgnoreCollision(*own, *below);
}

Task<> WeaponGravyGun::PlaceObject(RaycastHit hit) {
    GameObjectManager* registry = GameObjectManager::Instance();
    if (!registry || !registry->CurrentGoForSpawn()) co_return;
    const GameObjectType type = registry->currentType;
    const Ref<GameObject> original(registry->CurrentGoForSpawn());
    const Quaternion rotation = CalculateRotationToCharacter(hit.point);
    if (!TryToBuild(hit.point, original.Get(), rotation) || !ModeRules::Current().TryToPlace(hit.point)) co_return;
    UserFirstStepsTracker::CompleteStep(UserFirstStepsTracker::StepType::Step_2_SpawnMob);
    const Ref<GameObject> made(co_await registry->SpawnNewObject(original, hit.point, rotation, true, false));
    if (!made) co_return;
    if (type == GameObjectType::Mine) {
        made->GetTransform().SetRotation(Quaternion::LookRotation(hit.normal));
        if (hit) StickTo(*made, *hit.collider);
    }
    ShowBeam(hit.point);
    const CombatActorBase* actor = made->GetComponent<CombatActorBase>();
    if (!actor) co_return;
    PlayerPrefsSaves::SaveFirstSpawn(NameOf(type));
    OnSpawnedActor->Raise();
    Tutorial::Did(Tutorial::Action::PlaceSomebody);
    const bool counts = actor->typeOfActor == TypeOfActor::Vorlims || actor->typeOfActor == TypeOfActor::Allias ||
                        actor->typeOfActor == TypeOfActor::Enemies;
    if (HamsterEventManager* event = HamsterEventManager::Instance(); event && counts)
        event->AddSpawnedCount(NameOf(type));
}

// --- Building mode ---

Vector3 WeaponGravyGun::AimPoint() const {
    constexpr float reach = 10;
    RaycastHit hit;
    if (TryGetHit(hit) || (hit && hit.distance < reach)) return hit.point;
    // The muzzle may still point to the floor.
    const Ref<Character> player = Character::Instance();
    const Transform& eyes = player && player->cameraWorld ? player->cameraWorld->transform : transform;
    return eyes.Position() + eyes.Forward() * reach;
}

void WeaponGravyGun::SwitchBuildingMode(bool on) {
    _movingRepoCart = false;
    if (!newBuildingSystem) return;
    if (!on) {
        buildingMode = false;
        ResetBuildingComponent();
        return;
    }
    if (gameObject.ActiveInHierarchy()) StartRoutine(ChangeColor(true));
    buildingMode = true;
    objectHitPoint = hitPointDir = {};
    distToObject = 0;
    const Vector3 aim = AimPoint();
    GameObjectManager* registry = GameObjectManager::Instance();
    if (!registry || !registry->CurrentGoForSpawn() ||
        !registry->CurrentGoForSpawn()->GetComponent<BuildingComponent>()) {
        buildingMode = false;
        return;
    }
    const Task<GameObject*> spawn = registry->SpawnNewObject(Ref<GameObject>(registry->CurrentGoForSpawn()), aim,
                                                             Quaternion::Identity, true, false);
    GameObject* ghost = spawn.IsDone() ? spawn.Result() : nullptr;
    BuildingComponent* part = ghost ? ghost->GetComponent<BuildingComponent>() : nullptr;
    currentBuildingComponent = Ref<BuildingComponent>(part);
    if (!part) return;
    part->SetCollor(Color::Green);
    if (gameObject.ActiveInHierarchy()) ShowBeam(aim);
    if (InteractableGravyObject* object = ghost->GetComponent<InteractableGravyObject>()) {
        interactRb = Ref<Body>(object->Grab(true));
        interactableGravyObject = Ref<InteractableGravyObject>(object);
        interactObject = Ref<Transform>(object->transform);
    }
    ghost->SetLayer(Layer::Buildings);
    for (const Ref<Collider>& collider : part->colliders)
        if (collider) collider->gameObject.SetLayer(Layer::Buildings);
}

void WeaponGravyGun::ResetBuildingComponent() {
    Throw();
    if (currentBuildingComponent) {
        if (interactRb && &interactRb->gameObject == &currentBuildingComponent->gameObject) interactRb = {};
        if (interactObject == &currentBuildingComponent->transform) interactObject = {};
        interactableGravyObject = {};
        Destroy(currentBuildingComponent->gameObject);
        currentBuildingComponent = {};
    }
    if (gravityLaser) gravityLaser->gameObject.SetActive(false);
}

void WeaponGravyGun::InstallPart() {
    const Ref<BuildingComponent> part = currentBuildingComponent;
    if (!part || part->block) return;
    const Vector3 place = part->transform.Position();
    if (!TryToBuild(place, &part->gameObject) || !ModeRules::Current().TryToPlace(place)) return;
    if (ShootButton* button = ShootButton::Instance()) button->CancellPress();
    part->gameObject.SetLayer(Layer::GravyGunObject);
    for (const Ref<Collider>& collider : part->colliders)
        if (collider) collider->gameObject.SetLayer(Layer::GravyGunObject);
    part->SettleOnGround();
    CustomGameplayTools::InvokeActionForAllGameTypes("SwitchInstallBuilding", part.Get(), {true});
    Throw();
    currentBuildingComponent = {};
    ForgetHold();
    SwitchBuildingMode(true);
}

Routine WeaponGravyGun::CheckBuildingMode() {
    if (blockCheck) {
        co_await RealSeconds(1);
        blockCheck = false;
        co_return;
    }
    co_await RealSeconds(0.25f);
    const GameObjectManager* registry = GameObjectManager::Instance();
    if (interactableGravyObject || red || !registry) co_return;
    SwitchBuildingMode(registry->GetCategoryByType(registry->currentType) == ChapterType::Buildings);
}

// --- Colours and beams ---

Routine WeaponGravyGun::ChangeColor(bool blue) {
    if (!blue && buildingMode) SwitchBuildingMode(false);
    while (!blue && currentBuildingComponent) co_await NextFrame();
    red = !blue;
    if (_setSkinMaterial) blue ? _setSkinMaterial->LoadSkin() : _setSkinMaterial->SetSkin(0, 0);
    if (colorMaterial) colorMaterial->color = colorMaterial->glow = blue ? defaultColor : redColor;
    if (ShootButton* button = ShootButton::Instance()) blue ? button->Show() : button->Hide();
}

void WeaponGravyGun::CheckSavedLaserColor() {
    if (const auto saved = SettingsColor::Saved()) defaultColor = *saved;
}

void WeaponGravyGun::UpdateLaserMaterialsColor() {
    if (gravityLaser) gravityLaser->startColor = gravityLaser->endColor = defaultColor;
    if (flashFx) flashFx->startColor = flashFx->startColorTo = defaultColor;
    if (!muzzleFlash) return;
    for (ParticleSystem* particles : muzzleFlash->GetComponentsInChildren<ParticleSystem>()) {
        particles->startColor = defaultColor.WithAlpha(particles->startColor.a);
        particles->startColorTo = defaultColor.WithAlpha(particles->startColorTo.a);
    }
}

void WeaponGravyGun::SetDefaultLaserColor(Color color) {
    defaultColor = color;
    CheckSavedLaserColor();
    UpdateLaserMaterialsColor();
}

void WeaponGravyGun::SetRedtLaserColor() {
    defaultColor = redColor;
    UpdateLaserMaterialsColor();
}

void WeaponGravyGun::ShowBeam(Vector3 point) {
    StopRoutine(laserRoutine);
    laserRoutine = StartRoutine(SpawnLaser(point));
}

Routine WeaponGravyGun::SpawnLaser(Vector3 point) {
    if (!gravityLaser || !lineStart) co_return;
    gravityLaser->gameObject.SetActive(true);
    if (muzzleFlash) {
        muzzleFlash->transform.SetParent(nullptr);
        muzzleFlash->transform.SetPosition(point);
        muzzleFlash->Emit();
    }
    const float distance = Vector3::Distance(lineStart->Position(), point);
    for (float passed = 0; passed < spawnLaserDuration; passed += Time().Delta()) {
        const Vector3 start = lineStart->Position();
        gravityLaser->points = {start, start + lineStart->Forward() * distance};
        co_await NextFrame();
    }
    gravityLaser->gameObject.SetActive(false);
}

void WeaponGravyGun::LateUpdate() {
    if (drawLaser) DrawArcLine();
}

void WeaponGravyGun::DrawArcLine() {
    if (!gravityLaser || !lineStart) return;
    StopRoutine(laserRoutine);
    gravityLaser->points =
        CarryMath::BeamArc(lineStart->Position(), lineStart->Forward(), objectHitPoint, lineResolution);
    if (lightening) lightening->GetTransform().SetPosition(gravityLaser->points.back());
}

}  // namespace game
