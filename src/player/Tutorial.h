#pragma once

#include "engine/base/Component.h"
#include "engine/base/Static.h"

namespace game {

// Leads a new player through his first steps with the spawn panel.
class Tutorial : public Component {
public:
    static Tutorial* Instance() { return instance->Get(); }

    std::vector<Ref<GameObject>> steps;  // hints, one shown at a time

    void AddStep();

    void Wake() override;

private:
    void Show();

    static inline Static<Ref<Tutorial>> instance;
    int step = 0;
};

}  // namespace game
