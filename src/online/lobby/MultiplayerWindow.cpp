#include "online/lobby/MultiplayerWindow.h"

#include "engine/base/Log.h"
#include "engine/base/Scenes.h"
#include "engine/ui/Button.h"
#include "menu/MenuKit.h"
#include "online/session/NetCore.h"

namespace game::TarnwickOnline {

void MultiplayerWindow::Log(const std::string& message) {
    Log::Info("<color=#F1C900>[MultiplayerWindow] " + message + "</color>");
}

void MultiplayerWindow::HideAllPopups() {
    if (Popups.ConnectionError) Popups.ConnectionError->SetActive(false);
}

void MultiplayerWindow::ShowLastConnectionError() {
    NetCore* core = NetCore::Instance();
    if (!core || core->LastConnectionStatus == NetCore::ConnectionStatus::Ok) return;
    core->LastConnectionStatus = NetCore::ConnectionStatus::Ok;
    if (connectionErrorText) connectionErrorText->SetText(core->LastConnectionError);
    if (Popups.ConnectionError) Popups.ConnectionError->SetActive(true);
}

namespace {

void BuildWindow(Scene&) {
    GameObject& root = CreateCanvas("MultiplayerWindow", 45).gameObject;
    Image& popup = MenuKit::Window(root, "ConnectionError", "Playing with friends", {680, 340});
    Text& text = Widgets::Label(popup.gameObject, "Text", "", 28);
    text.GetRect().Pin({0.5f, 0.5f}, {0, 14}, {600, 110});
    Button& close = MenuKit::BigButton(popup.gameObject, "ConnectionErrorButton", "OK", nullptr, Widgets::Accent);
    close.GetComponent<CanvasRect>()->Pin({0.5f, 0}, {0, 28}, {240, 80});
    auto& window = root.AddComponent<MultiplayerWindow>();
    window.Popups.ConnectionError = *popup.gameObject.Parent();
    window.connectionErrorText = text;
    window.HideAllPopups();
    close.OnClick.Add(window, &MultiplayerWindow::HideAllPopups);
}

const SceneBuilder window("MainMenu", 200, "MultiplayerWindow", BuildWindow);

}  // namespace

}  // namespace game::TarnwickOnline
