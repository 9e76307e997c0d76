#pragma once

#include "engine/base/Event.h"
#include "engine/ui/Selectable.h"

namespace engine {

class Toggle;

// Keeps at most one of its toggles on and, unless allowsAllOff is set, at least one.
class ToggleGroup : public Component {
public:
    bool allowsAllOff = false;

    std::vector<Toggle*> ActiveToggles() const;
    void SetAllOff();

private:
    friend class Toggle;
    std::vector<Ref<Toggle>> toggles;
};

class Toggle : public Selectable, public HandlesClick {
public:
    Ref<Graphic> checkmark;  // shown while it is on
    Event<bool> OnValueChanged;

    bool IsOn() const { return on; }
    void SetIsOn(bool newOn);
    void SetSilently(bool newOn);
    ToggleGroup* Group() const { return group.Get(); }
    void SetGroup(ToggleGroup* newGroup);

    void OnPointerClick(Pointer&) override;
    void OnEnable() override;

private:
    void Set(bool newOn, bool silently);

    bool on = false;
    Ref<ToggleGroup> group;
};

}  // namespace engine
