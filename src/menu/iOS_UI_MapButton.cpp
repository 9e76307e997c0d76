#include "menu/iOS_UI_MapButton.h"

#include "boot/ScenesBundlesLoader.h"
#include "core/Format.h"
#include "core/LoggerHelper.h"
#include "economy/events/newyear/NYEventHandler.h"
#include "menu/MainMenu.h"
#include "online/session/NetCore.h"
#include "player/iOSSaves.h"

namespace game {

static void Show(const Ref<GameObject>& part, bool on) {
    if (part) part->SetActive(on);
}

void iOS_UI_MapButton::Start() {
    if (!button) button = Ref<Button>(GetComponent<Button>());
    if (button) button->OnClick.Add(*this, &iOS_UI_MapButton::OnClick);
    UpdateWinterMap();
}

void iOS_UI_MapButton::CheckMapType() {
    const bool missions = iOSSaves::IsMissionPlay();
    if (_hideInMissions) gameObject.SetActive(!missions);
    Show(_locked, missions && iOSSaves::Level() < _openLevel);
    if (_titleLabel) _titleLabel->SetText(missions ? _missionDescripion : nameMap);
    Show(_levelPanel, missions);
    Show(adIco, false);
    if (missions) Show(loading, false);
}

void iOS_UI_MapButton::OnClick() {
    if ((_locked && _locked->ActiveSelf()) || (loading && loading->ActiveSelf())) return;
    LoggerHelper::Log(Format("{0} OnClick() 1, _needToDownload {1}", gameObject.name, _needToDownload));
    ScenesBundlesLoader* packs = ScenesBundlesLoader::Instance();
    if (packs && _needToDownload) {
        packs->StartDownloading();
    } else {
        LoggerHelper::Log(gameObject.name + " OnClick() 3 LoadMap");
        LoadMap();
    }
}

void iOS_UI_MapButton::LoadMap() {
    GlobalStates::SetCurrentMap(mapId);
    TarnwickOnline::NetCore::ChangeGameType(TarnwickOnline::NetCore::GameStatusType::Offline);
    std::string title = nameMap;
    if (iOSSaves::IsMissionPlay()) {
        title = _missionDescripion;
        for (size_t at; (at = title.find("<br>")) != title.npos;) title.replace(at, 4, " ");
    }
    const SpriteRef picture = _icon ? _icon->Shown() : nullptr;
    if (MainMenu* menu = MainMenu::Instance()) menu->LoadMap(mapId, title, 65, picture ? picture->texture : nullptr);
}

void iOS_UI_MapButton::UpdateWinterMap() {
    if (nameMap == "Winter") Show(_locked, !NYEvent2025::NYEventHandler::IsRewardClaimed("Winter"));
}

}  // namespace game
