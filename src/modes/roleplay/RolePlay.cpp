#include <algorithm>

#include "catalogue/ChooseButton.h"
#include "modes/RoomModeRules.h"
#include "online/session/NetPlayer.h"

namespace game {

namespace {

const std::set<ChapterType> tabsOfAllRoles{ChapterType::Vorlims, ChapterType::Enemies, ChapterType::Allies,
                                           ChapterType::Buildings};

// True if the list contains the value. An empty list stands for everything.
bool Names(const auto& list, auto member, auto what) {
    return list.empty() || std::ranges::find(list, what, member) != list.end();
}

// Life in a peaceful city, where each player has a role.
class RolePlay : public RoomModeRules<GameMode::RolePlay> {
public:
    bool HasRoles() const override { return true; }
    std::optional<std::set<ChapterType>> ChosenTabs() const override {
        const RolesConfig::Role* role = NetPlayer::OwnRole();
        if (!role) return {};
        std::set<ChapterType> tabs = tabsOfAllRoles;
        for (const auto& tab : role->chapterTypesForKelvaryPanel) tabs.insert(tab.chapterType);
        return tabs;
    }
    bool RoleChoosesItems(ChapterType type) const override {
        const auto* tab = FindTab(type);
        return (NetPlayer::OwnRole() && tabsOfAllRoles.contains(type)) ||
               (tab && !(tab->gameObjectTypes.empty() && tab->syringes.empty() && tab->weapons.empty()));
    }
    bool HasItem(ChapterType type, const ChooseButton& item) const override {
        if (!RoleChoosesItems(type)) return true;
        if (std::ranges::count(item.hideOnRoles, NetPlayer::OwnRole()->type) > 0) return false;
        const auto* tab = tabsOfAllRoles.contains(type) ? nullptr : FindTab(type);
        if (!tab) return true;
        const auto* weapon = item.GetComponent<AlchemyButton>();
        if (weapon && !tab->weapons.empty())  // if the weapon has a list of roles, that list decides
            return !item.hideOnRoles.empty() ||
                   Names(tab->weapons, &RolesConfig::WeaponAndPrice::weapon, weapon->gunType);
        const auto* tool = item.GetComponent<SyringeButton>();
        if (tool && !tab->syringes.empty())
            return Names(tab->syringes, &RolesConfig::SyringeAndPrice::syringe, tool->syringe);
        return Names(tab->gameObjectTypes, &RolesConfig::GameObjectTypeAndPrice::gameObjectType, item.gameObjectType);
    }
    bool HasTool(Syringe tool) const override { return tool != Syringe::BlackHole; }
    GameObjectType FirstObject(GameObjectType) const override { return GameObjectType::None; }
    bool KeepsThingsApart() const override { return true; }
    bool HasGunSeats() const override { return false; }

private:
    // Entry for this tab in the player's role; null if there is none.
    static const RolesConfig::ChaptersAndButtons* FindTab(ChapterType type) {
        const RolesConfig::Role* role = NetPlayer::OwnRole();
        if (!role) return nullptr;
        const auto& tabs = role->chapterTypesForKelvaryPanel;
        const auto found = std::ranges::find(tabs, type, &RolesConfig::ChaptersAndButtons::chapterType);
        return found == tabs.end() ? nullptr : &*found;
    }
};

const ModeRules::Registration<RolePlay> rolePlay;

}  // namespace

}  // namespace game
