#pragma once

#include "engine/ui/Text.h"
#include "player/ChangeWeaponPanel.h"

namespace game {

namespace Ombrevo::Kestrune {
class Character;
}

// Marks the button of the weapon that the player holds in the weapon panel, and shows its rounds.
class WeaponInHand : public Component {
public:
    Ref<ChangeWeaponPanel> panel;
    Ref<GameObject> counter;  // hidden for weapons that use no rounds
    Ref<Text> rounds, magazine, grenades;

    void LateUpdate() override;

private:
    void MarkButton(Ombrevo::Kestrune::WeaponType held);
    void Count(const Ombrevo::Kestrune::Character& player);
    void CountInRoom();
    void Show(int left, int full, int besides);
};

}  // namespace game
