#pragma once

#include <epoxy/gl.h>

#include <cmath>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/render/Mesh.h"
#include "engine/render/RenderTexture.h"

namespace engine {

// What an OpenGL context holds. All worlds that draw into one window share it. Meshes and textures are uploaded when
// they are first drawn or have changed, and freed some frames after their last owner let go of them.
class GraphicsDevice {
public:
    // Texture units, the same in all programs.
    enum Unit { MainTexture, ShadowMap, BoneMatrices, Halo, Clouds, Depth };

    // A list of a mesh. Those that are the same are there once: houses that differ in their paint have one shape.
    struct Buffer {
        GLuint id = 0;
        Buffer() { glGenBuffers(1, &id); }
        ~Buffer() { glDeleteBuffers(1, &id); }
        Buffer(const Buffer&) = delete;
    };
    using BufferRef = std::shared_ptr<const Buffer>;

    struct MeshBuffers {
        struct Part {
            size_t offset;  // in bytes
            GLsizei count;
        };
        GLuint array = 0;
        BufferRef vertices, colors, skin, indices;  // colours of their own only beside a SmallVertex
        GLenum indexType = GL_UNSIGNED_INT;
        bool small = false;               // SmallVertex instead of PackedVertex
        float step = 1, patternStep = 1;  // what its positions and texture coordinates are counted in
        std::vector<Part> parts;          // by material
        Bounds bounds;
        uint32_t version = 0;                // of the mesh; 0: never filled
        const MeshBuffers* finer = nullptr;  // what stands for this level, if it has nothing of its own

        size_t Corners() const;
    };
    // A picture that is drawn into and then shown like any texture.
    struct Target {
        GLuint framebuffer, texture;
    };
    // What cameras draw into before the picture is finished: with several samples a pixel, and with depth.
    struct Canvas {
        GLuint framebuffer = 0, color = 0, depth = 0;  // textures when there are no samples
        int width = 0, height = 0, samples = 0;
        int lastUse = 0;  // the frame
    };

    GraphicsDevice();
    ~GraphicsDevice();
    GraphicsDevice(const GraphicsDevice&) = delete;

    // What is smaller than `detail` (in the mesh's measure) may be missing: seen from afar it needs fewer triangles.
    const MeshBuffers& Get(const MeshRef& mesh, float detail = 0);
    // Keeps the only copy of a mesh, one without bones, which then must not change any more.
    void TakeOver(const MeshRef& mesh);
    // The box round each part of a mesh.
    const std::vector<Bounds>& GetPartBounds(const MeshRef& mesh) { return Entry(mesh).parts; }
    // Makes it the texture of a unit; null is white.
    void Bind(Unit unit, const TextureRef& texture, bool anisotropic);
    // The same for a picture that was drawn into, blended between its pixels or not.
    void BindPicture(Unit unit, GLuint texture, bool smooth = true);
    Target GetTarget(const RenderTextureRef& texture);
    // The framebuffer of one that was drawn into; 0 when it never was.
    GLuint FindTarget(const RenderTexture& texture) const;
    const Canvas& GetCanvas(int width, int height, int samples);
    // A program of two sources from Shaders.h, with words defined for both. Compiled on first use.
    GLuint GetProgram(const char* vertex, const char* fragment, const std::string& defines = {});

    GLuint CloudPicture() const { return clouds; }

    // Without a graphics processor some things are worth doing in another way.
    bool IsSoftware() const { return software; }
    // To be called for what is drawn in the world. Without a graphics processor the driver keeps all triangles, with
    // what the shaders made of them, until it gets round to painting them: it gets no further ahead than two batches.
    void Pace(size_t triangles);

    // Frees what nobody owns any more. Once a frame.
    void Sweep();
    // Another scene follows: only what could not be made again is kept. Whoever holds a program asks for it anew, when
    // he sees that the starts are more than before.
    void StartAfresh();
    int Starts() const { return starts; }

private:
    static constexpr int levelCount = 7;
    struct MeshEntry {
        std::weak_ptr<const Mesh> owner;
        uint32_t version = 0;  // of the mesh when it was measured
        std::vector<Bounds> parts;
        float size = 0;                  // from corner to corner
        size_t corners = 0;              // three a triangle
        MeshBuffers levels[levelCount];  // from fine to coarse, filled when first needed
    };
    struct TextureEntry {
        std::weak_ptr<const Texture> owner;
        uint32_t version = 0;
        GLuint texture = 0;
        GLuint framebuffer = 0;  // for those that are drawn into
    };

    MeshEntry& Entry(const MeshRef& mesh);
    TextureEntry& Entry(const TextureRef& texture);
    void Upload(const Mesh& mesh, MeshBuffers& buffers);
    // Leaves it bound.
    template <class T> BufferRef Keep(GLenum target, const std::vector<T>& list);
    static void Upload(const Texture& texture);
    static Mesh Download(const Mesh& mesh, const MeshBuffers& buffers);
    static void Free(const MeshEntry& entry);
    static void Free(const TextureEntry& entry);
    static void Free(const Canvas& canvas);
    template <class Entries, class Condition> static void FreeIf(Entries& entries, Condition&& condition);

    std::unordered_map<const Mesh*, MeshEntry> meshes;
    std::unordered_map<size_t, std::weak_ptr<const Buffer>> kept;  // by a sum over all that is in them
    std::unordered_map<const Texture*, TextureEntry> textures;
    std::unordered_map<std::string, GLuint> programs;
    std::vector<Canvas> canvases;
    GLuint white = 0, clouds = 0;
    size_t batch = 0;            // triangles since the last fence
    GLsync lastBatch = nullptr;  // signalled when those before it are painted
    GLuint samplers[2][2][2];    // smooth, repeats, anisotropic
    int frame = 0, starts = 0;
    bool compiles = false;  // since the last sweep
    bool software = false;
};

}  // namespace engine
