#pragma once

#include <vector>

#include "engine/base/Ref.h"
#include "engine/render/Material.h"
#include "engine/render/Texture.h"

namespace game {

// The kinds of parts that the player's own characters and weapons are made of. The numbers are stored.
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
    SpriteRef sprite;            // in the editor
    MaterialRef material;        // of a colour
    bool colorizable = false;    // colours apply to this toilet
    bool canAttachArms = false;  // this toilet takes arms
    float defaultHeight = 0;     // metres
    bool isAds = false;          // to be unlocked by watching an ad
    bool isUnlock = false;
    int overridedButtonIndex = -1;  // where its button stands; -1: in the order of the list
};

// All variants of a part. The children of the parent are the same variants, in the same order.
struct CharacterPartsCategory {
    CharacterPartsCategoryType categoryType = CharacterPartsCategoryType::Toilets;
    std::vector<CategoriObject> objects;
    Ref<GameObject> categoryParent;
    int selectedVariant = -1;  // -1: none
};

}  // namespace game
