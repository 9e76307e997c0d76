#pragma once

#include "core/GameObjectType.h"
#include "engine/base/Component.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"

namespace game {

class MainKelvaryPanel;

// A tab of the spawn panel. Some open only once the player has watched an ad.
class ChapterButton : public Component {
public:
    bool isAds = false;  // costs an ad
    bool isUnlock = false;
    Ref<GameObject> adsIcon;
    Ref<Text> nameTxt;
    ChapterType chapterType = ChapterType::None;

    void OpenChapt();
    void Unclock();
    void DisableButton();
    void EnableButton();

    void Start() override;

private:
    std::string UnlockKey() const { return Name() + "Unlocked"; }

    Ref<MainKelvaryPanel> kelvaryPanel;
    Ref<Button> _button;
};

}  // namespace game
