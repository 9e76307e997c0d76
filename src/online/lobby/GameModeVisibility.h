#pragma once

// No scene of the game has any of these.

#include "engine/ui/CanvasRect.h"
#include "online/lobby/GameMode.h"
#include "online/session/NetCore.h"

namespace game::TarnwickOnline {

// Designers put these on parts of the screen that only some rooms have.

// The object is there unless this is what is played.
class HideIfGameTypeIs : public Component {
public:
    NetCore::GameStatusType _targeType = NetCore::GameStatusType::Offline;

    void Wake() override { gameObject.SetActive(NetCore::GameType() != _targeType); }
};

// Offline it stays as the scene has it.
class HideIfGameModeIs : public Component {
public:
    GameMode _targeMode = GameMode::FreeMode;

    bool ShouldHide() const;

    void Wake() override;
    void OnEnable() override;
};

class ShowIfGameModeIs : public Component {
public:
    GameMode _targeMode = GameMode::FreeMode;

    bool ShouldShow() const;

    void Wake() override;
};

// Gives a rectangle another width in rooms of a mode. Role-play rooms count only in the city.
class ResizeRectIfGameModeIs : public Component {
public:
    Ref<CanvasRect> _target;
    GameMode _targetMode = GameMode::FreeMode;
    float _targetWidth = 0;  // canvas units

    void OnEnable() override;
};

}  // namespace game::TarnwickOnline
