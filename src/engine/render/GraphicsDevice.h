#pragma once

#include <epoxy/gl.h>

#include <cmath>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/render/Mesh.h"
#include "engine/render/RenderTexture.h"
#include "engine/render/StreamBuffer.h"

namespace engine {

// Holds the meshes, textures and shaders of an OpenGL context. All worlds that draw into one window share it. Meshes
// and textures are uploaded when they are first drawn or have changed, and freed some frames after their last owner let
// go of them.
class GraphicsDevice {
public:
    // Texture units, the same in all programs.
    enum Unit { MainTexture, ShadowMap, BoneMatrices, Halo, Clouds, Depth };

    // One list of a mesh, such as its positions. Equal lists are stored once: houses that differ only in their paint
    // share a shape.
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
        BufferRef vertices, colors, skin, indices;  // `colors` is null unless `small`
        GLenum indexType = GL_UNSIGNED_INT;
        bool small = false;               // SmallVertex instead of PackedVertex
        float step = 1, patternStep = 1;  // length of one step in which positions and texture coordinates are counted
        std::vector<Part> parts;          // by material
        Bounds bounds;
        size_t shape = 0;      // the same number in meshes that differ only in their colours; never 0
        uint32_t version = 0;  // of the mesh; 0: never filled
        // The finer level that is drawn instead of this one; null: this one has buffers of its own.
        const MeshBuffers* finer = nullptr;

        size_t Corners() const;
        // Neighbouring parts as one, from `first` to before `end`.
        Part Parts(int first, int end) const;
    };
    // A mesh with its buffers in several levels of detail.
    struct MeshEntry {
        static constexpr int levelCount = 10;
        std::weak_ptr<const Mesh> owner;
        uint32_t version = 0;  // of the mesh when it was measured
        std::vector<Bounds> parts;
        float size = 0;                  // diagonal of its box
        size_t corners = 0;              // three for each triangle
        MeshBuffers levels[levelCount];  // from fine to coarse, filled when first needed
    };
    // A picture that cameras draw into and that is then shown like any texture.
    struct Target {
        GLuint framebuffer, texture;
    };
    // The picture that cameras draw into before it is finished, with depth and, if wanted, several samples a pixel.
    struct Canvas {
        GLuint framebuffer = 0, color = 0, depth = 0;  // textures when there are no samples
        int width = 0, height = 0, samples = 0;
        int lastUse = 0;  // number of the frame
    };

    // Places and colours of the things that SceneDrawer draws, see InstanceAttributes. This buffer must outlive the
    // vertex arrays of all meshes, which read it.
    StreamBuffer instances{GL_ARRAY_BUFFER};

    GraphicsDevice();
    ~GraphicsDevice();
    GraphicsDevice(const GraphicsDevice&) = delete;

    // Measures a mesh that is new or has changed. The entry stays valid while the mesh is drawn.
    MeshEntry& Find(const MeshRef& mesh);
    // Returns the buffers to draw a mesh with. Details smaller than `detail` (in the mesh's own measure) may be
    // missing: seen from afar a mesh needs fewer triangles.
    const MeshBuffers& Get(const MeshRef& mesh, MeshEntry& entry, float detail = 0);
    // Uploads a mesh that has no bones and never changes again. Without a graphics card its lists are emptied, so that
    // this is the only copy.
    void TakeOver(const MeshRef& mesh);
    // Makes a texture the current one of a unit; null means plain white.
    void Bind(Unit unit, const TextureRef& texture, bool anisotropic);
    // The same for a picture that was drawn into. `smooth` blends between its pixels.
    void BindPicture(Unit unit, GLuint texture, bool smooth = true);
    Target GetTarget(const RenderTextureRef& texture);
    // Returns the framebuffer of a render texture, or 0 if nothing was ever drawn into it.
    GLuint FindTarget(const RenderTexture& texture) const;
    // Returns a canvas with one sample a pixel if the driver refuses several.
    const Canvas& GetCanvas(int width, int height, int samples);
    // Returns the program made of two sources from Shaders.h, compiled on first use. `defines` are #define lines put
    // before both.
    GLuint GetProgram(const char* vertex, const char* fragment, const std::string& defines = {});

    GLuint CloudPicture() const { return clouds; }

    // Whether the driver draws on the processor, where some things are better done in another way.
    bool IsSoftware() const { return software; }
    // Must be called for triangles drawn in the world. A driver that draws on the processor keeps all triangles, with
    // the results of the vertex shader, until it paints them: this waits so that it is never more than two batches
    // behind.
    void Pace(size_t triangles);

    // Frees what has no owner any more. Called once a frame.
    void Sweep();
    // Frees everything that can be made again; called when another scene begins. Without a graphics card programs are
    // deleted too: classes that keep their ids must ask for them anew when ResetCount() has changed.
    void Reset();
    int ResetCount() const { return resetCount; }

private:
    struct TextureEntry {
        std::weak_ptr<const Texture> owner;
        uint32_t version = 0;
        GLuint texture = 0;
        GLuint framebuffer = 0;  // 0 unless cameras draw into the texture
    };

    TextureEntry& Entry(const TextureRef& texture);
    void Upload(const Mesh& mesh, MeshBuffers& buffers);
    // Returns a buffer with the contents of the list, new or shared, and leaves it bound.
    template <class T> BufferRef Keep(GLenum target, const std::vector<T>& list);
    static void Upload(const Texture& texture);
    static Mesh Download(const Mesh& mesh, const MeshBuffers& buffers);
    static void Free(const MeshEntry& entry);
    static void Free(const TextureEntry& entry);
    static void Free(const Canvas& canvas);
    template <class Entries, class Condition> static void FreeIf(Entries& entries, Condition&& condition);

    std::unordered_map<const Mesh*, MeshEntry> meshes;
    std::unordered_map<size_t, std::weak_ptr<const Buffer>> kept;  // by a hash of their contents
    std::unordered_map<const Texture*, TextureEntry> textures;
    std::unordered_map<std::string, GLuint> programs;
    std::vector<Canvas> canvases;
    int mostSamples = 8;  // a pixel; 0 once the driver has refused several
    GLuint white = 0, clouds = 0;
    size_t batch = 0;            // triangles since the last fence
    GLsync lastBatch = nullptr;  // signalled when the triangles before it are painted
    GLuint samplers[2][2][2];    // smooth, repeats, anisotropic
    int frame = 0, resetCount = 0;
    bool compiles = false;  // a program was compiled since the last Sweep
    bool software = false;
};

}  // namespace engine
