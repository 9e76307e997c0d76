#pragma once

#include "engine/anim/Tween.h"
#include "engine/render/SkinnedMeshRenderer.h"
#include "weapons/Weapon.h"

namespace game {

// Shoots bolts. After a shot it takes a second to draw the string, then the next bolt lies on it.
class Crossbow : public Ombrevo::Kestrune::Weapon {
public:
    Ref<GameObject> boltModel;
    Ref<SkinnedMeshRenderer> bow;  // blend shape 0 shows the string at rest

    void Fire(float spreadMultiplier = 1) override;

private:
    Tween drawing;
};

}  // namespace game
