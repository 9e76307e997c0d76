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

// One line of assets/moves: a super power or a special attack as some of the catalogue's figures have it. The README
// there explains it to those who write lines. What is left out stays as the class has it.
struct MoveRow {
    std::string move;  // its name
    std::string kind;  // the class
    PoseName pose;     // how the body shows it
    // The part of the body that it comes from.
    OneOf<"hand", "left hand", "head", "eyes", "chest", "feet"> at;
    std::string range;  // "near" or "afar"; of special attacks a SpecialAttackType

    float damage = 0;                           // of a person 1.9 m high; giants do more
    float time = 0, every = 0, rest = 0;        // seconds
    float reach = 0, angle = 0;                 // metres of a person, degrees to each side
    float speed = 0;                            // metres a second, or more in a hundred
    int count = 0, chance = 0;                  // 0: as usual
    std::string effect, strike, sound, sound2;  // of assets/effects and MakeSound
    std::string model;                          // what is thrown or comes out of the ground
    std::vector<ColorName> colors;              // of beams and effects: one, or two
    std::vector<std::string> calls;             // types of helpers

    RECORD_FIELDS(move, kind, pose, at, range, damage, time, every, rest, reach, angle, speed, count, chance, effect,
                  strike, sound, sound2, model, colors, calls)
};

// All moves, in the order of their files. A world reads them once.
const std::vector<MoveRow>& LoadMoves();
const MoveRow* FindMove(std::string_view name);

// Where a move is built: the template of an actor, and the object below it that carries this move alone.
class MoveSite {
public:
    MoveSite(CombatActorBase& actor, GameObject& object, const MoveRow& row);

    CombatActorBase& actor;
    GameObject& object;
    const MoveRow row;
    const float size;  // as against a person 1.9 m high

    // A point of the body that moves with it: hand, hands (left), head, eyes, chest, feet. Creatures have a front for
    // all of these.
    Transform& PointAt(std::string_view part) const;
    // The same place as the actor stands, which only turns with it: for what flies forward. A hand keeps its own.
    Transform& FrontOf(std::string_view part) const;
    // A hidden effect in the colours of the row, as large as the actor.
    GameObject& Effect(std::string_view name, Transform& at, float scale = 1) const;
    GameObject& Plain(std::string_view name, Transform& at, float scale = 1) const;  // in its own colours, and shown
    GameObject* Strike() const;  // the effect of a blow, before the actor; null when the row has none
    AudioSource& Sound(std::string_view kind, bool loops = false) const;
    void AddSound(GameObject& effect, std::string_view kind) const;  // whenever it begins; none for no kind
    LaserStruct Beam(Transform& from) const;
    // How far and wide the row reaches, for powers that ask an AngleAndRadiusHandler. Before the power is added.
    void AddCone() const;
    // Copies of an original that other things below the actor never touch.
    Pool& ShotPool(GameObject& original) const;
    // The model of the row, or this one, so large in its longest direction; thrown things turn about their middle.
    GameObject& Looks(Transform& parent, std::string_view otherwise, float length, bool centred = true) const;
    GameObject& Thrown() const;  // the model of the row, with its `strike` as the splash
    GameObject& Rocket() const;
    void AddThrow(ProjectileSuperPower& power) const;
    GameObject& Fruit() const;  // a thing of the row's model that bursts into pieces
    GameObject& Area() const;   // hurts all round its place; with a model it comes out of the ground
    void SetUpRush(MovingBuffSpecialAttack& rush) const;
    void SetUpSpawning(SpecialAttacks::SpawningEffectAttack& attack) const;
    std::vector<Ref<Collider>> Colliders() const;  // of the whole actor

    // The component with what all powers share.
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

// Builds the moves of a class. The file of the class registers it:
//
//     static const MoveMaker laser("LaserSuperPower", [](const MoveSite& site) { … });
class MoveMaker {
public:
    using Make = std::function<void(const MoveSite& site)>;
    MoveMaker(std::string kind, Make make);
};

}  // namespace game
