#pragma once

#include <optional>
#include <string>

#include "engine/base/DateTime.h"
#include "online/lobby/GameMode.h"

namespace app {

// The options of the command line.
struct Options {
    std::string map;   // the map to open at once; empty: the game starts as usual
    std::string room;  // name of the room to play in, which is made if there is none; empty: alone
    game::GameMode mode = game::GameMode::FreeMode;  // mode of a new room
    bool headless = false;                           // draws without a display, as fast as the machine can
    double seconds = 0;                              // ends after this many seconds; 0: when the player quits
    std::optional<engine::DateTime> date;            // date and time at which the game begins
    std::string data;                                // folder for everything that the game stores
    std::string deviceId;       // the player's identity for the maker's servers; empty: that of this device
    std::string server;         // host:port of the room server; empty: the one in the settings, or else a local server
    int width = 0, height = 0;  // of the window or picture; 0: as set by the player
    bool touch = false;         // plays with touches, as on a phone
    std::string screenshot;     // file for a picture that is written at the end
    std::string input;          // file with steps, see InputScript
};

// Reads the command line. If it asks for help or is wrong, prints the text and ends the process.
Options ReadOptions(int count, char** arguments);

}  // namespace app
