#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "engine/ui/CanvasRect.h"

namespace engine {

class CanvasBrush;

// Shows the rectangles below it: over the picture, or as a flat thing in the world.
class Canvas : public Component {
public:
    int sortingOrder = 0;              // on the screen, higher ones lie above
    bool inWorld = false;              // one unit of the canvas is then one metre, before the object's scale
    Vector2 referenceSize{1280, 720};  // at least this much fits on the screen

    // Pixels a unit.
    float ScaleFactor() const;
    // Arranges what changed, instead of waiting for the end of the frame.
    void Rebuild();

    void Wake() override;

private:
    friend class CanvasRect;
    friend class CanvasSystem;
    friend class CanvasRenderer;
    void Paint(CanvasBrush& brush);

    bool stale = true;
    Vector2 arrangedFor;  // the size of the screen
};

// A new object with a rectangle. Without a parent it becomes a canvas of its own.
GameObject& CreateCanvasObject(std::string name, Transform* parent);
Canvas& CreateCanvas(std::string name, int sortingOrder = 0);

// Where a finger can touch the control now: nothing while it is hidden, covered or switched off.
std::optional<Vector2> FindTapPoint(const CanvasRect& control);
std::optional<Vector2> FindTapPoint(std::string_view name);

}  // namespace engine
