#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "engine/base/Task.h"

namespace game {

class MorphChooseButton;

// The page of the catalogue with the player's forms. The first item turns the player back.
class MorphTabContent : public Component {
public:
    Ref<MorphChooseButton> _currentMorphButton;

    void Initialize();
    Task<> SelectDefaultButton();
    void OnButtonSelected(MorphChooseButton& button);

    void Start() override;

private:
    std::vector<Ref<MorphChooseButton>> _morphChooseButtons;
    bool _initialized = false;
};

}  // namespace game
