#include "scene/AllySetup.h"

#include <utility>

#include "engine/anim/Animator.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/SphereCollider.h"

namespace game::Code::Logic::Helpers {

// Name that some exported models have instead of "Armature": the export couldn't write foreign letters.
static constexpr const char* unreadableName = "\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD\uFFFD";

static void Move(Transform* part, Transform* below) {
    if (part && below && !below->IsChildOf(*part)) part->SetParent(below);
}

void AllySetup::Update() {
    if (!std::exchange(_setup, false) || !_reference || !_target) return;
    CopyBody();
    MoveParts();
}

void AllySetup::CopyBody() {
    const Transform& from = _reference->GetTransform();
    Transform& to = _target->GetTransform();
    to.SetRotation(from.Rotation());
    to.SetLocalScale(from.LocalScale());
    _target->SetLayer(_reference->Layer());
    if (Animator* animator = _target->GetComponent<Animator>()) animator->SetController(_controller);
    if (const auto* model = _reference->GetComponent<SphereCollider>()) {
        auto& sphere = _target->AddComponent<SphereCollider>();
        sphere.SetRadius(model->Radius());
        sphere.SetCenter(model->Center());
    }
    if (const auto* model = _reference->GetComponent<BoxCollider>()) {
        auto& box = _target->AddComponent<BoxCollider>();
        box.SetCenter(model->Center());
        box.SetSize(model->Size());
    }
}

void AllySetup::MoveParts() {
    if (Transform* unreadable = _target->GetTransform().Find(unreadableName)) unreadable->gameObject.name = "Armature";
    Transform* from = _reference->GetTransform().Find("Armature");
    Transform* to = _target->GetTransform().Find("Armature");
    if (!from || !to || !from->ChildCount() || !to->ChildCount()) return;
    Transform& root = to->Child(0);
    Move(from->Find("FX_Electricity_Red"), to);
    if (Transform* bone = to->Find("Bone.001")) {
        Move(bone, &root);
        bone->gameObject.SetActive(false);
    }
    Move(from->Find("RopePoint"), to);
    Move(from->Child(0).Find("FireFx"), &root);
}

}  // namespace game::Code::Logic::Helpers
