#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/World.h"
#include "engine/render/Camera.h"
#include "engine/render/Mesh.h"
#include "engine/render/Painter.h"
#include "engine/render/Shot.h"
#include "engine/render/Texture.h"

namespace engine {

class Finisher;
class PaintDrawer;
class SceneDrawer;
class Window;

// Effects on the finished picture of a camera that clears to the sky.
struct PostEffects {
    bool bloom = true;
    bool ambientOcclusion = true;
    bool chromaticAberration = false;
    bool motionBlur = false;
};

// Draws the world into a window. Without a window nothing is drawn, and everything else works the same.
class GraphicsSystem : public WorldModule {
public:
    GraphicsSystem();
    ~GraphicsSystem() override;

    // From now on each frame is drawn into this window. It must outlive the world, or be detached with null.
    void Attach(Window* newWindow);
    Window* GetWindow() const { return window; }
    Vector2 ScreenSize() const { return painter.size; }

    // 0 (very low) to 5 (ultra): decides about shadows, the number of lamps and how small things may be to be drawn.
    static const std::vector<std::string>& QualityNames();
    int Quality() const { return quality; }
    void SetQuality(int level);  // clamped

    int antialiasing = 4;     // samples a pixel: 0, 2, 4 or 8
    bool anisotropic = true;  // sharp textures on surfaces seen at a flat angle
    bool drawsScreen = true;  // false: only render textures are drawn, which saves time when nobody looks at the screen
    int frameCap = 0;         // most frames a second of the game's loop; 0: as many as the display takes
    PostEffects effects;
    bool IsSeen() const;  // there is a window, drawsScreen is set and the window isn't minimised

    // Moves the lists of a large mesh to the graphics processor, so that the game's memory holds no second copy. Only
    // for meshes that never change and that nothing but drawing reads. Without a window the mesh keeps its lists.
    void TakeOver(const MeshRef& mesh);

    // The work of drawing the last frame, including shadows.
    struct Cost {
        size_t calls = 0, triangles = 0;
    };
    Cost LastCost() const;

    // Returns the last frame as shown, with the canvas on top; null without a window or before the first frame.
    TextureRef Capture() const;
    // Returns a square picture of one object tree, which may be a template: in daylight, filling the picture, on a
    // transparent background. `view` is the direction in which the camera looks. The picture is blank without a window.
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
    Shot ShotOf(const Camera& camera, const std::vector<Shot::Thing>& things) const;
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
