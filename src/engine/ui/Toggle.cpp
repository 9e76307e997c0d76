#include "engine/ui/Toggle.h"

#include <algorithm>

namespace engine {

std::vector<Toggle*> ToggleGroup::ActiveToggles() const {
    std::vector<Toggle*> active;
    for (auto& toggle : toggles)
        if (toggle && toggle->IsOn()) active.push_back(toggle.Get());
    return active;
}

void ToggleGroup::SetAllOff() {
    const bool before = std::exchange(allowsAllOff, true);
    for (Toggle* toggle : ActiveToggles()) toggle->SetIsOn(false);
    allowsAllOff = before;
}

void Toggle::SetGroup(ToggleGroup* newGroup) {
    if (group) std::erase(group->toggles, Ref<Toggle>(this));
    group = newGroup;
    if (group) group->toggles.push_back(Ref<Toggle>(this));
}

void Toggle::OnPointerClick(Pointer&) {
    if (IsInteractable()) SetIsOn(!on);
}

void Toggle::OnEnable() {
    Selectable::OnEnable();
    if (checkmark) checkmark->SetEnabled(on);
    // A copied toggle belongs to the same group, but isn't in its list yet.
    if (group && std::find(group->toggles.begin(), group->toggles.end(), this) == group->toggles.end())
        group->toggles.push_back(Ref<Toggle>(this));
}

void Toggle::SetIsOn(bool newOn) { Set(newOn, false); }
void Toggle::SetSilently(bool newOn) { Set(newOn, true); }

void Toggle::Set(bool newOn, bool silently) {
    if (on == newOn) return;
    if (!newOn && !silently && group && !group->allowsAllOff && group->ActiveToggles().size() == 1) return;
    on = newOn;
    if (checkmark) checkmark->SetEnabled(on);
    if (on && group)
        for (Toggle* other : group->ActiveToggles())
            if (other != this) other->Set(false, silently);
    if (!silently) OnValueChanged(on);
}

}  // namespace engine
