#pragma once

#include "engine/base/Component.h"
#include "engine/base/Routine.h"
#include "engine/ui/Image.h"

namespace game {

class CombatActorHealth;

// Floats above a fighter of the arena and shows the remaining hit points, in the colour of the fighter's side.
class ActorHealthBar : public Component {
public:
    Ref<Image> _fill;
    Ref<CanvasRect> _fillRect;
    Color _blue, _red;

    void Show() { SetShown(true); }
    void Hide() { SetShown(false); }
    void SetFill(float value);
    void SetBlueColor() { _fill->color = _blue; }
    void SetRedColor() { _fill->color = _red; }

    void Start() override { StartRoutine(WaitForHealth()); }

private:
    Routine WaitForHealth();
    void RedrawUI();
    void SetShown(bool shown);

    Ref<CombatActorHealth> _health;
};

}  // namespace game
