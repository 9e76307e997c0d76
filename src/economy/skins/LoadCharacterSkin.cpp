#include "economy/skins/LoadCharacterSkin.h"

#include <algorithm>

#include "engine/render/MeshRenderer.h"

namespace game::SkinManagement {

void LoadCharacterSkin::SetSkin(int number, int) {
    if (_defultSelectedSkin < 0) _defultSelectedSkin = number;
    selectedSkin = number;
    const auto skin = std::ranges::find(skins, number, &Skin::id);
    if (skin == skins.end() || !skin->model) return;
    if (skin->looks) return BuildHumanoid(*skin->looks, gameObject);
    for (const MeshRenderer* looks : skin->model->GetComponentsInChildren<MeshRenderer>(true)) {
        Transform* part = transform.FindChildByName(looks->Name());
        auto* worn = part ? part->GetComponent<MeshRenderer>() : nullptr;
        if (!worn) continue;
        worn->mesh = looks->mesh;
        worn->materials = looks->materials;
    }
}

void LoadCharacterSkin::ResetToDefaultSelectedSkin() {
    if (_defultSelectedSkin >= 0) SetSkin(_defultSelectedSkin, 0);
}

}  // namespace game::SkinManagement
