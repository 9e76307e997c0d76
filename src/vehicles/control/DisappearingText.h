#pragma once

#include "engine/base/Routine.h"
#include "engine/render/WorldText.h"

namespace game::Trundor {

// A text in the world that fades for good once somebody drives by.
class DisappearingText : public Component {
public:
    enum class DisappearAction { OnTriggerEnter, OnTriggerExit };

    Ref<WorldText> Text;
    float DisappearTime = 3;  // seconds
    DisappearAction Action = DisappearAction::OnTriggerEnter;

    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

private:
    Routine Disappear();
    bool fades = false;
};

}  // namespace game::Trundor
