#pragma once

#include <epoxy/gl.h>

#include <cstring>
#include <vector>

namespace engine {

// A list for the graphics processor that is written anew for each picture. It keeps its memory, as new memory for each
// picture costs more than writing the list.
class StreamBuffer {
public:
    explicit StreamBuffer(GLenum target) : target(target) { glGenBuffers(1, &id); }
    ~StreamBuffer() { glDeleteBuffers(1, &id); }  // the OpenGL context must be current
    StreamBuffer(const StreamBuffer&) = delete;

    GLuint Id() const { return id; }
    void Bind() const { glBindBuffer(target, id); }

    // Replaces the contents and leaves the buffer bound.
    template <class T> void Fill(const std::vector<T>& list) {
        Bind();
        const auto bytes = GLsizeiptr(list.size() * sizeof(T));
        if (bytes == 0) return;
        if (bytes > size) glBufferData(target, size = bytes + bytes / 2, nullptr, GL_STREAM_DRAW);
        void* memory = glMapBufferRange(target, 0, bytes, GL_MAP_WRITE_BIT | GL_MAP_INVALIDATE_BUFFER_BIT);
        if (!memory) return;
        std::memcpy(memory, list.data(), size_t(bytes));
        glUnmapBuffer(target);
    }

private:
    GLenum target;
    GLuint id = 0;
    GLsizeiptr size = 0;
};

}  // namespace engine
