#pragma once

#include <memory>
#include <vector>

#include "engine/render/BlockedView.h"
#include "engine/render/DrawList.h"
#include "engine/render/Frustum.h"
#include "engine/render/Graphics.h"
#include "engine/render/GraphicsDevice.h"
#include "engine/render/OcclusionDrawer.h"
#include "engine/render/StreamBuffer.h"
#include "engine/render/Vertex.h"

namespace engine {

class Renderer;
struct Shot;

// Draws what a camera sees: the sun's shadow map, solid things in few large calls, the sky, then blended things.
class SceneDrawer {
public:
    struct Settings {
        int quality;
        bool anisotropic, occlusion;
    };

    GraphicsSystem::Cost cost;  // total since the caller last cleared it

    explicit SceneDrawer(GraphicsDevice& device);
    ~SceneDrawer();  // the OpenGL context must be current
    SceneDrawer(const SceneDrawer&) = delete;

    // Draws into a canvas. With `keepAlpha` the alpha of the picture says what is covered, otherwise what glows.
    // Returns whether anything glows.
    bool Draw(const Shot& shot, const GraphicsDevice::Canvas& canvas, bool keepAlpha, const Settings& settings);

private:
    struct View;
    // Values of one object for the vertex shader, in the order of its attributes.
    struct Instance {
        float rows[3][4];
        float tint[4], glow[4], texturePlace[4], shape[4];
        uint32_t lamps;  // a bit for each lamp that shines on it; in the shadow map its part: 0 near, 1 far
        uint32_t firstBone;
        float steps[2] = {1, 1};  // lengths in which the mesh counts its positions and texture coordinates
    };
    // Variants of the surface shaders.
    enum Feature : unsigned {
        Textured = 1,
        Skinned = 2,
        Unlit = 4,
        Shadowed = 8,
        Lamps = 16,
        Shaped = 32,
        Blended = 64,
        Additive = 128,
        Fading = 256,  // fades before the surface behind
    };
    // Everything that two objects must have in common to be drawn in one call.
    struct State {
        unsigned features = 0;
        bool receivesShadows = false;
        size_t shape = 0;  // of the mesh, see MeshBuffers
        bool twoSided = false, mirrored = false, onTop = false;
        uint8_t shine = 0;               // alpha that blended things write into the picture, from 0 to 255
        int firstPart = 0, endPart = 1;  // of the mesh
        GLuint colors = 0;               // of the mesh; a shadow has none
        const Texture* texture = nullptr;
        auto operator<=>(const State&) const = default;
    };
    struct Item {
        State state;
        unsigned light = 0;  // Shadowed and Lamps, as needed; things that need neither look the same with them
        const GraphicsDevice::MeshBuffers* mesh = nullptr;  // null: triangles of this frame
        const TextureRef* texture = nullptr;
        const std::vector<DrawVertex>* triangles = nullptr;
        int sortingOrder = 0;
        float distance = 0;  // metres from the viewer to the middle of the renderer
        float size = 0;      // half the diagonal of its bounds
        Instance instance{};
    };
    struct Call {
        State state;
        unsigned light;  // Shadowed and Lamps, if one of its things needs them
        const GraphicsDevice::MeshBuffers* mesh;
        const TextureRef* texture;
        int band;  // number of a range of distances, that of its first thing
        int firstInstance, instances;
        int firstVertex, vertices;
    };
    // Tells how a renderer, or one part of its mesh, contributes to the picture.
    struct Collected {
        Renderer* renderer;
        Bounds bounds;
        float size;                       // half the diagonal of the bounds
        float distance = 0, nearest = 0;  // metres to the middle and to the nearest point; only if it is seen
        bool seen = false;
        bool casts[2] = {};  // whether it throws a shadow into the near and the far part of the shadow map
        uint32_t lamps = 0;

        bool Matters() const { return seen || casts[0] || casts[1]; }
    };

    void SetView(float reach, float aspect);
    void SetLight(const Frustum& frustum);
    void Submerge(Color color);
    void SetShadows(float reach, float aspect);
    // Returns a box round what the picture shows between two distances. It is slightly too small, as only some rays are
    // tested.
    Bounds SeenBetween(float near, float far, const Matrix4& fromWorld) const;
    // Finds out what houses hide from the camera.
    void BlockView(const Frustum& frustum);
    Collected Judge(Renderer& renderer, const Bounds& bounds, const Frustum& frustum) const;
    // Clears `entry.casts` if the shadow falls onto nothing that is seen. Judge can't know this, as only all its
    // answers together say how far down the camera sees.
    void DropUnseenShadows(Collected& entry, const Frustum& frustum) const;
    void Collect(const Frustum& frustum, float pixelsPerMetre);
    void AddMesh(const DrawList::MeshItem& mesh, GraphicsDevice::MeshEntry& entry, const Frustum& frustum,
                 float pixelsPerMetre);
    // Adds a thing, or a part of it, to the picture.
    void AddItem(Item item, const Collected& from, const Material& material, float fadesWithin = 0);
    void PlanShadows(int part);
    void PlanSolid();
    void PlanBlended(bool paint);  // `paint`: those with an order below 0, or all others
    void AddCall(const Item& item, size_t firstOfPlan);
    void Upload();
    void DrawShadows(size_t endOfNear, size_t endOfFar);
    GLuint GetProgram(unsigned features, bool ofShadow);
    enum class Pass { Picture, Depth, Shadow };
    void Run(size_t from, size_t to, Pass pass = Pass::Picture);

    GraphicsDevice& device;
    OcclusionDrawer occlusion;
    StreamBuffer triangleBuffer{GL_ARRAY_BUFFER}, boneBuffer{GL_TEXTURE_BUFFER};
    GLuint viewBuffer, boneTexture, triangleArray, emptyArray;
    GLuint programs[2][512] = {};  // [0] for the picture, [1] for the shadow map; by features
    int programsResetCount = 0;    // GraphicsDevice::ResetCount when they were compiled
    GLuint shadowTexture = 0, shadowFramebuffer = 0;
    int shadowSize = 0;

    // The following belong to the shot that is being drawn.
    const Shot* shot = nullptr;
    Settings settings{};
    bool keepAlpha = false;
    bool hasShadows = false, glows = false;
    bool knowsDepth = false;  // whether the depth of the solid things can be read while blended ones are drawn
    std::unique_ptr<View> view;
    Rect shadowArea[2];  // for each part of the shadow map, the rectangle in use, in texels
    // For each part of the shadow map, the space whose things can throw a shadow into it.
    std::unique_ptr<Frustum> casters[2];
    BlockedView blocked{320, 180};  // knows what houses hide
    float lowest = 0;               // height of the lowest thing that is seen, onto which the last shadows fall
    std::vector<Collected> collected;
    DrawList list;
    std::vector<Item> items, shadows[2];  // for the picture and for each part of the shadow map
    std::vector<const Item*> sorted;
    std::vector<Call> calls;
    std::vector<Instance> instances;
    std::vector<PackedVertex> vertices;
};

}  // namespace engine
