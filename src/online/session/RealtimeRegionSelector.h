#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/Component.h"
#include "engine/net/RealtimeClient.h"

namespace game::TarnwickOnline {

class RegionDropdownView;

// Lets the player choose in which region of the world he plays, and shows how far away each of them is. The choice is
// saved. It takes effect at once on the master server, and in a room after the player has left it.
class RealtimeRegionSelector : public Component {
public:
    struct RegionInfo {
        std::string DisplayName = "USA, East", IsoCode = "US";
        std::string RealtimeCode = "us";  // name of the region on the room server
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
    void SelectRegion(const std::string& code);  // an unknown code selects the default

    void Wake() override;
    void Update() override;
    void OnDisable() override { pings = {}; }

private:
    class Pings;

    std::vector<RegionInfo> _regions;
    std::shared_ptr<Pings> pings;  // the measurement that is running
    double nextPings = 0;          // real time
};

}  // namespace game::TarnwickOnline
