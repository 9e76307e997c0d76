#pragma once

#include "engine/render/Material.h"
#include "engine/ui/CanvasRect.h"

namespace engine {

class CanvasBrush;

// Something to be seen on a canvas. What is a target stops pointers from reaching what lies below.
class Graphic : public Component {
public:
    Color color;  // multiplied with the picture
    Color tint;   // the same, by the state of the control that it belongs to
    bool isTarget = true;
    MaterialRef material;  // its colour and texture offset count; null: none

    CanvasRect& GetRect() const;

    virtual void Paint(CanvasBrush& brush) = 0;
    // The size that shows all of it, or zero when any will do. The width is 0 while it is not known.
    virtual Vector2 PreferredSize(float /*width*/) const { return {}; }

protected:
    Color ShownColor() const { return color * tint * (material ? material->color : Color::White); }
};

}  // namespace engine
