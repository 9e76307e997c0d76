#pragma once

#include "catalogue/ChooseButton.h"

namespace game {

class AnomalyConfig;

// An anomaly in the spawn panel. A tap brings it over the map, and tells the panel that it was the last.
class ChooseAnomalyButton : public ChooseButton {
public:
    const AnomalyConfig* config = nullptr;  // in the data bank, which stays

    void Setup(const AnomalyConfig& anomaly);

    EChooseButtonType ButtonType() const override { return EChooseButtonType::Anomaly; }
    Task<> SetCurrentObject() override;
    void SetActiveFrame() override;
    std::string GetNameToSave() const override { return "Anomaly" + Name(); }
    // It is named after its anomaly.
    void TryFindName() override {}
    void SetNames() override {}
};

}  // namespace game
