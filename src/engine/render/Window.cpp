#include "engine/render/Window.h"

#include <SDL.h>

#include <stdexcept>

#include "engine/base/Log.h"
#include "engine/render/GraphicsDevice.h"

namespace engine {

struct Window::Native {
    SDL_Window* window = nullptr;
    SDL_GLContext context = nullptr;

    ~Native() {
        if (context) SDL_GL_DeleteContext(context);
        if (window) SDL_DestroyWindow(window);
    }
};

static std::runtime_error CannotDraw(const char* step) {
    return std::runtime_error(std::string("no window: ") + step + ": " + SDL_GetError());
}

Window::Window(const Options& options) {
    // Without a display SDL goes on to the driver that draws into memory. Video and OpenGL stay loaded until the
    // process ends: some drivers lose memory when they are unloaded.
    if (!SDL_WasInit(SDL_INIT_VIDEO)) {
        if (options.offscreen) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
        if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) throw CannotDraw("video");
        if (SDL_GL_LoadLibrary(nullptr) != 0) throw CannotDraw("OpenGL");
        if (SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER) != 0)
            Log::Warning(std::string("no gamepads: ") + SDL_GetError());
    }
    native = std::make_unique<Native>();
    const char* driver = SDL_GetCurrentVideoDriver();
    offscreen = driver && std::string_view(driver) == "offscreen";

    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
    // Samples and depth belong to the textures that the cameras draw into.
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
    Uint32 flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
    if (options.fullscreen) flags |= SDL_WINDOW_FULLSCREEN_DESKTOP;
    // What nobody sees needs no surface of its own: Graphics keeps the picture.
    offscreenWidth = options.width;
    offscreenHeight = options.height;
    native->window = SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                                      offscreen ? 1 : options.width, offscreen ? 1 : options.height, flags);
    if (!native->window) throw CannotDraw("window");
    native->context = SDL_GL_CreateContext(native->window);
    if (!native->context) throw CannotDraw("OpenGL 3.3");
    device = std::make_unique<GraphicsDevice>();
    SetVsync(true);
}

Window::~Window() {
    if (!native->context) return;
    MakeCurrent();
    device.reset();
}

int Window::Width() const {
    if (offscreen) return offscreenWidth;
    int width = 0;
    SDL_GL_GetDrawableSize(native->window, &width, nullptr);
    return width;
}

int Window::Height() const {
    if (offscreen) return offscreenHeight;
    int height = 0;
    SDL_GL_GetDrawableSize(native->window, nullptr, &height);
    return height;
}

void Window::SetSize(int width, int height) {
    offscreenWidth = width;
    offscreenHeight = height;
    if (!offscreen) SDL_SetWindowSize(native->window, width, height);
}

void Window::ForEvents(const std::function<void(const SDL_Event&)>& handle) {
    SDL_Event event;
    while (SDL_PollEvent(&event)) handle(event);
}

void Window::SetVsync(bool on) {
    MakeCurrent();
    SDL_GL_SetSwapInterval(on ? 1 : 0);
}

void Window::MakeCurrent() { SDL_GL_MakeCurrent(native->window, native->context); }

void Window::Swap() { SDL_GL_SwapWindow(native->window); }

}  // namespace engine
