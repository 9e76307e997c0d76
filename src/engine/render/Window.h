#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/Forward.h"

union SDL_Event;

namespace engine {

class GraphicsDevice;

// The window of the process with its OpenGL context. On a machine without a display it draws all the same, into memory.
class Window {
public:
    struct Options {
        std::string title;
        int width = 1280, height = 720;
        bool fullscreen = false;
        bool offscreen = false;  // draw into memory even where there is a display
    };
    // Throws std::runtime_error when the machine cannot draw.
    explicit Window(const Options& options);
    ~Window();
    Window(const Window&) = delete;

    // The picture's size in pixels. It changes when the player resizes the window.
    int Width() const;
    int Height() const;
    void SetSize(int width, int height);
    bool IsOffscreen() const { return offscreen; }

    // Hands over what happened since the last call, in order.
    void ForEvents(const std::function<void(const SDL_Event&)>& handle);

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
};

}  // namespace engine
