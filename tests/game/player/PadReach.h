#pragma once

#include <functional>
#include <set>
#include <string>

#include "engine/input/Input.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/CanvasSystem.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/Slider.h"

namespace game {

// Names the buttons that a finger could touch now, but that a gamepad's cross doesn't reach from the chosen one.
// Returns an empty text if there are none.
inline std::string OutOfPadsReach(int pad, const std::function<void()>& step) {
    using namespace engine;
    // Uses PadCursor directly, since selecting a text field would begin to write in it.
    auto& cursor = const_cast<PadCursor&>(Canvases().Pad());
    if (!cursor.Chosen()) return "everything: nothing is chosen";
    std::vector<Ref<GameObject>> reached{*cursor.Chosen()};
    for (size_t i = 0; i < reached.size(); ++i)
        for (const std::string way : {"up", "down", "left", "right"}) {
            if (!reached[i]) break;
            cursor.Choose(*reached[i]);
            // Past its end, a slider lets the choice move on.
            if (auto* slider = reached[i]->GetComponent<Slider>())
                slider->SetValue(way == "up" || way == "right" ? slider->Max() : slider->Min());
            for (const float push : {1, 0}) {
                Input().SetControl("<Gamepad>/dpad/" + way, push, pad);
                step();
            }
            if (std::ranges::count(reached, Ref<GameObject>(*cursor.Chosen())) == 0)
                reached.emplace_back(*cursor.Chosen());
        }
    const auto isVisible = [](const GameObject& control) {
        for (const GameObject* each = &control; each; each = each->Parent())
            if (const auto* group = each->GetComponent<CanvasGroup>(); group && group->Enabled() && group->alpha < 0.1f)
                return false;
        return true;
    };
    std::set<std::string> missed;
    for (const CanvasRect* control : FindComponents<CanvasRect>()) {
        GameObject& object = control->gameObject;
        const auto* looks = object.GetComponent<Graphic>();
        const bool isArea = object.GetComponent<HandlesDrag>() && !object.GetComponent<Selectable>();
        if (isArea || !looks || looks->color.a == 0) continue;
        const Canvas* canvas = control->GetCanvas();
        if (canvas && !canvas->inWorld &&
            (object.GetComponent<HandlesPress>() || object.GetComponent<HandlesClick>()) && isVisible(object) &&
            FindTapPoint(*control) && std::ranges::count(reached, Ref<GameObject>(object)) == 0)
            missed.insert(object.name);
    }
    std::string all;
    for (const std::string& name : missed) all += (all.empty() ? "" : " ") + name;
    return all;
}

}  // namespace game
