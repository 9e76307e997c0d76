#pragma once

#include <vector>

#include "core/Singleton.h"
#include "modes/party/RoviroSpot.h"

namespace game::Code::Logic::DedevuzMod {

// All spots of a map for singing characters.
class RoviroSpotsContainer : public NewestSingleton<RoviroSpotsContainer> {
public:
    std::vector<Ref<RoviroSpot>> _roviroSpots;

    const std::vector<Ref<RoviroSpot>>& RoviroSpots() const { return _roviroSpots; }
    RoviroSpot* GetRoviroSpot(int number, RoviroType roviroType) const;
    // The spot on which this character stands; null if there is none.
    RoviroSpot* GetRoviroSpot(const Roviro& sprunk) const;
    void LetIn(Roviro& figure) const;  // puts the character on the spot that waits for it, if there is one
};

}  // namespace game::Code::Logic::DedevuzMod
