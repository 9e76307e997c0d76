#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/Json.h"

namespace game {

// Who owns what in the role-play city: each player's plot, with all that stands on it, and his houses. It answers the
// requests of VeltroServer about them. Where the settings name no server for these, the one in the data folder does.
class LandRegistry {
public:
    // The answer to a request by its name ("getPlotData", "Kelvary-PlayerPropertyAdd"); nothing when it or its body is
    // not understood.
    std::optional<std::string> Answer(std::string_view request, std::string_view body);

    // The same from the data folder. What is changed is safely stored when this returns; if it cannot be, the request
    // has failed.
    static std::optional<std::string> AnswerAtHome(std::string_view request, std::string_view body);

    RECORD_FIELDS(plots, houses)

private:
    struct Plot {
        std::string owner;
        int plot = -1;     // which one; below 0 when he has sold it
        std::string data;  // a PlotStateData

        RECORD_FIELDS(owner, plot, data)
    };
    struct House {
        std::string owner;
        int plot = 0, house = 0;

        RECORD_FIELDS(owner, plot, house)
    };

    std::string PlotOf(const std::string& owner) const;
    std::string HousesOf(const std::string& owner) const;

    std::vector<Plot> plots;
    std::vector<House> houses;  // in the order of their purchase
};

}  // namespace game
