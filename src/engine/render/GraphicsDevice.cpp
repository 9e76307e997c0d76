/*
 * Keeps what meshes, textures and programs need on the graphics processor, and makes it when it is
 * first asked for. Entries for meshes and textures are found by address, checked for their owner
 * and filled again when the object's version has changed. Meshes get coarser levels, chosen by the
 * detail that may be lost, and lists with equal bytes share a buffer. Canvases and render textures
 * are what is drawn into. Sweep, meant to run once a frame, frees entries whose owners are gone,
 * while Reset also frees much that can be made again. The context must be current for all of this.
 */
#include "engine/render/GraphicsDevice.h"

#include <malloc.h>

#include <algorithm>
#include <bit>
#include <cmath>
#include <stdexcept>
#include <string_view>

#include "engine/base/Log.h"
#include "engine/render/Clouds.h"
#include "engine/render/Shaders.h"
#include "engine/render/Simplify.h"
#include "engine/render/Vertex.h"

namespace engine {

GraphicsDevice::GraphicsDevice() {
    const uint32_t pixel = ~0u;
    glGenTextures(1, &white);
    glBindTexture(GL_TEXTURE_2D, white);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, 1, 1, 0, GL_RGBA, GL_UNSIGNED_BYTE, &pixel);

    constexpr int cloudsWidth = 2048, cloudsHeight = 256;
    glGenTextures(1, &clouds);
    glBindTexture(GL_TEXTURE_2D, clouds);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, cloudsWidth, cloudsHeight, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                 MakeClouds(cloudsWidth, cloudsHeight).data());
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, 0);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);

    const std::string_view renderer = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    Log::Info("Drawn by " + std::string(renderer) + ", " + reinterpret_cast<const char*>(glGetString(GL_VERSION)));
    for (std::string_view name : {"llvmpipe", "softpipe", "SwiftShader", "Software"})
        if (renderer.find(name) != renderer.npos) software = true;

    // The software driver allocates and frees megabytes in every frame. With these settings the process keeps the
    // memory instead of getting it back from the system, cleared, each time.
    if (software) {
        mallopt(M_MMAP_THRESHOLD, 32 << 20);
        mallopt(M_TRIM_THRESHOLD, 512 << 20);
        mallopt(M_TOP_PAD, 64 << 20);
    }

    GLfloat sharpest = 1;
    if (epoxy_has_gl_extension("GL_EXT_texture_filter_anisotropic"))
        glGetFloatv(GL_MAX_TEXTURE_MAX_ANISOTROPY_EXT, &sharpest);
    glGenSamplers(8, &samplers[0][0][0]);
    // The bits of i mean smooth, repeating and anisotropic: 5 is samplers[1][0][1], which is
    // smooth, clamped at the edges and sharp at flat angles. Only 5 and 7 get past the continue
    // below.
    for (int i = 0; i < 8; ++i) {
        const GLuint sampler = samplers[i / 4][i / 2 % 2][i % 2];
        const bool smooth = i / 4;
        const GLint edges = i / 2 % 2 ? GL_REPEAT : GL_CLAMP_TO_EDGE;
        glSamplerParameteri(sampler, GL_TEXTURE_MIN_FILTER, smooth ? GL_LINEAR_MIPMAP_LINEAR : GL_NEAREST);
        glSamplerParameteri(sampler, GL_TEXTURE_MAG_FILTER, smooth ? GL_LINEAR : GL_NEAREST);
        glSamplerParameteri(sampler, GL_TEXTURE_WRAP_S, edges);
        glSamplerParameteri(sampler, GL_TEXTURE_WRAP_T, edges);
        if (!(i % 2 && smooth)) continue;
        if (software)  // nearly as sharp, at a third of the time
            glSamplerParameterf(sampler, GL_TEXTURE_LOD_BIAS, -1);
        else if (sharpest > 1)
            glSamplerParameterf(sampler, GL_TEXTURE_MAX_ANISOTROPY_EXT, std::min(sharpest, 8.0f));
    }
}

GraphicsDevice::~GraphicsDevice() = default;  // destroying the context frees everything in it

// --- Meshes ---

