#include "engine/render/Window.h"

#include <SDL.h>

#include <algorithm>
#include <cmath>
#include <functional>
#include <stdexcept>
#include <utility>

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

// Without a display SDL chooses the driver that draws into memory. Video and OpenGL stay loaded until the process ends,
// as some drivers lose memory when they are unloaded.
static void StartVideo(bool offscreen) {
    if (SDL_WasInit(SDL_INIT_VIDEO)) return;
    if (offscreen) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    SDL_SetHint(SDL_HINT_IME_INTERNAL_EDITING, "1");  // input methods show the unfinished text themselves
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) throw CannotDraw("video");
    if (SDL_GL_LoadLibrary(nullptr) != 0) throw CannotDraw("OpenGL");
    if (SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER) != 0) Log::Warning(std::string("no gamepads: ") + SDL_GetError());
}

Window::Window(const Options& options) {
    StartVideo(options.offscreen);
    native = std::make_unique<Native>();
    const char* driver = SDL_GetCurrentVideoDriver();
    offscreen = driver && std::string_view(driver) == "offscreen";
    if (offscreen && !options.offscreen && !SDL_getenv("SDL_VIDEODRIVER"))
        throw std::runtime_error("There is no display. --headless plays without one.");

    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
    // The textures that cameras draw into have samples and depth of their own.
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
    Uint32 flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
    int width = options.width, height = options.height;
    if (offscreen) {
        width = height = 1;
    } else if (options.fullscreen) {
        flags |= SDL_WINDOW_FULLSCREEN_DESKTOP;
        pictureWidth = std::exchange(width, Options().width);
        pictureHeight = std::exchange(height, Options().height);
    }
    // An invisible window needs no large surface, as the picture is kept by GraphicsSystem.
    offscreenWidth = options.width;
    offscreenHeight = options.height;
    native->window =
        SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height, flags);
    if (!native->window) throw CannotDraw("window");
    native->context = SDL_GL_CreateContext(native->window);
    // All drivers that are still maintained have this extension, also for cards from before OpenGL 4.3.
    constexpr const char* extension = "GL_ARB_vertex_attrib_binding";
    const bool isNewEnough = native->context && (epoxy_gl_version() >= 43 || epoxy_has_gl_extension(extension));
    if (!isNewEnough)
        throw std::runtime_error(std::string("The graphics card or its driver is too old: Kelvary needs OpenGL 3.3. "
                                             "LIBGL_ALWAYS_SOFTWARE=1 ./play draws without the card, but slowly. (") +
                                 (native->context ? extension : SDL_GetError()) + ")");
    device = std::make_unique<GraphicsDevice>();
    SetVsync(true);
}

Window::~Window() {
    if (!native->context) return;
    MakeCurrent();
    device.reset();
}

Vector2 Window::SurfaceSize() const {
    if (offscreen) return {float(offscreenWidth), float(offscreenHeight)};
    int width = 0, height = 0;
    SDL_GL_GetDrawableSize(native->window, &width, &height);
    return {float(width), float(height)};
}

int Window::Width() const { return pictureWidth > 0 ? pictureWidth : int(SurfaceSize().x); }
int Window::Height() const { return pictureHeight > 0 ? pictureHeight : int(SurfaceSize().y); }

void Window::SetSize(int width, int height) {
    offscreenWidth = width;
    offscreenHeight = height;
    if (offscreen) return;
    pictureWidth = pictureHeight = 0;
    SDL_SetWindowFullscreen(native->window, 0);
    SDL_RestoreWindow(native->window);  // otherwise a window that fills the desktop keeps its size
    SDL_SetWindowSize(native->window, width, height);
}

void Window::FillScreen(int width, int height) {
    if (offscreen) return;
    pictureWidth = width;
    pictureHeight = height;
    SDL_SetWindowFullscreen(native->window, SDL_WINDOW_FULLSCREEN_DESKTOP);
}

Rect Window::PictureArea() const {
    const Vector2 surface = SurfaceSize(), picture{float(Width()), float(Height())};
    if (pictureWidth <= 0 || surface.x < 1 || surface.y < 1) return {0, 0, 1, 1};
    const float scale = std::min(surface.x / picture.x, surface.y / picture.y);
    const Vector2 part{picture.x * scale / surface.x, picture.y * scale / surface.y};
    return {(1 - part.x) / 2, (1 - part.y) / 2, part.x, part.y};
}

