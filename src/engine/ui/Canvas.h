#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "engine/ui/CanvasRect.h"

namespace engine {

class CanvasBrush;

// Shows the rectangles of the objects below it, either over the picture or as a flat thing in the world.
class Canvas : public Component {
public:
    int sortingOrder = 0;              // on the screen, canvases with a higher order lie above others
    bool inWorld = false;              // one unit of the canvas is then one metre, before the object's scale
    Vector2 referenceSize{1280, 720};  // at least this much of the canvas fits on every screen

    // Returns how many pixels a canvas unit has; 1 in the world.
    float ScaleFactor() const;
    // Arranges what has changed at once, instead of at the end of the frame.
    void Rebuild();

    void Wake() override;

private:
    friend class CanvasRect;
    friend class CanvasSystem;
    friend class CanvasRenderer;
    void Paint(CanvasBrush& brush);

    bool stale = true;
    Vector2 arrangedFor;  // size of the screen at the last arrangement
};

// Creates an object with a CanvasRect, or one with a Canvas.
GameObject& CreateCanvasObject(std::string name, Transform* parent);
Canvas& CreateCanvas(std::string name, int sortingOrder = 0);

// Returns a point of the screen where a finger would touch the control now; nothing while the control is hidden,
// covered or switched off.
std::optional<Vector2> FindTapPoint(const CanvasRect& control);
std::optional<Vector2> FindTapPoint(std::string_view name);

}  // namespace engine
