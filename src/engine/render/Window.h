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

// The window of the process with its OpenGL context. On a machine without a display it draws all the same, into memory.
class Window {
public:
    struct Options {
        std::string title;
        int width = 1280, height = 720;
        bool fullscreen = false;  // see FillScreen; the size may be 0 then
        bool offscreen = false;   // draw into memory even where there is a display
    };
    // Throws std::runtime_error when the machine cannot draw.
    explicit Window(const Options& options);
    ~Window();
    Window(const Window&) = delete;

    // The picture's size in pixels. It changes when the player resizes the window.
    int Width() const;
    int Height() const;
    void SetSize(int width, int height);  // of the window, which then leaves the full screen
    // Covers the whole screen, which keeps its own mode: a picture of this size is stretched over it as far as its
    // shape allows. 0: as fine as the screen.
    void FillScreen(int width, int height);
    // Where the picture lies in the window, in parts of it from the lower left.
    Rect PictureArea() const;
    Vector2 SurfaceSize() const;  // of the whole window, in pixels
    // What can be chosen for its screen, or for the one where windows open, the largest first: what that offers itself,
    // and usual sizes that fit it.
    static std::vector<std::pair<int, int>> ScreenSizes(const Window* window = nullptr);
    bool IsOffscreen() const { return offscreen; }
    bool IsMinimized() const;

    // Hands over what happened since the last call, in order.
    void ForEvents(const std::function<void(const SDL_Event&)>& handle);

    // Hides the pointer and keeps it in the window, where its motion has no end. Once it is free it is back where it
    // was.
    void HoldMouse(bool on);
    // Lets the system's input methods have the keys, which then arrive as text. What they suggest stands at the field,
    // which is given in pixels of the picture.
    void TakeText(bool on, Rect field);

    // Waits for the display between frames.
    void SetVsync(bool on);
    // Shows what was drawn. Graphics does this at the end of its drawing.
    void Swap();

    // What this window's context holds: meshes, textures, shaders. Only the renderer uses it, and makes the context
    // the current one before.
    GraphicsDevice& Device() { return *device; }
    void MakeCurrent();

private:
    struct Native;
    std::unique_ptr<Native> native;
    std::unique_ptr<GraphicsDevice> device;
    bool offscreen = false;
    int offscreenWidth, offscreenHeight;
    int pictureWidth = 0, pictureHeight = 0;  // on the full screen; 0: as fine as that
    bool holdsMouse = false;
    int mouseX = 0, mouseY = 0;  // where it was taken
    Rect typedIn;                // what input methods were told last
};

}  // namespace engine
