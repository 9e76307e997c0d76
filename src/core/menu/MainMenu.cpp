/*
 * Runs the main menu, from swapping in the edition's home screen to opening a map, and the buttons
 * that lead out of it or back. A tap on a MapButton notes the kind of game in static state and
 * calls LoadMap on the menu's single instance, whose LoadMapAwait covers the screen, begins the
 * scene loads and hands them to the LoadScreen. The event plate and the age popup decide from
 * stored preferences whether to show. The two MenuButton classes report the closed map before they
 * leave it.
 */
#include "core/menu/MainMenu.h"

#include "catalogue/MainKelvaryPanel.h"
#include "core/Format.h"
#include "core/LoggerHelper.h"
#include "core/boot/LoadScreen.h"
#include "core/boot/ScenesBundlesLoader.h"
#include "core/menu/MainPanelManager.h"
#include "core/scene/AlphaSwitcher.h"
#include "economy/SeasonEvents.h"
#include "engine/base/Coroutine.h"
#include "engine/base/Log.h"
#include "engine/base/Scenes.h"
#include "engine/data/Preferences.h"
#include "engine/math/MathHelpers.h"
#include "engine/net/RealtimeClient.h"
#include "online/lobby/Configuration.h"
#include "online/session/NetCore.h"
#include "player/iOSManager.h"
#include "services/AnalticsManager.h"

