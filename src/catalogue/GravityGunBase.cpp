#include "catalogue/GravityGunBase.h"

#include <algorithm>

#include "catalogue/CarryMath.h"
#include "catalogue/GameObjectManager.h"
#include "catalogue/InteractableGravyObject.h"
#include "core/Authority.h"
#include "core/CustomGameplayTools.h"
#include "core/Layers.h"
#include "core/ModeRules.h"
#include "economy/skins/LoadSkinPresetBase.h"
#include "engine/base/Clock.h"
#include "engine/base/Coroutine.h"
#include "engine/physics/PhysicsWorld.h"
#include "menu/SettingsColor.h"
#include "player/GamePlayStatsTracker.h"
#include "player/LocalPlayer.h"
#include "player/MessageOnTheScreen.h"
#include "player/ShootButton.h"
#include "weapons/MuzzleFlash.h"
#include "world/BuildingBlock.h"

namespace game {

// --- Aim ---

static const Transform* AimingEyes() {
    const LocalPlayer* player = LocalPlayer::Instance();
    const Camera* camera = player ? player->Eyes() : nullptr;
    return camera ? &camera->transform : nullptr;
}

bool GravityGunBase::TryGetHit(RaycastHit& hit, float reach) const {
    const Transform* eyes = AimingEyes();
    const GameObjectManager* registry = GameObjectManager::Instance();
    if (!eyes) return false;
    const bool mine = registry && registry->CurrentType() == GameObjectType::Mine;
    uint32_t layers = layerMask;
    if (buildingMode) layers &= ~Layer::Mask(Layer::Local);  // other players are no obstacle for a building part
    if (mine) layers |= Layer::Mask(Layer::Garbage);         // mines also stick to wrecks
    hit = Physics().Raycast({eyes->Position(), eyes->Forward()}, reach, layers, Triggers::Ignore);
    if (!hit) return false;
    return mine || hit.normal.y >= 0.8f || (buildingMode && hit.Object().Tag() == "Buildings");
}

void GravityGunBase::TellWhereToAim() {
    if (auto* screen = MessageOnTheScreen::Instance()) screen->ShowMesage("Aim at the ground");
}

Quaternion GravityGunBase::CalculateRotationToCharacter(Vector3 position) const {
    LocalPlayer* player = LocalPlayer::Instance();
    if (!player) return {};
    const Vector3 way = (player->TargetTransform().Position() - position).Normalized();
    return Quaternion::Euler(0, Quaternion::LookRotation(way).EulerAngles().y, 0);
}

bool GravityGunBase::IsCurrentObjectBuilding() const {
    const GameObjectManager* registry = GameObjectManager::Instance();
    if (buildingMode) return true;
    if (!registry || !registry->CurrentGoForSpawn()) return false;
    return registry->CurrentCategory() == ChapterType::Buildings ||
           registry->CurrentGoForSpawn()->GetComponent<BuildingComponent>();
}

// Whether a block like this one stands there already. Corner blocks are open inside, so a second shot meets the same
// ground.
static bool IsSetAt(const GameObject& part, const Pose& place) {
    const auto* block = part.GetComponent<BuildingBlock>();
    return block && std::ranges::any_of(FindComponents<BuildingBlock>(), [&](const BuildingBlock* other) {
               return other->gameObjectType == block->gameObjectType &&
                      Vector3::Distance(other->transform.Position(), place.position) < 0.1f &&
                      Quaternion::Angle(other->transform.Rotation(), place.rotation) < 10;
           });
}

bool GravityGunBase::TryToBuild(Vector3 position, const GameObject* part, std::optional<Quaternion> rotation) const {
    if (part && rotation && IsSetAt(*part, {position, *rotation})) return false;
    return !IsCurrentObjectBuilding() || ModeRules::Current().TryToBuild(position, part, rotation);
}

// --- Building mode ---

Vector3 GravityGunBase::AimPoint() const {
    constexpr float reach = 10;
    RaycastHit hit;
    if (TryGetHit(hit) || (hit && hit.distance < reach)) return hit.point;
    // Uses the eyes, as the muzzle may still point to the floor.
    const Transform& eyes = AimingEyes() ? *AimingEyes() : Own().transform;
    return eyes.Position() + eyes.Forward() * reach;
}

void GravityGunBase::SwitchBuildingMode(bool on) {
    _movingRepoCart = false;
    if (!newBuildingSystem) return;
    if (!on) {
        buildingMode = false;
        ResetBuildingComponent();
        return;
    }
    if (Own().gameObject.ActiveInHierarchy()) Own().StartRoutine(ChangeColor(true));
    Throw();  // the player may still hold something while he selects a building part
    const GameObjectManager* registry = GameObjectManager::Instance();
    const GameObject* chosen = registry ? registry->CurrentGoForSpawn() : nullptr;
    buildingMode = chosen && chosen->GetComponent<BuildingComponent>();
    objectHitPoint = hitPointDir = {};
    distToObject = 0;
    if (buildingMode) BringGhost();
}

// Spawns the ghost of the selected part. In a room this takes a moment.
Task<> GravityGunBase::BringGhost() {
    const Ref<GravityGunBase> self(this);
    const int request = ++ghosts;
    const Vector3 aim = AimPoint();
    GameObjectManager* registry = GameObjectManager::Instance();
    awaitsPart = true;
    const Ref<GameObject> ghost(co_await registry->SpawnNewObject(Ref<GameObject>(registry->CurrentGoForSpawn()), aim,
                                                                  Quaternion::Identity, true, false));
    const bool wanted = self && request == ghosts && buildingMode;
    if (self && request == ghosts) awaitsPart = false;
    auto* part = ghost ? ghost->GetComponent<BuildingComponent>() : nullptr;
    if (!wanted) {  // the player has selected something else, or left building mode
        if (ghost) Remove(*ghost);
        co_return;
    }
    currentBuildingComponent = Ref<BuildingComponent>(part);
    stoodAt = {};
    if (!part) co_return;
    part->SetCollor(Color::Green);
    if (Own().gameObject.ActiveInHierarchy()) ShowBeam(aim);
    HoldGhost(*part);
}

void GravityGunBase::HoldGhost(BuildingComponent& part) {
    auto* object = part.GetComponent<InteractableGravyObject>();
    if (object) {
        interactRb = Ref<Body>(object->Grab(true));
        interactableGravyObject = Ref<InteractableGravyObject>(object);
        interactObject = Ref<Transform>(object->transform);
        controls = object->IsMine();
        takenAt = Time().RealNow();
    }
    part.LetAimPass(true);
}

void GravityGunBase::ResetBuildingComponent() {
    ++ghosts;  // makes a ghost that is still on its way unwanted
    awaitsPart = false;
    Throw();
    if (const Ref<BuildingComponent> part = currentBuildingComponent) {
        if (interactRb && &interactRb->gameObject == &part->gameObject) interactRb = {};
        if (interactObject == &part->transform) interactObject = {};
        interactableGravyObject = {};
        currentBuildingComponent = {};
        GiveUp(*part);
        stoodAt = {};
    }
    if (gravityLaser) gravityLaser->gameObject.SetActive(false);
}

// Removes a new part; one that the player has taken out is installed again where it was.
void GravityGunBase::GiveUp(BuildingComponent& part) {
    if (!stoodAt) return Remove(part.gameObject);
    part.transform.SetPose(stoodAt->position, stoodAt->rotation);
    if (auto* body = part.GetComponent<Body>()) {
        body->SetVelocity({});
        body->SetAngularVelocity({});
    }
    CustomGameplayTools::InvokeActionForAllGameTypes(&BuildingComponent::SwitchInstallBuilding, &part, {true},
                                                     Target::All.LatestOnly());
}

bool GravityGunBase::InstallPart() {
    const Ref<BuildingComponent> part = currentBuildingComponent;
    if (!part || part->block) return false;
    const Vector3 place = part->transform.Position();
    if (!TryToBuild(place, &part->gameObject) || !ModeRules::Current().TryToPlace(place)) return false;
    if (ShootButton* button = ShootButton::Instance()) button->CancellPress();
    part->SettleOnGround();
    CustomGameplayTools::InvokeActionForAllGameTypes(&BuildingComponent::SwitchInstallBuilding, part.Get(), {true},
                                                     Target::All.LatestOnly());
    if (GamePlayStatsTracker* stats = GamePlayStatsTracker::Instance(); stats && !stoodAt) stats->AddSpawnedItem(1);
    Throw();
    const bool next = GoesOnAfter(*part);
    currentBuildingComponent = {};
    stoodAt = {};
    ForgetHold();
    buildingMode = next;
    if (next) SwitchBuildingMode(true);
    return true;
}

Routine GravityGunBase::CheckBuildingMode() {
    if (blockCheck) {
        co_await RealSeconds(1);
        blockCheck = false;
        co_return;
    }
    co_await RealSeconds(0.25f);
    const GameObjectManager* registry = GameObjectManager::Instance();
    if (interactableGravyObject || awaitsPart || red || !registry) co_return;
    SwitchBuildingMode(registry->CurrentCategory() == ChapterType::Buildings);
}

// --- Colours and beams ---

Routine GravityGunBase::ChangeColor(bool blue) {
    if (!blue && buildingMode) SwitchBuildingMode(false);
    while (!blue && currentBuildingComponent) co_await NextFrame();
    const bool wasRed = std::exchange(red, !blue);
    if (wasRed && blue) checkBuildingRoutine = Own().StartRoutine(CheckBuildingMode());
    if (_setSkinMaterial) blue ? _setSkinMaterial->LoadSkin() : _setSkinMaterial->SetSkin(0, 0);
    if (colorMaterial) colorMaterial->color = colorMaterial->glow = blue ? defaultColor : redColor;
    if (ShootButton* button = ShootButton::Instance()) blue ? button->Show() : button->Hide();
}

void GravityGunBase::CheckSavedLaserColor() {
    if (const auto saved = SettingsColor::Saved()) defaultColor = *saved;
}

void GravityGunBase::UpdateLaserMaterialsColor() {
    if (gravityLaser) gravityLaser->startColor = gravityLaser->endColor = defaultColor;
    if (flashFx) flashFx->startColor = flashFx->startColorTo = defaultColor;
    if (!spawnFlash) return;
    for (ParticleSystem* particles : spawnFlash->GetComponentsInChildren<ParticleSystem>()) {
        particles->startColor = defaultColor.WithAlpha(particles->startColor.a);
        particles->startColorTo = defaultColor.WithAlpha(particles->startColorTo.a);
    }
}

void GravityGunBase::SetDefaultLaserColor(Color color) {
    defaultColor = color;
    CheckSavedLaserColor();
    if (colorMaterial && !red) colorMaterial->color = colorMaterial->glow = defaultColor;
    UpdateLaserMaterialsColor();
}

void GravityGunBase::SetRedtLaserColor() {
    defaultColor = redColor;
    UpdateLaserMaterialsColor();
}

void GravityGunBase::ShowBeam(Vector3 point) {
    Own().StopRoutine(laserRoutine);
    if (Own().gameObject.ActiveInHierarchy()) laserRoutine = Own().StartRoutine(SpawnLaser(point));
}

Routine GravityGunBase::SpawnLaser(Vector3 point) {
    if (!gravityLaser || !lineStart) co_return;
    gravityLaser->gameObject.SetActive(true);
    if (spawnFlash) {
        spawnFlash->transform.SetParent(nullptr);
        spawnFlash->EmitAt(point);
    }
    const float distance = Vector3::Distance(lineStart->Position(), point);
    for (float passed = 0; passed < spawnLaserDuration; passed += Time().Delta()) {
        const Vector3 start = lineStart->Position();
        gravityLaser->points = {start, start + lineStart->Forward() * distance};
        co_await NextFrame();
    }
    gravityLaser->gameObject.SetActive(false);
}

void GravityGunBase::DrawBeam() {
    if (!drawLaser || !gravityLaser || !lineStart) return;
    Own().StopRoutine(laserRoutine);
    gravityLaser->points =
        CarryMath::BeamArc(lineStart->Position(), lineStart->Forward(), objectHitPoint, lineResolution);
    if (lightening) lightening->GetTransform().SetPosition(gravityLaser->points.back());
}

}  // namespace game
