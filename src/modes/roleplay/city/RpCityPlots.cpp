#include "modes/roleplay/city/RpCityScene.h"
#include "modes/roleplay/plots/PlotsBuilder.h"

namespace game::RpCity {

// Adds the plots that players can buy and build on.
void AddPlots(GameObject& city) {
    std::vector<Ref<PlotArea>> plots;
    for (int i = 0; i < PlotCount; ++i)
        plots.emplace_back(MakePlot(GetPlace(city, "Plot_" + std::to_string(i)).gameObject, i, PlotSide));
    MakePlotKeeper(city, plots);
}

}  // namespace game::RpCity
