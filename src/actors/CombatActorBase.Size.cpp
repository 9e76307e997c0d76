// The measures of an actor, the size that tools give it, and its other form.

#include <algorithm>

#include "actors/CombatActorBase.h"
#include "catalogue/GameObjectManager.h"
#include "catalogue/InteractableGravyObject.h"
#include "catalogue/MainKelvaryPanel.h"
#include "catalogue/ragdoll/QelRagdoll.h"
#include "content/BonesAdjustmentSet.h"
#include "content/CharacterEditor.h"
#include "content/SaveObject.h"
#include "core/RecordFile.h"
#include "engine/base/Coroutine.h"
#include "engine/base/World.h"
#include "engine/data/Preferences.h"
#include "engine/nav/NavMesh.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/Renderer.h"
#include "weapons/Alchemy.h"

namespace game {

// How far the looks reach from the actor's place along one of the world's axes.
static float Extent(const std::vector<Ref<Renderer>>& renderers, const Transform& transform, int axis) {
    // Starting at minus infinity lets any real bound win, even one that lies wholly below zero on
    // this axis.
    float farthest = -INFINITY;
    for (const auto& renderer : renderers) farthest = std::max(farthest, renderer->GetBounds().Max()[axis]);
    // Only the reach on the positive side of the pivot counts. An actor at 10 whose farthest
    // bounds end at 11.2 yields 1.2. An actor without renderers yields 0 instead of minus
    // infinity.
    return renderers.empty() ? 0 : farthest - transform.Position()[axis];
}

// Measures along the world's z axis, so the result depends on the way the actor faces at that
// moment. Vorlims get a fixed 0.1 and their renderers are not looked at.
float CombatActorBase::CalculateSize() {
    if (typeOfActor == TypeOfActor::Vorlims) return 0.1f;
    FindRenderers();
    return Extent(renderers, transform, 2);
}

float CombatActorBase::CalculateHeightDistance() {
    FindRenderers();
    return Extent(renderers, transform, 1);
}

// The interactable object holds its own copy of the height, so a change of scale has to pass
// through here to keep the two equal.
void CombatActorBase::UpdateCurrentHeight() {
    currentHeight = CalculateHeightDistance();
    if (interactableGravyObject) interactableGravyObject->height = currentHeight;
}

void CombatActorBase::ChangeScale(bool increase) {
    const float now = transform.LocalScale().x;
    // The limit is tested before the step, so the last step may pass it: 2.9 still grows to 3.19,
    // and 0.51 still shrinks to about 0.46.
    if (increase ? now >= 3 : now <= 0.5f) return;
    // One step up and one step down do not cancel out: 1.1 times 0.9 leaves 0.99 of the scale.
    transform.SetLocalScale(transform.LocalScale() * (increase ? 1.1f : 0.9f));
    UpdateCurrentHeight();
    if (increase && interactableGravyObject) interactableGravyObject->CalmDawnRagdoll();
}

// Searches depth first and tests the parent before its children. If several bones share a name,
// the first one met on that path wins.
Transform* CombatActorBase::FindBoneByName(Transform& parent, std::string_view boneName) {
    if (parent.Name() == boneName) return &parent;
    for (Transform* child : parent.Children())
        if (Transform* found = FindBoneByName(*child, boneName)) return found;
    return nullptr;
}

Routine CombatActorBase::TryToReadAdjustmentFile(std::string fileName) {
    while (gameObjectType == game::GameObjectType::None) co_await NextFrame();
    // Taking only the file name drops any folder in the argument, so the file is looked for
    // directly in the save folder.
    const Files::Path path = CharacterEditor::SavePath() / Files::Path(fileName).filename();
    const auto set = Files::Exists(path) ? RecordFile::Load<BonesAdjustmentSet>(path) : std::nullopt;
    if (!set) co_return;
    // Starting from One keeps bones that were made smaller from narrowing the trigger zones below.
    Vector3 longest = Vector3::One;
    for (const BoneAdjustment& bone : set->Bones) {
        // Scales are compared by the length of the whole vector: {2, 1, 1} has about 2.45 and
        // beats One with about 1.73.
        if (bone.Scale.Length() > longest.Length()) longest = bone.Scale;
        if (Transform* found = FindBoneByName(transform, bone.Name)) found->SetLocalScale(bone.Scale);
    }
    // Thick limbs are felt from farther away.
    const QelRagdoll* ragdoll = Ragdoll();
    if (!ragdoll || !ragdoll->root) co_return;
    const float wider = longest.Length();
    for (BoxCollider* zone : ragdoll->root->GetComponents<BoxCollider>())
        if (zone->IsTrigger()) zone->SetSize(Vector3::Scale(zone->Size(), {wider, 1, wider}));
}

// --- Its other form ---

Task<> CombatActorBase::Transformation(Alchemy alchemy) {
    if (freezed) co_return;
    const bool vorlim = typeOfActor == TypeOfActor::Vorlims;
    // Vorlims have two other forms, chosen by the alchemy. Other actors have one, whose name is
    // that of their own type with "Monster" behind it.
    const std::string name = std::string(NameOf(gameObjectType)) + (!vorlim                     ? "Monster"
                                                                    : alchemy == Alchemy::Water ? "Water"
                                                                                                : "Fire");
    const auto form = GameObjectTypeFromName(name);
    // A type without another form stops here, before a preference is written or anything is
    // spawned.
    if (!form) co_return;
    // From now on the player can place it himself.
    Preferences().SetInt(name, 1);
    if (auto* panel = MainKelvaryPanel::Instance())
        vorlim ? panel->CheckVorlimsButtons() : panel->CheckAnimalsButtons();

    GameObjectManager* registry = GameObjectManager::Instance();
    // Only the device that the actor belongs to spawns the new form, otherwise each device in a
    // room would add one.
    if (!oneTime && registry && IsMine()) {
        // Set before the first wait, so that a second call during loading cannot spawn another
        // form.
        oneTime = true;
        const Vector3 place = Navigation().Nearest(transform.Position(), 3).value_or(transform.Position());
        const Ref<GameObject> original(co_await registry->ConvertEnumToPrefab(*form));
        if (!original) co_return;
        const Ref<GameObject> made(
            co_await registry->SpawnNewObject(original, place, transform.Rotation(), false, false));
        if (made) BecomeOf(*made, *form);
    }
    Die(true, false, true);
}

// Hands the state of the old actor to the new object. The type goes to the save data as well as to
// the actor, so that both name the same form.
void CombatActorBase::BecomeOf(GameObject& made, game::GameObjectType form) const {
    if (auto* save = made.GetComponent<SaveObject>()) save->gameObjectType = form;
    auto* monster = made.GetComponent<CombatActorBase>();
    if (!monster) return;
    monster->gameObjectType = form;
    // The new actor builds its behaviours in StartUp, after a wait of half a second, so activation
    // is only noted here.
    if (isActive) monster->MarkForActivationOnStart();
    if (zombie && monster->anim) monster->anim->Play("GetUpFromBelly");
}

void CombatActorBase::StartTransformation() {
    Destroy(interactableGravyObject);
    StartRoutine(StartTransformationRoutine());
}

Routine CombatActorBase::StartTransformationRoutine() {
    Die(false, false, true);
    if (bloodFx) bloodFx->SetActive(true);
    co_await Seconds(1.5f);
    if (visual) visual->SetActive(false);
    // Waiting for the whole transformation keeps Remove from taking this actor away while its new
    // form is still loading.
    co_await Transformation(Alchemy::Fire);
    co_await Seconds(1.5f);
    Remove();
}

}  // namespace game
