#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "player/RolesConfig.h"

namespace game {

class RPStartWindow;

// A role in the window where the player chooses one, with its picture, and with its price until he has bought it.
class ProfessionPanel : public Component {
public:
    Ref<Image> picture;
    Ref<Text> title, buttonTxt;
    Ref<GameObject> coin;                       // shown beside a price
    Ref<GameObject> selectFrame, selectButton;  // the frame marks the chosen role, the button is shown on all others
    const RolesConfig::Role* Role = nullptr;

    void SetPanel(const RolesConfig::Role& role);
    void UpdateSaveData();
    bool Unlocked() const;
    void Select();
    void ShowChosen(bool chosen);

    void Start() override;
};

}  // namespace game
