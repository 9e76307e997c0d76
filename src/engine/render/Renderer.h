#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "engine/math/Geometry.h"
#include "engine/render/Listed.h"
#include "engine/render/Material.h"

namespace engine {

class DrawList;

// What can be seen of an object. Classes for meshes, particles, lines and so on derive from it. All of it is data and
// works without a window; only Collect is for drawing.
class Renderer : public Component, public detail::Listed<Renderer> {
public:
    // Shared with other renderers and templates: write through OwnMaterial.
    std::vector<MaterialRef> materials;
    bool castsShadows = true;
    bool receivesShadows = true;
    int sortingOrder = 0;  // among blended things a higher one is drawn later

    Renderer() = default;
    Renderer(const Renderer& original);  // own materials are copied, shared ones stay shared

    // The material for writing. The first call replaces it by a copy that belongs to this renderer, named
    // "… (Instance)".
    Material& OwnMaterial(int index = 0);

    // The box round all that is drawn, in the world.
    virtual Bounds GetBounds() const = 0;
    // Whether a camera has it in its view. What stands in front does not matter.
    bool IsVisible() const;

    // Adds what is to be drawn. Called for each camera that sees the bounds.
    virtual void Collect(DrawList& list) = 0;

private:
    std::vector<const Material*> own;  // by index: the copy that belongs to this renderer
};

}  // namespace engine
