#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <type_traits>
#include <vector>

#include "core/GameObjectType.h"
#include "core/LootType.h"
#include "core/Syringe.h"
#include "engine/math/Quaternion.h"
#include "engine/math/Vector.h"

namespace game {

class ChooseButton;
class RulesInForce;

// Tells what players may do in the current game. This base class answers for free building. A mode overrides what
// differs and registers itself in its own file: `const ModeRules::Registration<KillOrDie> killOrDie;`.
//
// Several sets of rules can apply at once: those of the room's mode, the map, its plots, and the private lobby from
// which the players came. Something is allowed only if none of them forbids it. They are asked every time, because the
// answers change with the phases of a mode. They must be able to answer even while they don't apply.
//
// To add a question, declare it here with the answer for free building, and in RulesInForce, through which the game
// asks it.
class ModeRules {
public:
    static const RulesInForce& Current();  // all rules that apply now, as one
    template <class Mode> struct Registration {
        Registration() { Register(std::make_unique<Mode>()); }
    };

    virtual ~ModeRules() = default;
    // Whether these rules apply now. The answer comes from the room's mode, the open scene, or objects on the map.
    virtual bool IsPlayed() const { return false; }

    // --- The spawn menu ---
    virtual bool HasTab(ChapterType) const { return true; }
    virtual bool HasItem(ChapterType /*tab*/, const ChooseButton&) const { return true; }
    virtual bool HasTool(Syringe) const { return true; }  // a mode of the tool gun
    // If it has a value, only these tabs are shown, whatever other rules say.
    virtual std::optional<std::set<ChapterType>> ChosenTabs() const { return {}; }
    // Whether a tab is shown that is otherwise hidden in rooms.
    virtual bool KeepsInRooms(ChapterType) const { return false; }
    // The tab that is open and the object that is selected when the game begins. None: nothing is selected.
    virtual ChapterType FirstTab(ChapterType usual) const { return usual; }
    virtual GameObjectType FirstObject(GameObjectType usual) const { return usual; }
    // The player is guided to place an opponent and fight it.
    virtual bool LeadsToFirstFight() const { return true; }
    // Each player has a role, which decides what he may use.
    virtual bool HasRoles() const { return false; }
    // The player's role decides about each item of this tab, even about items that he hasn't earned.
    virtual bool RoleChoosesItems(ChapterType) const { return false; }

    // --- Building ---
    // ToAct: the player is about to do it. If it is refused, he is told why; if it is allowed, some rules make him wait
    // before the next time.
    enum class Asks { ToKnow, ToAct };
    // Whether the player may place something at this position now.
    virtual bool MayPlace(Vector3, Asks) const { return true; }
    // Whether the player may build at this position: put down `part`, with this rotation or its present one. Without a
    // part: remove what stands there.
    virtual bool MayBuild(Vector3, const GameObject* /*part*/, std::optional<Quaternion>, Asks) const { return true; }
    virtual bool MayRemove(const GameObject&, Asks) const { return true; }  // with the tool gun
    virtual bool MayErase(const GameObject&) const { return true; }         // when the whole map is cleared
    // Players can't grab the things of others, except houses, buses and what stands in their own door.
    virtual bool KeepsThingsApart() const { return false; }
    virtual bool BuildsCompositions() const { return false; }  // the player builds a composition instead of a map

    // --- Weapons and tools ---
    // Without it, players in a room get a gravity gun only to place what they have chosen in the catalogue.
    virtual bool HasGravityGun() const { return true; }
    virtual bool HasGuns() const { return true; }  // there is a button for guns
    virtual bool HasPortalGun() const { return false; }
    virtual bool HasJetpack() const { return true; }
    virtual bool HasLoot(TarnwickOnline::LootType) const { return true; }  // whether such loot lies about in rooms
    virtual bool IsBareHanded() const { return false; }  // the player starts only with his fists and the crowbar

    // --- Fights ---
    virtual bool FightsInTeams() const { return false; }  // players and actors of one team don't hurt each other
    // All players fight one actor, the boss. The device that runs the match controls it.
    virtual bool FightsBosses() const { return false; }
    virtual bool KeepsActors() const { return false; }      // the tool gun can neither remove nor resize actors
    virtual bool IsSafeAt(Vector3) const { return false; }  // the local player can't be hurt at this position
    virtual bool HasTruce() const { return false; }         // no player of the room can be hurt at the moment
    // Players who die start again at the beginning of the map, since they would fall again where they died.
    virtual bool RevivesAtStart() const { return false; }

    // --- Vehicles ---
    virtual bool HasCraftGuns() const { return true; }
    virtual bool HasGunSeats() const { return true; }
    virtual bool ChangesView() const { return true; }             // the driver can switch the camera
    virtual bool TankShotsAreAccidents() const { return false; }  // nobody is told who fired

private:
    friend class RulesInForce;
    static void Register(std::unique_ptr<ModeRules> mode);
    static const std::vector<std::unique_ptr<ModeRules>>& All();
};

// All rules that apply now, as one. If any of them differs from free building, its answer counts.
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

    // These only ask, without consequences. Before acting, call TryTo… instead: it tells the player why something is
    // refused, and may make him wait before the next time.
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
        // Asks the question first, as most rules give the usual answer and IsPlayed() costs more.
        for (const auto& mode : ModeRules::All())
            if (Answer answer = ((*mode).*question)(about...); answer != usual && mode->IsPlayed()) return answer;
        return usual;
    }
    static bool Try(const std::function<bool(const ModeRules&, Asks)>& question);
};

}  // namespace game
