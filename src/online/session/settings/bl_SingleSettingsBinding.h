#pragma once

#include <vector>

#include "engine/base/Event.h"
#include "engine/ui/Text.h"
#include "online/session/settings/bl_SingleSettingsControl.h"

namespace game::TarnwickOnline {

// Steps through the options of a setting: off and on, or names. A setting that is a whole number holds the place of its
// option, unless the options themselves are numbers.
class bl_SingleSettingsBinding : public bl_SingleSettingsControl {
public:
    std::vector<std::string> optionsNames;
    bool autoUpperCase = false;
    int currentOption = -1;  // -1: none
    Ref<Text> optionText;
    Event<int> onChange;

    void SetOptions(std::vector<std::string> names, bool apply);
    bool CurrentSelectionAsBool() const { return currentOption == 1; }
    void ChangeOption(int step);  // after the last option comes the first
    void SetCurrentFromOptionName(std::string_view name);
    void ApplyCurrentValue(bool save);
    void ResetSelection();  // selects no option

    void Load() override;

private:
    void Show(int option);
    Value ValueOf(int option) const;
};

}  // namespace game::TarnwickOnline
