#pragma once

// No scene of the game has any of these components.

#include <string>
#include <vector>

#include "core/iOSManager.h"
#include "engine/base/Routine.h"
#include "engine/ui/Image.h"

namespace game {

// Parts that change the catalogue in the edition for iOS (see iOSManager). In the other edition they do nothing.

// Makes the item cost an ad.
class iOS_UI_ChooseButton : public Component {
public:
    bool _isAdOnIOS = false;

    void OnEnable() override;
};

// Hides a panel of the catalogue in missions.
class iOS_UI_EditorPanel : public Component {
public:
    void Wake() override;
};

// Replaces the content of a tab, except what the player has downloaded.
class iOS_UI_EditorContent : public Component {
public:
    iOSManager::PrefabResourceType _contentPrefab = iOSManager::PrefabResourceType::None;

    void Wake() override;

private:
    Routine ArrangeLater();

    bool worked = false;
    Ref<Transform> newContent;
};

// Arranges the window of the catalogue when DrawWindow is called.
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

// Gives a car another body, with its wheels.
class iOS_CarController : public Component {
public:
    Ref<GameObject> _androidBody;
    iOSManager::PrefabResourceType _iosBodyPrefab = iOSManager::PrefabResourceType::None;

    void Wake() override;
};

}  // namespace game
