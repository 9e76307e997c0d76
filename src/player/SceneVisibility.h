#pragma once

#include <string>

#include "core/GameStatus.h"
#include "engine/ui/Text.h"

namespace game {

// Designers add these to objects that only some platforms, scenes or kinds of play shall have. They hide their object
// when it is enabled, and never show it.

// No scene of the game has this component.
class HideObjectOnAndroid : public Component {
public:
    void OnEnable() override { gameObject.SetActive(false); }
};

class HideObjectOnIOS : public Component {
public:
    void OnEnable() override;
};

class HideObjectOnPC : public Component {
public:
    void Start() override;
};

// Replaces a text in the edition for iOS.
class PlatformTextChanger : public Component {
public:
    Ref<Text> _label;  // if not set: the one on this object
    std::string _iosChangeToText;

    void OnEnable() override;
};

class HideIfSceneActive : public Component {
public:
    std::string _sceneName;

    void OnEnable() override;
};

// No scene of the game has this component.
class ShowIfSceneActive : public Component {
public:
    std::string _sceneName;

    void OnEnable() override;
};

class ShowIfGameTypeIs : public Component {
public:
    GameStatusType gameStatusType = GameStatusType::Offline;

    void OnEnable() override;
};

}  // namespace game
