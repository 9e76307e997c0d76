#pragma once

#include <map>
#include <vector>

#include "core/Singleton.h"
#include "engine/base/Routine.h"
#include "menu/MarkNew.h"

namespace game {

// Lets the badges of a scene decide whether they show, the most important first.
class NewMarksManager : public NewestSingleton<NewMarksManager> {
public:
    void Inititialize();
    void CheckMarks();

    void Start() override { StartRoutine(Begin()); }

private:
    Routine Begin();

    std::map<int, std::vector<Ref<MarkNew>>> marksWithPriors;
};

}  // namespace game
