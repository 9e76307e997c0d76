#pragma once

#include "modes/roleplay/plots/PlotArea.h"

namespace game {

// Makes a plot of this square place, `side` metres long. Its child "Buyer" is where buyers stand, and "Sign" the foot
// of the board that names the owner; either may be missing.
PlotArea& MakePlot(GameObject& place, int number, float side);

// Adds the PlotAreaSaveManager, which saves the buildings on these plots.
void MakePlotKeeper(GameObject& city, const std::vector<Ref<PlotArea>>& plots);

}  // namespace game
