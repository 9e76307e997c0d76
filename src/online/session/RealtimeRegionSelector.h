#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/Component.h"
#include "engine/net/RealtimeClient.h"

namespace game::TarnwickOnline {

class RegionDropdownView;

// The player chooses in which region of the world he plays, and sees how far away each of them is. The choice lasts;
// whoever is on the master server moves at once, whoever is in a room when he has left it.
class RealtimeRegionSelector : public Component {
public:
    struct RegionInfo {
        std::string DisplayName = "USA, East", IsoCode = "US";
        std::string RealtimeCode = "us";  // of the realtime service
        int PingMs = UnknownPingMs;
    };
    static constexpr int UnknownPingMs = -1;
    static constexpr float AllRegionsPingRefreshInterval = 2;  // real seconds

    Ref<RegionDropdownView> _view;

    // --- The choice on this device ---
    static std::string GetSavedOrDefaultRealtimeCode();
    static void SaveSelectedRealtimeCode(const std::string& code);

    const std::vector<RegionInfo>& Regions() const { return _regions; }
    const RegionInfo* SelectedRegion() const { return GetRegionByRealtimeCode(GetSavedOrDefaultRealtimeCode()); }
    const RegionInfo* GetRegionByRealtimeCode(const std::string& code) const;  // null: there is none
    void SelectRegion(int index);
    void SelectRegion(const std::string& code);  // an unknown one selects the default

    void Wake() override;
    void Update() override;
    void OnDisable() override { pings = {}; }

private:
    class Pings;

    std::vector<RegionInfo> _regions;
    std::shared_ptr<Pings> pings;  // the measurement under way
    double nextPings = 0;          // real time
};

}  // namespace game::TarnwickOnline
