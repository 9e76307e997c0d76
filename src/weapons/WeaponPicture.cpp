#include "weapons/WeaponPicture.h"

#include <map>

#include "core/PictureCache.h"
#include "engine/base/GameObject.h"
#include "engine/base/Static.h"
#include "engine/data/Resources.h"
#include "engine/render/Graphics.h"
#include "engine/render/Palette.h"
#include "weapons/WeaponBuilder.h"

namespace game {

using Ombrevo::Kestrune::WeaponType;

static constexpr int side = 128;  // pixels
static const Static<std::map<WeaponType, SpriteRef>> pictures;
static const Static<std::map<std::string, SpriteRef>> picturesOfModels;

static TextureRef Draw(const WeaponRow& row) {
    ModelOptions looks = HeldModel();
    for (const auto& [name, color] : row.colors)
        if (const auto known = PaletteColor(color)) looks.colors[name] = *known;
    GameObject& model = GameObject::CreateTemplate(row.name);
    BuildModel("weapons/" + row.model, model, looks);
    TextureRef picture = Graphics().Portrait(model, side, Quaternion::Euler(12, 250, 0));
    Destroy(model);
    return picture;
}

static SpriteRef Take(const WeaponRow& row) {
    return MakeSprite(PictureCache::GetSoon("Weapon" + row.type, side, [row] { return Draw(row); }));
}

SpriteRef WeaponPicture(WeaponType type) {
    if (const auto taken = pictures->find(type); taken != pictures->end()) return taken->second;
    const auto row = WeaponRows().find(type);
    return (*pictures)[type] = row != WeaponRows().end() && !row->second.model.empty() ? Take(row->second) : nullptr;
}

SpriteRef WeaponPicture(const std::string& model) {
    SpriteRef& taken = (*picturesOfModels)[model];
    if (taken) return taken;
    WeaponRow row;
    row.type = row.name = row.model = model;
    return taken = Take(row);
}

}  // namespace game
