#pragma once

#include <functional>

#include "engine/base/Component.h"
#include "engine/base/Routine.h"

namespace game {

// The page of the spawn panel with the anomalies. It creates its own items, one a frame.
class AnomaliesTabContent : public Component {
public:
    Ref<GameObject> buttonPrefab;  // a ChooseAnomalyButton

    Routine Init(std::function<void()> whenDone);
};

}  // namespace game
