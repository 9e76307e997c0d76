/*
 * Connects two menu buttons to online play. The first reports the click and loads the lobby scene
 * through the main menu, while the second only creates a loader object and hands it the button and
 * the popups.
 */
#include "menu/MultiplayerButton.h"

#include "engine/base/World.h"
#include "engine/ui/Button.h"
#include "menu/MainMenu.h"
#include "online/lobby/MultiplayerRPLoader.h"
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
    // Falls back to a search if no instance is registered. If that finds nothing either, the click
    // has no further effect.
    if (!menu) menu = FindComponent<MainMenu>(true);
    if (menu) menu->LoadScene("Lobby");
}

void MultiplayerButton::SendClickEvent() { AnalticsManager::SendEvent("multiplayer_menu_click"); }

void MultiplayerWindowButton::Start() {
    using Loader = TarnwickOnline::MultiplayerRPLoader;
    GameObject::Create("MultiplayerRPLoader").AddComponent<Loader>([this](Loader& loader) {
        loader.multiplayerButton = GetComponent<Button>();
        const auto window = TarnwickOnline::MultiplayerWindow::Instance();
        // The button is already set at this point, so without a window the loader merely has no
        // popups.
        if (!window) return;
        loader.popups = {{window->Popups.NeedUpdate, Loader::PopupType::NeedsUpdate},
                         {window->Popups.Connecting, Loader::PopupType::Connection},
                         {window->Popups.ConnectionError, Loader::PopupType::ConnectionError}};
    });
}

}  // namespace game
