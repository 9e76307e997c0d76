#include "online/session/RegionDropdownView.h"

#include <strings.h>

#include <algorithm>
#include <cmath>
#include <cstdio>

#include "engine/ui/Widgets.h"

namespace game::TarnwickOnline {

void RegionDropdownView::Wake() {
    if (_dropdown) _dropdown->OnValueChanged.Add(*this, [this](int index) { OnSelected(index); });
}

void RegionDropdownView::Render(const std::vector<RegionInfo>& regions, const std::string& selectedRealtimeCode) {
    if (regions.empty() || !_dropdown) return;
    std::vector<std::string> texts;
    for (const RegionInfo& region : regions) texts.push_back(BuildText(region));
    if (texts != _dropdown->Options()) _dropdown->SetOptions(std::move(texts));
    _dropdown->SetSilently(GetRegionIndex(regions, selectedRealtimeCode));
}

std::string RegionDropdownView::BuildText(const RegionInfo& region) const {
    const Color color = GetPingColor(region.PingMs);
    const auto channel = [](float part) { return int(std::lround(part * 255)); };
    char colorText[8];
    std::snprintf(colorText, sizeof colorText, "#%02X%02X%02X", channel(color.r), channel(color.g), channel(color.b));
    return region.IsoCode + " | <color=" + colorText + ">" +
           (region.PingMs < 0 ? "--" : std::to_string(region.PingMs)) + "ms</color>";
}

Color RegionDropdownView::GetPingColor(int milliseconds) const {
    if (milliseconds < 0) return _unknownPingColor;
    return milliseconds < GoodPingThresholdMs ? _goodPingColor : _badPingColor;
}

int RegionDropdownView::GetRegionIndex(const std::vector<RegionInfo>& regions, const std::string& realtimeCode) {
    const auto found = std::ranges::find_if(regions, [&](const RegionInfo& region) {
        return strcasecmp(region.RealtimeCode.c_str(), realtimeCode.c_str()) == 0;
    });
    return found == regions.end() ? 0 : int(found - regions.begin());
}

DropDown& RegionDropdownView::Build(GameObject& parent) {
    DropDown& dropdown = Widgets::MakeDropDown(parent, "Regions");
    auto& view = dropdown.gameObject.AddComponent<RegionDropdownView>(
        [&](RegionDropdownView& made) { made._dropdown = dropdown; });
    dropdown.gameObject.AddComponent<RealtimeRegionSelector>([&](auto& selector) { selector._view = view; });
    return dropdown;
}

}  // namespace game::TarnwickOnline
