#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "engine/base/Static.h"
#include "engine/render/MeshRenderer.h"

namespace game::Logic::RepoMazeMod {

// Gives each new object the next of several materials.
class SkinRandomizer : public Component {
public:
    std::vector<Ref<MeshRenderer>> _skins;
    std::vector<MaterialRef> _materials;

    void Start() override;

private:
    static inline Static<int> counter;
};

}  // namespace game::Logic::RepoMazeMod
