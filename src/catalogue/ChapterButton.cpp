#include "catalogue/ChapterButton.h"

#include "catalogue/MainKelvaryPanel.h"
#include "engine/data/Preferences.h"
#include "services/AdsManager.h"

namespace game {

void ChapterButton::Start() {
    kelvaryPanel = Ref<MainKelvaryPanel>(GetComponentInParent<MainKelvaryPanel>(true));
    _button = Ref<Button>(GetComponent<Button>());
    isUnlock = Preferences().GetInt(UnlockKey()) == 1;
    if (isAds && !isUnlock && adsIcon) adsIcon->SetActive(true);
}

void ChapterButton::OpenChapt() {
    if (!isAds || isUnlock) {
        if (kelvaryPanel) kelvaryPanel->OpenChapter(chapterType);
        return;
    }
    AdsManager::ShowRewardedAd(
        [button = Ref<ChapterButton>(this)] {
            if (button) button->Unclock();
        },
        {}, AdPlaceOf(transform), Name(), false);
}

void ChapterButton::Unclock() {
    Preferences().SetInt(UnlockKey(), 1);
    MainKelvaryPanel::checkRewards = true;
    if (adsIcon) adsIcon->SetActive(false);
    isUnlock = true;
}

void ChapterButton::DisableButton() {
    if (_button) _button->SetInteractable(false);
    if (nameTxt) nameTxt->color = {0.7f, 0.7f, 0.7f, 1};
}

void ChapterButton::EnableButton() {
    if (_button) _button->SetInteractable(true);
    if (nameTxt) nameTxt->color = Color::White;
}

}  // namespace game