std::vector<std::pair<int, int>> Window::ScreenSizes(const Window* window) {
    StartVideo(false);
    std::vector<std::pair<int, int>> sizes;
    const int screen = window ? SDL_GetWindowDisplayIndex(window->native->window) : 0;
    SDL_DisplayMode mode;
    if (SDL_GetDesktopDisplayMode(screen, &mode) != 0) return sizes;
    const std::pair largest(mode.w, mode.h);
    sizes.push_back(largest);
    for (int i = 0; i < SDL_GetNumDisplayModes(screen); ++i)
        if (SDL_GetDisplayMode(screen, i, &mode) == 0) sizes.emplace_back(mode.w, mode.h);
    for (const auto& usual : {std::pair(2560, 1440), {1920, 1080}, {1600, 900}, {1280, 720}, {1024, 576}})
        sizes.push_back(usual);
    constexpr int smallest = 480;  // lines; with fewer, the controls don't fit
    std::erase_if(sizes, [&](auto& size) {
        return size.first > largest.first || size.second > largest.second || size.second < smallest;
    });
    std::ranges::sort(sizes, std::greater());
    sizes.erase(std::ranges::unique(sizes).begin(), sizes.end());
    return sizes;
}

bool Window::IsMinimized() const {
    return !offscreen && SDL_GetWindowFlags(native->window) & (SDL_WINDOW_MINIMIZED | SDL_WINDOW_HIDDEN);
}

void Window::ForEvents(const std::function<void(const SDL_Event&)>& handle) {
    SDL_Event event;
    while (SDL_PollEvent(&event)) {
        // SDL keeps the screen from going dark, which is right only while somebody plays.
        if (event.type == SDL_WINDOWEVENT) {
            if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED) SDL_DisableScreenSaver();
            if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) SDL_EnableScreenSaver();
        }
        handle(event);
    }
}

Vector2 Window::InWindow(Vector2 pixel) const {
    int width, height;
    SDL_GetWindowSize(native->window, &width, &height);
    const Rect area = PictureArea();
    return {(area.x + area.width * pixel.x / float(Width())) * float(width),
            (1 - area.y - area.height * pixel.y / float(Height())) * float(height)};
}

void Window::HoldMouse(bool on, Vector2 pointer) {
    const bool hasFocus = !offscreen && SDL_GetKeyboardFocus() == native->window;
    if (offscreen || on == holdsMouse || (on && !hasFocus)) return;
    holdsMouse = on;
    SDL_SetRelativeMouseMode(on ? SDL_TRUE : SDL_FALSE);
    // The pointer is only moved if no other window has the focus now.
    const Vector2 place = InWindow(pointer);
    if (!on && hasFocus) SDL_WarpMouseInWindow(native->window, int(std::lround(place.x)), int(std::lround(place.y)));
}

void Window::TakeText(bool on, Rect field) {
    if (offscreen) return;
    const bool isNew = field.x != typedIn.x || field.y != typedIn.y || !(field.Size() == typedIn.Size());
    if (on && isNew && field.height > 0) {
        typedIn = field;
        const Vector2 upperLeft = InWindow({field.x, field.y + field.height}),
                      size = InWindow({field.x + field.width, field.y}) - upperLeft;
        const SDL_Rect place{int(upperLeft.x), int(upperLeft.y), int(size.x), int(size.y)};
        SDL_SetTextInputRect(&place);
    }
    if (on == (SDL_IsTextInputActive() == SDL_TRUE)) return;
    on ? SDL_StartTextInput() : SDL_StopTextInput();
}

void Window::SetVsync(bool on) {
    MakeCurrent();
    vsync = SDL_GL_SetSwapInterval(on ? 1 : 0) == 0 && on;
}

void Window::MakeCurrent() { SDL_GL_MakeCurrent(native->window, native->context); }

void Window::Swap() {
    // Some desktops show a covered window once a second. To wait for that would nearly stop the game, for friends too.
    const bool hasFocus = SDL_GetKeyboardFocus() == native->window;
    if (hasFocus != hadFocus) SetVsync(hasFocus);
    hadFocus = hasFocus;
    SDL_GL_SwapWindow(native->window);
}

}  // namespace engine
