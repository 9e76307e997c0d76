/*
 * Handles a map's tile: a click clears the badge, then either starts the downloads or sets up an
 * offline game and asks MainMenu to load the map.
 */
#include "menu/MapButton.h"

#include "boot/ScenesBundlesLoader.h"
#include "core/LoggerHelper.h"
#include "economy/events/newyear/NYEventHandler.h"
#include "engine/base/Log.h"
#include "menu/CurrentGameData.h"
#include "menu/MainMenu.h"
#include "online/session/NetCore.h"
#include "services/AnalticsManager.h"

namespace game {

using TarnwickOnline::NetCore;

void MapButton::Start() {
    button = Ref<Button>(GetComponent<Button>());
    markNew = Ref<MarkNew>(GetComponentInChildren<MarkNew>(true));
    if (initButton && button) button->OnClick.Add(*this, &MapButton::OnClick);
}

// The player may have earned the map since the menu was last open.
void MapButton::OnEnable() {
    // Only this map has its lock decided here; other tiles keep the state they were given.
    if (nameMap == "Winter") SetLocked(!NYEvent2025::NYEventHandler::IsRewardClaimed("Winter"));
}

void MapButton::SetLocked(bool locked) {
    if (lockedObj) lockedObj->SetActive(locked);
    // Looks the button up anew instead of using `button`, which is empty until Start has run.
    if (Button* tap = GetComponent<Button>()) tap->SetInteractable(!locked);
}

void MapButton::CheckMark() {
    if (isNew && markNew) markNew->ChangePrefs();
}

void MapButton::OnClick() {
    CheckMark();
    // Without a loader the click goes on to LoadMap even if a download is needed.
    if (needToDownload && ScenesBundlesLoader::Instance())
        ScenesBundlesLoader::Instance()->StartDownloading();
    else
        LoadMap();
}

void MapButton::LoadMap() {
    LoggerHelper::Log("[MapButton] LoadMap()");
    // The mode, the offline state and the current map are set before the menu is asked to load.
    CurrentGameData::SingleModType = SingleModType::Default;
    NetCore::ChangeGameType(NetCore::GameStatusType::Offline);
    GlobalStates::SetCurrentMap(nameMap);
    if (MainMenu* menu = MainMenu::Instance()) menu->LoadMap(nameMap, nameMapDisplay, -1, nullptr);
    if (nameMap == "KelvaryRoom") AnalticsManager::Cloud("kelvaryroom_opened");
    CloudAnalyticManager::TryTriggerMapsEvent(nameMap);
}

}  // namespace game
