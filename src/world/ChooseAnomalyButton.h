#pragma once

#include "catalogue/ChooseButton.h"

namespace game {

// An anomaly in the spawn panel. A tap brings it over the map, and tells the panel that it was the last.
class ChooseAnomalyButton : public ChooseButton {
public:
    EChooseButtonType ButtonType() const override { return EChooseButtonType::Anomaly; }
    Task<> SetCurrentObject() override = 0;
};

}  // namespace game
