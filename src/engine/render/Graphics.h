#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/World.h"
#include "engine/render/Camera.h"
#include "engine/render/Mesh.h"
#include "engine/render/Painter.h"
#include "engine/render/Texture.h"

namespace engine {

class Finisher;
class PaintDrawer;
class SceneDrawer;
class Window;
struct Shot;

// Effects over the finished picture of a camera that clears to the sky.
struct PostEffects {
    bool bloom = true;
    bool ambientOcclusion = true;
    bool chromaticAberration = false;
    bool motionBlur = false;
};

// Draws a world. Without a window all of it stays data.
class GraphicsSystem : public WorldModule {
public:
    GraphicsSystem();
    ~GraphicsSystem() override;

    // From now on each frame draws into this window. It must outlive the world, or be detached with null.
    void Attach(Window* newWindow);
    Window* GetWindow() const { return window; }
    Vector2 ScreenSize() const { return painter.size; }

    // 0 (very low) to 5 (ultra): shadows, lamps and how far things are drawn.
    static const std::vector<std::string>& QualityNames();
    int Quality() const { return quality; }
    void SetQuality(int level);  // clamped

    int antialiasing = 4;     // samples a pixel: 0, 2, 4 or 8
    bool anisotropic = true;  // sharp textures on surfaces seen at a flat angle
    bool drawsScreen = true;  // off: only render textures are drawn, which saves time when nobody looks
    int frameCap = 0;         // most frames a second of the game's loop; 0: as many as the display takes
    PostEffects effects;
    bool IsSeen() const;  // by anybody: there is a window, it draws, and it isn't minimised

    // For large meshes that stay as they are, and that only drawing reads: without a second copy in the game's memory.
    // Without a window the mesh keeps its lists.
    void TakeOver(const MeshRef& mesh);

    // What the last frame had to draw, shadows and all.
    struct Cost {
        size_t calls = 0, triangles = 0;
    };
    Cost LastCost() const;

    // The last frame as shown, with all that was painted over it; null without a window or before the first frame.
    TextureRef Capture() const;
    // A square picture of an object tree alone, also of a template: in daylight, filling the picture, on a transparent
    // ground. `view` is the direction from which it is looked at. Blank without a window.
    TextureRef Portrait(const GameObject& object, int size, Quaternion view = Quaternion::Euler(15, 205, 0));

    void ReadInput() override;
    void Draw() override;
    void Tidy() override;

private:
    friend class Camera;
    friend class RenderTexture;
    friend Painter& ScreenPainter();

    TextureRef Read(const RenderTexture& texture) const;

    void MakeDrawers();
    void FreeDrawers();
    void DrawNow(const Camera& camera);
    Shot ShotOf(const Camera& camera) const;
    void Take(const std::vector<Shot>& shots, const RenderTextureRef& target);

    Window* window = nullptr;
    std::unique_ptr<SceneDrawer> sceneDrawer;
    std::unique_ptr<Finisher> finisher;
    std::unique_ptr<PaintDrawer> paintDrawer;
    RenderTextureRef screen;  // the picture for the window
    Painter painter;
    int quality = 3;
};

// The graphics of the current world.
GraphicsSystem& Graphics();

}  // namespace engine
