#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "engine/math/Geometry.h"
#include "engine/render/Listed.h"
#include "engine/render/Material.h"

namespace engine {

class DrawList;

// Base of everything that makes an object visible, such as meshes, particles and lines. All of it is data and works
// without a window; only Collect is for drawing.
class Renderer : public Component, public detail::ListedWhileOn<Renderer> {
public:
    // Shared with other renderers and templates: use OwnMaterial to change one.
    std::vector<MaterialRef> materials;
    bool castsShadows = true;
    bool receivesShadows = true;
    int sortingOrder = 0;  // blended renderers with a higher order are drawn later; those below 0 hide what is behind

    Renderer() = default;
    Renderer(const Renderer& original);  // own materials are copied, shared ones stay shared

    // Returns a material that may be changed. The first call replaces the shared one by a copy for this renderer, named
    // "… (Instance)".
    Material& OwnMaterial(int index = 0);

    // Returns the box round everything it draws, in the world.
    virtual Bounds GetBounds() const = 0;
    // Returns whether the bounds are in the view of any active camera. Things that stand in front do not matter.
    bool IsVisible() const;

    // Adds its meshes and triangles to the list. Called for each camera that sees the bounds.
    virtual void Collect(DrawList& list) = 0;

    // Derived classes override OnShow and OnHide instead, so that none is forgotten in the list.
    void OnEnable() final;
    void OnDisable() final;

protected:
    virtual void OnShow() {}
    virtual void OnHide() {}

private:
    std::vector<const Material*> own;  // by index: the copy made by OwnMaterial, or null
};

}  // namespace engine
