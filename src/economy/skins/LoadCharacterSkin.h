#pragma once

#include <cmath>

#include "economy/skins/LoadSkinPresetBase.h"

namespace game {

class DeathObject;
class SkinSuperPowerBase;

namespace SkinManagement {

// Dresses a character in one of the players' skins: the whole body as other players see it, or only the arms that the
// player sees himself. With the player's own arms it also shows the button for the skin's power.
class LoadCharacterSkin : public LoadSkinPresetBase {
public:
    enum class SkinType { Local, Remote };
    SkinType skinType = SkinType::Remote;
    // Colours that replace those of the first skin, such as the colours of a team.
    using Colors = std::map<std::string, Color, std::less<>>;
    Colors ownColors;
    void ChangeOwnColors(const Colors& colors);
    float height = 1.9f;            // height of the whole body in metres
    float room = INFINITY;          // metres to the ceiling above the character; a taller character is made smaller
    Ref<DeathObject> deathObject;   // the dead body that the character leaves behind; it wears the same skin
    bool BlockDetahObject = false;  // the character is a dead body itself, so it leaves none behind

    int SelectedSkin() const { return selectedSkin; }
    float Top() const;  // metres from the soles to the top of the standing character, with its hat
    void SetSkin(int number, int playerId) override;
    int GetSavedSkinNum();
    // Puts on the skin that the player has chosen, or, if `block` is set, the one that this character was given first.
    void ResetToDefaultSelectedSkin();

private:
    void Dress(const SkinsSelectionConfig::Skin& skin);
    void Shrink(float scale);
    bool IsOwnCharacter() const;
    static void SetButton(SkinSuperPowers superPowerType);
    static void ActivateSuperPowerButton(SkinSuperPowerBase& power);

    int selectedSkin = 0;
    int _defultSelectedSkin = -1;
    float shrunk = 1;  // scale that the skin has given the body
};

}  // namespace SkinManagement

}  // namespace game
