#pragma once

#include <string>
#include <variant>
#include <vector>

#include "engine/base/Task.h"
#include "engine/input/Key.h"
#include "engine/math/Vector.h"

namespace app {

// Plays the game by the steps in a file: one on each line, done one after the other. `./play --help` lists the steps.
class InputScript {
public:
    // Throws std::runtime_error, which names the line of an unknown or malformed step.
    static InputScript Read(const std::string& file);

    // Does the steps in the current world. Throws if one of them can't be done. The script must outlive the task.
    engine::Task<> Play() const;

private:
    struct Wait {
        double seconds;
    };
    struct Press {
        engine::Key key;
        bool down;
    };
    struct Push {
        std::string control;  // name of a gamepad's control
        double seconds;
    };
    struct MoveMouse {
        engine::Vector2 pixels;
    };
    struct Walk {
        float x, z;  // metres from the middle of the map
    };
    struct Tap {
        std::string control;
    };
    struct Drag {
        engine::Vector2 from, to;  // from 0 to 1 across the screen
        double seconds;
    };
    struct Type {
        std::string text;  // typed into the field that has the keyboard
    };
    struct Stand {
        engine::Vector2 place;  // x and z of the map
        float yaw;
    };
    struct Follow {
        int arrows;
    };
    struct Watch {
        std::vector<std::string> names;
    };
    struct Screenshot {
        std::string file;
    };
    struct Quit {};
    struct Step {
        int line;
        std::variant<Wait, Press, Push, MoveMouse, Walk, Tap, Drag, Type, Stand, Follow, Watch, Screenshot, Quit>
            action;
    };

    static engine::Task<> Do(Wait step);
    static engine::Task<> Do(Press step);
    static engine::Task<> Do(Push step);
    static engine::Task<> Do(MoveMouse step);
    static engine::Task<> Do(Walk step);
    static engine::Task<> Do(Tap step);
    static engine::Task<> Do(Drag step);
    static engine::Task<> Do(Type step);
    static engine::Task<> Do(Stand step);
    static engine::Task<> Do(Follow step);
    static engine::Task<> Do(Watch step);
    static engine::Task<> Do(Screenshot step);
    static engine::Task<> Do(Quit step);

    std::string file;
    std::vector<Step> steps;
};

// Stores the last picture as a PNG file. Throws if there is no picture or it can't be stored.
void WriteScreenshot(const std::string& file);

}  // namespace app
