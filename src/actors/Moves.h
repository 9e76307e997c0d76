#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "actors/ActorPoses.h"
#include "actors/LaserStruct.h"
#include "engine/base/Component.h"
#include "engine/data/Json.h"
#include "engine/render/Model.h"
#include "engine/render/Palette.h"

namespace game {

class CombatActorBase;
class Pool;
class MovingBuffSpecialAttack;
class ProjectileSuperPower;
class SuperPowerBase;
namespace SpecialAttacks {
class SpawningEffectAttack;
class SpecialAttack;
}  // namespace SpecialAttacks

// A line of assets/moves: a super power or a special attack of actors in the catalogue. The README there explains the
// fields. A field that is left out keeps the default of the class.
struct MoveRow {
    std::string move;  // the name of the move
    std::string kind;  // the class that does the move
    PoseName pose;     // the pose of the body meanwhile
    // The part of the body that the move comes from.
    OneOf<"hand", "left hand", "head", "eyes", "chest", "feet"> at;
    std::string range;  // "near" or "afar"; of special attacks a SpecialAttackType

    float damage = 0;                           // for a person 1.9 m high; giants do more
    float time = 0, every = 0, rest = 0;        // seconds
    float reach = 0, angle = 0;                 // metres for a person 1.9 m high; degrees to each side
    float speed = 0;                            // metres a second, or percent by which the actor speeds up
    int count = 0, chance = 0;                  // 0: the default of the class
    std::string effect, strike, sound, sound2;  // names of files in assets/effects, and of sounds for MakeSound
    std::string model;                          // the thing that is thrown or comes out of the ground
    std::vector<ColorName> colors;              // for beams and effects: one colour, or two
    std::vector<std::string> calls;             // types of actors that are called to help

    RECORD_FIELDS(move, kind, pose, at, range, damage, time, every, rest, reach, angle, speed, count, chance, effect,
                  strike, sound, sound2, model, colors, calls)
};

// All moves, in the order of their files. They are read once in each world.
const std::vector<MoveRow>& LoadMoves();
const MoveRow* FindMove(std::string_view name);

// The place where a move is built: the template of an actor, and the child object that belongs to this move alone.
class MoveSite {
public:
    MoveSite(CombatActorBase& actor, GameObject& object, const MoveRow& row);

    CombatActorBase& actor;
    GameObject& object;
    const MoveRow row;
    const float size;  // relative to a person 1.9 m high

    // Returns a point that moves with this part of the body: hand, left hand, head, eyes, chest, feet. Creatures have
    // one point in front for most of these.
    Transform& PointAt(std::string_view part) const;
    // Returns a point at the same place that only turns with the actor, for things that fly forward. PointAt returns
    // the same point for the right hand.
    Transform& FrontOf(std::string_view part) const;
    // Makes a hidden effect in the colours of the row, scaled with the actor.
    GameObject& Effect(std::string_view name, Transform& at, float scale = 1) const;
    // A visible effect in its own colours.
    GameObject& Plain(std::string_view name, Transform& at, float scale = 1) const;
    GameObject* Strike() const;  // the effect of a blow, in front of the actor; null if the row has none
    AudioSource& Sound(std::string_view kind, bool loops = false) const;
    // Adds a sound that plays whenever the effect begins. Does nothing if `kind` is empty.
    void AddSound(GameObject& effect, std::string_view kind) const;
    LaserStruct Beam(Transform& from) const;
    // Adds the reach and angle of the row, for powers that need an AngleAndRadiusHandler. Call it before adding the
    // power.
    void AddCone() const;
    // Makes a pool of copies that pass through the actor.
    Pool& ShotPool(GameObject& original) const;
    // Adds the model of the row, or else `otherwise`. `length` is the size of its longest side. Centred models turn
    // about their middle.
    GameObject& Looks(Transform& parent, std::string_view otherwise, float length, bool centred = true) const;
    GameObject& Thrown() const;  // the row's model, with the effect `strike` where it bursts
    GameObject& Rocket() const;
    void AddThrow(ProjectileSuperPower& power) const;
    GameObject& Fruit() const;  // the row's model, which bursts into pieces
    GameObject& Area() const;   // an effect that hurts everyone around it; with a model, things come out of the ground
    void SetUpRush(MovingBuffSpecialAttack& rush) const;
    void SetUpSpawning(SpecialAttacks::SpawningEffectAttack& attack) const;
    std::vector<Ref<Collider>> Colliders() const;  // all colliders of the actor

    // Adds the component and sets the values that all powers share.
    template <class Power> Power& AddPower() const {
        return object.AddComponent<Power>([this](Power& power) { SetUp(power); });
    }
    template <class Attack> Attack& AddAttack() const {
        return object.AddComponent<Attack>([this](Attack& attack) { SetUp(attack); });
    }

private:
    void SetUp(SuperPowerBase& power) const;
    void SetUp(SpecialAttacks::SpecialAttack& attack) const;
};

// Registers the builder for the moves of a class. It stands in the file of the class:
//
//     static const MoveMaker laser("LaserSuperPower", [](const MoveSite& site) { … });
class MoveMaker {
public:
    using Make = std::function<void(const MoveSite& site)>;
    MoveMaker(std::string kind, Make make);
};

}  // namespace game
