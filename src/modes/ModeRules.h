#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <type_traits>
#include <vector>

#include "core/GameObjectType.h"
#include "engine/math/Quaternion.h"
#include "engine/math/Vector.h"
#include "weapons/LootType.h"
#include "weapons/Syringe.h"

namespace game {

class ChooseButton;
class RulesInForce;

// What is allowed in what is being played. This base is free building, and a mode overrides what differs from it and
// registers itself in its own file: `const ModeRules::Registration<KillOrDie> killOrDie;`.
//
// Several are played at once: the mode of a room, the map, its plots, the private lobby that the players came from.
// What one of them refuses is refused; who asks learns only the outcome. They are asked every time, since the phases of
// a mode change the answers, and must also have one while they are not played.
//
// A new question stands here, with the answer of free building, and in RulesInForce, where the game asks it.
class ModeRules {
public:
    static const RulesInForce& Current();  // of all that is being played
    template <class Mode> struct Registration {
        Registration() { Register(std::make_unique<Mode>()); }
    };

    virtual ~ModeRules() = default;
    // A room's mode tells, the open scene, or what stands on the map.
    virtual bool IsPlayed() const { return false; }

    // --- The spawn panel ---
    virtual bool HasTab(ChapterType) const { return true; }
    virtual bool HasItem(ChapterType /*tab*/, const ChooseButton&) const { return true; }
    virtual bool HasTool(Syringe) const { return true; }  // a mode of the tool gun
    // The only tabs that there are, where somebody chooses them whatever else is played.
    virtual std::optional<std::set<ChapterType>> ChosenTabs() const { return {}; }
    // Of the tabs that the panel hides in rooms.
    virtual bool KeepsInRooms(ChapterType) const { return false; }
    // What is open, and chosen to be placed, when play begins. None: nothing is chosen.
    virtual ChapterType FirstTab(ChapterType usual) const { return usual; }
    virtual GameObjectType FirstObject(GameObjectType usual) const { return usual; }
    // He comes to place somebody and fight him, and is shown how.
    virtual bool LeadsToFirstFight() const { return true; }
    // Each player has a role, which says what he may use.
    virtual bool HasRoles() const { return false; }
    // The role decides on each item of this tab, also on those that the player has not earned.
    virtual bool RoleChoosesItems(ChapterType) const { return false; }

    // --- Building ---
    // ToAct: the player is about to do it. If it is refused, he reads why, and some rules make him wait before the next
    // time.
    enum class Asks { ToKnow, ToAct };
    // Whether the player may place something there now.
    virtual bool MayPlace(Vector3, Asks) const { return true; }
    // Whether he may build there: set the part down, turned like this or as it is, or without one take out what stands
    // there.
    virtual bool MayBuild(Vector3, const GameObject* /*part*/, std::optional<Quaternion>, Asks) const { return true; }
    virtual bool MayRemove(const GameObject&, Asks) const { return true; }  // with the tool gun
    virtual bool MayErase(const GameObject&) const { return true; }         // with the whole map
    // Nobody takes hold of the things of others, other than houses and buses.
    virtual bool KeepsThingsApart() const { return false; }
    virtual bool BuildsCompositions() const { return false; }  // not a map

    // --- In his hands ---
    // Without it, players of a room get one only to place what they choose in the catalogue.
    virtual bool HasGravityGun() const { return true; }
    virtual bool HasGuns() const { return true; }  // a button for them
    virtual bool HasPortalGun() const { return false; }
    virtual bool HasJetpack() const { return true; }
    virtual bool HasLoot(TarnwickOnline::LootType) const { return true; }  // it lies about in rooms
    virtual bool IsBareHanded() const { return false; }                    // he has his fists and the crowbar

    // --- Fights ---
    virtual bool FightsInTeams() const { return false; }  // players and actors of one team spare each other
    // All players fight one actor, the boss, whom the room's host moves.
    virtual bool FightsBosses() const { return false; }
    virtual bool KeepsActors() const { return false; }      // the tool gun neither removes nor resizes them
    virtual bool IsSafeAt(Vector3) const { return false; }  // nobody hurts the own player there
    virtual bool HasTruce() const { return false; }         // for now no player of the room is hurt
    // Players who die begin at the start of the map, since they would fall again where they died.
    virtual bool RevivesAtStart() const { return false; }

    // --- Vehicles ---
    virtual bool HasCraftGuns() const { return true; }
    virtual bool HasGunSeats() const { return true; }
    virtual bool ChangesView() const { return true; }             // from behind the wheel
    virtual bool TankShotsAreAccidents() const { return false; }  // nobody is told who fired

private:
    friend class RulesInForce;
    static void Register(std::unique_ptr<ModeRules> mode);
    static const std::vector<std::unique_ptr<ModeRules>>& All();
};

// The rules of all that is being played, in one. An answer that differs from free building counts.
class RulesInForce {
public:
    using Tabs = std::optional<std::set<ChapterType>>;
    using Turn = std::optional<Quaternion>;

