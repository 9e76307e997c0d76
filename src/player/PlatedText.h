#pragma once

#include "engine/ui/Widgets.h"

namespace game {

// A text on the play screen that is in no panel. It has a dark plate behind it, like those of the other readouts, as
// wide as the text.
class PlatedText : public Text {
public:
    static PlatedText& Add(GameObject& parent, std::string name, float size, Vector2 alignment = {0.5f, 0.5f});

    Color plate = Widgets::PanelColor;

    void Paint(CanvasBrush& brush) override;

private:
    std::string measured;
    float measuredWidth = 0;
    Vector2 extent;        // size of `measured`, without the empty lines at its end
    float emptyBelow = 0;  // height of these empty lines
};

}  // namespace game
