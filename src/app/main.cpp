#include <SDL2/SDL_events.h>
#include <unistd.h>

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <optional>
#include <thread>

#include "app/InputScript.h"
#include "app/Options.h"
#include "app/ShutdownSignals.h"
#include "boot/FirstPicture.h"
#include "boot/Services.h"
#include "boot/Timer.h"
#include "core/Layers.h"
#include "core/Lower.h"
#include "core/TellOfFiles.h"
#include "core/TellPlayer.h"
#include "engine/audio/Audio.h"
#include "engine/base/Log.h"
#include "engine/base/Pace.h"
#include "engine/base/World.h"
#include "engine/data/CacheFolder.h"
#include "engine/data/Files.h"
#include "engine/data/Resources.h"
#include "engine/input/Input.h"
#include "engine/nav/NavMesh.h"
#include "engine/net/RealtimeClient.h"
#include "engine/platform/Platform.h"
#include "engine/render/Graphics.h"
#include "engine/render/Window.h"
#include "engine/ui/InputField.h"
#include "menu/ScreenSettings.h"
#include "online/session/NetCore.h"
#include "online/session/RoomDoor.h"
#include "room_server/LocalServerSearch.h"
#include "room_server/Settings.h"
#include "services/LocalNotifications.h"

using namespace engine;

