#pragma once

#include "engine/render/GraphicsDevice.h"

namespace engine {

// Darkens corners and places where things touch, from the depth of the solid things that were drawn.
class OcclusionDrawer {
public:
    explicit OcclusionDrawer(GraphicsDevice& device);
    ~OcclusionDrawer();  // with the context current
    OcclusionDrawer(const OcclusionDrawer&) = delete;

    // Over the part of the canvas that the viewport covers. The uniform block of the view is bound.
    void Draw(const GraphicsDevice::Canvas& canvas, const GLint (&viewport)[4], float nearDistance, float farDistance);
    // For what fades before the solid things: binds how far away they are, and leaves the canvas to be drawn into.
    void BindDepth(const GraphicsDevice::Canvas& canvas);

private:
    void CopyDepth(const GraphicsDevice::Canvas& canvas);

    GraphicsDevice& device;
    GLuint emptyArray = 0;
    GLuint depth = 0, depthFramebuffer = 0;  // a copy with one sample a pixel
    int depthWidth = 0, depthHeight = 0;
    RenderTextureRef shade, smooth;
};

}  // namespace engine
