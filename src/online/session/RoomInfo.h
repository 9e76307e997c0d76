#pragma once

#include <string>

#include "engine/base/Static.h"
#include "engine/base/Value.h"
#include "online/lobby/MultiplayerWindow.h"

namespace game::TarnwickOnline {

// The room that was chosen last.
struct SelectedRoom {
    std::string Name;
    MultiplayerWindow::GameMode Mode = MultiplayerWindow::GameMode::FreeMode;
    bool IsPrivate = false;
    ValueTable Properties;  // as the list of rooms had them
};

SelectedRoom& LastSelectedRoom();

}  // namespace game::TarnwickOnline
