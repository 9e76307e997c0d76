#pragma once

// No scene of the game has any of these components.

#include "core/GameStatus.h"
#include "engine/ui/CanvasRect.h"
#include "online/lobby/GameMode.h"

namespace game::TarnwickOnline {

// Components for parts of the screen that only some rooms have.

// Hides its object while the game is of one type, such as offline.
class HideIfGameTypeIs : public Component {
public:
    GameStatusType _targeType = GameStatusType::Offline;

    void Wake() override { gameObject.SetActive(GameStatus::GameType() != _targeType); }
};

// Hides its object in rooms of one mode. Offline the object stays as the scene has it.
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
