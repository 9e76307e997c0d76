#pragma once

#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/Forward.h"
#include "engine/math/Geometry.h"

union SDL_Event;

namespace engine {

class GraphicsDevice;

// The window of the process, with its OpenGL context. On a machine without a display it draws into memory.
class Window {
public:
    struct Options {
        std::string title;
        int width = 1280, height = 720;
        bool fullscreen = false;  // the size is then that of the picture, as for FillScreen
        bool offscreen = false;   // draw into memory even where there is a display
    };
    // Throws std::runtime_error when the machine can't draw.
    explicit Window(const Options& options);
    ~Window();
    Window(const Window&) = delete;

    // Size of the picture in pixels. It changes when the player resizes the window.
    int Width() const;
    int Height() const;
    void SetSize(int width, int height);  // size of the window, which leaves the full screen
    // Covers the whole screen without changing its resolution. A picture of this size is stretched over it as far as
    // its proportions allow. 0 means the resolution of the screen.
    void FillScreen(int width, int height);
    // Returns where the picture lies in the window, in parts of the window from the lower left.
    Rect PictureArea() const;
    Vector2 SurfaceSize() const;  // of the whole window, in pixels
    // Returns the sizes that the player can choose for the window's screen, the largest first: those that the screen
    // offers, and usual sizes that fit it. Without a window it is the first screen.
    static std::vector<std::pair<int, int>> ScreenSizes(const Window* window = nullptr);
    bool IsOffscreen() const { return offscreen; }
    bool IsMinimized() const;

    // Calls `handle` for each event since the last call, in order.
    void ForEvents(const std::function<void(const SDL_Event&)>& handle);

    // Hides the pointer and keeps it in the window, so that the mouse can move on without end. When released, the
    // pointer appears at `pointer`, in pixels of the picture.
    void HoldMouse(bool on, Vector2 pointer);
    // Switches the system's input methods on or off. While on, keys arrive as text, and suggestions are shown at
    // `field`, in pixels of the picture.
    void TakeText(bool on, Rect field);

    // Whether Swap waits for the display, so that no frame is shown in part. It does while the window has the focus, if
    // the driver can.
    bool HasVsync() const { return vsync; }
    // Shows the drawn frame. Called by GraphicsSystem at the end of Draw.
    void Swap();

    // Meshes, textures and shaders of this window's context. Only the renderer uses them, and must call MakeCurrent
    // before.
    GraphicsDevice& Device() { return *device; }
    void MakeCurrent();

private:
    void SetVsync(bool on);
    // Returns where a pixel of the picture lies in the window, from its upper left corner. SDL's units may be larger
    // than pixels.
    Vector2 InWindow(Vector2 pixel) const;

    struct Native;
    std::unique_ptr<Native> native;
    std::unique_ptr<GraphicsDevice> device;
    bool offscreen = false;
    bool vsync = false, hadFocus = true;
    int offscreenWidth, offscreenHeight;
    int pictureWidth = 0, pictureHeight = 0;  // on the full screen; 0: the resolution of the screen
    bool holdsMouse = false;
    Rect typedIn;  // the last field that input methods were told
};

}  // namespace engine
