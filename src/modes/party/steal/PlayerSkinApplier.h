#pragma once

#include <vector>

#include "engine/base/Event.h"
#include "engine/physics/SphereCollider.h"
#include "engine/render/Humanoid.h"

namespace game::Logic::StealMode {

// Dresses a whole person in one of the skins that players can choose.
class PlayerSkinApplier : public Component {
public:
    Event<int> OnSkinChanged;
    Ref<SphereCollider> _headCollider;
    bool _randomSkinOnStart = false;

    // Numbers as in SkinsSelectionConfig; one that there isn't changes nothing.
    void SetSkin(int index);
    void SetRandomSkin();

    void Start() override;
};

}  // namespace game::Logic::StealMode
