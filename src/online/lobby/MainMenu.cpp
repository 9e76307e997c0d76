#include "online/lobby/MainMenu.h"

#include <algorithm>

#include "core/Glyphs.h"
#include "core/RemoteConfig.h"
#include "core/Saves.h"
#include "core/Trimmed.h"
#include "engine/base/Coroutine.h"
#include "engine/base/Log.h"
#include "engine/base/Scenes.h"
#include "engine/net/RealtimeClient.h"
#include "engine/ui/Font.h"
#include "menu/MenuKit.h"
#include "menu/MultiplayerButton.h"
#include "online/lobby/MultiplayerRPLoader.h"
#include "services/CountryDetector.h"

namespace game::TarnwickOnline {

using PellionCOnline::Saves::Saves;

// --- Whether the player may play online ---

void MainMenu::Start() { StartRoutine(CheckCountry()); }

Routine MainMenu::CheckCountry() {
    // Countries that may play online even if the setting lists them.
    static constexpr std::string_view forcedMultiplayerAllowedCountries[] = {"RU", "ES"};
    co_await Until([] { return RemoteConfig::IsReady(); });
    const auto barred = RemoteConfig::GetValue<std::string>(MultiplayerCountryRemoteConfigKey, "");
    Log::Info("[MainMenu] MULT_BLACKLIST: " + barred);
    if (IsBlank(barred)) co_return;
    const bool isListed = co_await CountryDetector::IsCountryAllowedByExpressionAsync(barred);
    const std::string country = CountryDetector::GetCachedCountryCode();
    if (!isListed || std::ranges::count(forcedMultiplayerAllowedCountries, country) > 0) co_return;
    Log::Warning("Country Contains Multiplayer Blacklist");
    SetMultiplayerAvailability(false);
}

void MainMenu::SetMultiplayerAvailability(bool enabled) {
    IsMultiplayerEnabled = enabled;
    for (auto* button : FindComponents<MultiplayerButton>(true)) button->gameObject.SetActive(enabled);
    for (auto* button : FindComponents<MultiplayerWindowButton>(true)) button->gameObject.SetActive(enabled);
    for (auto* holder : FindComponents<NicknameHolder>(true)) holder->gameObject.SetActive(enabled);
    if (!enabled) ShowChangeNicknamePopup(false);
}

// --- The player's name ---

void MainMenu::ShowChangeNicknamePopup(bool show) {
    _nicknameField->SetText(Saves::Current().Nickname);
    CheckNicknameLimits();
    _changeNicknamePopup->SetActive(show);
}

void MainMenu::CheckNicknameLimits() {
    const bool isLongEnough = Letters(Trimmed(_nicknameField->GetText())).size() > shortestNickname;
    _saveNicknameButton->SetInteractable(isLongEnough);
    _nicknameWarning->SetActive(!isLongEnough);
}

void MainMenu::ChangeNickname() {
    const std::string name = Trimmed(_nicknameField->GetText());
    if (Letters(name).size() < shortestNickname) return;
    Saves::Current().Nickname = name;
    Realtime().Me().SetNickname(name);
    Realtime().SendNow();
    for (auto* holder : FindComponents<NicknameHolder>(true)) holder->RedrawNicknameHolder();
    ShowChangeNicknamePopup(false);
    if (auto* loader = MultiplayerRPLoader::Instance(); loader && *MultiplayerRPLoader::IsRp) loader->ReConnect();
}

void NicknameHolder::Start() {
    GetComponent<Button>()->OnClick.Add([] {
        if (const auto menu = MainMenu::Instance()) menu->ShowChangeNicknamePopup(true);
    });
    RedrawNicknameHolder();
}

void NicknameHolder::RedrawNicknameHolder() { label->SetText(AsTyped(Saves::Current().Nickname)); }

// --- How it looks ---

void NicknameHolder::Build(GameObject& home) {
    Button& button = MenuKit::BigButton(home, "NicknameButton", "", Glyph("friends"));
    button.GetComponent<CanvasRect>()->Pin({1, 1}, {-48, -40}, {330, 72});
    const Ref<Text> label = button.transform.Find("Label")->GetComponent<Text>();
    label->smallestSize = 14;
    button.gameObject.AddComponent<NicknameHolder>().label = label;
}

namespace {

void BuildNicknamePopup(Scene&) {
    GameObject& root = CreateCanvas("OnlineMenu", 44).gameObject;
    Image& plate = MenuKit::Window(root, "ChangeNickname", "Your name", {640, 330});
    InputField& field = Widgets::MakeInputField(plate.gameObject, "NicknameField", "");
    field.GetComponent<CanvasRect>()->Pin({0.5f, 0.5f}, {0, 16}, {540, 76});
    field.characterLimit = int(MainMenu::longestNickname);
    Text& warning = Widgets::Label(plate.gameObject, "NicknameWarning", "At least 5 letters", 20, {0.5f, 0.5f});
    warning.GetRect().Pin({0.5f, 0.5f}, {0, -40}, {540, 28});
    Button& save = MenuKit::BigButton(plate.gameObject, "SaveNicknameButton", "OK", nullptr, Widgets::Accent);
    save.GetComponent<CanvasRect>()->Pin({0.5f, 0}, {0, 28}, {240, 80});
    field.confirm = save;
    Button& close = MenuKit::IconButton(plate.gameObject, "CloseNicknameButton", Glyph("close"));
    close.GetComponent<CanvasRect>()->Pin({1, 1}, {20, 20}, {68, 68});
    auto& menu = root.AddComponent<MainMenu>();
    menu._changeNicknamePopup = *plate.gameObject.Parent();
    menu._changeNicknamePopup->SetActive(false);
    menu._nicknameField = field;
    menu._nicknameWarning = warning.gameObject;
    menu._saveNicknameButton = save;
    field.OnValueChanged.Add(menu, [&menu](const std::string&) { menu.CheckNicknameLimits(); });
    save.OnClick.Add(menu, &MainMenu::ChangeNickname);
    close.OnClick.Add(menu, [&menu] { menu.ShowChangeNicknamePopup(false); });
}

const SceneBuilder popup("MainMenu", 190, "OnlineMenu", BuildNicknamePopup);

}  // namespace

}  // namespace game::TarnwickOnline
