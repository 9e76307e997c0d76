#pragma once

#include "engine/render/GraphicsDevice.h"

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
    GLuint buffer = 0, array = 0;
};

}  // namespace engine
