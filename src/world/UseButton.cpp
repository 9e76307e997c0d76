#include "world/UseButton.h"

#include "core/Glyphs.h"
#include "engine/ui/Widgets.h"
#include "player/KeyCap.h"

namespace game {

ButtonUI& MakeUseButton(std::string name, std::string_view glyph, std::string_view text, std::string_view key) {
    using namespace Widgets;
    GameObject& place = CreateCanvas(name + "Canvas", 11).gameObject;
    auto& button = MakeIconButton(place, std::move(name), Glyph(glyph), Accent);
    // The button's text must end above the hints.
    button.GetComponent<CanvasRect>()->Pin({0.5f, 0.5f}, {0, -84}, {96, 96});
    button.transform.Find("Icon")->GetComponent<Image>()->color = OnAccent;
    AddKey(button.gameObject, key);
    auto& label = Label(button.gameObject, "Label", text, 24);
    label.outline = 2;
    label.GetRect().Pin({0.5f, 0}, {0, -24}, {240, 32});
    auto& group = button.gameObject.AddComponent<CanvasGroup>();
    group.alpha = 0;
    auto& made = button.gameObject.AddComponent<ButtonUI>();
    made._button = button;
    made._canvasGroup = group;
    button.gameObject.SetActive(false);
    return made;
}

}  // namespace game
