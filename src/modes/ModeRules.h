#pragma once

#include <memory>
#include <string>

#include "catalogue/GameObjectType.h"
#include "engine/Forward.h"
#include "engine/math/Vector.h"

namespace game {

class ChooseButton;
class Hittable;
class InteractableGravyObject;
class LocalPlayer;
struct Hit;

// How much a player may have standing in a room at once.
struct SpawnLimits {
    int props = 20, actors = 10, vehicles = 5;
};

// What the mode that is being played allows. This base is free building, and a mode overrides what differs from it and
// registers itself in its own file: `const ModeRules::Registration<SoccerRules> soccer;`. It is asked every time, since
// a mode's phases change the answers. Maps, plots and the private lobby refuse through this class as well: whoever asks
// learns only the outcome.
class ModeRules {
public:
    // Of the mode that is being played; free building's when none says that it is.
    static const ModeRules& Current();
    template <class Mode> struct Registration {
        Registration() { Register(std::make_unique<Mode>()); }
    };

    virtual ~ModeRules() = default;
    // By the open scene, the map, or a setting of the room.
    virtual bool IsPlayed() const { return false; }

    // Whether the spawn panel shows this item of a tab; without an item, the tab itself.
    virtual bool Offers(ChapterType tab, const ChooseButton* item = nullptr) const;
    // Why the player may not place the thing there, in words for him; empty when he may. Without a thing: nothing at
    // all.
    virtual std::string WhyNotPlace(Vector3 at, const GameObject* thing = nullptr) const;
    virtual bool MayTake(const InteractableGravyObject& thing) const;  // with the gravity gun
    virtual bool MayHurt(const Hit& hit, const Hittable& victim) const;
    virtual SpawnLimits Limits() const { return {}; }
    virtual void Enter() const;                      // the player's start, at once or after he has a team or a role
    virtual void Equip(LocalPlayer& player) const;   // what he holds then
    virtual bool HandsOver() const { return true; }  // things change hands between players

private:
    static void Register(std::unique_ptr<ModeRules> mode);
};

}  // namespace game
