#pragma once

#include "core/IInteractable.h"
#include "core/Singleton.h"
#include "engine/anim/Tween.h"
#include "player/ButtonUI.h"

namespace game {

// The door of a cell. Whoever stands before it is offered a button that locks and unlocks it, in a room for all.
class Cell_Door : public Component, public Logic::Common::IInteractable {
public:
    Ref<GameObject> _obstacle;  // the bars
    bool _sliding = false;      // they slide; others are there or not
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

// The one button for all cell doors. It stays with its door until the player has left that.
class CellBuildingButton : public NewestSingleton<CellBuildingButton> {
public:
    Ref<ButtonUI> _button;
    Ref<GameObject> _lockedObject, _unlockedObject;  // its two looks

    void Show(Cell_Door& door);
    void Hide(const Cell_Door& door);  // unless it belongs to another one
    void Follow(const Cell_Door& door);
    void OnButtonClick();

    void Start() override;
    void OnDestroy() override;

private:
    void RedrawUI(bool locked);

    Ref<Cell_Door> shownFor;
};

}  // namespace game
