#pragma once

#include "engine/ui/Widgets.h"

namespace game {

// A line on the play screen that stands in no panel. The dark plate of all other readouts lies behind it, as wide as
// what it says.
class PlatedText : public Text {
public:
    static PlatedText& Add(GameObject& parent, std::string name, float size, Vector2 alignment = {0.5f, 0.5f});

    Color plate = Widgets::PanelColor;

    void Paint(CanvasBrush& brush) override;

private:
    std::string measured;
    float measuredWidth = 0;
    Vector2 extent;        // of what was measured, without the empty lines at its end
    float emptyBelow = 0;  // their height
};

}  // namespace game
