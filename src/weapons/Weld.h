#pragma once

#include "weapons/StiffTie.h"

namespace game {

// Joins two things so that they move as one and the gravity gun takes them together. It can't be seen, and holds until
// one of them is gone. Saves contain it.
class Weld : public StiffTie {
public:
    static Weld& Join(Body& first, Body& second);
};

}  // namespace game
