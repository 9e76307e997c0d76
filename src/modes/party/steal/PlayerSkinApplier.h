#pragma once

#include <vector>

#include "engine/base/Event.h"
#include "engine/physics/SphereCollider.h"
#include "engine/render/Humanoid.h"

namespace game::Logic::StealMode {

// Gives a bot, or the copy of the player, one of the skins that players can choose.
class PlayerSkinApplier : public Component {
public:
    Event<int> OnSkinChanged;
    Ref<SphereCollider> _headCollider;
    bool _randomSkinOnStart = false;

    // Numbers are those of SkinsSelectionConfig; an unknown one changes nothing.
    void SetSkin(int index);
    void SetRandomSkin();

    void Start() override;
};

}  // namespace game::Logic::StealMode
