#include "online/session/NetCore.h"

#include "boot/LoadScreen.h"
#include "engine/base/Log.h"
#include "engine/base/Scenes.h"
#include "engine/data/Resources.h"
#include "engine/net/RealtimeClient.h"
#include "online/session/KeptByRoom.h"

namespace game::TarnwickOnline {

void NetCore::AwakeSingleton() {
    Realtime().findTemplate = [](std::string_view name) {
        return Resources().Load<GameObject>("Network/" + std::string(name));
    };
    Realtime().rights = RightsInRooms();
    Realtime().isHidden = [] { return FindComponent<LoadScreen>() != nullptr; };
}

void NetCore::ChangeGameType(GameStatusType type) {
    gameType = type;
    OnGameTypeChange->Raise(type);
}

void NetCore::ExitOnlineSessionToMainMenu() {
    Log::Info("Exit online session to main menu...");
    if (Realtime().InRoom()) Realtime().LeaveRoom();
    GetScenes().Load("MainMenu");
}

}  // namespace game::TarnwickOnline
