#pragma once

#include <string>

#include "engine/base/Component.h"
#include "menu/MarkNew.h"

namespace game {

// A plain button of the menu that has a badge for new things.
class MainMenuButton : public Component, public INewMarkListener {
public:
    bool isNew = false;
    Ref<MarkNew> markNew;

    void Wake() override;
    void CheckMark() override;
    std::string GetNameToSave() const override { return Name(); }
    bool IsNew() const override { return isNew; }
};

}  // namespace game
