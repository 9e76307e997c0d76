/*
 * Translates between the place of an option in the list and the value in the profile. Load
 * searches for the option that fits the present value, and ChangeOption goes the other way,
 * through ValueOf to ApplySetting. Show alone changes currentOption, together with the text, so
 * the two stay in step.
 */
#include "online/session/settings/bl_SingleSettingsBinding.h"

#include <algorithm>
#include <cctype>
#include <charconv>

namespace game::TarnwickOnline {

void bl_SingleSettingsBinding::SetOptions(std::vector<std::string> names, bool apply) {
    optionsNames = std::move(names);
    Load();
    if (apply) ApplyCurrentValue(false);
}

void bl_SingleSettingsBinding::ChangeOption(int step) {
    const int count = int(optionsNames.size());
    if (count == 0) return;
    // Adding count keeps steps backwards in range: with three options, -1 from option 0 gives -1,
    // then 2. No selection counts as option 0.
    Show(((std::max(currentOption, 0) + step) % count + count) % count);
    ApplyCurrentValue(false);
    onChange.Raise(currentOption);
}

void bl_SingleSettingsBinding::SetCurrentFromOptionName(std::string_view name) {
    const auto found = std::ranges::find(optionsNames, name);
    // An unknown name leaves the selection as it is. A known one is only shown, not applied.
    if (found != optionsNames.end()) Show(int(found - optionsNames.begin()));
}

void bl_SingleSettingsBinding::ApplyCurrentValue(bool save) {
    if (currentOption < 0) return;
    ApplySetting(ValueOf(currentOption));
    if (save) SaveValue();
}

void bl_SingleSettingsBinding::ResetSelection() { Show(-1); }

void bl_SingleSettingsBinding::Load() {
    const Value set = Current();
    for (int option = 0; option < int(optionsNames.size()); ++option)
        if (ValueOf(option) == set) return Show(option);
    Show(-1);
}

void bl_SingleSettingsBinding::Show(int option) {
    currentOption = option;
    // A copy, as upper case is only for show: ValueOf and the search by name need the names
    // unchanged.
    std::string name = option < 0 ? "" : optionsNames[size_t(option)];
    if (autoUpperCase) std::ranges::transform(name, name.begin(), [](unsigned char letter) { return toupper(letter); });
    if (optionText) optionText->SetText(name);
}

// The type of the present value decides what an option means. For a number, "60" gives 60, but
// "High" or "60 fps" is not wholly a number and gives the option's place.
Value bl_SingleSettingsBinding::ValueOf(int option) const {
    const std::string& name = optionsNames[size_t(option)];
    const Value set = Current();
    if (set.If<bool>()) return option == 1;
    if (set.If<std::string>()) return name;
    int number = 0;
    const char* end = name.data() + name.size();
    const auto read = std::from_chars(name.data(), end, number);
    return read.ec == std::errc() && read.ptr == end ? number : option;
}

}  // namespace game::TarnwickOnline
