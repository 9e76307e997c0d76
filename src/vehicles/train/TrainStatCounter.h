#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "engine/ui/CanvasRect.h"

namespace ZiraVidod {

using namespace engine;

// A number on strips of digits that roll, as on a mechanical counter. Each strip has the cells 0 to 9 and another 0
// below them.
class TrainStatCounter : public Component {
public:
    std::vector<Ref<CanvasRect>> counterStripes;  // the highest digit first
    float speedCount = 8;                         // part of the remaining way that the strips roll in a second
    bool isReverse = false;                       // the number counts down
    float cellHeight = 32;                        // canvas units

    void Meter(float targetValue);  // call it in every frame

    void Wake() override { stripeStates.resize(counterStripes.size()); }

private:
    struct StripeState {
        bool animatedToTen = false, snapped = false;
    };
    int FindCell(size_t strip, const std::string& digits);

    std::vector<StripeState> stripeStates;
};

}  // namespace ZiraVidod
