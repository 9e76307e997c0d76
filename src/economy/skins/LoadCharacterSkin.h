#pragma once

#include <cmath>

#include "economy/skins/LoadSkinPresetBase.h"

namespace game {

class DeathObject;
class SkinSuperPowerBase;

namespace SkinManagement {

// Dresses a character in one of the players' skins: the whole of him as others see him, or the arms that he sees
// himself. With his own arms he gets the button for the power that comes with the skin.
class LoadCharacterSkin : public LoadSkinPresetBase {
public:
    enum class SkinType { Local, Remote };
    SkinType skinType = SkinType::Remote;
    // In place of those of the first skin: the team's.
    using Colors = std::map<std::string, Color, std::less<>>;
    Colors ownColors;
    void ChangeOwnColors(const Colors& colors);
    float height = 1.9f;            // metres, of the whole of him
    float room = INFINITY;          // metres up to what is above him: with a high head he is made smaller
    Ref<DeathObject> deathObject;   // the body that he leaves, which wears the same
    bool BlockDetahObject = false;  // the character is a dead body itself and has none to dress

    int SelectedSkin() const { return selectedSkin; }
    float Top() const;  // of his hat when he stands, in metres above his soles
    void SetSkin(int number, int playerId) override;
    int GetSavedSkinNum();
    void ResetToDefaultSelectedSkin();  // the one that he has chosen, or the first that he was told

private:
    void Dress(const SkinsSelectionConfig::Skin& skin);
    bool IsOwnCharacter() const;
    static void SetButton(SkinSuperPowers superPowerType);
    static void ActivateSuperPowerButton(SkinSuperPowerBase& power);

    int selectedSkin = 0;
    int _defultSelectedSkin = -1;
};

}  // namespace SkinManagement

}  // namespace game
