#pragma once

#include <vector>

#include "engine/ui/Text.h"
#include "modes/party/redlight/TimerUI.h"

namespace game {

// Shows the remaining time of each phase of red and green light, and the colour of the light.
class SquidGameUI : public Component {
public:
    Ref<TimerUI> _prepareTimer, _gameTimer, _breakTimer;
    Ref<Text> _goal;  // text above the time of the run
    Ref<GameObject> _greenLight, _redLight;
    std::vector<Ref<GameObject>> _objectsToHide;  // buttons for building, shown only in the break

    void Start() override;
    void Update() override;

private:
    bool showsButtons = false;
};

}  // namespace game
