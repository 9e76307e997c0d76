#pragma once

#include "catalogue/ChooseButton.h"

namespace game {

class AnomalyConfig;

// The button of an anomaly in the spawn panel. A tap starts the anomaly and makes it the last choice of the panel.
class ChooseAnomalyButton : public ChooseButton {
public:
    const AnomalyConfig* config = nullptr;  // points into the data bank, which is never removed

    void Setup(const AnomalyConfig& anomaly);

    EChooseButtonType ButtonType() const override { return EChooseButtonType::Anomaly; }
    Task<> SetCurrentObject() override;
    void SetActiveFrame() override;
    std::string GetNameToSave() const override { return "Anomaly" + Name(); }
    // The button has the name of its anomaly, so none is looked for.
    void TryFindName() override {}
    void SetNames() override {}
};

}  // namespace game
