#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/base/Component.h"
#include "engine/ui/Button.h"

namespace game::Logic::UI::Shop {

// The button of a tab. It changes its colour while the tab is open.
class TabButton : public Component {
public:
    std::string Id;
    Ref<Graphic> _image;  // gets the colour
    Color _selectedColor, _deselectedColor{0.6f, 0.6f, 0.6f};
    Ref<Button> _button;

    void Initialize(std::function<void()> onClick);
    void SetSelected(bool selected);
};

// A tab and the objects that it shows.
class Tab {
public:
    Tab(std::string id, Ref<TabButton> button, std::vector<Ref<GameObject>> items)
        : Id(std::move(id)), Button(button), Items(std::move(items)) {}

    std::string Id;
    Ref<TabButton> Button;
    std::vector<Ref<GameObject>> Items;

    void OnSelected();
    void OnDeselected();

private:
    void Show(bool on);
    bool _selected = false;
};

}  // namespace game::Logic::UI::Shop
