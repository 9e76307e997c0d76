#pragma once

#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/ui/Selectable.h"

namespace engine {

class Text;

// Shows one of several options and, when tapped, a list of them all.
class DropDown : public Selectable, public HandlesClick {
public:
    Ref<engine::Text> label;
    Event<int> OnValueChanged;  // index of the option

    const std::vector<std::string>& Options() const { return options; }
    // Keeps the chosen index if the new list is long enough. An open list stays open if it has as many options as
    // before.
    void SetOptions(std::vector<std::string> newOptions);
    int Value() const { return value; }
    void SetValue(int index);
    void SetSilently(int index);
    bool IsOpen() const { return bool(list); }
    void Open();
    void Close();

    void OnPointerClick(Pointer&) override;
    void OnDisable() override;

private:
    void Set(int index, bool silently);

    std::vector<std::string> options;
    int value = 0;
    Ref<GameObject> list;
};

}  // namespace engine
