#include "modes/ModeRules.h"

#include <vector>

namespace game {

namespace {

// Made before main(), by modes in any order.
std::vector<std::unique_ptr<ModeRules>>& Modes() {
    static std::vector<std::unique_ptr<ModeRules>> modes;
    return modes;
}

// An answer that differs from free building counts.
class AllPlayed : public ModeRules {
public:
    using Tabs = std::optional<std::set<ChapterType>>;
    using Turn = std::optional<Quaternion>;

    bool HasTab(ChapterType tab) const override { return Ask(&ModeRules::HasTab, tab); }
    bool HasItem(ChapterType tab, const ChooseButton& item) const override {
        return Ask(&ModeRules::HasItem, tab, item);
    }
    bool HasTool(Syringe tool) const override { return Ask(&ModeRules::HasTool, tool); }
    Tabs ChosenTabs() const override { return Ask(&ModeRules::ChosenTabs); }
    bool KeepsInRooms(ChapterType tab) const override { return Ask(&ModeRules::KeepsInRooms, tab); }
    ChapterType FirstTab(ChapterType usual) const override { return Ask(&ModeRules::FirstTab, usual); }
    GameObjectType FirstObject(GameObjectType usual) const override { return Ask(&ModeRules::FirstObject, usual); }
    bool HasRoles() const override { return Ask(&ModeRules::HasRoles); }
    bool RoleChoosesItems(ChapterType tab) const override { return Ask(&ModeRules::RoleChoosesItems, tab); }

    bool MayPlace(Vector3 place) const override { return Ask(&ModeRules::MayPlace, place); }
    bool MayBuild(Vector3 place, const GameObject* part, Turn turn) const override {
        return Ask(&ModeRules::MayBuild, place, part, turn);
    }
    bool MayErase(const GameObject& thing) const override { return Ask(&ModeRules::MayErase, thing); }
    bool KeepsThingsApart() const override { return Ask(&ModeRules::KeepsThingsApart); }
    bool BuildsCompositions() const override { return Ask(&ModeRules::BuildsCompositions); }

    bool HasGravityGun() const override { return Ask(&ModeRules::HasGravityGun); }
    bool HasPortalGun() const override { return Ask(&ModeRules::HasPortalGun); }
    bool HasJetpack() const override { return Ask(&ModeRules::HasJetpack); }
    bool IsBareHanded() const override { return Ask(&ModeRules::IsBareHanded); }

    bool FightsInTeams() const override { return Ask(&ModeRules::FightsInTeams); }
    bool FightsBosses() const override { return Ask(&ModeRules::FightsBosses); }
    bool IsSafeAt(Vector3 place) const override { return Ask(&ModeRules::IsSafeAt, place); }

    bool HasCraftGuns() const override { return Ask(&ModeRules::HasCraftGuns); }
    bool HasGunSeats() const override { return Ask(&ModeRules::HasGunSeats); }
    bool ChangesView() const override { return Ask(&ModeRules::ChangesView); }

private:
    template <class Answer, class... About>
    static Answer Ask(Answer (ModeRules::*question)(About...) const, const std::type_identity_t<About>&... about) {
        static const ModeRules freeBuilding;
        const Answer usual = (freeBuilding.*question)(about...);
        for (const auto& mode :
             Modes())  // most have nothing to say, and whether they are played costs more to find out
            if (Answer answer = ((*mode).*question)(about...); answer != usual && mode->IsPlayed()) return answer;
        return usual;
    }
};

}  // namespace

void ModeRules::Register(std::unique_ptr<ModeRules> mode) { Modes().push_back(std::move(mode)); }

const ModeRules& ModeRules::Current() {
    static const AllPlayed current;
    return current;
}

}  // namespace game
