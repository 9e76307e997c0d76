#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/Json.h"

namespace game {

// Stores who owns what in the role-play city: each player's plot with everything on it, and his houses. It answers the
// requests that VeltroServer would send to a server. Used, with a file in the data folder, if the settings name no
// server.
class LandRegistry {
public:
    // Answers a request, such as "getPlotData" or "Kelvary-PlayerPropertyAdd". Returns nothing if the name or the body
    // isn't understood.
    std::optional<std::string> Answer(std::string_view request, std::string_view body);

    // Does the same with the registry in the data folder. Changes are stored when this returns; if that fails, it
    // returns nothing.
    static std::optional<std::string> AnswerLocally(std::string_view request, std::string_view body);

    RECORD_FIELDS(plots, houses)

private:
    struct Plot {
        std::string owner;
        int plot = -1;     // number of the plot; below 0 if the player has sold it
        std::string data;  // a PlotStateData

        RECORD_FIELDS(owner, plot, data)
    };
    struct House {
        std::string owner;
        int plot = 0, house = 0;

        RECORD_FIELDS(owner, plot, house)
    };

    // Gives the player what he owns here under a former id of his data folder: it gets another one when he copies it to
    // a computer on which he has played before.
    void GiveTo(const std::string& player);
    std::string PlotOf(const std::string& owner) const;
    std::string HousesOf(const std::string& owner) const;

    std::vector<Plot> plots;
    std::vector<House> houses;  // in the order in which they were bought
};

}  // namespace game
