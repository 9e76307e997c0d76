#pragma once

#include <functional>

#include "catalogue/ChooseButton.h"
#include "player/MorphType.h"

namespace game {

// An item of the catalogue that turns the player into a monster.
class MorphChooseButton : public ChooseButton {
public:
    game::MorphType MorphType = game::MorphType::Default;
    Ref<GameObject> _inactiveDark;  // covers the item while it cannot be chosen

    Task<> SetCurrentObject() override;
    void EnableButton() { SetUsable(true); }
    void DisableButton() { SetUsable(false); }
    void SetOnSelectedCallback(std::function<void()> callback) { _onSelected = std::move(callback); }

private:
    void SetUsable(bool usable);

    std::function<void()> _onSelected;
};

}  // namespace game
