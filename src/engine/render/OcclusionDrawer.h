#pragma once

#include "engine/render/GraphicsDevice.h"

namespace engine {

// Darkens corners and places where things touch, computed from the depth of the solid things that were drawn.
class OcclusionDrawer {
public:
    explicit OcclusionDrawer(GraphicsDevice& device);
    ~OcclusionDrawer();  // the OpenGL context must be current
    OcclusionDrawer(const OcclusionDrawer&) = delete;

    // Draws over the part of the canvas that the viewport covers. The uniform block of the view must be bound.
    void Draw(const GraphicsDevice::Canvas& canvas, const GLint (&viewport)[4], float nearDistance, float farDistance);
    // Binds the depth of the solid things for shaders that fade before them, and makes the canvas the target again.
    void BindDepth(const GraphicsDevice::Canvas& canvas);

private:
    void CopyDepth(const GraphicsDevice::Canvas& canvas);

    GraphicsDevice& device;
    GLuint emptyArray = 0;
    GLuint depth = 0, depthFramebuffer = 0;  // a copy of the canvas's depth with one sample a pixel
    int depthWidth = 0, depthHeight = 0;
    RenderTextureRef shade, smooth;
};

}  // namespace engine
