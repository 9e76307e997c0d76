#include "menu/MultiplayerButton.h"

#include "engine/base/World.h"
#include "engine/ui/Button.h"
#include "menu/MainMenu.h"
#include "online/lobby/MultiplayerWindow.h"
#include "services/AnalticsManager.h"

namespace game {

void MultiplayerButton::Start() {
    if (Button* button = GetComponent<Button>()) {
        button->OnClick.Add(*this, &MultiplayerButton::SendClickEvent);
        button->OnClick.Add(*this, &MultiplayerButton::OpenMultiplayerWindow);
    }
}

void MultiplayerButton::OpenMultiplayerWindow() {
    MainMenu* menu = MainMenu::Instance();
    if (!menu) menu = FindComponent<MainMenu>(true);
    if (menu) menu->LoadScene("Lobby");
}

void MultiplayerButton::SendClickEvent() { AnalticsManager::SendEvent("multiplayer_menu_click"); }

void MultiplayerWindowButton::Start() {
    if (Button* button = GetComponent<Button>()) button->OnClick.Add(*this, &MultiplayerWindowButton::OpenWindow);
}

void MultiplayerWindowButton::OpenWindow() {
    if (const auto window = TarnwickOnline::MultiplayerWindow::Instance()) window->Show();
}

}  // namespace game
