#pragma once

#include <memory>
#include <optional>
#include <set>

#include "catalogue/GameObjectType.h"
#include "engine/math/Quaternion.h"
#include "engine/math/Vector.h"
#include "weapons/Syringe.h"

namespace game {

class ChooseButton;

// What is allowed in what is being played. This base is free building, and a mode overrides what differs from it and
// registers itself in its own file: `const ModeRules::Registration<KillOrDie> killOrDie;`.
//
// Several are played at once: the mode of a room, the map, its plots, the private lobby that the players came from.
// What one of them refuses is refused; who asks learns only the outcome. They are asked every time, since the phases of
// a mode change the answers, and must also have one while they are not played.
class ModeRules {
public:
    static const ModeRules& Current();  // of all that is being played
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
    // Each player has a role, which says what he may use.
    virtual bool HasRoles() const { return false; }
    // The role decides on each item of this tab, also on those that the player has not earned.
    virtual bool RoleChoosesItems(ChapterType) const { return false; }

    // --- Building ---
    // Whether the player may place something there now. He reads why not, and may have to wait for the next time.
    virtual bool MayPlace(Vector3) const { return true; }
    // Whether he may build there: set the part down, turned like this or as it is, or without one take out what stands
    // there. He reads why not.
    virtual bool MayBuild(Vector3, const GameObject* /*part*/ = nullptr, std::optional<Quaternion> = {}) const {
        return true;
    }
    virtual bool MayErase(const GameObject&) const { return true; }  // with the whole map
    // Nobody takes hold of the things of others, other than houses and buses.
    virtual bool KeepsThingsApart() const { return false; }
    virtual bool BuildsCompositions() const { return false; }  // not a map

    // --- In his hands ---
    virtual bool HasGravityGun() const { return true; }
    virtual bool HasPortalGun() const { return false; }
    virtual bool HasJetpack() const { return true; }
    virtual bool IsBareHanded() const { return false; }  // he has his fists and the crowbar

    // --- Fights ---
    virtual bool FightsInTeams() const { return false; }  // players and actors of one team spare each other
    // All players fight one actor, the boss, whom the room's host moves.
    virtual bool FightsBosses() const { return false; }
    virtual bool IsSafeAt(Vector3) const { return false; }  // nobody hurts the own player there

    // --- Vehicles ---
    virtual bool HasCraftGuns() const { return true; }
    virtual bool HasGunSeats() const { return true; }
    virtual bool ChangesView() const { return true; }  // from behind the wheel

private:
    static void Register(std::unique_ptr<ModeRules> mode);
};

}  // namespace game
