#include "player/CrosshairConfig.h"

#include <algorithm>

#include "core/Format.h"
#include "engine/base/EnumNames.h"
#include "engine/base/Log.h"

namespace game {

using Ombrevo::Kestrune::WeaponType;

namespace {

template <class Data>
GameObject* FindCrosshair(const std::vector<Data>& crosshairs, const auto& weapon, const std::string& problem) {
    for (const Data& data : crosshairs)
        if (std::ranges::count(data.WeaponTypes, weapon)) return data.Crosshair.Get();
    Log::Error("[CrosshairConfig]" + problem + ", returning default");
    return crosshairs.empty() ? nullptr : crosshairs.front().Crosshair.Get();
}

}  // namespace

GameObject* CrosshairConfig::GetCrosshairDataForWeapon_Offline(WeaponType type) const {
    return FindCrosshair(crosshairs, type, Format("(Mult) No crosshair data found for weapon type: {0}", NameOf(type)));
}

GameObject* CrosshairConfig::GetCrosshairDataForWeapon_Online(int id) const {
    return FindCrosshair(crosshairsOnline, id, Format("(Single) No crosshair data found for weapon id: {0}", id));
}

}  // namespace game
