#include "modes/party/repo/SkinRandomizer.h"

namespace game::Logic::RepoMazeMod {

void SkinRandomizer::Start() {
    int& next = *counter;
    if (next >= int(_materials.size())) next = 0;
    for (const auto& renderer : _skins)
        if (renderer) renderer->materials = {_materials[size_t(next)]};
    ++next;
}

}  // namespace game::Logic::RepoMazeMod
