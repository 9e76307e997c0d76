#pragma once

#include <string>

#include "engine/base/Component.h"
#include "menu/MarkNew.h"

namespace game {

// Opens a panel of the main menu.
class PanelOpenButton : public Component, public INewMarkListener {
public:
    std::string namePanel;
    bool isNew = false;       // has a badge until the button is used
    bool marksPanel = false;  // the badge tells that there is something new in the panel

    void OnClick();

    void CheckMark() override;
    std::string GetNameToSave() const override { return namePanel; }
    bool IsNew() const override { return isNew; }

    void Start() override;
};

}  // namespace game
