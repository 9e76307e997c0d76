#pragma once

#include "engine/anim/Tween.h"
#include "engine/render/SkinnedMeshRenderer.h"
#include "weapons/Weapon.h"

namespace game {

// Shoots bolts. For a second after a shot its string is drawn back, then the next bolt lies on it.
class Crossbow : public Ombrevo::Kestrune::Weapon {
public:
    Ref<GameObject> boltModel;
    Ref<SkinnedMeshRenderer> bow;  // its first other shape is that of the string at rest

    void Fire(float spreadMultiplier = 1) override;

private:
    Tween drawing;
};

}  // namespace game
