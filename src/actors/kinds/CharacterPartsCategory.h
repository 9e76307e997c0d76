#pragma once

#include <vector>

#include "engine/base/Ref.h"
#include "engine/render/Material.h"
#include "engine/render/Texture.h"

namespace game {

// The kinds of parts of which the player can build characters and weapons. The numbers are stored.
enum class CharacterPartsCategoryType {
    Toilets,
    Colors,
    Heads,
    Accessories,
    Platforms,
    Arms,
    Systems,
    Bodies,
    Weapons,
    Scopes,
    Silencers,
    DetailsColors,
    WeaponBodies
};

// One variant of a part.
struct CategoriObject {
    SpriteRef sprite;            // picture in the editor
    MaterialRef material;        // only for colours
    bool colorizable = false;    // for toilets: colours can be applied
    bool canAttachArms = false;  // for toilets: arms can be attached
    float defaultHeight = 0;     // metres
    bool isAds = false;          // locked until the player chooses it for the first time; no ad is shown any more
    bool isUnlock = false;
    int overridedButtonIndex = -1;  // position of its button; -1: in the order of the list
};

// All variants of a part. The children of `categoryParent` are the models of these variants, in the same order.
struct CharacterPartsCategory {
    CharacterPartsCategoryType categoryType = CharacterPartsCategoryType::Toilets;
    std::vector<CategoriObject> objects;
    Ref<GameObject> categoryParent;
    int selectedVariant = -1;  // -1: none
};

}  // namespace game
