#include "economy/events/collection/CollectionsItemFoundPopup.h"

#include "catalogue/CollectionsTabContent.h"
#include "catalogue/MainKelvaryPanel.h"
#include "core/Format.h"
#include "engine/anim/Tween.h"

namespace game {

static void Appear(Transform& panel, Ease ease, float seconds) {
    Tweens::Kill(panel);
    panel.SetLocalScale(Vector3::One * 0.2f);
    Tweens::Scale(panel, 1, seconds).Ease(ease).RealTime();
}

void CollectionsItemFoundPopup::Show(GameObjectType type, SpriteRef picture) {
    if (!_mainKelvaryPanel || !_mainKelvaryPanel->CollectionsTabContent) return;
    CollectionsTabContent& collection = *_mainKelvaryPanel->CollectionsTabContent;
    collection.CollectItem(type);
    _content->SetActive(true);
    Appear(*_panel, _ease, _showTime);
    _itemIcon->sprite = std::move(picture);
    _infoText->SetText(Format("You have unlocked <b>{0}/{1}</b> new collection items", collection.UnlockedItems,
                              collection.TotalItems));
}

void CollectionsInfoPopup::Show() {
    gameObject.SetActive(true);
    Appear(*_panel, _ease, _showTime);
}

}  // namespace game
