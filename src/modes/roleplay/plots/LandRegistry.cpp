#include "modes/roleplay/plots/LandRegistry.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/data/FileLock.h"
#include "engine/data/Files.h"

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

std::optional<std::string> LandRegistry::AnswerAtHome(std::string_view request, std::string_view body) {
    const Files::Path file = Files::Root() / "LandRegistry.json";
    const FileLock lock(file);  // another game of this player may be running
    std::string problem;
    const auto text = Files::Read(file, &problem);
    if (!problem.empty()) {  // what it holds may be read another time
        Log::Error("LandRegistry.json cannot be read: " + problem);
        return {};
    }
    LandRegistry registry =
        text ? PlainJson::Read<LandRegistry>(*text, &problem).value_or(LandRegistry()) : LandRegistry();
    if (!problem.empty()) {
        Log::Error("LandRegistry.json is damaged and is set aside: " + problem);
        if (!Files::SetAside(file)) return {};
    }
    const std::string before = PlainJson::Write(registry);
    auto answer = registry.Answer(request, body);
    const std::string now = PlainJson::Write(registry);
    if (now == before || Files::Write(file, now, &problem)) return answer;
    Log::Error("LandRegistry.json cannot be stored: " + problem);
    return {};
}

}  // namespace game