// Returns where the triangles of a part begin and end.
static std::pair<size_t, size_t> PartOf(const Mesh& mesh, size_t part) {
    // partStarts leaves out part 0, which begins at 0. With 12 corners and one start at 6, part 0
    // is 0 to 6 and part 1 is 6 to 12. Both ends are clamped, so a start beyond the list can't
    // give a range outside it.
    const auto& starts = mesh.partStarts;
    const size_t end = std::min<size_t>(part < starts.size() ? starts[part] : SIZE_MAX, mesh.triangles.size());
    return {std::min<size_t>(part == 0 ? 0 : starts[part - 1], end), end};
}

static Bounds PartBounds(const Mesh& mesh, size_t part) {
    const auto [start, end] = PartOf(mesh, part);
    // Begins inside out, so that the first corner sets both. If no valid corner comes, low stays
    // above high and the part gets a default box.
    Vector3 low = Vector3::One * INFINITY, high = -low;
    for (size_t i = start; i < end; ++i) {
        if (mesh.triangles[i] >= mesh.vertices.size()) continue;
        low = Vector3::Min(low, mesh.vertices[mesh.triangles[i]]);
        high = Vector3::Max(high, mesh.vertices[mesh.triangles[i]]);
    }
    return low.x <= high.x ? Bounds::FromMinMax(low, high) : Bounds();
}

void GraphicsDevice::Free(const MeshEntry& entry) {
    // Deletes only the arrays, as the buffers may be shared with other meshes and are held by
    // BufferRef. Levels that were never made have array 0, which OpenGL ignores.
    for (const MeshBuffers& level : entry.levels) glDeleteVertexArrays(1, &level.array);
}

// Gives lists with the same bytes one buffer between them. The references in kept are weak, so
// they don't keep a buffer alive that no mesh uses. Known or new, the buffer is left bound to the
// target, which the attribute descriptions in Upload rely on.
template <class T> GraphicsDevice::BufferRef GraphicsDevice::Keep(GLenum target, const std::vector<T>& list) {
    const size_t size = list.size() * sizeof(T);
    std::weak_ptr<const Buffer>& known =
        kept[std::hash<std::string_view>()({reinterpret_cast<const char*>(list.data()), size})];
    if (BufferRef same = known.lock()) {
        glBindBuffer(target, same->id);
        return same;
    }
    const auto buffer = std::make_shared<const Buffer>();
    known = buffer;
    glBindBuffer(target, buffer->id);
    glBufferData(target, GLsizeiptr(size), list.data(), GL_STATIC_DRAW);
    return buffer;
}

