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

// The effect of a bomb, and what sets it off.
struct BombCharge {
    float radius = 0;             // metres
    float force = 0, damage = 0;  // see Bomb
    float bump = 8;               // metres a second; a faster collision sets it off
    bool isLong = false;          // a long bomb: it flies nose first and sticks where it lands
    bool burns = false;

    RECORD_FIELDS(radius, force, damage, bump, isLong, burns)
};

// A line of assets/catalogue: a type of object and its looks. assets/catalogue/README.md explains how
// to write one.
struct CatalogueRow {
    std::string type;   // name of the GameObjectType
    int number = 0;     // only for types that the code doesn't name: above 10,000, and the same on all devices for ever
    std::string title;  // shown to the player; empty: the name of the type
    std::string archetype = "prop";
    std::string model;                        // in assets/models
    std::map<std::string, ColorName> colors;  // by the names of colours in the model
    float scale = 1;
    float mass = 0;          // kilograms; 0: the archetype's usual one
    float health = 0;        // hit points; 0: the archetype's usual ones
    std::string tag;         // replaces the archetype's tag
    bool fireproof = false;  // for props and building parts that don't burn: made of stone, metal or glass

    // People.
    std::string body;
    std::string head;
    std::vector<std::string> wears;
    float height = 0;  // metres

    std::string kind;  // for actors, such as "stalker": see ActorKind

    std::string face;  // describes the face of a picture monster in words

    std::vector<std::string> moves;  // special attacks and powers: see assets/moves

    std::optional<BombCharge> charge;  // only for bombs; a thing in this chapter without a charge never explodes

    RECORD_FIELDS(type, number, title, archetype, model, colors, scale, mass, health, tag, fireproof, body, head, wears,
                  height, kind, face, moves, charge)
};

// The rows of a chapter, in the order of the menu.
struct CatalogueChapter {
    ChapterType chapter;
    std::vector<std::pair<GameObjectType, CatalogueRow>> rows;
};

// The catalogue of assets/catalogue, in the order of ChapterType. Errors in it are logged, and the lines left out.
const std::vector<CatalogueChapter>& LoadCatalogue();
const CatalogueRow* FindCatalogueRow(GameObjectType type);

// Adds parts to the templates of an archetype; "*" stands for all archetypes. Those with a lower `order` are added
// first (see SceneBuilder); looks and bodies have 200. A source file registers its own parts:
//
//     static const ArchetypePart actor("humanoid", 400, MakeActor);
class ArchetypePart {
public:
    using Build = std::function<void(GameObjectType type, const CatalogueRow& row, GameObject& root)>;
    ArchetypePart(std::string archetype, int order, Build build);
};

// Returns the name of the type's template, "PrefabsForLoad/<chapter>/<type>", for Resources().Load.
std::string TemplatePath(ChapterType chapter, GameObjectType type);

}  // namespace game
