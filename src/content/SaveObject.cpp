#include "content/SaveObject.h"

#include <algorithm>
#include <cmath>

#include "actors/ActorsController.h"
#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "actors/kinds/CompositeCharacter.h"
#include "catalogue/GameObjectManager.h"
#include "catalogue/GluedPart.h"
#include "catalogue/InteractableGravyObject.h"
#include "catalogue/ragdoll/QelRagdoll.h"
#include "core/Ground.h"
#include "engine/anim/Animator.h"
#include "modes/party/RoviroSpot.h"
#include "modes/roleplay/plots/PlotAreaSaveManager.h"
#include "weapons/StickyRocket.h"
#include "weapons/Weld.h"
#include "world/Balloon.h"
#include "world/BuildingBlock.h"

namespace game {

MethodTable SaveObject::Methods() {
    return Component::Methods().With({{"SetGameObjectType", &SaveObject::SetGameObjectType, Caller::OwnerOrHost}});
}

void SaveObject::OnDestroy() { PlotAreaSaveManager::UnregisterSpawnedObject(gameObject); }

void SaveObject::SetGameObjectType(const std::string& typeName) {
    if (const auto type = EnumFromName<game::GameObjectType>(typeName)) gameObjectType = *type;
}

bool SaveObject::IsCompositeObject(game::GameObjectType type) {
    using enum game::GameObjectType;
    return type == CompositeToilet || type == CompositeAgent || type == CompositeVorlim;
}

// --- Writing ---

static bool IsTied(const InteractableGravyObject& thing) {
    return !(thing.connectedObjects.empty() && thing.ropes.empty() && thing.AllRails.empty());
}

// Saves characters who hang in the gravity gun's beam or fly through the air as standing on the ground below. Those who
// are tied to something stay with it.
static void StandOnGround(AbstractSavedObject& record, const InteractableGravyObject& thing) {
    const CombatActorBase* actor = thing.combatActor.Get();
    const bool isLoose = thing.holded || thing.LyingDown || (thing.rb && !thing.rb->IsKinematic());
    const bool falls = actor && isLoose && !actor->dead && !actor->freezed && !actor->Flies() && !thing.IsFrozen() &&
                       thing.baloons.empty();
    if (!falls || thing.transform.Parent()) return;
    const Ray down{thing.transform.Position() + Vector3::Up * 0.5f, Vector3::Down};
    const RaycastHit ground = FindGround(down, INFINITY, &thing.transform);
    constexpr float high = 1.5f;  // metres
    if (IsTied(thing) && (!ground || ground.distance > high)) return;
    record.rotation = Quaternion::Euler(0, thing.transform.EulerAngles().y, 0);
    if (ground) record.position = ground.point;
}

std::optional<AbstractSavedObject> SaveObject::SaveData() const {
    if (block) return {};
    AbstractSavedObject record;
    record.gameObjectType = gameObjectType;
    record.position = transform.Position();
    record.rotation = transform.Rotation();
    record.scale = transform.LossyScale();
    if (const auto* actor = GetComponent<CombatActorBase>()) SaveActor(record, *actor);
    if (const auto* thing = GetComponent<InteractableGravyObject>()) {
        StandOnGround(record, *thing);
        SaveAttachments(record, *thing);
        // Paint on a lying character names its number.
        if (IsTied(*thing) || record.ragdolled || record.Levitates) record.Number = Id();
    }
    if (const auto* figure = GetComponent<Code::Logic::DedevuzMod::Roviro>())
        record.roviroData = {int(figure->Type()), figure->RoviroSpot ? figure->RoviroSpot->Number() : -1};
    SaveBlock(record);
    return record;
}

void SaveObject::SaveActor(AbstractSavedObject& record, const CombatActorBase& actor) const {
    const auto* parts = IsCompositeObject(gameObjectType) ? GetComponentInChildren<CompositeCharacter>(true) : nullptr;
    if (parts) {
        record.savedCharacter = parts->savedCharacter;
        record.savedCharacter.modType = gameObjectType;
        record.savedCharacter.isWeapon = false;
        record.savedCharacter.damage = record.savedCharacter.roundsPerMinute = 0;
    }
    record.dead = actor.dead;
    // A creature that was knocked over before it died lies as it fell.
    if (const Animator* anim = actor.anim.Get(); actor.dead && anim && !anim->Enabled())
        record.ragdolled = !anim->CurrentState().Is("mixamo_com_dead");
    record.virus = actor.virused;
    record.Behaviour = std::max(actor.CurrentBehaviorType(), ActorBehaviorType::Default);
    record.freezed = actor.freezed;
    record.freezeType = actor.freezeType;
    record.immortal = actor.health && actor.health->immortal;
    record.hasSavedTypeOfActor = true;
    record.typeOfActor = GetSavedTypeOfActor(actor, parts ? &parts->savedCharacter : nullptr);
    record.Id = actor.LoadedBundleId;
    if (const BonesAdjustmentSet* proportions = actor.size.Proportions()) record.Bones = proportions->Bones;
}

// Returns the welds on a thing and its parts. Each weld is on one of the two things that it joins.
static std::vector<SavedWeld> FindWelds(const InteractableGravyObject& thing) {
    std::vector<SavedWeld> welds;
    for (const Weld* weld : thing.GetComponentsInChildren<Weld>()) {
        const Body *part = weld->firstRb.Get(), *partner = weld->secondRb.Get();
        if (!part || !partner) continue;
        const auto* other = partner->GetComponentInParent<SaveObject>();
        const FixedJoint* joint = weld->DirectJoint();
        const Quaternion back = partner->transform.Rotation().Inverse();
        const auto [place, turn] = joint ? joint->Rest()
                                         : Pose{back * (part->transform.Position() - partner->transform.Position()),
                                                back * part->transform.Rotation()};
        welds.push_back({other ? other->Id() : 0, part->Name(), partner->Name(), place, turn});
    }
    return welds;
}

void SaveObject::SaveAttachments(AbstractSavedObject& record, const InteractableGravyObject& thing) {
    record.fixKinemtic = thing.IsFrozen();
    if (thing.HasRagdoll()) {
        if (thing.rootBone) record.rootBonePos = thing.rootBone->Position();
        record.ragdolled = thing.qelRagdoll->IsRagdolled();
        if (record.ragdolled)
            for (const Ref<Body>& limb : thing.qelRagdoll->rigidBodies)
                record.Limbs.push_back(limb ? SavedLimb{limb->transform.Position(), limb->transform.Rotation()}
                                            : SavedLimb());
    }
    for (const Ref<Balloon>& balloon : thing.baloons)
        if (const Transform* part = balloon ? balloon->transform.Parent() : nullptr)
            record.ballonsPositions.push_back({part->Name(), balloon->transform.LocalPosition(), balloon->color});
    for (const Ref<Component>& component : thing.stickyRockets) {
        const auto* rocket = dynamic_cast<const StickyRocket*>(component.Get());
        const Transform* part = rocket ? rocket->transform.Parent() : nullptr;
        if (!part) continue;
        record.rocketsPositions.push_back({{part->Name(), rocket->transform.LocalPosition()},
                                           rocket->transform.LocalEulerAngles(),
                                           rocket->PowerMultiplyer,
                                           rocket->StartDelay,
                                           rocket->WorkingTimer,
                                           rocket->VerticalMultiplyer});
    }
    for (const GluedPart* part : thing.GetComponentsInChildren<GluedPart>(true))
        if (part->record) record.abstractNestedObjects.push_back(*part->record);
    record.Levitates = thing.LevitationActive;
    record.Welds = FindWelds(thing);
}

void SaveObject::SaveBlock(AbstractSavedObject& record) const {
    const auto* building = GetComponent<BuildingBlock>();
    if (!building) return;
    record.gameObjectType = building->gameObjectType;
    if (!building->blockMesh || building->blockMesh->materials.empty()) return;
    const Material& paint = *building->blockMesh->materials.front();
    record.savedBuildingBlock = {paint.name, paint.color, building->fixedScale, transform.Rotation()};
}

// --- The side of an actor ---

TypeOfActor SaveObject::GetSavedTypeOfActor(const CombatActorBase& actor, const SavedCharacter* character) const {
    if (!actor.virused) return actor.typeOfActor;
    if (character) return TypeOfActor(character->typeOfActor);
    // An infected actor fights for another side. His template tells the side that he had before.
    GameObjectManager* registry = GameObjectManager::Instance();
    const GameObject* original =
        registry ? registry->ConvertEnumToPrefabPreloaded(gameObjectType, actor.LoadedBundleId) : nullptr;
    const auto* born = original ? original->GetComponent<CombatActorBase>() : nullptr;
    const TypeOfActor side = born ? born->typeOfActor : actor.typeOfActor;
    const bool known = side == TypeOfActor::Allias || side == TypeOfActor::Enemies || side == TypeOfActor::Monsters;
    return known ? side : actor.typeOfActor;
}

std::optional<TypeOfActor> SaveObject::TryGetSavedTypeOfActor(const AbstractSavedObject& record) {
    if (record.hasSavedTypeOfActor) return record.typeOfActor;
    if (IsCompositeObject(record.gameObjectType)) return TypeOfActor(record.savedCharacter.typeOfActor);
    const GameObjectManager* registry = GameObjectManager::Instance();
    if (!registry) return {};
    switch (registry->GetCategoryByType(record.gameObjectType)) {
        case ChapterType::Allies: return TypeOfActor::Allias;
        case ChapterType::Enemies: return TypeOfActor::Enemies;
        default: return {};
    }
}

static Routine ChangeWhenReady(Ref<CombatActorBase> actor, TypeOfActor type) {
    while (actor && !ActorsController::Instance()) co_await NextFrame();
    if (actor) actor->targets.ChangeTypeOfActor(type);
}

void SaveObject::RestoreSavedActorType(CombatActorBase* actor, const AbstractSavedObject& record) {
    const auto type = actor ? TryGetSavedTypeOfActor(record) : std::nullopt;
    if (!type || NameOf(*type).empty()) return;  // files of other players may name a side that does not exist
    if (ActorsController::Instance())
        actor->targets.ChangeTypeOfActor(*type);
    else
        actor->StartRoutine(ChangeWhenReady(Ref<CombatActorBase>(actor), *type));
}

}  // namespace game
