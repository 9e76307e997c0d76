#pragma once

#include "engine/math/Quaternion.h"
#include "engine/render/GraphicsDevice.h"

namespace engine {

struct Shot;

// Turns what the cameras drew into the finished picture: smooths edges where several samples a pixel would be too slow,
// and adds bloom round glowing things and the other effects of a lens.
class Finisher {
public:
    explicit Finisher(GraphicsDevice& device);
    ~Finisher();  // the OpenGL context must be current
    Finisher(const Finisher&) = delete;

    struct Work {
        bool smoothEdges = false;
        // For pictures that keep their alpha: undoes the darkening of colours at transparent edges.
        bool unmultiply = false;
        bool bloom = false, aberration = false;
        const Shot* motion = nullptr;  // the shot whose turning since the last frame blurs the picture; null: no blur
    };
    void Finish(const GraphicsDevice::Canvas& canvas, GLuint framebuffer, const Work& work);

private:
    void Pass(const char* fragment, const std::string& defines, GLuint framebuffer, int width, int height);
    GLuint Bloom(GLuint picture, int width, int height);

    GraphicsDevice& device;
    GLuint emptyArray = 0;
    RenderTextureRef resolved, halo[2];
    Quaternion lastTurn;
};

}  // namespace engine