void GraphicsDevice::Upload(const Mesh& mesh, MeshBuffers& buffers) {
    const size_t count = mesh.vertices.size();
    if (!buffers.array) glGenVertexArrays(1, &buffers.array);
    // Bound before the rest, as the attribute descriptions and the index buffer are recorded in
    // it. When a mesh has changed, the same array is filled again.
    glBindVertexArray(buffers.array);
    InstanceAttributes::Describe();

    // Lists may be shorter than the vertices: a missing normal points up, a missing uv is zero and
    // a missing colour is the default one.
    auto get = [](const auto& list, size_t i, auto missing) { return i < list.size() ? list[i] : missing; };
    float farthest = 0, farthestPattern = 0;
    for (Vector3 v : mesh.vertices) farthest = std::max({farthest, std::abs(v.x), std::abs(v.y), std::abs(v.z)});
    for (Vector2 v : mesh.uv) farthestPattern = std::max({farthestPattern, std::abs(v.x), std::abs(v.y)});
    // The small form stores positions and uv as whole multiples of a step, chosen for the farthest
    // one. Meshes beyond its reach use the other form, where the steps are 1.
    buffers.small = farthest < SmallVertex::reach && farthestPattern < SmallVertex::reach / 2;
    buffers.step = buffers.small ? SmallVertex::StepFor(farthest) : 1;
    buffers.patternStep = buffers.small ? SmallVertex::StepFor(farthestPattern) : 1;
    auto normal = [&](size_t i) { return get(mesh.normals, i, Vector3::Up); };
    auto uv = [&](size_t i) { return get(mesh.uv, i, Vector2()); };
    auto color = [&](size_t i) { return get(mesh.colors, i, ByteColor()); };
    if (buffers.small) {
        std::vector<SmallVertex> vertices(count);
        std::vector<ByteColor> colors(count);
        auto steps = [&](float length) { return SmallVertex::Steps(length, buffers.step); };
        auto patternSteps = [&](float length) { return SmallVertex::Steps(length, buffers.patternStep); };
        for (size_t i = 0; i < count; ++i) {
            const Vector3 at = mesh.vertices[i];
            vertices[i] = {{steps(at.x), steps(at.y), steps(at.z)},
                           PackNormal(normal(i)),
                           {patternSteps(uv(i).x), patternSteps(uv(i).y)}};
            colors[i] = color(i);
        }
        buffers.vertices = Keep(GL_ARRAY_BUFFER, vertices);
        SmallVertex::Describe();
        // In this form colours have their own buffer, so that meshes which differ only in colour
        // share the other lists through Keep.
        buffers.colors = Keep(GL_ARRAY_BUFFER, colors);
        SmallVertex::DescribeColors();
    } else {
        std::vector<PackedVertex> vertices(count);
        for (size_t i = 0; i < count; ++i) vertices[i] = {mesh.vertices[i], normal(i), uv(i), color(i)};
        buffers.vertices = Keep(GL_ARRAY_BUFFER, vertices);
        PackedVertex::Describe();
    }

    if (mesh.weights.size() >= count && count > 0) {
        struct Skin {
            uint8_t bones[4], weights[4];
        };
        std::vector<Skin> skin(count);
        for (size_t i = 0; i < count; ++i) {
            for (int k = 0; k < 4; ++k) {
                skin[i].bones[k] = uint8_t(std::clamp(mesh.weights[i].bone[k], 0, 255));
                // A weight of 0.5 becomes 128, which the shader reads as 128 / 255, about 0.502.
                skin[i].weights[k] = uint8_t(std::lround(std::clamp(mesh.weights[i].weight[k], 0.0f, 1.0f) * 255));
            }
        }
        buffers.skin = Keep(GL_ARRAY_BUFFER, skin);
        glEnableVertexAttribArray(4);
        glVertexAttribIPointer(4, 4, GL_UNSIGNED_BYTE, sizeof(Skin), nullptr);
        glEnableVertexAttribArray(5);
        glVertexAttribPointer(5, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Skin), reinterpret_cast<void*>(4));
    }

    // An index beyond the vertices would make the driver read foreign memory. It is replaced by 0.
    const std::vector<uint32_t>& triangles = mesh.triangles;
    auto vertex = [&](size_t i) { return triangles[i] < count ? triangles[i] : 0; };
    // 65536 vertices have numbers up to 65535, which just fit 16 bits.
    const size_t size = count <= 65536 ? 2 : 4;
    if (size == 2) {
        std::vector<uint16_t> small(triangles.size());
        for (size_t i = 0; i < triangles.size(); ++i) small[i] = uint16_t(vertex(i));
        buffers.indices = Keep(GL_ELEMENT_ARRAY_BUFFER, small);
    } else {
        std::vector<uint32_t> large(triangles.size());
        for (size_t i = 0; i < triangles.size(); ++i) large[i] = vertex(i);
        buffers.indices = Keep(GL_ELEMENT_ARRAY_BUFFER, large);
    }
    buffers.indexType = size == 2 ? GL_UNSIGNED_SHORT : GL_UNSIGNED_INT;
    // Sums up all but the separate colours in one number: levels with the same vertices, skin,
    // indices, steps and parts get the same shape. The order of the calls matters, and the lowest
    // bit is set each time, so the result is never 0.
    buffers.shape = 1;
    const auto tell = [&](size_t value) { buffers.shape = (buffers.shape ^ value) * 0x9E3779B97F4A7C15u | 1; };
    for (const BufferRef& list : {buffers.vertices, buffers.skin, buffers.indices}) tell(list ? list->id : 0);
    for (const float step : {buffers.step, buffers.patternStep}) tell(std::bit_cast<uint32_t>(step));
    buffers.parts.clear();
    // There is one part more than there are starts. Offsets are in bytes, and counts are cut to
    // whole triangles: 8 corners count as 6.
    for (size_t part = 0; part <= mesh.partStarts.size(); ++part) {
        const auto [start, end] = PartOf(mesh, part);
        buffers.parts.push_back({start * size, GLsizei((end - start) / 3 * 3)});
        tell(end);
    }
    buffers.bounds = mesh.GetBounds();
}

