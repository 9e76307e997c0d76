#include "modes/roleplay/plots/LandRegistry.h"

#include <algorithm>
#include <ranges>

#include "content/VeltroServer.h"
#include "core/RecordFile.h"
#include "modes/roleplay/plots/PlotStateData.h"

namespace game {

namespace {

struct PlotRequest {
    std::string deviceId;
    std::optional<int> plot;
    std::string data;

    RECORD_FIELDS(deviceId, plot, data)
};

struct PlotAnswer {
    int plot = -1;
    std::string data;

    RECORD_FIELDS(plot, data)
};

struct HouseRequest {
    std::string userid;
    std::optional<int> property_id, property_plot_id;

    RECORD_FIELDS(userid, property_id, property_plot_id)
};

// Whether the game has made this id for a data folder. Other ids belong to players who share the folder: they have
// chosen one of their own, with -veltroDeviceId.
bool IsOfDataFolder(const std::string& id) {
    return id.size() == 32 && id.find_first_not_of("0123456789abcdef") == id.npos;
}

}  // namespace

std::string LandRegistry::PlotOf(const std::string& owner) const {
    const auto found = std::ranges::find(plots, owner, &Plot::owner);
    return found == plots.end() ? "{}" : GeneralJson::Write(PlotAnswer{found->plot, found->data});
}

std::string LandRegistry::HousesOf(const std::string& owner) const {
    std::string list;
    for (const House& each : houses)
        if (each.owner == owner)
            list +=
                (list.empty() ? "\"" : ",\"") + std::to_string(each.plot) + "\":\"" + std::to_string(each.house) + "\"";
    return list.empty() ? "[]" : "{" + list + "}";
}

void LandRegistry::GiveTo(const std::string& player) {
    // Bought when the data folder had another id.
    const auto wasHis = [&](const auto& each) { return each.owner != player && IsOfDataFolder(each.owner); };
    const auto newest = std::find_if(plots.rbegin(), plots.rend(), wasHis);
    if (newest != plots.rend() && std::ranges::count(plots, player, &Plot::owner) == 0) {
        newest->owner = player;
        if (auto state = GeneralJson::Read<PlotStateData>(newest->data)) {
            state->ownerDeviceId = player;
            newest->data = GeneralJson::Write(*state);
        }
    }
    for (House& each : std::views::reverse(houses)) {
        const bool hasOther = std::ranges::any_of(
            houses, [&](const House& other) { return other.owner == player && other.plot == each.plot; });
        if (wasHis(each) && !hasOther) each.owner = player;
    }
}

std::optional<std::string> LandRegistry::Answer(std::string_view request, std::string_view body) {
    if (request == "getPlotData" || request == "setPlotData") {
        const auto asked = GeneralJson::Read<PlotRequest>(body);
        if (!asked || asked->deviceId.empty()) return {};
        if (request == "setPlotData") {
            if (!asked->plot) return {};
            std::erase_if(plots, [&](const Plot& each) { return each.owner == asked->deviceId; });
            plots.push_back({asked->deviceId, *asked->plot, asked->data});
        }
        return PlotOf(asked->deviceId);
    }
    if (request != "Kelvary-PlayerPropertyAdd" && request != "Kelvary-PlayerPropertyGetAll") return {};
    const auto asked = GeneralJson::Read<HouseRequest>(body);
    if (!asked || asked->userid.empty()) return {};
    if (request == "Kelvary-PlayerPropertyGetAll") return HousesOf(asked->userid);
    if (!asked->property_id || !asked->property_plot_id) return {};
    const auto same = std::ranges::find_if(houses, [&](const House& each) {
        return each.owner == asked->userid && each.plot == *asked->property_plot_id;
    });
    if (same != houses.end())
        same->house = *asked->property_id;
    else
        houses.push_back({asked->userid, *asked->property_plot_id, *asked->property_id});
    return "";
}

std::optional<std::string> LandRegistry::AnswerLocally(std::string_view request, std::string_view body) {
    std::optional<std::string> answer;
    const auto ask = [&](LandRegistry& registry) {
        const std::string before = PlainJson::Write(registry);
        if (VeltroServer::GetDeviceIdOverride().empty()) registry.GiveTo(VeltroServer::deviceId());
        answer = registry.Answer(request, body);
        return PlainJson::Write(registry) != before;
    };
    const Storing stored = RecordFile::Change<LandRegistry>(Files::Root() / "LandRegistry.json", ask);
    return stored == Storing::Failed ? std::nullopt : answer;
}

}  // namespace game
