#pragma once

#include <string>
#include <vector>

#include "engine/ui/DropDown.h"
#include "online/session/RealtimeRegionSelector.h"

namespace game::TarnwickOnline {

// Shows the regions as "EU | 32ms", near ones in green and far ones in red, also while its list is open.
class RegionDropdownView : public Component {
public:
    using RegionInfo = RealtimeRegionSelector::RegionInfo;
    static constexpr int GoodPingThresholdMs = 125;  // a ping of this length or more counts as bad

    Ref<DropDown> _dropdown;
    Color _goodPingColor{0.16f, 0.82f, 0.38f}, _badPingColor{1, 0.29f, 0.29f}, _unknownPingColor{0.7f, 0.7f, 0.7f};
    Event<int> OnSelected;  // the player's choice

    void Render(const std::vector<RegionInfo>& regions, const std::string& selectedRealtimeCode);
    std::string BuildText(const RegionInfo& region) const;
    Color GetPingColor(int milliseconds) const;
    // Returns the first region's index for an unknown code.
    static int GetRegionIndex(const std::vector<RegionInfo>& regions, const std::string& realtimeCode);

    void Wake() override;

    // Builds a drop-down with everything that it needs.
    static DropDown& Build(GameObject& parent);
};

}  // namespace game::TarnwickOnline
