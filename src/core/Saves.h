#pragma once

#include <string>

#include "engine/base/Component.h"
#include "engine/base/Static.h"

namespace game::PellionCOnline::Saves {

// The few values about the player that the online menus keep. Write to the fields: they are stored when the game is
// left.
class Saves {
public:
    int Level = 0;
    int LastLobbyMode = 0;
    std::string Nickname;  // "Player_" and a number until the player chooses a name

    static Saves& Current() { return *current; }
    void Save() const;

    Saves();

private:
    static inline Static<Saves> current;
};

// Stores the values whenever the game may end.
class GameStatusHelper : public Component {
public:
    static constexpr const char* OBJECT_NAME = "[Pellion/Saves.Helper]";

    static void Create();  // makes the object once in each run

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
