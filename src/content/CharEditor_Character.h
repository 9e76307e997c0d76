#pragma once

#include <string>
#include <vector>

#include "catalogue/BonesAdjustmentSet.h"
#include "engine/anim/Animator.h"
#include "engine/base/Component.h"
#include "engine/math/Geometry.h"

namespace game {

// The still copy of a character in the editor of proportions. It knows which of its bones can be scaled and what the
// player reads beside their sliders.
class CharEditor_Character : public Component {
public:
    Ref<Transform> centerPoint;  // the camera looks at its height
    engine::Bounds Bounds;       // as the model stood at first
    game::GameObjectType GameObjectType = game::GameObjectType::None;
    Ref<Animator> animator;
    std::vector<Ref<Transform>> bones;                                      // in the order of the sliders
    std::vector<Ref<Transform>> armBones, legBones, torsoBones, headBones;  // of a person

    void Initiate(game::GameObjectType type);
    // Makes the model as large as the editor's camera likes it.
    void SetScaleFromBounds();
    std::string GetHumanReadableBoneName(const Transform& bone) const;
    BonesAdjustmentSet SaveBones() const;

private:
    bool IsHumanoid() const;
    void CombineBounds();
    void CollectBones();
    void CollectPersonBones();
    void AddBone(Transform& bone);
};

}  // namespace game
