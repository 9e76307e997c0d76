#include "app/Options.h"

#include <pwd.h>
#include <strings.h>
#include <unistd.h>

#include <charconv>
#include <cstdio>
#include <cstdlib>
#include <string_view>
#include <vector>

#include "engine/base/EnumNames.h"
#include "engine/base/Scenes.h"
#include "world/MapScenes.h"

namespace app {

namespace {

constexpr const char* help = R"(Usage: ./play [OPTIONS]

  --map NAME         open this map at once (Flatgrass, ...)
  --room NAME        play on it with others, in the room of this name; whoever comes first makes it
  --mode MODE        what is played in a new room (FreeMode, Shooter5x5, Soccer, ...)
  --headless         draw without a display; time runs as fast as the machine can, and the same input gives
                     the same game
  --seconds N        end after N seconds of the game's time
  --date YYYY-MM-DD  begin at noon on this day (default: now; headless: 2026-06-01)
  --data DIR         the folder for saves and settings (default: kelvary in the user's data folder)
  --server ADDRESS   play online through the room server at this host or host:port
  -veltroDeviceId ID the player's identity for the maker's servers (default: this device's)
  --size WxH         size of the window or picture (default: as set in the game, or 1280x720)
  --touch            play as on a phone, with the controls on the screen
  --screenshot FILE  write the last picture as a PNG
  --input FILE       play these steps, then go on (or end, when headless)
  --help             show this text

An input file has one step a line, done one after the other. Empty lines and what follows a # do not count.
  wait 1.5                        seconds
  key W down                      also up; names as on the keyboard: Space, Left Shift, Escape; - is called Minus
  pad A 0.1                       push this on a gamepad for so many seconds: A, B, X, Y, Start, Back, LeftShoulder,
                                  dpad/left, leftStick/up, rightTrigger
  mouse 120 -30                   move by pixels, to the right and up
  walk 12 -30                     to this place (metres east and north of the map's middle), straight ahead and as
                                  far as the player gets
  button left down                also up; left, right, middle
  tap PlayButton                  press a control by its name; waits up to a minute until it can be pressed
  drag 0.5 0.5 0.7 0.5 0.3        a finger from, to (parts of the screen, from its lower left corner), seconds
  type Big Boss                   into the text field that was tapped
  stand 4 -12.5 90                put the player at this x and z of the map, turned by degrees from north
  follow 3                        put the player where an arrow of his job leads, so many times or until none is left
  watch Rounds ShootButton        print from now on, whenever it changes, where these can be pressed and what is written
                                  on them, where the player looks, the picture's size, and who has the mouse
  screenshot a.png
  quit

settings.json in the data folder sets what a phone's services would give (ads, packs, country, ...); README.md
lists its members.
)";

[[noreturn]] void Refuse(const std::string& problem) {
    std::fprintf(stderr, "%s\nTry ./play --help\n", problem.c_str());
    std::exit(2);
}

// Tells which names there are, as players know maps and modes only by the names that the menus show.
[[noreturn]] void RefuseName(const std::string& problem, const auto& names) {
    std::string all;
    for (const auto& name : names) all += (all.empty() ? "" : ", ") + std::string(name);
    Refuse(problem + ". There are: " + all);
}

std::string DefaultDataFolder() {
    const char* data = std::getenv("XDG_DATA_HOME");
    if (data && data[0] == '/') return std::string(data) + "/kelvary";
    const char* home = std::getenv("HOME");
    const passwd* account = home && home[0] ? nullptr : getpwuid(getuid());
    return std::string(account ? account->pw_dir : home ? home : ".") + "/.local/share/kelvary";
}

}  // namespace

Options ReadOptions(int count, char** arguments) {
    Options options;
    const std::vector<std::string_view> words(arguments + 1, arguments + count);
    for (size_t i = 0; i < words.size(); ++i) {
        const std::string name(words[i]);
        auto value = [&]() -> std::string {
            if (i + 1 == words.size()) Refuse(name + " needs a value");
            return std::string(words[++i]);
        };
        if (name == "--help" || name == "-h") {
            std::fputs(help, stdout);
            std::exit(0);
        } else if (name == "--map") {
            options.map = value();
            if (!engine::Scenes::Exists(options.map)) RefuseName("there is no map " + options.map, game::MapScenes());
        } else if (name == "--room") {
            options.room = value();
        } else if (name == "--mode") {
            const std::string text = value();
            const auto mode = engine::EnumFromName<game::GameMode>(text);
            if (!mode) {
                std::vector<std::string_view> modes;
                for (const game::GameMode each : engine::EnumValues<game::GameMode>())
                    modes.push_back(engine::NameOf(each));
                RefuseName("there is no mode " + text, modes);
            }
            options.mode = *mode;
        } else if (name == "--headless") {
            options.headless = true;
        } else if (name == "--seconds") {
            const std::string text = value();
            const auto end = text.data() + text.size();
            if (std::from_chars(text.data(), end, options.seconds).ptr != end || !(options.seconds > 0))
                Refuse("--seconds takes a number above 0, not " + text);
        } else if (name == "--date") {
            const std::string text = value();
            options.date = engine::DateTime::Parse(text + " 12", "yyyy-MM-dd HH");
            if (!options.date) Refuse("--date takes a day such as 2025-12-24, not " + text);
        } else if (name == "--data") {
            options.data = value();
        } else if (name == "--server") {
            options.server = value();
        } else if (strcasecmp(name.c_str(), "-veltroDeviceId") == 0) {
            if (i + 1 < words.size()) options.deviceId = words[++i];
        } else if (name == "--size") {
            const std::string text = value();
            int read = 0;
            if (std::sscanf(text.c_str(), "%5dx%5d%n", &options.width, &options.height, &read) != 2 ||
                read != int(text.size()) || options.width < 64 || options.height < 64 || options.width > 8192 ||
                options.height > 8192)
                Refuse("--size takes a size such as 1280x720, not " + text);
        } else if (name == "--touch") {
            options.touch = true;
        } else if (name == "--screenshot") {
            options.screenshot = value();
        } else if (name == "--input") {
            options.input = value();
        } else {
            Refuse("unknown option " + name);
        }
    }
    if (!options.room.empty() && options.map.empty()) Refuse("--room needs a --map");
    if (options.data.empty()) options.data = DefaultDataFolder();
    return options;
}

}  // namespace app
