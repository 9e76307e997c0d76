#include "engine/render/PaintDrawer.h"

#include <cmath>
#include <cstddef>

#include "engine/render/Painter.h"
#include "engine/render/Shaders.h"

namespace engine {

PaintDrawer::PaintDrawer(GraphicsDevice& device) : device(device) {
    glGenVertexArrays(1, &array);
    glBindVertexArray(array);
    buffer.Bind();
    auto attribute = [](GLuint place, GLint parts, size_t offset) {
        glEnableVertexAttribArray(place);
        glVertexAttribPointer(place, parts, GL_FLOAT, GL_FALSE, sizeof(PaintVertex), reinterpret_cast<void*>(offset));
    };
    attribute(0, 2, offsetof(PaintVertex, position));
    attribute(1, 2, offsetof(PaintVertex, uv));
    attribute(2, 4, offsetof(PaintVertex, color));
}

PaintDrawer::~PaintDrawer() { glDeleteVertexArrays(1, &array); }

void PaintDrawer::Draw(const Painter& painter, GLuint framebuffer, int width, int height) {
    if (painter.Batches().empty()) return;
    std::vector<PaintVertex> vertices;
    for (const Painter::Batch& batch : painter.Batches())
        vertices.insert(vertices.end(), batch.vertices.begin(), batch.vertices.end());
    glBindVertexArray(array);
    buffer.Fill(vertices);

    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    glViewport(0, 0, width, height);
    glEnable(GL_BLEND);
    glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glEnable(GL_SCISSOR_TEST);
    const GLuint program = device.GetProgram(shaders::paintVertex, shaders::paintFragment);
    glUseProgram(program);
    glUniform2f(glGetUniformLocation(program, "pictureSize"), painter.size.x, painter.size.y);
    GLint first = 0;
    for (const Painter::Batch& batch : painter.Batches()) {
        device.Bind(GraphicsDevice::MainTexture, batch.texture, false);
        const Rect& clip = batch.clip;
        const int left = int(std::lround(clip.x)), low = int(std::lround(clip.y));
        glScissor(left, low, std::max(0, int(std::lround(clip.x + clip.width)) - left),
                  std::max(0, int(std::lround(clip.y + clip.height)) - low));
        glDrawArrays(GL_TRIANGLES, first, GLsizei(batch.vertices.size()));
        first += GLint(batch.vertices.size());
    }
    glDisable(GL_SCISSOR_TEST);
    glDisable(GL_BLEND);
}

}  // namespace engine
