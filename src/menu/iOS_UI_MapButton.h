#pragma once

// No scene of the game has this component.

#include <string>

#include "boot/IMapButton.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace game {

class MapButton_DownloadingUI;

// The tile of a map in the iOS edition (see iOSManager): a map to build on, or a mission that the player must reach
// first.
class iOS_UI_MapButton : public Component, public IMapButton {
public:
    std::string nameMap, mapId;
    std::string _missionDescripion;  // title of the map as a mission
    Ref<GameObject> adIco, loading, _locked, _levelPanel;
    Ref<Text> _titleLabel;
    int _openLevel = 0;  // the player's level that opens this map
    Ref<Image> _icon;
    bool _hideInMissions = false;
    Ref<MapButton_DownloadingUI> _downloadBundleUI;
    Ref<Button> button;

    bool HideInMissions() const { return _hideInMissions; }
    int OpenLevel() const { return _openLevel; }

    void OnClick();
    void LoadMap();
    void CheckMapType();
    void UpdateWinterMap();

    std::string MapId() const override { return mapId; }
    bool NeedToDownload() const override { return _needToDownload; }
    void SetNeedToDownload(bool value) override { _needToDownload = value; }

    void Start() override;

private:
    bool _needToDownload = false;
};

}  // namespace game
