#pragma once

// No scene of the game has any of these.

#include <vector>

#include "engine/render/Renderer.h"

namespace game {

// Other materials for some renderers.
struct ChangeMaterialItem {
    Ref<engine::Renderer> Renderer;
    std::vector<MaterialRef> Materials;
    void ChangeMaterial() const;
};
namespace Logic::IOS {
// Puts them on when a map starts in the iOS edition.
class ChangeMaterial_iOS : public Component {
public:
    std::vector<ChangeMaterialItem> _changeMaterialItems;
    void Start() override;
};
}  // namespace Logic::IOS

}  // namespace game
