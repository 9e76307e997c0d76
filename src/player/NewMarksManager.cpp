#include "player/NewMarksManager.h"

#include "engine/base/Coroutine.h"
#include "engine/base/World.h"

namespace game {

Routine NewMarksManager::Begin() {
    for (IActivateBeforeMarks* part : FindComponents<IActivateBeforeMarks>(true)) part->ActivateBeforeMarks();
    co_await Seconds(1);
    Inititialize();
}

void NewMarksManager::Inititialize() {
    marksWithPriors.clear();
    for (MarkNew* mark : FindComponents<MarkNew>(true)) {
        mark->Initialize();
        marksWithPriors[mark->priority].emplace_back(mark);
    }
    CheckMarks();
}

void NewMarksManager::CheckMarks() {
    const auto all = marksWithPriors;
    for (auto marks = all.rbegin(); marks != all.rend(); ++marks)
        for (const Ref<MarkNew>& mark : marks->second)
            if (mark) mark->TrySwitchNewMark();
}

}  // namespace game
