#include "online/session/RealtimeRegionSelector.h"

#include <strings.h>

#include <algorithm>

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/data/Preferences.h"
#include "online/session/NetCore.h"
#include "online/session/RegionDropdownView.h"

namespace game::TarnwickOnline {

namespace {

constexpr const char* preference = "CurrentRegion";

std::vector<RealtimeRegionSelector::RegionInfo> DefaultRegions() {
    return {{"USA, East", "US", "us"},     {"USA, West", "US", "usw"},    {"Europe", "EU", "eu"},
            {"Asia", "SG", "asia"},        {"Japan", "JP", "jp"},         {"Australia", "AU", "au"},
            {"Canada, East", "CA", "cae"}, {"India", "IN", "in"},         {"Russia", "RU", "ru"},
            {"South Africa", "ZA", "za"},  {"South America", "BR", "sa"}, {"South Korea", "KR", "kr"},
            {"Turkey", "TR", "tr"}};
}

bool IsSame(const std::string& code, const std::string& other) { return strcasecmp(code.c_str(), other.c_str()) == 0; }

// The region that the game is connected to. For a part of one, such as "eu/3", that is "eu".
std::string ConnectedCode() {
    const std::string region = Realtime().CurrentRegion();
    return region.substr(0, region.find('/'));
}

}  // namespace

// Measures the way to all regions once, with a connection of its own.
class RealtimeRegionSelector::Pings : public RealtimeListener {
public:
    Pings() {
        client.settings = Realtime().settings;
        client.AddListener(*this);
        client.ConnectToNameServer();
    }
    void OnRegions(const std::vector<Region>&) override { isDone = !client.PingRegions(); }
    void OnRegionsPinged(const std::vector<Region>& pinged) override {
        regions = pinged;
        isDone = true;
    }
    void OnDisconnected(DisconnectCause) override { isDone = true; }

    bool isDone = false;
    std::vector<Region> regions;

private:
    RealtimeClient client;
};

std::string RealtimeRegionSelector::GetSavedOrDefaultRealtimeCode() {
    const std::string saved = Preferences().GetText(preference);
    return saved.empty() ? RegionInfo().RealtimeCode : saved;
}

void RealtimeRegionSelector::SaveSelectedRealtimeCode(const std::string& code) {
    Preferences().SetText(preference, code.empty() ? RegionInfo().RealtimeCode : code);
    Preferences().Save();
}

const RealtimeRegionSelector::RegionInfo* RealtimeRegionSelector::GetRegionByRealtimeCode(
    const std::string& code) const {
    const auto found = std::ranges::find_if(_regions, [&](auto& region) { return IsSame(region.RealtimeCode, code); });
    return found == _regions.end() ? nullptr : &*found;
}

void RealtimeRegionSelector::Wake() {
    _regions = DefaultRegions();
    if (!_view) return;
    _view->OnSelected.Add(*this, [this](int index) { SelectRegion(index); });
    _view->Render(_regions, GetSavedOrDefaultRealtimeCode());
}

void RealtimeRegionSelector::Update() {
    if (pings && pings->isDone) {
        for (const Region& pinged : pings->regions)
            for (RegionInfo& region : _regions)
                if (region.RealtimeCode == pinged.code) region.PingMs = pinged.ping;
        pings = {};
    }
    if (!pings && Time().RealNow() >= nextPings && !Realtime().settings.server.empty()) {
        nextPings = Time().RealNow() + AllRegionsPingRefreshInterval;
        pings = std::make_shared<Pings>();
    }
    if (Realtime().IsConnected())
        for (RegionInfo& region : _regions)
            if (IsSame(region.RealtimeCode, ConnectedCode())) region.PingMs = Realtime().RoundTripTime();
    if (_view) _view->Render(_regions, GetSavedOrDefaultRealtimeCode());
}

void RealtimeRegionSelector::SelectRegion(int index) {
    if (index >= 0 && index < int(_regions.size())) SelectRegion(std::string(_regions[index].RealtimeCode));
}

void RealtimeRegionSelector::SelectRegion(const std::string& code) {
    const RegionInfo* known = GetRegionByRealtimeCode(code);
    const std::string selected = known ? known->RealtimeCode : RegionInfo().RealtimeCode;
    SaveSelectedRealtimeCode(selected);
    if (_view) _view->Render(_regions, selected);
    if (Realtime().InRoom())
        Log::Warning("The region is saved and counts once the room is left.");
    else if (NetCore* core = NetCore::Instance(); core && Realtime().IsOnMaster() && !IsSame(ConnectedCode(), selected))
        core->SwitchRegion(selected);
}

}  // namespace game::TarnwickOnline
