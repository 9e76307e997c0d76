#pragma once

#include <map>
#include <vector>

#include "engine/base/Routine.h"
#include "engine/base/Static.h"
#include "menu/MarkNew.h"

namespace game {

// Lets the badges of a scene decide whether they show, the most important first.
class NewMarksManager : public Component {
public:
    static NewMarksManager* Instance() { return instance->Get(); }

    void Inititialize();
    void CheckMarks();

    void Wake() override { instance = Ref<NewMarksManager>(this); }
    void Start() override { StartRoutine(Begin()); }

private:
    Routine Begin();

    static inline Static<Ref<NewMarksManager>> instance;
    std::map<int, std::vector<Ref<MarkNew>>> marksWithPriors;
};

}  // namespace game
