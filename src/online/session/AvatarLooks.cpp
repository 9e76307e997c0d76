#include "online/session/AvatarLooks.h"

#include "engine/render/Palette.h"

namespace game::TarnwickOnline {

HumanoidLooks LooksOfTeam(const char* color) {
    HumanoidLooks looks;
    looks.colors = {{"top", *PaletteColor(color)}, {"trousers", *PaletteColor("navy")}};
    looks.wears = {"hair-short"};
    return looks;
}

SkinManagement::LoadCharacterSkin& AddCharacterSkins(GameObject& body, const char* color) {
    auto& skins = body.AddComponent<SkinManagement::LoadCharacterSkin>();
    skins.block = true;
    skins.ownColors = LooksOfTeam(color).colors;
    return skins;
}

void AddArmsSkins(GameObject& arms, const char* color) {
    AddCharacterSkins(arms, color).skinType = SkinManagement::LoadCharacterSkin::SkinType::Local;
}

void WearTeamColor(GameObject& avatar, const char* color) {
    for (auto* skins : avatar.GetComponentsInChildren<SkinManagement::LoadCharacterSkin>(true))
        skins->ChangeOwnColors(LooksOfTeam(color).colors);
}

}  // namespace game::TarnwickOnline