// If neither comes before the other, both share a control block. The weak pointer keeps that block
// in memory, so a new object at an old address can't be mistaken for the old one. An owner that
// was never set matches no real object.
template <class T, class U> static bool Owns(const std::weak_ptr<const T>& owner, const std::shared_ptr<U>& object) {
    return !owner.owner_before(object) && !object.owner_before(owner);
}

GraphicsDevice::MeshEntry& GraphicsDevice::Find(const MeshRef& mesh) {
    MeshEntry& entry = meshes[mesh.get()];
    if (!Owns(entry.owner, mesh)) {  // new, or another mesh was at this address before
        Free(entry);
        entry = {};
        entry.owner = mesh;
    }
    if (entry.version != mesh->Version()) {
        entry.version = mesh->Version();
        entry.size = mesh->GetBounds().Size().Length();
        entry.corners = mesh->triangles.size();
        entry.parts.clear();
        for (size_t part = 0; part <= mesh->partStarts.size(); ++part) entry.parts.push_back(PartBounds(*mesh, part));
    }
    return entry;
}

const GraphicsDevice::MeshBuffers& GraphicsDevice::Get(const MeshRef& mesh, MeshEntry& entry, float detail) {
    // Details that each level leaves out, as a share of the mesh's size. Each level is made when it is first needed.
    constexpr int levelCount = MeshEntry::levelCount;
    static constexpr float leftOut[levelCount] = {0,         1 / 640.0f, 1 / 320.0f, 1 / 160.0f, 1 / 80.0f,
                                                  1 / 33.0f, 1 / 20.0f,  1 / 13.0f,  1 / 8.0f,   1 / 5.0f};
    static constexpr size_t worthwhile = 60 * 3;
    // Takes the coarsest level that leaves out less than detail. For a mesh of size 10 and a
    // detail of 0.04, level 1 leaves out 0.016 and level 2 0.031, but level 3 would leave out
    // 0.063, so level 2 is chosen. Meshes under 60 triangles stay at level 0.
    int level = 0;
    if (entry.corners >= worthwhile)
        while (level + 1 < levelCount && leftOut[level + 1] * entry.size < detail) ++level;
    MeshBuffers& buffers = entry.levels[level];
    if (buffers.version == mesh->Version()) return buffers.finer ? *buffers.finer : buffers;
    buffers.version = mesh->Version();
    buffers.finer = nullptr;
    if (level == 0) {
        Upload(*mesh, buffers);
        return buffers;
    }
    // A level that saves few triangles is not worth its memory: the next finer one that exists is drawn instead.
    constexpr float worthKeeping = 0.7f;
    // Goes down to the nearest level that has buffers of its own for this version. Level 0 ends
    // the search even if it isn't uploaded yet, which is why its corners are taken from the entry.
    MeshBuffers* finer = &buffers - 1;
    while (finer > entry.levels && (finer->version != mesh->Version() || finer->finer)) --finer;
    const size_t most = size_t(float(finer == entry.levels ? entry.corners : finer->Corners()) * worthKeeping);
    // A mesh that was handed over has no lists left to simplify, so they are read back from level
    // 0, which TakeOver has filled.
    const float size = entry.size * leftOut[level];
    const auto coarse =
        mesh->IsHandedOver() ? Simplified(Download(*mesh, entry.levels[0]), size, most) : Simplified(*mesh, size, most);
    if (!coarse) {
        // Level 0 may still be missing here, so it is fetched through Get. The loop marks this
        // level and those between as done and points them to the one drawn, so that nothing is
        // simplified in vain again until the mesh changes.
        const MeshBuffers& drawn = finer == entry.levels ? Get(mesh, entry) : *finer;
        // The levels between the two would save even fewer triangles.
        while (++finer <= &buffers) {
            finer->version = mesh->Version();
            finer->finer = &drawn;
        }
        return drawn;
    }
    Upload(*coarse, buffers);
    return buffers;
}

