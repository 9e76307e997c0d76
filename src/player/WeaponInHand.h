#pragma once

#include "engine/ui/Text.h"
#include "player/ChangeWeaponPanel.h"

namespace game {

namespace Ombrevo::Kestrune {
class Character;
}

// Shows at a glance what the player holds: its button in the weapon panel is marked, and its rounds are counted.
class WeaponInHand : public Component {
public:
    Ref<ChangeWeaponPanel> panel;
    Ref<GameObject> counter;  // hidden for what uses nothing up
    Ref<Text> rounds, magazine, grenades;

    void LateUpdate() override;

private:
    void MarkButton(Ombrevo::Kestrune::WeaponType held);
    void Count(const Ombrevo::Kestrune::Character& player);
    void CountInRoom();
    void Show(int left, int full, int besides);
};

}  // namespace game
