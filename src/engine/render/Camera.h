#pragma once

#include "engine/base/Component.h"
#include "engine/math/Geometry.h"
#include "engine/math/Matrix.h"
#include "engine/render/Listed.h"
#include "engine/render/RenderTexture.h"

namespace engine {

// Shows the world along the forward direction of its object. Several cameras may draw one after the other.
// Screen points are pixels from the lower left, viewport points 0 to 1; z is the distance along the view.
class Camera : public Component, public detail::Listed<Camera> {
public:
    enum class Clear { Sky, Color, Depth, Nothing };  // how the picture is cleared before this camera draws

    float fieldOfView = 60;  // degrees from bottom to top
    float nearDistance = 0.1f, farDistance = 1000;
    Clear clear = Clear::Sky;
    Color background = Color::Black;  // for Clear::Color
    uint32_t layerMask = ~0u;         // layers that the camera sees, one bit each
    int depth = 0;                    // cameras draw in this order
    Rect viewport{0, 0, 1, 1};        // part of the target or screen that the camera draws into
    RenderTextureRef target;          // null: the screen

    // The first active camera on an object with the tag "MainCamera", or null.
    static Camera* Main();
    // The active camera whose picture fills the screen, whatever its tag: the last one that draws there, or null.
    static Camera* OnScreen();

    Ray ViewportPointToRay(Vector2 point) const;
    Ray ScreenPointToRay(Vector2 point) const;
    Vector3 WorldToViewportPoint(Vector3 point) const;  // z below 0: behind the camera
    Vector3 WorldToScreenPoint(Vector3 point) const;
    Vector3 ViewportToWorldPoint(Vector3 point) const;
    Vector3 ScreenToWorldPoint(Vector3 point) const;

    bool Sees(const Bounds& bounds) const;  // whether any part of the box is in the view

    // Draws into the target at once, even while the camera is disabled: for single pictures rather than live ones.
    void Draw() const;

    Vector2 PictureSize() const;  // of the target or screen, in pixels
    Matrix4 ViewMatrix() const;
    Matrix4 ProjectionMatrix() const;

private:
    float Aspect() const;
    Vector3 ToViewport(Vector3 screenPoint) const;
};

}  // namespace engine
