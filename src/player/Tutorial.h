#pragma once

#include "core/Singleton.h"

namespace game {

// Leads a new player through his first steps with the spawn panel.
class Tutorial : public SingletonHolder<Tutorial> {
public:
    std::vector<Ref<GameObject>> steps;  // hints, one shown at a time

    void AddStep();

    void Wake() override;

private:
    void Show();

    int step = 0;
};

}  // namespace game
