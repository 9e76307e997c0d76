#include "menu/MenuButton.h"

#include "core/GameStatus.h"
#include "engine/base/Clock.h"
#include "engine/base/Scenes.h"
#include "engine/net/RealtimeClient.h"
#include "engine/ui/Button.h"
#include "modes/roleplay/RPStartWindow.h"
#include "online/session/AskBeforeLeaving.h"
#include "online/session/NetCore.h"
#include "services/AnalticsManager.h"

namespace game {

using TarnwickOnline::NetCore;

namespace {

void ReportMapClosed() { AnalticsManager::MapClosed(GetScenes().Active().Name(), float(Time().SinceSceneLoaded())); }

}  // namespace

void MenuButton::Wake() {
    if (Button* button = GetComponent<Button>()) button->OnClick.Add(*this, &MenuButton::Click);
}

void MenuButton::Click() {
    ReportMapClosed();
    GetScenes().Load("MainMenu");
}

void Online::MenuButton::Wake() {
    if (Button* button = GetComponent<Button>()) button->OnClick.Add(*this, &MenuButton::Click);
}

void Online::MenuButton::Click() {
    if (RPStartWindow* roles = RPStartWindow::Instance(); roles && roles->isRoleChanging) {
        roles->CancelRoleChanging();
        return;
    }
    TarnwickOnline::AskBeforeLeaving([] {
        OnMenuButtonClicked->Raise();
        ReportMapClosed();
        NetCore* core = NetCore::Instance();
        if (core && (GameStatus::IsOnline() || Realtime().IsConnected()))
            core->ExitOnlineSessionToMainMenu();
        else
            GetScenes().Load("MainMenu");
    });
}

}  // namespace game
