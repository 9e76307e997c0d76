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

private:
    GraphicsDevice& device;
    GLuint emptyArray = 0;
    GLuint depth = 0, depthFramebuffer = 0;  // one sample a pixel, for a canvas that has several
    int depthWidth = 0, depthHeight = 0;
    RenderTextureRef shade, smooth;
};

}  // namespace engine
