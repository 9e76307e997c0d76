#pragma once

#include <string>

#include "engine/base/Routine.h"

namespace game {

class ICoroutineRunner;

// Takes the player into the arena, from the menu or out of a room.
class PvpArenaLoader {
public:
    static constexpr const char* ArenaMap = "FlatgrassArena";

    explicit PvpArenaLoader(ICoroutineRunner& runner) : _coroutineRunner(runner) {}

    void LoadPvpArenaMap(const std::string& name);
    void LoadPvpArenaMapFromMultiplayer(const std::string& name);

private:
    Routine LoadMap(std::string name);
    Routine LeaveRoom(std::string name);
    void OnMapLoaded();

    ICoroutineRunner& _coroutineRunner;
    RoutineHandle loading;
};

}  // namespace game
