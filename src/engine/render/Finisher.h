#pragma once

#include "engine/math/Quaternion.h"
#include "engine/render/GraphicsDevice.h"

namespace engine {

struct Shot;

// Turns what the cameras drew into the finished picture: smooth edges where the samples are too dear, bloom round what
// glows, and the other effects of a lens.
class Finisher {
public:
    explicit Finisher(GraphicsDevice& device);
    ~Finisher();  // with the context current
    Finisher(const Finisher&) = delete;

    struct Work {
        bool smoothEdges = false;
        bool unmultiply = false;  // the picture keeps its alpha, so colours at its edges lose what they were dimmed by
        bool bloom = false, aberration = false;
        const Shot* motion = nullptr;  // blurs by how the viewer turned since the last time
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
