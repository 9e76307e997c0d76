#pragma once

#include "engine/base/Routine.h"

namespace game {

// A component that runs routines for plain objects.
class ICoroutineRunner {
public:
    virtual ~ICoroutineRunner() = default;
    virtual RoutineHandle StartCoroutine(Routine routine) = 0;
    virtual void StopCoroutine(const RoutineHandle& routine) = 0;
};

}  // namespace game
