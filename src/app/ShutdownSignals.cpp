#include "app/ShutdownSignals.h"

#include <SDL2/SDL_syswm.h>
#include <SDL2/SDL_video.h>
#include <dlfcn.h>

#include <csignal>

namespace app {

static volatile std::sig_atomic_t mustQuit = 0, displayGone = 0;

void ShutdownSignals::Watch() {
    // Sets handlers rather than ignoring the signals, even where there is nothing to do: programs that the game starts
    // would inherit ignored signals. Signals that were ignored from the start, as by "nohup", stay ignored.
    const auto handle = [](int signal, void (*handler)(int)) {
        struct sigaction action {};
        if (sigaction(signal, nullptr, &action) != 0 || action.sa_handler == SIG_IGN) return;
        action = {};
        action.sa_handler = handler;
        action.sa_flags = SA_RESTART;
        sigaction(signal, &action, nullptr);
    };
    handle(SIGHUP, [](int) { mustQuit = 1; });
    handle(SIGXFSZ, [](int) {});  // the write fails with an error instead
}

static void NoteLoss(Display*, void*) {
    displayGone = 1;
    mustQuit = 1;
}

// Xlib ends the process when its connection breaks, unless both of its handlers are replaced.
void ShutdownSignals::WatchDisplay() {
    SDL_Window* window = SDL_GL_GetCurrentWindow();
    SDL_SysWMinfo info;
    SDL_VERSION(&info.version);
    if (!window || !SDL_GetWindowWMInfo(window, &info) || info.subsystem != SDL_SYSWM_X11) return;
    void* xlib = dlopen("libX11.so.6", RTLD_LAZY | RTLD_NOLOAD);  // SDL has loaded it
    if (!xlib) return;
    using Handler = int (*)(Display*);
    using ExitHandler = void (*)(Display*, void*);
    const auto hear = reinterpret_cast<Handler (*)(Handler)>(dlsym(xlib, "XSetIOErrorHandler"));
    const auto leave = reinterpret_cast<void (*)(Display*, ExitHandler, void*)>(dlsym(xlib, "XSetIOErrorExitHandler"));
    if (!hear || !leave) return;
    hear([](Display*) { return 0; });
    leave(info.info.x11.display, NoteLoss, nullptr);
}

bool ShutdownSignals::MustQuit() { return mustQuit; }
bool ShutdownSignals::IsDisplayGone() { return displayGone; }

}  // namespace app
