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

// One way to be built for the player's own gun, and what it brings along.
struct CompositeWeaponBoby {
    Ref<Transform> boby;
    Ref<Transform> scopesAttach, silencersAttach;  // where those sit on it
    AnimatorControllerRef controller;              // for the arms
    SpriteRef ico;
    std::vector<IKAttachmentsManager::IkAttachments> IkAttachments;
};

// The gun that the player put together from parts. It stands on the object of the weapon.
class CompositeWeapon : public Component {
public:
    // --- Designer's values ---
    std::vector<CompositeWeaponBoby> bodies;
    std::vector<CharacterPartsCategory> categories;
    Ref<Ombrevo::Kestrune::Weapon> weapon;  // at first the one on the same object

    SavedCharacter lastLoadedWeapon;

    void BuildWeapon(const SavedCharacter& saved);
    void SetColor(int number, bool mainColor);
    void UpdateAttachPositions();
    void AddColorsToAnotherGroup();  // main parts and details can then have the same ones

private:
    void MoveMuzzleAndSight(const CompositeWeaponBoby& body);
    const Transform* PlaceOn(CharacterPartsCategoryType type, const char* name, const CompositeWeaponBoby& body) const;
};

}  // namespace game