size_t GraphicsDevice::MeshBuffers::Corners() const {
    size_t sum = 0;
    for (const Part& part : parts) sum += size_t(part.count);
    return sum;
}

// The parts follow one another in the index buffer, so neighbours can be drawn with one call. The
// part at first must exist, even if the range is empty.
GraphicsDevice::MeshBuffers::Part GraphicsDevice::MeshBuffers::Parts(int first, int end) const {
    Part sum{parts[first].offset, 0};
    for (int part = first; part < end; ++part) sum.count += parts[part].count;
    return sum;
}

void GraphicsDevice::TakeOver(const MeshRef& mesh) {
    if (mesh->IsHandedOver()) return;
    // The upload has to come first, as its buffers are the only copy once the lists are handed
    // over.
    Get(mesh, Find(mesh));
    // To read the mesh back for its coarser levels, the game would wait until a graphics card has drawn everything.
    if (software) mesh->HandOver();
}

// Returns a mesh that was handed over, as it was except for what packing has lost.
Mesh GraphicsDevice::Download(const Mesh& mesh, const MeshBuffers& buffers) {
    auto read = [](GLenum target, const BufferRef& buffer, auto& list) {
        GLint size = 0;
        glBindBuffer(target, buffer->id);
        glGetBufferParameteriv(target, GL_BUFFER_SIZE, &size);
        list.resize(size_t(size) / sizeof list[0]);
        glGetBufferSubData(target, 0, size, list.data());
    };
    // Binding an index buffer changes the bound vertex array. With the mesh's own array bound,
    // that only puts back the buffer it already had.
    glBindVertexArray(buffers.array);
    Mesh result;
    auto add = [&](Vector3 position, uint32_t normal, Vector2 uv, ByteColor color) {
        result.vertices.push_back(position);
        result.normals.push_back(UnpackNormal(normal));
        result.uv.push_back(uv);
        result.colors.push_back(color);
    };
    // Undoes the steps of Upload: a stored 50 with a step of 0.01 is 0.5 again. Positions and uv
    // come back rounded to whole steps.
    if (buffers.small) {
        std::vector<SmallVertex> vertices;
        std::vector<ByteColor> colors;
        read(GL_ARRAY_BUFFER, buffers.vertices, vertices);
        read(GL_ARRAY_BUFFER, buffers.colors, colors);
        for (size_t i = 0; i < vertices.size(); ++i) {
            const SmallVertex& v = vertices[i];
            add(Vector3(v.position[0], v.position[1], v.position[2]) * buffers.step, v.normal,
                Vector2(v.uv[0], v.uv[1]) * buffers.patternStep, colors[i]);
        }
    } else {
        std::vector<PackedVertex> vertices;
        read(GL_ARRAY_BUFFER, buffers.vertices, vertices);
        for (const PackedVertex& v : vertices) add(v.position, v.normal, v.uv, v.color);
    }
    if (buffers.indexType == GL_UNSIGNED_SHORT) {
        std::vector<uint16_t> small;
        read(GL_ELEMENT_ARRAY_BUFFER, buffers.indices, small);
        result.triangles.assign(small.begin(), small.end());
    } else {
        read(GL_ELEMENT_ARRAY_BUFFER, buffers.indices, result.triangles);
    }
    result.partStarts = mesh.partStarts;
    return result;
}

// --- Textures ---

void GraphicsDevice::Free(const Canvas& canvas) {
    glDeleteFramebuffers(1, &canvas.framebuffer);
    const GLuint parts[] = {canvas.color, canvas.depth};
    if (canvas.samples > 0)
        glDeleteRenderbuffers(2, parts);
    else
        glDeleteTextures(2, parts);
}

// OpenGL ignores names that are 0, so an entry that was never filled, or has no framebuffer, can
// be freed as well.
void GraphicsDevice::Free(const TextureEntry& entry) {
    glDeleteTextures(1, &entry.texture);
    glDeleteFramebuffers(1, &entry.framebuffer);
}

GraphicsDevice::TextureEntry& GraphicsDevice::Entry(const TextureRef& texture) {
    TextureEntry& entry = textures[texture.get()];
    if (!Owns(entry.owner, texture)) {
        Free(entry);
        entry = {};
        entry.owner = texture;
    }
    if (!entry.texture) glGenTextures(1, &entry.texture);
    return entry;
}

