#pragma once

// No scene of the game has any of these.

#include <string>
#include <vector>

#include "core/iOSManager.h"
#include "engine/base/Routine.h"
#include "engine/ui/Image.h"

namespace game {

// What the edition of iOSManager puts in place of things of the catalogue. In the other one these do nothing.

// An item that costs an ad there.
class iOS_UI_ChooseButton : public Component {
public:
    bool _isAdOnIOS = false;

    void OnEnable() override;
};

// A panel that missions do without.
class iOS_UI_EditorPanel : public Component {
public:
    void Wake() override;
};

// Replaces what a tab holds, but for what the player downloaded.
class iOS_UI_EditorContent : public Component {
public:
    iOSManager::PrefabResourceType _contentPrefab = iOSManager::PrefabResourceType::None;

    void Wake() override;

private:
    Routine ArrangeLater();

    bool worked = false;
    Ref<Transform> newContent;
};

// Arranges the window of the catalogue, when it is told to.
class iOS_UI_MainKelvaryPanel : public Component {
public:
    struct TabPreset {
        std::string Title;
        Ref<CanvasRect> Tab, Content;
        bool setToTheRightCorner = false;
    };
    Color _backgroundColor, _scrollViewColor;
    SpriteRef _tabSprite;
    Ref<Image> _backgroundImage, _scrollViewImage;
    Ref<Transform> _tabsRoot;
    std::vector<TabPreset> _tabsItems;

    void DrawWindow();
};

// Gives a car another body.
class iOS_CarController : public Component {
public:
    Ref<GameObject> _androidBody;
    iOSManager::PrefabResourceType _iosBodyPrefab = iOSManager::PrefabResourceType::None;

    void Wake() override;
};

}  // namespace game
