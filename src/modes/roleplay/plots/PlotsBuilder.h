#pragma once

#include "modes/roleplay/plots/PlotArea.h"

namespace game {

// Makes a square place, of this many metres a side, a plot. Its children "Buyer" and "Sign" are where buyers stand, and
// the foot of the board that says whose it is; either may be missing.
PlotArea& MakePlot(GameObject& place, int number, float side);

// What keeps the buildings on these plots.
void MakePlotKeeper(GameObject& city, const std::vector<Ref<PlotArea>>& plots);

}  // namespace game
