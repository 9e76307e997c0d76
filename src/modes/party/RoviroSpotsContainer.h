#pragma once

#include <vector>

#include "core/Singleton.h"
#include "modes/party/RoviroSpot.h"

namespace game::Code::Logic::DedevuzMod {

// All spots of a map for figures that sing.
class RoviroSpotsContainer : public NewestSingleton<RoviroSpotsContainer> {
public:
    std::vector<Ref<RoviroSpot>> _roviroSpots;

    const std::vector<Ref<RoviroSpot>>& RoviroSpots() const { return _roviroSpots; }
    RoviroSpot* GetRoviroSpot(int number, RoviroType roviroType) const;
    RoviroSpot* GetRoviroSpot(const Roviro& sprunk) const;  // where it stands
    void LetIn(Roviro& figure) const;                       // onto the spot that waits for it
};

}  // namespace game::Code::Logic::DedevuzMod
