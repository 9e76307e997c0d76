#pragma once

#include <memory>
#include <vector>

#include "engine/render/BlockedView.h"
#include "engine/render/DrawList.h"
#include "engine/render/Frustum.h"
#include "engine/render/Graphics.h"
#include "engine/render/GraphicsDevice.h"
#include "engine/render/OcclusionDrawer.h"
#include "engine/render/Vertex.h"

namespace engine {

class Renderer;
struct Shot;

// Draws what a camera sees: the sun's shadow map, solid things in few large calls, the sky, then what is blended.
class SceneDrawer {
public:
    struct Settings {
        int quality;
        bool anisotropic, occlusion;
    };

    GraphicsSystem::Cost cost;  // since it was last cleared

    explicit SceneDrawer(GraphicsDevice& device);
    ~SceneDrawer();  // with the context current
    SceneDrawer(const SceneDrawer&) = delete;

    // Into a framebuffer with these measures. With `keepAlpha` the alpha of the picture says what is covered, otherwise
    // what glows.
    // Answers whether anything does.
    bool Draw(const Shot& shot, const GraphicsDevice::Canvas& canvas, bool keepAlpha, const Settings& settings);

private:
    struct View;
    // What the vertex shader knows of one object, in the order of its attributes.
    struct Instance {
        float rows[3][4];
        float tint[4], glow[4], texturePlace[4], shape[4];
        uint32_t lamps, firstBone;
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
        Fading = 256,  // before the surface behind
    };
    // Everything that two objects must have in common to be drawn in one call.
    struct State {
        unsigned features = 0;
        bool twoSided = false, mirrored = false, onTop = false;
        uint8_t shine = 0;  // of blended things
        int part = 0;
        const GraphicsDevice::MeshBuffers* mesh = nullptr;  // null: triangles of this frame
        const Texture* texture = nullptr;
        auto operator<=>(const State&) const = default;
    };
    struct Item {
        State state;
        const TextureRef* texture = nullptr;
        const std::vector<DrawVertex>* triangles = nullptr;
        const GraphicsDevice::MeshBuffers* shadowMesh[2] = {};  // coarser than that of the state
        int sortingOrder = 0;
        int band = 0;        // of distance
        float distance = 0;  // from the viewer to the middle of the renderer
        float size = 0;      // half its diagonal
        bool seen = false;
        bool casts[2] = {};  // into the near and the far part of the shadow map
        Instance instance;
    };
    struct Call {
        State state;
        const TextureRef* texture;
        int firstInstance, instances;
        int firstVertex, vertices;
    };
    // How a renderer, or a part of it, matters for the picture.
    struct Collected {
        const Renderer* renderer;
        float distance = 0, nearest = 0, size = 0;
        bool seen = false, casts[2] = {};
        uint32_t lamps = 0;

        bool Matters() const { return seen || casts[0] || casts[1]; }
    };

    void SetView(float reach, float aspect);
    void SetLight(const Frustum& frustum);
    void Submerge(Color color);
    void SetShadows(float reach, float aspect);
    // The box round what the picture shows between two distances, a little short where it bulges between the rays.
    Bounds SeenBetween(float near, float far, const Matrix4& fromWorld) const;
    Collected Judge(const Renderer& renderer, const Bounds& bounds, const Frustum& frustum) const;
    // Whether it is seen, or hidden by houses.
    bool Sees(const Frustum& frustum, const Bounds& bounds) const;
    // The same for its shadow.
    bool SeesShadow(const Frustum& frustum, const Bounds& bounds) const;
    void Collect(const Frustum& frustum, float pixelsPerMetre);
    void AddItem(Item item, const Collected& from, const MaterialRef& material, float fadesWithin = 0);
    void PlanShadows(int part);
    void PlanSolid();
    void PlanBlended();
    void AddCall(const Item& item, const State& state, size_t firstOfPlan);
    void Upload();
    void DrawShadows(size_t endOfNear, size_t endOfFar);
    GLuint GetProgram(unsigned features, bool ofShadow);
    void Run(size_t from, size_t to, int shadowPart = -1);

    GraphicsDevice& device;
    OcclusionDrawer occlusion;
    GLuint viewBuffer, instanceBuffer, boneBuffer, triangleBuffer, boneTexture, triangleArray, emptyArray;
    GLuint programs[2][512] = {};  // for the picture and for the shadow map, by features
    int programsStart = 0;         // of the device, when they were made
    GLuint shadowTexture = 0, shadowFramebuffer = 0;
    int shadowSize = 0;

    // Of the shot that is being drawn.
    const Shot* shot = nullptr;
    Settings settings{};
    bool keepAlpha = false;
    bool hasShadows = false, glows = false;
    bool knowsDepth = false;  // of the solid things, while the blended ones are drawn
    std::unique_ptr<View> view;
    Rect shadowArea[2];                   // of each part of the map, what is in use: in texels
    std::unique_ptr<Frustum> casters[2];  // what can throw a shadow into each part of the map
    BlockedView blocked;
    std::vector<Collected> collected;
    DrawList list;
    std::vector<Item> items;
    std::vector<const Item*> sorted;
    std::vector<Call> calls;
    std::vector<Instance> instances;
    std::vector<PackedVertex> vertices;
};

}  // namespace engine
