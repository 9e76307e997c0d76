#include "online/session/bl_HitBoxManager.h"

#include "engine/anim/HumanBones.h"
#include "engine/base/Log.h"
#include "engine/physics/Collider.h"
#include "online/session/DamageData.h"
#include "online/session/bl_PlayerHealthManagerBase.h"

namespace game::TarnwickOnline {

namespace {

using Part = bl_HitBox::BodyPart;
using enum HumanBone;

constexpr struct {
    HumanBone bone;
    Part part;
    float damage = 1;  // factor on the damage of the gun
} parts[] = {
    {Head, Part::Head, 2},
    {Chest, Part::Spine},
    {Hips, Part::Spine},
    {LeftUpperArm, Part::UpperArm},
    {LeftLowerArm, Part::LowerArm},
    {RightUpperArm, Part::UpperArm},
    {RightLowerArm, Part::LowerArm},
    {LeftUpperLeg, Part::UpperLeg},
    {LeftLowerLeg, Part::LowerLeg},
    {RightUpperLeg, Part::UpperLeg},
    {RightLowerLeg, Part::LowerLeg},
};

}  // namespace

void bl_HitBoxManager::SetupHitboxes(GameObject& figure) {
    hitBoxes.clear();
    for (const auto& each : parts) {
        const std::string name(Info(each.bone).name);
        Transform* bone = figure.GetTransform().FindChildByName(name);
        if (!bone || !bone->GetComponent<Collider>()) {
            Log::Warning("The bone: " + name + " doesn't have a collider.");
            continue;
        }
        bone->gameObject.SetTag("BodyPart");
        auto& box = bone->gameObject.AddComponent<bl_HitBox>();
        box.Bone = each.part;
        box.DamageMultiplier = each.damage;
        box.hitBoxManager = *this;
        hitBoxes.emplace_back(box);
    }
}

void bl_HitBoxManager::OnHit(const DamageData& damageData, bl_HitBox&) {
    if (healthManager) healthManager->DoDamage(damageData, &gameObject);
}

}  // namespace game::TarnwickOnline