namespace game {

using TarnwickOnline::NetCore;

void MainMenu::Wake() {
    CurrentGameData::SingleModType = SingleModType::None;
    if (*instance && &(*instance)->gameObject != &gameObject) {
        Destroy(gameObject);
        return;
    }
    instance = Ref<MainMenu>(this);
    if (!_defaultHomePanel) return;
    Transform& place = _defaultHomePanel->GetTransform();
    GameObject* home = iOSManager::CreateMenu(place.Parent());
    if (!home) return;
    home->GetTransform().SetSiblingIndex(place.SiblingIndex());  // windows stay above it
    // The list must point to the new screen: CheckAllPanelsCLosed would otherwise look at the
    // hidden default panel and take the home screen for closed.
    if (panelManager)
        for (MainPanelManager::PanelItem& panel : panelManager->panels)
            if (panel.panelObject == _defaultHomePanel) panel.panelObject = home;
    _defaultHomePanel->SetActive(false);
}

Routine MainMenu::Begin() {
    LoggerHelper::Log("[MainMenu] GlobalStates.CURRENT_MAP = Menu");
    GlobalStates::SetCurrentMap("Menu");
    if (LoadScreen* screen = LoadScreen::Instance()) loadScreen = Ref<LoadScreen>(screen);
    co_await Seconds(1);
    StartRoutine(CheckAllPanelsCLosed());
}

// Looks at the panels twice a second, without an end of its own, and opens the first tab when none
// is active. The wait is what gives control back in this endless loop.
Routine MainMenu::CheckAllPanelsCLosed() {
    for (;;) {
        bool open = false;
        if (panelManager)
            for (const MainPanelManager::PanelItem& panel : panelManager->panels)
                open |= panel.panelObject && panel.panelObject->ActiveSelf();
        if (!open && MainPanelManager::Instance()) MainPanelManager::Instance()->OpenFirstTab();
        co_await Seconds(0.5f);
    }
}

void MainMenu::OnDestroy() { AnalticsManager::MenuUnloaded = true; }

// The arguments are taken by value because the routine goes on after its caller has returned;
// references could point to dead strings by then.
Routine MainMenu::LoadMapAwait(std::string name, std::string title, float fontSize, TextureRef picture) {
    LoggerHelper::Log("[MainMenu] 1 LoadMapAwait name: " + name);
    // An id in the configuration replaces the name from here on, also as the key for counting and
    // analytics; an empty one leaves the name as it is.
    if (const std::string id = TarnwickOnline::Configuration::GetMapInfo(name).Id; !id.empty()) name = id;
    std::string scenePath = name;
    OptimizationLog::StartTimer();
    if (loadScreen) {
        loadScreen->SwitchActive(true);
        co_await RealSeconds(0.5f);  // building the map holds up the frames: the menu must be covered by then
    }
    LoggerHelper::Log("[MainMenu] 2 LoadMapAwait name: " + name);
    bool isSceneBundle = false;
    if (const ScenesBundlesLoader* packs = ScenesBundlesLoader::Instance()) {
        std::string bundle;
        isSceneBundle = packs->IsSceneIsBundle(name, bundle);
        LoggerHelper::Log("[MainMenu] 3 LoadMapAwait name: " + name);
        if (isSceneBundle) {
            scenePath = packs->GetScenePath(bundle);
            LoggerHelper::Log("[MainMenu] 4 LoadMapAwait name: " + name + ", IsSceneIsBundle, scenePath " + scenePath);
        }
    }
    LoggerHelper::Log(Format("[MainMenu] 5 LoadMapAwait path: {0}, isSceneBundle {1}", name, isSceneBundle));
    const auto map = GetScenes().Load(scenePath);
    // A loaded scene waits for this flag. The loading screen gets both handles; without one the
    // flags are set further down, or the map would never appear.
    map->allowActivation = false;
    std::shared_ptr<SceneLoad> gameplay;
    // The customization scene goes without the gameplay scene, so gameplay stays null and is
    // handed to the loading screen as null.
    if (name != "PlayerCustomization") {
        gameplay = GetScenes().Load("MainGameplay", SceneMode::Added);
        gameplay->allowActivation = false;
    }
    if (loadScreen) {
        loadScreen->Load(map, gameplay, name);
        // A picture counts only together with a title. MapButton passes a title, no picture and
        // the size -1, so that size goes unused.
        if (!title.empty() && picture)
            loadScreen->SetCustomDesign(picture, title, fontSize);
        else if (!title.empty())
            loadScreen->SetCustomDesign(title);
    } else {
        map->allowActivation = true;
        if (gameplay) gameplay->allowActivation = true;
    }
    mapName = name;
    // Counts the openings of a map under its bare name. No wait follows the loads, so this is done
    // before the routine gives up control.
    Preferences().SetInt(name, Preferences().GetInt(name) + 1);
    AnalticsManager::MapStarted(name);
    co_return;
}

void MainMenu::LoadScene(const std::string& sceneName) {
    if (sceneName.find_first_not_of(" \t\n") == sceneName.npos)
        Log::Error("Scene name is not assigned.");
    else
        GetScenes().Load(sceneName);
}

bool MainMenu::IsActiveScene(const std::string& sceneName) const { return GetScenes().Find(sceneName) != nullptr; }

// --- Maps ---

void MapButton::Start() {
    button = Ref<Button>(GetComponent<Button>());
    markNew = Ref<MarkNew>(GetComponentInChildren<MarkNew>(true));
    // Comes after the lookup of button, which SetLocked needs. Other maps keep the lock state they
    // were set up with.
    if (nameMap == "Winter") SetLocked(!SeasonEvents::IsNewYearRewardClaimed("Winter"));
    if (initButton && button) button->OnClick.Add(*this, &MapButton::OnClick);
}

void MapButton::SetLocked(bool locked) {
    if (lockedObj) lockedObj->SetActive(locked);
    if (button) button->SetInteractable(!locked);
}

void MapButton::CheckMark() {
    if (isNew && markNew) markNew->ChangePrefs();
}

void MapButton::OnClick() {
    // The mark is dealt with even if the tap merely starts the download. Such a tap does not open
    // the map; a later one does, once needToDownload has been cleared.
    CheckMark();
    if (needToDownload && ScenesBundlesLoader::Instance())
        ScenesBundlesLoader::Instance()->StartDownloading();
    else
        LoadMap();
}

void MapButton::LoadMap() {
    LoggerHelper::Log("[MapButton] LoadMap()");
    CurrentGameData::SingleModType = SingleModType::Default;
    NetCore::ChangeGameType(NetCore::GameStatusType::Offline);
    GlobalStates::SetCurrentMap(nameMap);
    if (MainMenu* menu = MainMenu::Instance()) menu->LoadMap(nameMap, nameMapDisplay, -1, nullptr);
    if (nameMap == "KelvaryRoom") AnalticsManager::Cloud("kelvaryroom_opened");
    CloudAnalyticManager::TryTriggerMapsEvent(nameMap);
}

// --- Other ways out of the menu ---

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

void ModesButton::Wake() {
    if (Button* button = GetComponent<Button>()) button->OnClick.Add(*this, &ModesButton::OnClick);
}

void ModesButton::OnClick() {
    if (_mainKelvaryPanel) _mainKelvaryPanel->OpenModesChapter();
}

void EventPlate::Wake() {
    const bool finished = Preferences().GetInt("EventFinished_" + _eventName) == 1;
    if (finished || (_eventName == "NYEvent2026" && SeasonEvents::HasNewYear2026Ended())) gameObject.SetActive(false);
}

// --- Age ---

void AgePopup::Wake() {
    _ageSlider->SetRange(0, float(_maxAge));
    _ageSlider->SetWholeNumbers(true);
    // Set silently, so SliderChanged does not run and the text is written by hand below.
    // Confirming without a move stores age 0.
    _ageSlider->SetSilently(0);
    _ageSlider->OnValueChanged.Add(*this, &AgePopup::SliderChanged);
    _confirmButton->OnClick.Add(*this, &AgePopup::Confirm);
    _ageText->SetText("0");
    if (Preferences().GetInt(AgeSavedKey) == 1)
        Close();
    else
        Open();
}

void AgePopup::Open() {
    _content->SetActive(true);
    if (!_alphaSwitcher) return;
    _alphaSwitcher->SetAlpha(0);
    _alphaSwitcher->Switch(true);
}

void AgePopup::Close() { _content->SetActive(false); }

void AgePopup::SliderChanged(float value) {
    _currentAge = Math::RoundToInt(value);
    _ageText->SetText(std::to_string(_currentAge));
}

void AgePopup::Confirm() {
    // The flag is kept apart from the age, since 0 is a possible answer; Wake looks at the flag
    // alone.
    Preferences().SetInt(AgeSavedKey, 1);
    Preferences().SetInt(SavedAgeKey, _currentAge);
    Preferences().Save();
    const std::string event = std::string(AnalyticsConstants::PLAYER_AGE) + std::to_string(_currentAge);
    Log::Info(Format("Send analytics event with age: {0}", _currentAge));
    AnalticsManager::SendEvent(event);
    Close();
}

// --- Back to the menu ---

namespace {

// Reads the active scene and its running time, so it must be called before the next load begins.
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
    // Inside this class MenuButton means Online::MenuButton, not the offline class above.
    if (Button* button = GetComponent<Button>()) button->OnClick.Add(*this, &MenuButton::Click);
}

void Online::MenuButton::Click() {
    OnMenuButtonClicked->Raise();
    ReportMapClosed();
    NetCore* core = NetCore::Instance();
    // Either sign of a connection is enough to leave through the session; the menu is loaded
    // directly when there is neither, or no NetCore.
    if (core && (NetCore::IsOnline() || Realtime().IsConnected()))
        core->ExitOnlineSessionToMainMenu();
    else
        GetScenes().Load("MainMenu");
}

}  // namespace game
