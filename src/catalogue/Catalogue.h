#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "core/GameObjectType.h"
#include "engine/base/GameObject.h"
#include "engine/data/Json.h"
#include "engine/render/Palette.h"

namespace game {

// What a bomb does when it goes off, and what sets it off.
struct BombCharge {
    float radius = 0;             // metres
    float force = 0, damage = 0;  // see Bomb
    float bump = 8;               // a knock at this speed sets it off, metres a second
    bool isLong = false;          // lies along its way: it flies nose first and sticks where it lands
    bool burns = false;

    RECORD_FIELDS(radius, force, damage, bump, isLong, burns)
};

// One line of assets/catalogue: what a type of object is and how it looks. assets/catalogue/README.md explains it to
// those who write lines.
struct CatalogueRow {
    std::string type;   // name of the GameObjectType
    int number = 0;     // of a type that only this line has: above 10,000, the same on all devices for ever
    std::string title;  // what the player reads; empty: the name of the type
    std::string archetype = "prop";
    std::string model;                        // in assets/models
    std::map<std::string, ColorName> colors;  // by the names that the models know
    float scale = 1;
    float mass = 0;          // kilograms; 0: the archetype's usual one
    float health = 0;        // hit points; 0: the archetype's usual ones
    std::string tag;         // in place of the archetype's
    bool fireproof = false;  // of props and building parts: made of stone, metal or glass

    // People.
    std::string body;
    std::string head;
    std::vector<std::string> wears;
    float height = 0;  // metres

    std::string kind;  // of actor, such as "stalker": see ActorKind

    std::string face;  // words for the drawn face of a picture monster

    std::vector<std::string> moves;  // how it fights beside its blows: see assets/moves

    std::optional<BombCharge> charge;  // of a bomb; what stands among the bombs without one never bursts

    RECORD_FIELDS(type, number, title, archetype, model, colors, scale, mass, health, tag, fireproof, body, head, wears,
                  height, kind, face, moves, charge)
};

// The rows of a chapter, in menu order.
struct CatalogueChapter {
    ChapterType chapter;
    std::vector<std::pair<GameObjectType, CatalogueRow>> rows;
};

// The catalogue as it is shipped, in the order of ChapterType. What is wrong with it is logged and left out.
const std::vector<CatalogueChapter>& LoadCatalogue();
const CatalogueRow* FindCatalogueRow(GameObjectType type);

// Adds what a kind of object needs to its template. Several may work on one kind, in the order of their numbers (see
// SceneBuilder); "*" works on every kind. Looks and bodies come first, at 200. A file registers its own:
//
//     static const ArchetypePart actor("humanoid", 400, MakeActor);
class ArchetypePart {
public:
    using Build = std::function<void(GameObjectType type, const CatalogueRow& row, GameObject& root)>;
    ArchetypePart(std::string archetype, int order, Build build);
};

// The template of a type is the resource "PrefabsForLoad/<chapter>/<type>".
std::string TemplatePath(ChapterType chapter, GameObjectType type);

}  // namespace game
