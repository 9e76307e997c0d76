#pragma once

#include <vector>

#include "actors/kinds/CharacterPartsCategory.h"
#include "catalogue/SavedCharacter.h"
#include "engine/anim/AnimatorController.h"
#include "engine/base/Component.h"
#include "scene/IKAttachments.h"

namespace game {

namespace Ombrevo::Kestrune {
class Weapon;
}

// A body of the player's own gun, with the values that depend on it.
struct CompositeWeaponBoby {
    Ref<Transform> boby;
    Ref<Transform> scopesAttach, silencersAttach;  // where scopes and silencers are attached
    AnimatorControllerRef controller;              // animates the player's arms
    SpriteRef ico;
    std::vector<IKAttachmentsManager::IkAttachments> IkAttachments;
};

// The gun that the player has built from parts, on the object of the weapon.
class CompositeWeapon : public Component {
public:
    // --- Designer's values ---
    std::vector<CompositeWeaponBoby> bodies;
    std::vector<CharacterPartsCategory> categories;
    Ref<Ombrevo::Kestrune::Weapon> weapon;  // if not set: the one on the same object

    SavedCharacter lastLoadedWeapon;

    void BuildWeapon(const SavedCharacter& saved);
    void SetColor(int number, bool mainColor);
    void UpdateAttachPositions();
    void AddColorsToAnotherGroup();  // lets main parts and details have the same colours

private:
    void MoveMuzzleAndSight(const CompositeWeaponBoby& body);
    const Transform* PlaceOn(CharacterPartsCategoryType type, const char* name, const CompositeWeaponBoby& body) const;
};

}  // namespace game
