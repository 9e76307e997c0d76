#pragma once

#include <string>

#include "boot/IMapButton.h"
#include "engine/base/Component.h"
#include "engine/ui/Button.h"
#include "menu/MarkNew.h"

namespace game {

// The tile of a map in the menu. A click opens or downloads the map.
class MapButton : public Component, public INewMarkListener, public IMapButton {
public:
    std::string nameMap;
    std::string nameMapDisplay;  // name on the loading screen
    Ref<GameObject> lockedObj;
    bool isNew = false;
    bool initButton = true;  // listens to the clicks of the button on this object

    void OnClick();
    void LoadMap();

    void CheckMark() override;
    std::string GetNameToSave() const override { return nameMap; }
    bool IsNew() const override { return isNew; }
    std::string MapId() const override { return nameMap; }
    bool NeedToDownload() const override { return needToDownload; }
    void SetNeedToDownload(bool value) override { needToDownload = value; }

    void OnEnable() override;
    void Start() override;

private:
    void SetLocked(bool locked);

    Ref<Button> button;
    Ref<MarkNew> markNew;
    bool needToDownload = false;
};

}  // namespace game
