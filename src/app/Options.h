#pragma once

#include <optional>
#include <string>

#include "engine/base/DateTime.h"
#include "online/lobby/GameMode.h"

namespace app {

// What the command line asks for.
struct Options {
    std::string map;                                 // opened at once; empty: the game starts as usual
    std::string room;                                // played with others, on this map if it is new; empty: alone
    game::GameMode mode = game::GameMode::FreeMode;  // of a new room
    bool headless = false;                           // draws without a display and runs as fast as the machine can
    double seconds = 0;                              // ends after this much time; 0: when the player quits
    std::optional<engine::DateTime> date;            // on which the game begins
    std::string data;                                // the persistent data folder
    std::string deviceId;       // the player's identity for the maker's servers, in place of this device's
    std::string server;         // host:port of a room server; empty: one of this house
    int width = 0, height = 0;  // of the window or picture; 0: as the player has set it
    bool touch = false;         // plays as on a phone
    std::string screenshot;     // written before the end
    std::string input;          // a file of steps
};

// Reads the command line. Prints the help, or what is wrong, and ends the process where that is all there is to do.
Options ReadOptions(int count, char** arguments);

}  // namespace app
