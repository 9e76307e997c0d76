/*
 * Turns the canvas that the cameras drew into a finished framebuffer, either by a plain copy or by
 * one shader pass over the whole picture. Finish first gets a picture with one sample a pixel,
 * lets Bloom make a small picture of the glow from it, and collects a define for each effect that
 * is wanted. Pass then draws with the program built from these defines. The textures between the
 * steps are kept from call to call, and so is the last rotation of the camera, which motion blur
 * needs.
 */
#include "engine/render/Finisher.h"

#include <cmath>

#include "engine/render/Shaders.h"
#include "engine/render/Shot.h"

namespace engine {

Finisher::Finisher(GraphicsDevice& device) : device(device) { glGenVertexArrays(1, &emptyArray); }

Finisher::~Finisher() { glDeleteVertexArrays(1, &emptyArray); }

// Only lets go of the old texture; GraphicsDevice frees what it holds for it once no owner is
// left.
static void Resize(RenderTextureRef& texture, int width, int height) {
    if (!texture || texture->Width() != width || texture->Height() != height)
        texture = std::make_shared<RenderTexture>(width, height);
}

void Finisher::Pass(const char* fragment, const std::string& defines, GLuint framebuffer, int width, int height) {
    const GLuint program = device.GetProgram(shaders::wholeVertex, fragment, defines);
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    glViewport(0, 0, width, height);
    glUseProgram(program);
    // The three corners come without a buffer, but a core profile refuses to draw unless some
    // vertex array is bound.
    glBindVertexArray(emptyArray);
    glDrawArrays(GL_TRIANGLES, 0, 3);
}

void Finisher::Finish(const GraphicsDevice::Canvas& canvas, GLuint framebuffer, const Work& work) {
    const int width = canvas.width, height = canvas.height;
    auto resolveInto = [&](GLuint target) {
        glBindFramebuffer(GL_READ_FRAMEBUFFER, canvas.framebuffer);
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, target);
        glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    };
    if (!work.smoothEdges && !work.unmultiply && !work.bloom && !work.aberration && !work.motion)
        return resolveInto(framebuffer);

    GLuint picture = canvas.color;
    if (canvas.samples > 0) {
        Resize(resolved, width, height);
        const GraphicsDevice::Target target = device.GetTarget(resolved);
        resolveInto(target.framebuffer);
        picture = target.texture;
    }
    std::string defines;
    if (work.smoothEdges) defines += "#define SMOOTH\n";
    if (work.unmultiply) defines += "#define UNMULTIPLY\n";
    if (work.aberration) defines += "#define ABERRATION\n";
    if (work.bloom) {
        defines += "#define BLOOM\n";
        // Bloom binds its own pictures to MainTexture, so the picture itself may only be bound
        // after it.
        const GLuint light = Bloom(picture, width, height);
        device.BindPicture(GraphicsDevice::Halo, light);
    }
    device.BindPicture(GraphicsDevice::MainTexture, picture);
    if (work.motion) {
        defines += "#define MOTION\n";
        // Half the height and width of the picture at distance 1. At 90 degrees and 200 by 100
        // pixels, reach is 1 and wide is 2.
        const float reach = std::tan(work.motion->fieldOfView * DegreesToRadians / 2), wide = reach * width / height;
        const Quaternion now = work.motion->pose.rotation, turn = lastTurn.Inverse() * now;
        lastTurn = now;
        // Maps a point of the picture to where it was one frame before.
        const Vector3 x = turn * Vector3(wide, 0, 0), y = turn * Vector3(0, reach, 0), z = turn * Vector3::Forward;
        const float matrix[] = {x.x / wide, x.y / reach, x.z,         y.x / wide, y.y / reach,
                                y.z,        z.x / wide,  z.y / reach, z.z};
        // Pass asks for the same source and defines later, so it gets this same program with the
        // matrix already set.
        const GLuint program = device.GetProgram(shaders::wholeVertex, shaders::finishFragment, defines);
        glUseProgram(program);
        glUniformMatrix3fv(glGetUniformLocation(program, "before"), 1, GL_FALSE, matrix);
    }
    Pass(shaders::finishFragment, defines, framebuffer, width, height);
}

// Returns a picture of the light that glowing things spread around them, at a quarter of the size.
GLuint Finisher::Bloom(GLuint picture, int width, int height) {
    const int smallWidth = std::max(1, width / 4), smallHeight = std::max(1, height / 4);
    for (RenderTextureRef& texture : halo) Resize(texture, smallWidth, smallHeight);
    const GraphicsDevice::Target a = device.GetTarget(halo[0]), b = device.GetTarget(halo[1]);
    device.BindPicture(GraphicsDevice::MainTexture, picture);
    Pass(shaders::haloFragment, "#define GATHER\n", a.framebuffer, smallWidth, smallHeight);
    const GLuint spread = device.GetProgram(shaders::wholeVertex, shaders::haloFragment);
    auto pass = [&](GLuint from, float x, float y, GLuint to) {
        device.BindPicture(GraphicsDevice::MainTexture, from);
        glUseProgram(spread);
        glUniform2f(glGetUniformLocation(spread, "direction"), x, y);
        Pass(shaders::haloFragment, {}, to, smallWidth, smallHeight);
    };
    // The two textures take turns, as one can't be read while it is drawn into. An even number of
    // passes ends in a, which is returned.
    pass(a.texture, 1, 0, b.framebuffer);
    pass(b.texture, 0, 1, a.framebuffer);
    pass(a.texture, 3, 0, b.framebuffer);
    pass(b.texture, 0, 3, a.framebuffer);
    return a.texture;
}

}  // namespace engine
