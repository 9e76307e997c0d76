#include "engine/render/OcclusionDrawer.h"

#include "engine/render/Shaders.h"

namespace engine {

OcclusionDrawer::OcclusionDrawer(GraphicsDevice& device) : device(device) { glGenVertexArrays(1, &emptyArray); }

OcclusionDrawer::~OcclusionDrawer() {
    glDeleteVertexArrays(1, &emptyArray);
    glDeleteTextures(1, &depth);
    glDeleteFramebuffers(1, &depthFramebuffer);
}

void OcclusionDrawer::CopyDepth(const GraphicsDevice::Canvas& canvas) {
    if (depthWidth != canvas.width || depthHeight != canvas.height) {
        depthWidth = canvas.width;
        depthHeight = canvas.height;
        if (!depth) {
            glGenTextures(1, &depth);
            glGenFramebuffers(1, &depthFramebuffer);
        }
        glActiveTexture(GL_TEXTURE0 + GraphicsDevice::Depth);
        glBindTexture(GL_TEXTURE_2D, depth);
        glTexImage2D(GL_TEXTURE_2D, 0, GL_DEPTH_COMPONENT24, depthWidth, depthHeight, 0, GL_DEPTH_COMPONENT,
                     GL_UNSIGNED_INT, nullptr);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, 0);
        glBindFramebuffer(GL_FRAMEBUFFER, depthFramebuffer);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, depth, 0);
        glDrawBuffer(GL_NONE);
        glReadBuffer(GL_NONE);
    }
    glBindFramebuffer(GL_READ_FRAMEBUFFER, canvas.framebuffer);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, depthFramebuffer);
    glBlitFramebuffer(0, 0, canvas.width, canvas.height, 0, 0, canvas.width, canvas.height, GL_DEPTH_BUFFER_BIT,
                      GL_NEAREST);
}

void OcclusionDrawer::BindDepth(const GraphicsDevice::Canvas& canvas) {
    if (canvas.samples == 0) {  // with more samples, Draw has copied the depth already
        CopyDepth(canvas);
        glBindFramebuffer(GL_FRAMEBUFFER, canvas.framebuffer);
    }
    device.BindPicture(GraphicsDevice::Depth, depth, false);
}

void OcclusionDrawer::Draw(const GraphicsDevice::Canvas& canvas, const GLint (&viewport)[4], float nearDistance,
                           float farDistance) {
    if (canvas.samples > 0) CopyDepth(canvas);
    const GLuint source = canvas.samples > 0 ? depth : canvas.depth;

    const int width = (viewport[2] + 1) / 2, height = (viewport[3] + 1) / 2;
    for (RenderTextureRef* texture : {&shade, &smooth})
        if (!*texture || (*texture)->Width() != width || (*texture)->Height() != height)
            *texture = std::make_shared<RenderTexture>(width, height);
    const GraphicsDevice::Target target = device.GetTarget(shade), blurred = device.GetTarget(smooth);

    glDisable(GL_SCISSOR_TEST);
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_BLEND);
    glDisable(GL_CULL_FACE);
    glBindVertexArray(emptyArray);
    glBindFramebuffer(GL_FRAMEBUFFER, target.framebuffer);
    glViewport(0, 0, width, height);
    device.BindPicture(GraphicsDevice::Depth, source, false);
    const GLuint gather = device.GetProgram(shaders::wholeVertex, shaders::occlusionFragment);
    glUseProgram(gather);
    glUniform4f(glGetUniformLocation(gather, "part"), float(viewport[0]) / canvas.width,
                float(viewport[1]) / canvas.height, float(viewport[2]) / canvas.width,
                float(viewport[3]) / canvas.height);
    glUniform2f(glGetUniformLocation(gather, "range"), nearDistance, farDistance);
    glDrawArrays(GL_TRIANGLES, 0, 3);
    glBindFramebuffer(GL_FRAMEBUFFER, blurred.framebuffer);
    device.BindPicture(GraphicsDevice::MainTexture, target.texture);
    glUseProgram(device.GetProgram(shaders::wholeVertex, shaders::occlusionBlurFragment));
    glDrawArrays(GL_TRIANGLES, 0, 3);

    // Multiplies the shade into the picture. The triangle lies at the far end of the view, so the sky stays as it is.
    glBindFramebuffer(GL_FRAMEBUFFER, canvas.framebuffer);
    glViewport(viewport[0], viewport[1], viewport[2], viewport[3]);
    glEnable(GL_SCISSOR_TEST);
    glEnable(GL_DEPTH_TEST);
    glDepthFunc(GL_GREATER);
    glDepthMask(GL_FALSE);
    glEnable(GL_BLEND);
    glBlendFuncSeparate(GL_ZERO, GL_SRC_COLOR, GL_ZERO, GL_ONE);
    device.BindPicture(GraphicsDevice::MainTexture, blurred.texture);
    glUseProgram(device.GetProgram(shaders::wholeVertex, shaders::copyFragment));
    glDrawArrays(GL_TRIANGLES, 0, 3);
    glDepthFunc(GL_LEQUAL);
    glDisable(GL_BLEND);
}

}  // namespace engine
