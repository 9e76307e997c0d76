#pragma once

#include "core/IInteractable.h"
#include "core/Singleton.h"
#include "engine/anim/Tween.h"
#include "player/ButtonUI.h"

namespace game {

// The door of a cell. A player in front of it is offered a button that locks and unlocks it, in a room for all.
class Cell_Door : public Component, public Logic::Common::IInteractable {
public:
    Ref<GameObject> _obstacle;  // the bars
    bool _sliding = false;      // the bars slide; false: they are shown and hidden
    Vector3 _openedPosition, _closedPosition;
    bool _locked = true;

    void Interact() override;
    void FinishInteraction() override;
    void Lock() { Set(true); }
    void Unlock() { Set(false); }
    void OnButtonClick();

    void Start() override;
    void OnDestroy() override { FinishInteraction(); }

    static MethodTable Methods();

private:
    void Set(bool locked);

    Tween slide;
};

// The one button for all cell doors. It stays with a door until the player has left that door.
class CellBuildingButton : public NewestSingleton<CellBuildingButton> {
public:
    Ref<ButtonUI> _button;
    // The button's picture while the door is locked, and while it is not.
    Ref<GameObject> _lockedObject, _unlockedObject;

    void Show(Cell_Door& door);
    void Hide(const Cell_Door& door);  // does nothing if the button belongs to another door
    void Follow(const Cell_Door& door);
    void OnButtonClick();

    void Start() override;
    void OnDestroy() override;

private:
    void RedrawUI(bool locked);

    Ref<Cell_Door> shownFor;
};

}  // namespace game
