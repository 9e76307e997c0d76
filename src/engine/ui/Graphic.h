#pragma once

#include "engine/render/Material.h"
#include "engine/ui/CanvasRect.h"

namespace engine {

class CanvasBrush;

// Base of everything visible on a canvas. With isTarget, fingers and the mouse can touch it and don't reach what lies
// below.
class Graphic : public Component {
public:
    Color color;  // multiplied with the picture
    Color tint;   // multiplied too; set by the control it belongs to, to show whether that is pressed or off
    bool isTarget = true;
    MaterialRef material;  // only its colour and texture offset have an effect; null: none

    CanvasRect& GetRect() const;

    virtual void Paint(CanvasBrush& brush) = 0;
    // Returns the size at which all of it is shown, or zero if any size will do. `width` is 0 while it isn't known.
    virtual Vector2 PreferredSize(float /*width*/) const { return {}; }

protected:
    Color ShownColor() const { return color * tint * (material ? material->color : Color::White); }
};

}  // namespace engine
