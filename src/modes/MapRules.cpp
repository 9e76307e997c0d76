#include "modes/MapRules.h"

#include <algorithm>
#include <map>

#include "catalogue/ChooseButton.h"
#include "core/ModeRules.h"
#include "core/TellPlayer.h"
#include "core/iOSManager.h"
#include "engine/base/Scenes.h"
#include "engine/data/Resources.h"
#include "engine/nav/NavLimits.h"

namespace game {

namespace {

const std::map<std::string, MapRules>& SpecialMaps() {
    static const std::map<std::string, MapRules> none;
    const auto maps = Resources().Load<std::map<std::string, MapRules>>("maps/rules");
    return maps ? *maps : none;
}

bool Lists(const std::vector<std::string>& names, std::string_view name) { return std::ranges::count(names, name) > 0; }

// Whether players can go there. Behind the invisible walls of a map the ground goes on.
bool IsOnTheMap(Vector3 place) {
    const std::vector<NavLimits*> limits = FindComponents<NavLimits>();
    return limits.empty() || std::ranges::any_of(limits, [&](const NavLimits* each) {
               return Bounds(each->transform.Position() + each->center, each->size / 2).Contains(place);
           });
}

using NamesOf = std::vector<std::string> MapRules::*;

bool OpenMapHas(std::string_view name, NamesOf own, NamesOf without) {
    const MapRules& open = MapRules::OfOpenMap();
    return !Lists(open.*without, name) && std::ranges::none_of(SpecialMaps(), [&](const auto& each) {
        const MapRules& map = each.second;
        return &map != &open && Lists(map.*own, name) && !(map.ownEverywhereOnIos && iOSManager::IsIOS());
    });
}

// Applies the rules of the current map in the same way as those of a mode.
class OpenMap : public ModeRules {
public:
    bool IsPlayed() const override { return true; }
    bool HasTab(ChapterType tab) const override {
        return OpenMapHas(NameOf(tab), &MapRules::ownTabs, &MapRules::withoutTabs);
    }
    bool HasItem(ChapterType, const ChooseButton& item) const override { return MapRules::Carries(item); }
    bool HasTool(Syringe tool) const override { return !Lists(MapRules::OfOpenMap().withoutTools, NameOf(tool)); }
    bool MayPlace(Vector3 place, Asks asks) const override {
        if (IsOnTheMap(place)) return true;
        if (asks == Asks::ToAct) TellPlayer("Nobody can go there.");
        return false;
    }
    bool HasGravityGun() const override { return MapRules::OfOpenMap().gravityGun; }
    bool HasPortalGun() const override { return MapRules::OfOpenMap().portalGun; }
    bool RevivesAtStart() const override { return MapRules::OfOpenMap().revivesAtStart; }
    bool LeadsToFirstFight() const override { return !MapRules::OfOpenMap().ownGame; }
};

const ModeRules::Registration<OpenMap> openMap;

}  // namespace

const MapRules& MapRules::Of(std::string_view scene) {
    static const MapRules usual;
    const auto found = SpecialMaps().find(std::string(scene));
    return found == SpecialMaps().end() ? usual : found->second;
}

const MapRules& MapRules::OfOpenMap() {
    for (const auto& [scene, rules] : SpecialMaps())
        if (GetScenes().Find(scene)) return rules;
    return Of("");
}

bool MapRules::Carries(const ChooseButton& item) {
    const std::string_view name = item.roomVehicle.empty() ? NameOf(item.gameObjectType) : item.roomVehicle;
    return OpenMapHas(name, &MapRules::ownItems, &MapRules::withoutItems);
}

}  // namespace game
