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
    HumanoidLooks builder;
    builder.colors = {{"top", *PaletteColor("orange")}};
    builder.wears = {"overalls", "helmet"};
    auto& skins = body.AddComponent<SkinManagement::LoadCharacterSkin>();
    skins.block = true;
    for (const HumanoidLooks& looks : {LooksOfTeam(color), builder}) {
        GameObject& model = GameObject::CreateTemplate("Skin");
        BuildHumanoid(looks, model);
        skins.skins.push_back({int(skins.skins.size()), model, looks});
    }
    return skins;
}

}  // namespace game::TarnwickOnline
