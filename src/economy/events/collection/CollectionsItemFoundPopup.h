#pragma once

#include "core/GameObjectType.h"
#include "core/Singleton.h"
#include "engine/anim/Ease.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace game {

class MainKelvaryPanel;

// Tells the player what he has found for his collection, and how much is still missing.
class CollectionsItemFoundPopup : public NewestSingleton<CollectionsItemFoundPopup> {
public:
    Ref<GameObject> _content;
    Ref<Transform> _panel;
    Ref<Image> _itemIcon;
    Ref<Text> _infoText;
    Ref<MainKelvaryPanel> _mainKelvaryPanel;  // shows the collection
    Ease _ease = Ease::OutBack;
    float _showTime = 0.4f;  // seconds

    void Show(GameObjectType type, SpriteRef picture);
    void Hide() { _content->SetActive(false); }
};

// The window that explains the collection.
class CollectionsInfoPopup : public Component {
public:
    Ref<Transform> _panel;
    Ease _ease = Ease::OutBack;
    float _showTime = 0.4f;

    void Show();
    void Hide() { gameObject.SetActive(false); }
};

}  // namespace game
