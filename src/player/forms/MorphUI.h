#pragma once

#include <memory>
#include <vector>

#include "core/Singleton.h"
#include "core/TimerLocal.h"
#include "engine/ui/Image.h"

namespace game {

class AddAmmoButton;
class SpecialShootButton;

// Shows for how long the player stays a monster.
class MorphTimerDisplay : public Component {
public:
    Ref<Image> _icon;
    Ref<Image> _fillTimer;
    Ref<AddAmmoButton> _ammoButton;  // hidden meanwhile, as monsters have no rounds

    void Show(SpriteRef icon, std::shared_ptr<Logic::TimerLocal> timer);
    void Hide();

    void Update() override { Redraw(); }

private:
    void Redraw();

    std::shared_ptr<Logic::TimerLocal> _timer;
};

// The part of the play screen for monsters: the time left, and the buttons for their special attacks.
class MorphUI : public SingletonHolder<MorphUI> {
public:
    Ref<game::MorphTimerDisplay> MorphTimerDisplay;
    std::vector<Ref<SpecialShootButton>> SpecialShootButtons;

    void ShowSpecialButton(int index, SpriteRef icon);
    void HideSpecialButton(int index);
    void ShowTimer(SpriteRef icon, std::shared_ptr<Logic::TimerLocal> timer);
    void HideTimer();

    void Wake() override { instance = Ref<MorphUI>(this); }
    void OnDestroy() override { instance = Ref<MorphUI>(); }
};

}  // namespace game