// Uploads into the bound texture, in the smallest format that keeps all colours.
void GraphicsDevice::Upload(const Texture& texture) {
    const auto [form, bytes] = texture.Pack();
    const GLsizei width = texture.Width(), height = texture.Height();
    if (form == Texture::Form::Colors) {
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, bytes);
    } else {
        // The rows have one byte a pixel and no padding. With the usual alignment of 4, a row of 5
        // pixels would be read as 8 bytes. The usual value is put back for later uploads.
        glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
        glTexImage2D(GL_TEXTURE_2D, 0, GL_R8, width, height, 0, GL_RED, GL_UNSIGNED_BYTE, bytes);
        glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
    }
    // A single stored channel is read either as grey with full alpha, or as white with that alpha.
    // This is set on each upload, because a new version of a texture may come in another form.
    static constexpr GLint channels[][4] = {{GL_RED, GL_GREEN, GL_BLUE, GL_ALPHA},  // in the order of Texture::Form
                                            {GL_RED, GL_RED, GL_RED, GL_ONE},
                                            {GL_ONE, GL_ONE, GL_ONE, GL_RED}};
    glTexParameteriv(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_RGBA, channels[int(form)]);
}

void GraphicsDevice::Bind(Unit unit, const TextureRef& texture, bool anisotropic) {
    glActiveTexture(GL_TEXTURE0 + unit);
    if (!texture || texture->Width() == 0 || texture->Height() == 0) {
        glBindTexture(GL_TEXTURE_2D, white);
        glBindSampler(unit, samplers[0][0][0]);
        return;
    }
    TextureEntry& entry = Entry(texture);
    glBindTexture(GL_TEXTURE_2D, entry.texture);
    // What was drawn into must not be overwritten from the game's memory, and it has no smaller
    // levels that would make the sharp sampler worthwhile.
    const bool drawnInto = entry.framebuffer != 0;
    if (!drawnInto && entry.version != texture->Version()) {
        Upload(*texture);
        if (texture->smooth) glGenerateMipmap(GL_TEXTURE_2D);
        entry.version = texture->Version();
    }
    glBindSampler(unit, samplers[texture->smooth][texture->repeats][anisotropic && !drawnInto]);
}

void GraphicsDevice::BindPicture(Unit unit, GLuint texture, bool smooth) {
    glActiveTexture(GL_TEXTURE0 + unit);
    glBindTexture(GL_TEXTURE_2D, texture);
    glBindSampler(unit, samplers[smooth][0][0]);
}

GraphicsDevice::Target GraphicsDevice::GetTarget(const RenderTextureRef& texture) {
    TextureEntry& entry = Entry(texture);
    // Made at the first request; from then on Bind uploads nothing to this texture. Only a new
    // framebuffer is left bound, so callers have to bind the result themselves.
    if (!entry.framebuffer) {
        glActiveTexture(GL_TEXTURE0);
        glBindTexture(GL_TEXTURE_2D, entry.texture);
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, texture->Width(), texture->Height(), 0, GL_RGBA, GL_UNSIGNED_BYTE,
                     nullptr);
        // There are no smaller levels, and without this limit the smooth samplers would find the
        // texture incomplete.
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, 0);
        glGenFramebuffers(1, &entry.framebuffer);
        glBindFramebuffer(GL_FRAMEBUFFER, entry.framebuffer);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, entry.texture, 0);
    }
    return {entry.framebuffer, entry.texture};
}

GLuint GraphicsDevice::FindTarget(const RenderTexture& texture) const {
    const auto found = textures.find(&texture);
    // The entry at this address may still be that of a dead texture which Sweep hasn't reached,
    // hence the look at the owner.
    return found == textures.end() || found->second.owner.expired() ? 0 : found->second.framebuffer;
}

