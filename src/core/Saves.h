#pragma once

#include <string>

#include "engine/base/Component.h"
#include "engine/base/Static.h"

namespace game::PellionCOnline::Saves {

// The few values that the online menus keep of the player. Writing a field is enough: they are stored when the game is
// left.
class Saves {
public:
    int Level = 0;
    int LastLobbyMode = 0;
    std::string Nickname;  // "Player_" and a number until he chooses one

    static Saves& Current() { return *current; }
    void Save() const;

    Saves();

private:
    static inline Static<Saves> current;
};

// Stores them whenever the game may end.
class GameStatusHelper : public Component {
public:
    static constexpr const char* OBJECT_NAME = "[Pellion/Saves.Helper]";

    static void Create();  // once a run

    void OnApplicationQuit() override { Saves::Current().Save(); }
    void OnApplicationPause(bool paused) override {
        if (paused) Saves::Current().Save();
    }
    void OnApplicationFocus(bool focused) override {
        if (!focused) Saves::Current().Save();
    }
    void OnDestroy() override { Saves::Current().Save(); }

private:
    static inline Static<bool> Created{false};
};

}  // namespace game::PellionCOnline::Saves
