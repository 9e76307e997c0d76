#include "app/InputScript.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <fstream>
#include <map>
#include <sstream>
#include <stdexcept>

#include "core/Layers.h"
#include "core/PictureCache.h"
#include "engine/base/World.h"
#include "engine/data/Files.h"
#include "engine/input/Input.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/Graphics.h"
#include "engine/ui/CanvasSystem.h"
#include "engine/ui/Text.h"
#include "player/LocalPlayer.h"
#include "player/PointerManager.h"

using namespace engine;

namespace app {

namespace {

constexpr int finger = CanvasSystem::FirstByName;  // id of the touch that the steps make

std::runtime_error Problem(const std::string& file, int line, const std::string& what) {
    return std::runtime_error(file + ":" + std::to_string(line) + ": " + what);
}

// Returns the floor at a place where the player could stand: the one on the same storey, or else the highest.
Vector3 GroundAt(Vector3 place) {
    constexpr float storey = 2.5f, sky = 300;  // metres
    constexpr uint32_t floors = game::Layer::Mask(game::Layer::Default, game::Layer::Buildings, game::Layer::Obstacle);
    for (const float above : {storey, sky}) {
        const Ray down{place + Vector3::Up * above, Vector3::Down};
        if (const RaycastHit ground = Physics().Raycast(down, 2 * sky, floors, Triggers::Ignore))
            return ground.point + Vector3::Up * 0.05f;
    }
    return place;
}

}  // namespace

InputScript InputScript::Read(const std::string& path) {
    std::ifstream input(path);
    if (!input) throw std::runtime_error("cannot read " + path);
    InputScript script;
    script.file = path;
    std::string text;
    for (int line = 1; std::getline(input, text); ++line) {
        std::istringstream words(text.substr(0, text.find('#')));
        std::string kind;
        if (!(words >> kind)) continue;
        Step step{line, Quit{}};
        std::string rest;
        auto down = [&](const std::string& state) {
            if (state != "down" && state != "up") throw Problem(path, line, "a key or button goes down or up");
            return state == "down";
        };
        if (kind == "wait") {
            Wait wait{};
            words >> wait.seconds;
            step.action = wait;
        } else if (kind == "key" || kind == "button") {
            // The name may have several words; the last one says what happens.
            std::getline(words >> std::ws, rest);
            rest.erase(rest.find_last_not_of(" \t\r") + 1);
            const size_t space = rest.rfind(' ');
            if (space == std::string::npos) throw Problem(path, line, "say which " + kind + ", and down or up");
            std::string name = rest.substr(0, space);
            if (kind == "button") name = "Mouse " + name;
            const Key key = KeyFromName(name);
            if (key == Key::None) throw Problem(path, line, "there is no " + kind + " " + rest.substr(0, space));
            step.action = Press{key, down(rest.substr(space + 1))};
        } else if (kind == "pad") {
            Push push;
            words >> push.control >> push.seconds;
            step.action = push;
        } else if (kind == "mouse") {
            MoveMouse move{};
            words >> move.pixels.x >> move.pixels.y;
            step.action = move;
        } else if (kind == "walk") {
            Walk walk{};
            words >> walk.x >> walk.z;
            step.action = walk;
        } else if (kind == "tap") {
            Tap tap;
            words >> tap.control;
            step.action = tap;
        } else if (kind == "drag") {
            Drag drag{};
            words >> drag.from.x >> drag.from.y >> drag.to.x >> drag.to.y >> drag.seconds;
            step.action = drag;
        } else if (kind == "type") {
            std::getline(words >> std::ws, rest);
            if (rest.empty()) throw Problem(path, line, "say what to type");
            step.action = Type{std::exchange(rest, {})};
            words.clear();
        } else if (kind == "stand") {
            Stand stand{};
            words >> stand.place.x >> stand.place.y >> stand.yaw;
            step.action = stand;
        } else if (kind == "follow") {
            Follow follow{};
            words >> follow.arrows;
            step.action = follow;
        } else if (kind == "watch") {
            Watch watch;
            for (std::string name; words >> name;) watch.names.push_back(name);
            words.clear();
            step.action = std::move(watch);
        } else if (kind == "screenshot") {
            Screenshot screenshot;
            words >> screenshot.file;
            step.action = screenshot;
        } else if (kind != "quit") {
            throw Problem(path, line, "unknown step " + kind);
        }
        if (!words && kind != "key" && kind != "button") throw Problem(path, line, kind + " needs more values");
        if (words >> rest) throw Problem(path, line, "too much behind " + kind + ": " + rest);
        script.steps.push_back(std::move(step));
    }
    return script;
}

Task<> InputScript::Play() const {
    for (const Step& step : steps) {
        try {
            co_await std::visit([](const auto& action) { return Do(action); }, step.action);
        } catch (const std::exception& error) {
            throw Problem(file, step.line, error.what());
        }
    }
}

// If a busy machine stalls the game, it waits longer, as the player doesn't walk on meanwhile.
Task<> InputScript::Do(Wait step) {
    constexpr double longestFrame = 1.0 / 3;  // seconds that the game advances in one frame at most
    double end = Time().RealNow() + step.seconds;
    while (Time().RealNow() < end - 1e-6) {
        co_await NextFrame();
        end += std::max(Time().RealDelta() - longestFrame, 0.0);
    }
}

Task<> InputScript::Do(Press step) {
    if (step.down)
        Input().Press(step.key);
    else
        Input().Release(step.key);
    co_await NextFrame();
}

// Pushes a control of a gamepad. The first step of this kind plugs one in.
Task<> InputScript::Do(Push step) {
    const auto pads = Input().Gamepads();
    const int pad = pads.empty() ? Input().PlugIn("Gamepad", "Pad") : pads.front()->id;
    const Key key = KeyFromName("Pad" + step.control);
    const auto set = [&](bool on) {
        if (key == Key::None)
            Input().SetControl("<Gamepad>/" + step.control, float(on), pad);
        else
            on ? Input().Press(key, pad) : Input().Release(key, pad);
    };
    set(true);
    co_await NextFrame();
    co_await Do(Wait{step.seconds});
    set(false);
    co_await NextFrame();
}

Task<> InputScript::Do(MoveMouse step) {
    Input().MoveMouse(step.pixels);
    co_await NextFrame();
}

// Walks straight ahead until the player has arrived or gets no further.
Task<> InputScript::Do(Walk step) {
    constexpr float there = 0.4f;  // metres
    constexpr double patience = 1.5;
    float nearest = INFINITY;
    Input().Press(Key::W);
    for (double since = Time().RealNow(); Time().RealNow() < since + patience; co_await NextFrame()) {
        game::LocalPlayer* player = game::LocalPlayer::Instance();
        if (!player) throw std::runtime_error("there is nobody who could walk");
        const Vector3 place = player->TargetTransform().Position(),
                      way = Vector3(step.x - place.x, 0, step.z - place.z);
        if (way.Length() < there) break;
        if (way.Length() < nearest - 0.1f) {
            nearest = way.Length();
            since = Time().RealNow();
        }
        player->TurnTo(std::atan2(way.x, way.z) * RadiansToDegrees);
    }
    Input().Release(Key::W);
    co_await NextFrame();
}

// Waits until the control stands still: if it were still sliding in, it would move away before the finger is lifted.
Task<> InputScript::Do(Tap step) {
    constexpr double longestSlide = 2;
    const double giveUp = Time().RealNow() + 60;
    double seen = 0;
    std::optional<Vector2> point, before;
    while (!(point = FindTapPoint(step.control)) ||
           (point != before && (seen == 0 || Time().RealNow() < seen + longestSlide))) {
        if (Time().RealNow() >= giveUp)
            throw std::runtime_error("no control " + step.control + " could be pressed within a minute");
        if (point && seen == 0) seen = Time().RealNow();
        before = point;
        co_await NextFrame();
    }
    Input().TouchDown(finger, *point);
    co_await RealSeconds(0.05f);
    Input().TouchUp(finger);
    co_await NextFrame();
}

Task<> InputScript::Do(Drag step) {
    const Vector2 screen = Input().ScreenSize();
    const double start = Time().RealNow();
    Input().TouchDown(finger, step.from * screen);
    while (Time().RealNow() < start + step.seconds) {
        co_await NextFrame();
        const auto part = float((Time().RealNow() - start) / step.seconds);
        Input().TouchMove(finger, Vector2::Lerp(step.from, step.to, part) * screen);
    }
    co_await NextFrame();
    Input().TouchUp(finger);
    co_await NextFrame();
}

Task<> InputScript::Do(Type step) {
    Input().Type(step.text);
    co_await NextFrame();
}

// Waits for the player and puts him at a fixed place: in a room everybody begins at a random one, where friends could
// not find each other.
Task<> InputScript::Do(Stand step) {
    co_await Until([] { return game::LocalPlayer::Instance() != nullptr; });
    game::LocalPlayer& player = *game::LocalPlayer::Instance();
    const float height = player.TargetTransform().Position().y;
    player.MoveTo(GroundAt({step.place.x, height, step.place.y}));
    player.TurnTo(step.yaw);
    co_await NextFrame();
}

// Puts the player where the arrow leads, which is faster than walking there.
Task<> InputScript::Do(Follow step) {
    for (int i = 0; i < step.arrows; ++i) {
        std::optional<Vector3> target;
        const double giveUp = Time().RealNow() + (i == 0 ? 60 : 1);
        while (!target && Time().RealNow() < giveUp) {
            const auto* pointers = FindComponent<game::PointerManager>();
            if (pointers) target = pointers->NextTarget();
            if (!target) co_await NextFrame();
        }
        if (!target && i == 0) throw std::runtime_error("no arrow has led anywhere within a minute");
        if (!target) co_return;
        // The player stands 1.3 m in front of the target and looks at it, to be able to talk to somebody there.
        game::LocalPlayer& player = *game::LocalPlayer::Instance();
        const Vector3 way = (*target - player.TargetTransform().Position()).WithY(0).Normalized();
        player.MoveTo(*target - way * 1.3f);
        if (way != Vector3::Zero) player.LookAlong(Quaternion::LookRotation(way));
        co_await RealSeconds(0.3f);
    }
}

// Returns where a control can be pressed, in pixels from the upper left, and the text on it.
static std::string Describe(const std::string& name) {
    const GameObject* object = GameObject::Find(name);
    const auto place = FindTapPoint(name);
    const auto* text = object ? object->GetComponentInChildren<Text>() : nullptr;
    std::ostringstream line;
    if (place)
        line << int(place->x) << ' ' << int(Input().ScreenSize().y - place->y);
    else
        line << "-";
    if (text) line << ' ' << text->GetText();
    return line.str();
}

// Prints changes while the other steps go on.
static Task<> Watch(std::vector<std::string> names) {
    std::map<std::string, std::string> told;
    const auto tell = [&](const std::string& what, const std::string& state) {
        if (std::exchange(told[what], state) == state) return;
        std::printf("%s %s\n", what.c_str(), state.c_str());
        std::fflush(stdout);
    };
    for (;; co_await NextFrame()) {
        for (const std::string& name : names) tell(name, Describe(name));
        const Vector2 size = Input().ScreenSize();
        tell("screen", std::to_string(int(size.x)) + ' ' + std::to_string(int(size.y)));
        tell("picture", Graphics().IsSeen() ? "drawn" : "hidden");
        tell("mouse", Input().HoldsMouse() ? "held" : "free");
        if (const Camera* eyes = Camera::Main()) {
            const Vector3 view = eyes->transform.EulerAngles();
            tell("view", std::to_string(int(view.y)) + ' ' + std::to_string(int(view.x)));
        }
    }
}

Task<> InputScript::Do(Watch step) {
    app::Watch(std::move(step.names));
    co_return;
}

Task<> InputScript::Do(Screenshot step) {
    const bool drawn = std::exchange(Graphics().drawsScreen, true);
    co_await EndOfFrame();
    WriteScreenshot(step.file);
    Graphics().drawsScreen = drawn;
}

Task<> InputScript::Do(Quit) {
    World::Current().Quit();
    co_return;
}

void WriteScreenshot(const std::string& file) {
    // Pictures of objects that still wait to be drawn would be blank, and without a display this is often the first
    // time that they are shown.
    if (game::PictureCache::DrawWaiting()) Graphics().Draw();
    const TextureRef picture = Graphics().Capture();
    if (!picture) throw std::runtime_error("there is no picture yet");
    const auto png = picture->ToPng();
    std::string problem;
    if (!Files::Write(file, {reinterpret_cast<const char*>(png.data()), png.size()}, &problem))
        throw std::runtime_error("cannot write " + file + ": " + problem);
}

}  // namespace app