const GraphicsDevice::Canvas& GraphicsDevice::GetCanvas(int width, int height, int samples) {
    samples = std::min(samples, mostSamples);
    for (Canvas& canvas : canvases) {
        if (canvas.width != width || canvas.height != height || canvas.samples != samples) continue;
        canvas.lastUse = frame;
        return canvas;
    }
    // Resizing a window would otherwise leave a canvas of each size behind.
    if (canvases.size() >= 6) {
        // The canvas made longest ago goes, whatever its last use, so references from earlier
        // calls may end here.
        Free(canvases.front());
        canvases.erase(canvases.begin());
    }
    Canvas canvas{0, 0, 0, width, height, samples, frame};
    glGenFramebuffers(1, &canvas.framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, canvas.framebuffer);
    auto attach = [&](GLuint& buffer, GLenum format, GLenum place) {
        // Without extra samples the canvas is made of textures, as the Finisher reads its colour
        // directly. Shaders can't read renderbuffers, so those are copied into a texture first.
        if (samples == 0) {
            glGenTextures(1, &buffer);
            glActiveTexture(GL_TEXTURE0);
            glBindTexture(GL_TEXTURE_2D, buffer);
            const bool depth = place == GL_DEPTH_ATTACHMENT;
            glTexImage2D(GL_TEXTURE_2D, 0, format, width, height, 0, depth ? GL_DEPTH_COMPONENT : GL_RGBA,
                         depth ? GL_UNSIGNED_INT : GL_UNSIGNED_BYTE, nullptr);
            glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, 0);
            glFramebufferTexture2D(GL_FRAMEBUFFER, place, GL_TEXTURE_2D, buffer, 0);
            return;
        }
        glGenRenderbuffers(1, &buffer);
        glBindRenderbuffer(GL_RENDERBUFFER, buffer);
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, format, width, height);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, place, GL_RENDERBUFFER, buffer);
    };
    attach(canvas.color, GL_RGBA8, GL_COLOR_ATTACHMENT0);
    attach(canvas.depth, GL_DEPTH_COMPONENT24, GL_DEPTH_ATTACHMENT);
    if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE) {
        Free(canvas);
        if (samples == 0) throw std::runtime_error("the graphics driver refuses a picture of this size");
        mostSamples = 0;  // the driver can't, or its memory is full
        // Goes only one step deep, as a canvas without samples that fails throws instead. From now
        // on no canvas gets several samples.
        return GetCanvas(width, height, 0);
    }
    return canvases.emplace_back(canvas);
}

// --- Programs ---

static GLuint Compile(GLenum kind, const char* source, const std::string& defines) {
    // The version has to be the first line, and the defines must come before the code that tests
    // them. Errors aren't looked at here; GetProgram finds them when linking.
    const std::string start =
        "#version 330 core\n" + defines + (kind == GL_FRAGMENT_SHADER ? "#define FRAGMENT\n" : "");
    const char* parts[] = {start.c_str(), shaders::common, source};
    const GLuint shader = glCreateShader(kind);
    glShaderSource(shader, 3, parts, nullptr);
    glCompileShader(shader);
    return shader;
}

GLuint GraphicsDevice::GetProgram(const char* vertex, const char* fragment, const std::string& defines) {
    // The key is made of the defines and the address of the fragment source, without the vertex
    // source. So a fragment source must stay at one address and go with one vertex source. A
    // program that failed is kept too and not compiled again.
    const auto [entry, isNew] = programs.try_emplace(defines + std::to_string(uintptr_t(fragment)));
    GLuint& program = entry->second;
    if (!isNew) return program;
    compiles = true;
    // The driver keeps large, half empty blocks for each program. In memory that was given back to the system first,
    // they take up only as much as is written to them.
    if (software) malloc_trim(0);
    const GLuint shaders[] = {Compile(GL_VERTEX_SHADER, vertex, defines),
                              Compile(GL_FRAGMENT_SHADER, fragment, defines)};
    program = glCreateProgram();
    for (GLuint shader : shaders) glAttachShader(program, shader);
    glLinkProgram(program);
    GLint good = 0;
    glGetProgramiv(program, GL_LINK_STATUS, &good);
    if (!good) {
        // Logged once; everything drawn with this program stays invisible.
        char messages[3][1000] = {};
        for (int i = 0; i < 2; ++i) glGetShaderInfoLog(shaders[i], 1000, nullptr, messages[i]);
        glGetProgramInfoLog(program, 1000, nullptr, messages[2]);
        Log::Error(std::string("the graphics driver refuses a shader: ") + defines + messages[0] + messages[1] +
                   messages[2]);
    }
    for (GLuint shader : shaders) {
        // The linked program no longer needs its shaders. While attached, they would be freed only
        // together with it.
        glDetachShader(program, shader);
        glDeleteShader(shader);
    }
    glUseProgram(program);
    const std::pair<const char*, Unit> samplers[] = {
        {"mainTexture", MainTexture}, {"shadowMap", ShadowMap}, {"boneMatrices", BoneMatrices}, {"halo", Halo},
        {"clouds", Clouds},           {"depth", Depth}};
    // Needs the program in use, which is why it is bound above. Names that the program lacks give
    // location -1, which OpenGL ignores.
    for (auto [name, unit] : samplers) glUniform1i(glGetUniformLocation(program, name), unit);
    const GLuint view = glGetUniformBlockIndex(program, "View");
    if (view != GL_INVALID_INDEX) glUniformBlockBinding(program, view, 0);
    return program;
}

