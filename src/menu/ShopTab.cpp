#include "menu/ShopTab.h"

namespace game::Logic::UI::Shop {

void TabButton::Initialize(std::function<void()> onClick) {
    if (_button) _button->OnClick.Add(*this, std::move(onClick));
}

void TabButton::SetSelected(bool selected) {
    if (_image) _image->color = selected ? _selectedColor : _deselectedColor;
}

void Tab::OnSelected() {
    if (!_selected) Show(true);
}

void Tab::OnDeselected() { Show(false); }

void Tab::Show(bool on) {
    _selected = on;
    for (const Ref<GameObject>& item : Items)
        if (item) item->SetActive(on);
    if (Button) Button->SetSelected(on);
}

}  // namespace game::Logic::UI::Shop
