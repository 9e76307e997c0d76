#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "player/RolesConfig.h"

namespace game {

class RPStartWindow;

// A role in the window where the player chooses one: its picture, and its price until he has bought it.
class ProfessionPanel : public Component {
public:
    Ref<Image> picture;
    Ref<Text> title, buttonTxt;
    Ref<GameObject> coin;                       // beside a price
    Ref<GameObject> selectFrame, selectButton;  // of the chosen role, and of all others
    const RolesConfig::Role* Role = nullptr;

    void SetPanel(const RolesConfig::Role& role);
    void UpdateSaveData();
    bool Unlocked() const;
    void Select();
    void ShowChosen(bool chosen);

    void Start() override;
};

}  // namespace game
