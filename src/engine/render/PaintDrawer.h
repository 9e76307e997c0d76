#pragma once

#include "engine/render/GraphicsDevice.h"
#include "engine/render/StreamBuffer.h"

namespace engine {

class Painter;

// Draws the triangles that a Painter collected over a finished picture.
class PaintDrawer {
public:
    explicit PaintDrawer(GraphicsDevice& device);
    ~PaintDrawer();  // the OpenGL context must be current
    PaintDrawer(const PaintDrawer&) = delete;

    void Draw(const Painter& painter, GLuint framebuffer, int width, int height);

private:
    GraphicsDevice& device;
    StreamBuffer buffer{GL_ARRAY_BUFFER};
    GLuint array = 0;
};

}  // namespace engine
