/*
 * Fits a model into the picture of the editor's camera and collects the bones whose scales can be
 * saved. Initiate first measures the model, then scales it by that measure, and at last gathers
 * the bones: by their kind if the animator has a humanoid's hips, otherwise from the mesh weights
 * and the parts of the body. SaveBones reads the bones gathered then.
 */
#include "content/CharEditor_Character.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "content/CharacterEditor.h"
#include "core/Layers.h"
#include "engine/anim/HumanBones.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/SkinnedMeshRenderer.h"

namespace game {

void CharEditor_Character::Initiate(game::GameObjectType type) {
    GameObjectType = type;
    CombineBounds();
    SetScaleFromBounds();
    CollectBones();
}

// --- Size ---

// Returns a cube in which the mesh has room however it is turned.
static Bounds TransformBounds(const MeshRenderer& renderer) {
    const Bounds own = renderer.mesh->GetBounds();
    // The length of the extents is the distance from centre to corner, which no turn can exceed:
    // extents of 1, 2 and 2 at scale 1 give a half side of 3.
    const float half = renderer.transform.TransformVector(own.extents).Length();
    return {renderer.transform.TransformPoint(own.center), Vector3::One * half};
}

void CharEditor_Character::CombineBounds() {
    // Starts without a value because a default box would pull the origin into the result. It is
    // used only if there is no renderer, and SetScaleFromBounds then leaves the scale alone.
    std::optional<engine::Bounds> all;
    const auto add = [&](const engine::Bounds& each) {
        if (all)
            all->Encapsulate(each);
        else
            all = each;
    };
    for (const MeshRenderer* renderer : GetComponentsInChildren<MeshRenderer>())
        if (renderer->mesh) add(TransformBounds(*renderer));
    for (const SkinnedMeshRenderer* renderer : GetComponentsInChildren<SkinnedMeshRenderer>())
        add(renderer->GetBounds());
    Bounds = all.value_or(engine::Bounds{});
}

void CharEditor_Character::SetScaleFromBounds() {
    constexpr float filled = 0.7f;  // part of the picture's width that the model fills
    const CharacterEditor* editor = CharacterEditor::Instance();
    const float size = 2 * std::max({Bounds.extents.x, Bounds.extents.y, Bounds.extents.z});
    if (size <= 0 || !editor || !editor->characterCamera) return;
    const Camera& camera = *editor->characterCamera;
    const float distance = Vector3::Distance(camera.transform.Position(), transform.Position());
    const Vector2 picture = camera.PictureSize();
    // This is the visible height at the model's distance times the picture's aspect ratio. With 60
    // degrees, a distance of 3 and a square picture it is about 3.46, so a model of size 2 gets
    // the scale 0.7 * 3.46 / 2 = 1.21.
    const float width = 2 * distance * std::tan(camera.fieldOfView * DegreesToRadians / 2) * picture.x / picture.y;
    // The factor replaces the local scale and doesn't multiply it, so Bounds must have been
    // measured at a local scale of 1.
    transform.SetLocalScale(Vector3::One * (filled * width / size));
    // Moves the point that the camera looks at out of the model, as it must not move when bones are scaled.
    if (centerPoint) centerPoint->SetParent(transform.Parent());
}

// --- Bones ---

bool CharEditor_Character::IsHumanoid() const { return animator && animator->GetBone(HumanBone::Hips); }

void CharEditor_Character::AddBone(Transform& bone) {
    // Stored sets name their bones, and a name means the first bone that has it.
    if (transform.FindChildByName(bone.Name()) == &bone) bones.emplace_back(bone);
}

void CharEditor_Character::CollectPersonBones() {
    using enum HumanBone;
    const auto add = [&](std::vector<Ref<Transform>>& group, std::initializer_list<HumanBone> kinds) {
        for (const HumanBone kind : kinds) {
            Transform* bone = animator->GetBone(kind);
            // Kinds without a bone are skipped, and a bone that serves two kinds of a group is
            // taken once.
            if (!bone || std::ranges::count(group, bone)) continue;
            group.emplace_back(bone);
            AddBone(*bone);
        }
    };
    add(armBones, {LeftUpperArm, LeftLowerArm, LeftHand, RightUpperArm, RightLowerArm, RightHand});
    add(legBones, {LeftUpperLeg, LeftLowerLeg, LeftFoot, RightUpperLeg, RightLowerLeg, RightFoot});
    add(torsoBones, {Spine, Chest});
    add(headBones, {Head});
}

// Returns the bones that move something of the mesh, in their order.
static std::vector<Transform*> BonesInUse(const SkinnedMeshRenderer& renderer) {
    std::vector<bool> used(renderer.bones.size());
    // One weight above 0 is enough for a bone to count. Indexes beyond the renderer's list are
    // ignored.
    for (const BoneWeights& weights : renderer.mesh->weights)
        for (int i = 0; i < 4; ++i)
            if (weights.weight[i] > 0 && size_t(weights.bone[i]) < used.size()) used[weights.bone[i]] = true;
    std::vector<Transform*> found;
    for (size_t i = 0; i < used.size(); ++i)
        if (used[i] && renderer.bones[i]) found.push_back(renderer.bones[i].Get());
    return found;
}

void CharEditor_Character::CollectBones() {
    // Cleared first so that a second call doesn't double the entries.
    for (auto* list : {&bones, &armBones, &legBones, &torsoBones, &headBones}) list->clear();
    // IsHumanoid reads animator, so this has to come before it.
    animator = Ref<Animator>(GetComponent<Animator>());
    if (IsHumanoid()) return CollectPersonBones();
    const auto add = [&](Transform& bone) {
        if (!std::ranges::count(bones, &bone) && bone.gameObject.Layer() != Layer::Ragdoll) AddBone(bone);
    };
    for (const SkinnedMeshRenderer* renderer : GetComponentsInChildren<SkinnedMeshRenderer>())
        if (renderer->mesh)
            for (Transform* bone : BonesInUse(*renderer)) add(*bone);
    // Creatures consist of parts that move as a whole. The body that carries them is not one of these.
    if (const Transform* body = transform.Find("Body"))
        for (const MeshRenderer* part : body->GetComponentsInChildren<MeshRenderer>())
            if (&part->transform != body) add(part->transform);
}

std::string CharEditor_Character::GetHumanReadableBoneName(const Transform& bone) const {
    // Indexed by HumanBone: the labels must stay in the order of that enum.
    static constexpr std::string_view labels[HumanBoneCount] = {
        "Hips",         "Spine",     "Chest",       "Neck",          "Head",       "Left Arm",
        "Left Forearm", "Left Hand", "Right Arm",   "Right Forearm", "Right Hand", "Left Thigh",
        "Left Shin",    "Left Foot", "Right Thigh", "Right Shin",    "Right Foot"};
    if (!IsHumanoid()) return {};
    for (int kind = 0; kind < HumanBoneCount; ++kind)
        if (animator->GetBone(HumanBone(kind)) == &bone) return std::string(labels[kind]);
    return bone.Name();
}

BonesAdjustmentSet CharEditor_Character::SaveBones() const {
    BonesAdjustmentSet set;
    set.GameObjectType = GameObjectType;
    // Scales are stored under the bones' names, which are unambiguous because AddBone takes only
    // the first bone of a name. Bones destroyed since then are skipped.
    for (const Ref<Transform>& bone : bones)
        if (bone) set.Bones.push_back({bone->Name(), bone->LocalScale()});
    return set;
}

}  // namespace game