    bool HasTab(ChapterType tab) const { return Ask(&ModeRules::HasTab, tab); }
    bool HasItem(ChapterType tab, const ChooseButton& item) const { return Ask(&ModeRules::HasItem, tab, item); }
    bool HasTool(Syringe tool) const { return Ask(&ModeRules::HasTool, tool); }
    Tabs ChosenTabs() const { return Ask(&ModeRules::ChosenTabs); }
    bool KeepsInRooms(ChapterType tab) const { return Ask(&ModeRules::KeepsInRooms, tab); }
    ChapterType FirstTab(ChapterType usual) const { return Ask(&ModeRules::FirstTab, usual); }
    GameObjectType FirstObject(GameObjectType usual) const { return Ask(&ModeRules::FirstObject, usual); }
    bool LeadsToFirstFight() const { return Ask(&ModeRules::LeadsToFirstFight); }
    bool HasRoles() const { return Ask(&ModeRules::HasRoles); }
    bool RoleChoosesItems(ChapterType tab) const { return Ask(&ModeRules::RoleChoosesItems, tab); }

    // Without consequences. Whoever acts upon the answer tries instead: he reads why not, and may have to wait for the
    // next time.
    bool MayPlace(Vector3 place) const { return Ask(&ModeRules::MayPlace, place, Asks::ToKnow); }
    bool TryToPlace(Vector3 place) const {
        return Try([&](const ModeRules& mode, Asks asks) { return mode.MayPlace(place, asks); });
    }
    bool MayBuild(Vector3 place, const GameObject* part = nullptr, Turn turn = {}) const {
        return Ask(&ModeRules::MayBuild, place, part, turn, Asks::ToKnow);
    }
    bool TryToBuild(Vector3 place, const GameObject* part = nullptr, Turn turn = {}) const {
        return Try([&](const ModeRules& mode, Asks asks) { return mode.MayBuild(place, part, turn, asks); });
    }
    bool MayRemove(const GameObject& thing) const { return Ask(&ModeRules::MayRemove, thing, Asks::ToKnow); }
    bool TryToRemove(const GameObject& thing) const {
        return Try([&](const ModeRules& mode, Asks asks) { return mode.MayRemove(thing, asks); });
    }
    bool MayErase(const GameObject& thing) const { return Ask(&ModeRules::MayErase, thing); }
    bool KeepsThingsApart() const { return Ask(&ModeRules::KeepsThingsApart); }
    bool BuildsCompositions() const { return Ask(&ModeRules::BuildsCompositions); }

    bool HasGravityGun() const { return Ask(&ModeRules::HasGravityGun); }
    bool HasGuns() const { return Ask(&ModeRules::HasGuns); }
    bool HasPortalGun() const { return Ask(&ModeRules::HasPortalGun); }
    bool HasJetpack() const { return Ask(&ModeRules::HasJetpack); }
    bool HasLoot(TarnwickOnline::LootType loot) const { return Ask(&ModeRules::HasLoot, loot); }
    bool IsBareHanded() const { return Ask(&ModeRules::IsBareHanded); }

    bool FightsInTeams() const { return Ask(&ModeRules::FightsInTeams); }
    bool FightsBosses() const { return Ask(&ModeRules::FightsBosses); }
    bool KeepsActors() const { return Ask(&ModeRules::KeepsActors); }
    bool IsSafeAt(Vector3 place) const { return Ask(&ModeRules::IsSafeAt, place); }
    bool HasTruce() const { return Ask(&ModeRules::HasTruce); }
    bool RevivesAtStart() const { return Ask(&ModeRules::RevivesAtStart); }

    bool HasCraftGuns() const { return Ask(&ModeRules::HasCraftGuns); }
    bool HasGunSeats() const { return Ask(&ModeRules::HasGunSeats); }
    bool ChangesView() const { return Ask(&ModeRules::ChangesView); }
    bool TankShotsAreAccidents() const { return Ask(&ModeRules::TankShotsAreAccidents); }

private:
    using Asks = ModeRules::Asks;

    template <class Answer, class... About>
    static Answer Ask(Answer (ModeRules::*question)(About...) const, const std::type_identity_t<About>&... about) {
        static const ModeRules freeBuilding;
        const Answer usual = (freeBuilding.*question)(about...);
        // Most have nothing to say, and whether they are played costs more to find out.
        for (const auto& mode : ModeRules::All())
            if (Answer answer = ((*mode).*question)(about...); answer != usual && mode->IsPlayed()) return answer;
        return usual;
    }
    static bool Try(const std::function<bool(const ModeRules&, Asks)>& question);
};

}  // namespace game