// Keeps a software driver from falling far behind. Once 20000 triangles have come together, it
// waits, for a second at most, until the batch before this one is drawn. Draws of 15000 and 6000
// triangles end a batch; with a graphics card there is no waiting here.
void GraphicsDevice::Pace(size_t triangles) {
    constexpr size_t most = 20000;
    batch += triangles;
    if (!software || batch < most) return;
    batch = 0;
    if (lastBatch) {
        glClientWaitSync(lastBatch, GL_SYNC_FLUSH_COMMANDS_BIT, GLuint64(1e9));
        glDeleteSync(lastBatch);
    }
    lastBatch = glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0);
    glFlush();
}

template <class Entries, class Condition> void GraphicsDevice::FreeIf(Entries& entries, Condition&& condition) {
    std::erase_if(entries, [&](auto& entry) {
        if (!condition(entry.second)) return false;
        Free(entry.second);
        return true;
    });
}

void GraphicsDevice::Reset() {
    // Meshes that were handed over stay, because their buffers are the only copy. The same goes
    // for textures that were drawn into, as their picture can't be uploaded again.
    FreeIf(meshes, [](const MeshEntry& entry) {
        const std::shared_ptr<const Mesh> mesh = entry.owner.lock();
        return !mesh || !mesh->IsHandedOver();
    });
    FreeIf(textures, [](const TextureEntry& entry) { return entry.owner.expired() || !entry.framebuffer; });
    // Comes after the meshes, since freeing them lets go of the buffers they used.
    std::erase_if(kept, [](auto& entry) { return entry.second.expired(); });
    for (const Canvas& canvas : canvases) Free(canvas);
    canvases.clear();
    if (!software) return;  // compiling a program again would take longer than it is worth
    for (const auto& [source, program] : programs) glDeleteProgram(program);
    programs.clear();
    // Counts only when programs were deleted, so whoever remembers a program can tell that its
    // number is void.
    ++resetCount;
}

void GraphicsDevice::Sweep() {
    if (++frame % 60 != 0) return;
    const size_t before = meshes.size() + textures.size();
    FreeIf(meshes, [](const MeshEntry& entry) { return entry.owner.expired(); });
    FreeIf(textures, [](const TextureEntry& entry) { return entry.owner.expired(); });
    std::erase_if(kept, [](auto& entry) { return entry.second.expired(); });
    // Canvases of other sizes, such as those of portraits, are needed for a moment only.
    std::erase_if(canvases, [this](const Canvas& canvas) {
        // This runs every 60th frame. A canvas last used in frame 70 stays at 180, 110 frames
        // later, and goes at 240.
        const bool isOld = frame - canvas.lastUse > 120;
        if (isOld) Free(canvas);
        return isOld;
    });

    if (software && compiles && (epoxy_gl_version() >= 41 || epoxy_has_gl_extension("GL_ARB_ES2_compatibility")))
        glReleaseShaderCompiler();  // the driver starts the compiler again when it is needed
    // Many meshes and textures are gone when a scene has ended.
    const bool leavesMuch = before - meshes.size() - textures.size() > 50;
    // Gives freed memory back to the system, but only after compiling or when more than 50 meshes
    // and textures went at once.
    if (software && (compiles || leavesMuch)) malloc_trim(0);
    compiles = false;
}

}  // namespace engine
