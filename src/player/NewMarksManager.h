#pragma once

#include <map>
#include <vector>

#include "core/Singleton.h"
#include "engine/base/Routine.h"
#include "menu/MarkNew.h"

namespace game {

// Tells the "new" badges of a scene, the most important first, to decide whether they show.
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
