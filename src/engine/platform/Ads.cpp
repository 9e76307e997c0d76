#include "engine/platform/Ads.h"

#include "engine/platform/Platform.h"

namespace engine {

void Ads::Initialize() {
    if (std::exchange(starting, true)) return;
    Platform().After(behaviour.loadSeconds, [this] {
        initialized = true;
        OnInitialized();
    });
}

void Ads::Load(AdFormat format, const std::string& id) {
    Unit& unit = units[id];
    unit.format = format;
    if (unit.loading || unit.ready) return;
    unit.loading = true;
    Platform().After(behaviour.loadSeconds, [this, id] {
        Unit& unit = units[id];
        const AdFormat format = unit.format;
        unit.loading = false;
        unit.ready = behaviour.available;
        if (unit.ready)
            OnLoaded(format);
        else
            OnLoadFailed(format, "NoFill");
    });
}

bool Ads::IsReady(const std::string& id) const {
    auto unit = units.find(id);
    return unit != units.end() && unit->second.ready;
}

void Ads::Show(const std::string& id) {
    const bool works = IsReady(id) && shown.empty() && behaviour.end != Behaviour::End::Failed;
    Unit& unit = units[id];
    unit.ready = false;
    if (!works) {
        Platform().After(0, [this, format = unit.format] { OnDisplayFailed(format, "CannotShow"); });
        return;
    }
    shown = id;
    Platform().After(behaviour.showSeconds, [this, id] { Close(id); });
}

void Ads::Close(const std::string& id) {
    const AdFormat format = units[id].format;
    shown.clear();
    OnRevenuePaid({.unit = id, .format = format, .revenue = behaviour.revenue});
    if (format == AdFormat::Rewarded && behaviour.end == Behaviour::End::Rewarded) OnRewarded(format);
    OnHidden(format);
}

void Ads::ShowBanner(const std::string& unit) {
    if (!banner.empty()) return;
    banner = unit;
    OnRevenuePaid({.unit = unit, .format = AdFormat::Banner, .revenue = behaviour.revenue});
}

void Ads::HideBanner() { banner.clear(); }

void Ads::RequestBid(const std::string&, int, int, std::function<void(const std::string&, const std::string&)> done) {
    Platform().After(0, [this, done = std::move(done)] { done(behaviour.bid, behaviour.bid.empty() ? "NoBid" : ""); });
}

}  // namespace engine
