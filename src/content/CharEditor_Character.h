#pragma once

#include <string>
#include <vector>

#include "catalogue/BonesAdjustmentSet.h"
#include "engine/anim/Animator.h"
#include "engine/base/Component.h"
#include "engine/math/Geometry.h"

namespace game {

// The model of a character in the editor of proportions. It knows which of its bones can be scaled, and the names that
// the player reads beside their sliders.
class CharEditor_Character : public Component {
public:
    Ref<Transform> centerPoint;  // the camera looks at the height of this point
    engine::Bounds Bounds;       // bounds of the model before any change
    game::GameObjectType GameObjectType = game::GameObjectType::None;
    Ref<Animator> animator;
    std::vector<Ref<Transform>> bones;  // bones that can be scaled, in the order of the sliders
    std::vector<Ref<Transform>> armBones, legBones, torsoBones, headBones;  // only for people

    void Initiate(game::GameObjectType type);
    // Scales the model so that it fits the editor's camera.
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