namespace {

using RealClock = std::chrono::steady_clock;
constexpr double headlessFrame = 1.0 / 60;

double SecondsSince(RealClock::time_point& last) {
    const auto now = RealClock::now();
    const double seconds = std::chrono::duration<double>(now - last).count();
    last = now;
    return seconds;
}

// Returns for how many seconds the machine has slept since it was started.
double SecondsAsleep() {
    timespec all{}, awake{};
    clock_gettime(CLOCK_BOOTTIME, &all);
    clock_gettime(CLOCK_MONOTONIC, &awake);
    return double(all.tv_sec - awake.tv_sec) + double(all.tv_nsec - awake.tv_nsec) * 1e-9;
}

// Moves the date on by the time that the machine has slept. The game itself has not gone on meanwhile.
void CountSleep(Clock& clock) {
    static double counted = SecondsAsleep();
    const double asleep = SecondsAsleep();
    if (asleep < counted + 1) return;
    clock.SetDate(clock.UtcDate().AddSeconds(asleep - counted));
    if (auto* timer = game::Timer::Instance()) timer->AddSleep(asleep - counted);
    counted = asleep;
}

void SetClocks(World& world, const app::Options& options) {
    if (options.headless) {  // the same input must always give the same game
        world.SetRepeatable(true);
        world.Time().SetDate(options.date.value_or(DateTime::FromParts(2026, 6, 1, 12)));
        return;
    }
    world.Module<Pace>().stopwatch = [start = RealClock::now()] {
        return std::chrono::duration<double>(RealClock::now() - start).count();
    };
    world.Random().SetSeed(uint64_t(std::chrono::system_clock::now().time_since_epoch().count()));
    world.Time().SetDate(DateTime::SystemUtc());
    const std::time_t now = std::time(nullptr);
    std::tm local{};
    localtime_r(&now, &local);
    world.Time().SetUtcOffset(double(local.tm_gmtoff));
    if (options.date) world.Time().SetDate(options.date->AddSeconds(-double(local.tm_gmtoff)));
}

// Limits the loop to a number of frames a second, evenly spaced.
class FramePace {
public:
    void Wait(int framesPerSecond) {
        std::this_thread::sleep_until(next);
        next = std::max(next, RealClock::now() - std::chrono::milliseconds(5)) +
               std::chrono::microseconds(1000000 / framesPerSecond);
    }

private:
    RealClock::time_point next;
};

int MostFramesPerSecond(const app::Options& options, const Window& window) {
    if (options.headless || window.IsMinimized()) return 30;
    const int most = Graphics().frameCap;
    return most > 0 || window.HasVsync() ? most : 60;
}

// Returns whether the game keeps to real time. Without a display it may run faster, but not in a room or on the way
// there.
bool KeepsRealTime(const app::Options& options) {
    return !options.headless || !options.server.empty() || Realtime().State() != ClientState::Disconnected ||
           game::TarnwickOnline::NetCore::IsLookingForServer();
}

void Handle(World& world, const SDL_Event& event) {
    Input().Handle(event);
    if (event.type == SDL_QUIT) world.Quit();
    if (event.type != SDL_WINDOWEVENT) return;
    switch (event.window.event) {
        case SDL_WINDOWEVENT_MINIMIZED: world.SetPaused(true); break;
        case SDL_WINDOWEVENT_RESTORED: world.SetPaused(false); break;
        case SDL_WINDOWEVENT_FOCUS_GAINED:
            Platform().ReloadRemoteSettings();
            world.SetFocused(true);
            break;
        case SDL_WINDOWEVENT_FOCUS_LOST: world.SetFocused(false); break;
        default: break;
    }
}

void OpenFirstScene(const app::Options& options) {
    game::LocalNotifications::Initialize();
    if (options.map.empty()) {
        GetScenes().Load("Loading");
        return;
    }
    game::StartServices();
    if (!options.room.empty()) {
        game::TarnwickOnline::RoomDoor::Open({.Name = options.room,
                                              .Mode = options.mode,
                                              .MapName = options.map,
                                              .WithBots = options.mode == game::GameMode::Shooter5x5});
        return;
    }
    if (!options.headless) {  // loading a map takes about a second
        game::ShowFirstPicture(options.map);
        World::Current().Step(0);
    }
    GetScenes().Load(options.map);
    GetScenes().Load("MainGameplay", SceneMode::Added);
}

Window::Options WindowOptions(const app::Options& options) {
    Window::Options window = options.headless ? Window::Options() : game::ScreenSettings::ForWindow();
    window.title = "Kelvary";
    window.offscreen = options.headless;
    if (options.width > 0) {
        window.width = options.width;
        window.height = options.height;
    }
    return window;
}

void UseKeys() {
    const std::string file = Files::Asset("input/desktop.json").string();
    const auto keys = Files::Read(file);
    if (!keys) throw std::runtime_error(file + " is missing");
    try {
        Input().UseKeysAsFingers(*keys);
    } catch (const std::exception& error) {
        throw std::runtime_error(file + " is damaged: " + error.what());
    }
}

// If the display is gone, even closing the window would fail, so the process ends at once.
struct LeaveWithDisplay {
    ~LeaveWithDisplay() {
        if (app::ShutdownSignals::IsDisplayGone()) std::_Exit(1);
    }
};

// Returns the address of the room server that the player has chosen, in lower case and with its port: the player's key
// for a server is made from it, and another spelling would make him a stranger there.
std::string RoomServer(const app::Options& options) {
    std::string server = game::Lower(options.server.empty() ? Platform().Setting("roomServer") : options.server);
    if (!server.empty() && server.find(':') == server.npos)
        server += ":" + std::to_string(room_server::Settings().port);
    return server;
}

int Run(const app::Options& options) {
    const app::InputScript script = options.input.empty() ? app::InputScript() : app::InputScript::Read(options.input);
    std::optional<Window> shown;  // must outlive the world, which needs its settings
    const LeaveWithDisplay leaving;
    World world;
    World::Scope scope(world);
    Files::SetRoot(options.data);
    Window& window = shown.emplace(WindowOptions(options));
    app::ShutdownSignals::WatchDisplay();
    NavMesh::KeepGroundIn(CacheFolder(Files::Root() / "Cache/Ground"));
    SetClocks(world, options);
    game::SetUpCollisionLayers();
    Graphics().Attach(&window);
    Graphics().drawsScreen = !options.headless;  // without a display only render textures are drawn
    if (!options.headless) Audio().OpenDevice();
    Platform().LoadSettings(options.data);
    Platform().usesSystem = !options.headless;
    Platform().onTrouble = game::TellPlayer;
    room_server::LocalServerSearch::onlyThisMachine = options.headless;
    Realtime().settings.server = RoomServer(options);
    if (!options.deviceId.empty()) Platform().settings["deviceId"] = options.deviceId;
    if (options.touch) Platform().device.kind = DeviceKind::Phone;
    if (!options.touch) UseKeys();

    game::ScreenSettings::Apply();

    OpenFirstScene(options);
    Task<> steps = script.Play();
    FramePace pace;
    auto last = RealClock::now();
    while (!world.HasQuit()) {
        window.ForEvents([&](const SDL_Event& event) { Handle(world, event); });
        if (app::ShutdownSignals::MustQuit()) world.Quit();
        if (app::ShutdownSignals::IsDisplayGone()) Graphics().drawsScreen = false;
        window.HoldMouse(Input().HoldsMouse(), Input().MousePosition());
        window.TakeText(Input().IsTypingLetters(), InputField::PlaceOfTyping());
        Input().SetScreenSize({float(window.Width()), float(window.Height())}, window.PictureArea());
        if (const int most = MostFramesPerSecond(options, window); most > 0 && KeepsRealTime(options)) pace.Wait(most);
        if (!options.headless) CountSleep(world.Time());
        const double real = SecondsSince(last);
        world.Step(KeepsRealTime(options) ? real : headlessFrame);
        game::TellOfFiles();
        if (options.headless && !options.input.empty() && steps.IsDone()) world.Quit();
        if (steps.HasFailed()) world.Quit();
        if (options.seconds > 0 && world.Time().RealNow() >= options.seconds) world.Quit();
    }
    if (!options.screenshot.empty()) {
        Graphics().drawsScreen = true;
        world.Step(0);
        world.Step(0);  // shows what the step before has drawn for the first time
        app::WriteScreenshot(options.screenshot);
    }
    // Requests that are still open get up to three seconds to finish.
    const auto end = RealClock::now() + std::chrono::seconds(3);
    while (world.HasOpenWork() && RealClock::now() < end) {
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
        world.Step(SecondsSince(last));
    }
    if (steps.IsDone()) steps.Result();  // throws if a step has failed
    return 0;
}

}  // namespace

int main(int count, char** arguments) {
    const app::Options options = app::ReadOptions(count, arguments);
    app::ShutdownSignals::Watch();
    Log::DontDependOnReader();
    // A terminal shows only what goes wrong. Pipes and files get the whole log.
    if (isatty(STDERR_FILENO)) Log::PrintFrom(LogKind::Warning);
    try {
        return Run(options);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
