#pragma once

#include "core/GameObjectType.h"
#include "engine/base/Component.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"

namespace game {

class MainKelvaryPanel;

// A tab of the spawn panel. Some tabs are locked at first: one tap unlocks them, the next one opens them.
class ChapterButton : public Component {
public:
    bool isAds = false;  // the tab is locked until it was tapped once; no ad is shown any more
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
