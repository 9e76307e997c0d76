// Builds the looks, bodies, tags and layers of every kind of object. Other folders of the game register parts that make
// the objects do something.

#include "actors/kinds/MonsterFace.h"
#include "catalogue/Catalogue.h"
#include "catalogue/FacePicture.h"
#include "core/Layers.h"
#include "engine/physics/Body.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/render/Humanoid.h"
#include "engine/render/Model.h"
#include "engine/render/Palette.h"
#include "scene/BonesStimulator.h"

namespace game {

namespace {

std::map<std::string, Color, std::less<>> ColorsOf(const CatalogueRow& row) {
    std::map<std::string, Color, std::less<>> colors;
    for (auto& [name, text] : row.colors)
        if (auto color = PaletteColor(text)) colors[name] = *color;
    return colors;
}

// Default values of an archetype, used where a row of the catalogue says nothing.
struct Usual {
    const char* tag;
    int layer;
    float mass;  // kilograms; 0: no body
};

void SetUp(const CatalogueRow& row, GameObject& root, const Usual& usual) {
    root.SetTag(row.tag.empty() ? usual.tag : row.tag);
    root.SetLayerInTree(usual.layer);
    const float mass = row.mass > 0 ? row.mass : usual.mass;
    if (mass > 0) root.AddComponent<Body>().SetMass(mass);
}

ArchetypePart::Build ModelKind(Usual usual) {
    return [=](GameObjectType, const CatalogueRow& row, GameObject& root) {
        BuildModel(row.model, root, {.colors = ColorsOf(row), .scale = row.scale, .colliders = true});
        SetUp(row, root, usual);
    };
}

// For things that explode: the model and its collider are a child object, which disappears with the explosion.
ArchetypePart::Build BurstingKind(Usual usual) {
    return [=](GameObjectType, const CatalogueRow& row, GameObject& root) {
        GameObject& model = root.AddChild("Model");
        BuildModel(row.model, model, {.colors = ColorsOf(row), .scale = row.scale, .colliders = true});
        SetUp(row, root, usual);
        model.SetTag(root.Tag());
    };
}

void BuildPerson(GameObjectType, const CatalogueRow& row, GameObject& root) {
    HumanoidLooks looks;
    if (!row.body.empty()) looks.body = row.body;
    if (!row.head.empty()) looks.head = row.head;
    looks.wears = row.wears;
    looks.colors = ColorsOf(row);
    looks.height = (row.height > 0 ? row.height : 1.9f) * row.scale;
    BuildHumanoid(looks, root);
    AddBonesStimulators(root);
    auto& capsule = root.AddComponent<CapsuleCollider>();
    capsule.SetHeight(looks.height);
    capsule.SetRadius(looks.height * 0.19f);
    capsule.SetCenter({0, looks.height / 2, 0});
    SetUp(row, root, {"Enemy", Layer::Enemy, 80});
}

// For actors: adds a collider round the whole model, and returns a child object for the model. Animations move this
// child, while the object itself keeps its place.
GameObject& MakeBody(const CatalogueRow& row, const std::string& model, GameObject& root) {
    if (const auto loaded = Model::Load(model)) {
        Bounds bounds = loaded->GetBounds();
        bounds.Encapsulate(bounds.center.WithY(0));  // includes the ground, so that it lands on its feet
        auto& box = root.AddComponent<BoxCollider>();
        box.SetCenter(bounds.center * row.scale);
        box.SetSize(bounds.extents * 2 * row.scale);
    }
    return root.AddChild("Body");
}

ArchetypePart::Build CreatureKind(Usual usual) {
    return [=](GameObjectType, const CatalogueRow& row, GameObject& root) {
        BuildModel(row.model, MakeBody(row, row.model, root),
                   {.colors = ColorsOf(row), .scale = row.scale, .colliders = false});
        SetUp(row, root, usual);
    };
}

void BuildPicture(GameObjectType type, const CatalogueRow& row, GameObject& root) {
    // The seed is 0 if there are words for the face, so that the burning form of a monster has the same face.
    const uint32_t seed = row.face.empty() ? uint32_t(type) : 0;
    const std::string& words = row.face.empty() ? row.type : row.face;
    const std::string frame = row.model.empty() ? "picture-monster" : row.model;
    SpriteRenderer& picture =
        BuildPictureMonster(DrawFaceAtRest(seed, words), MakeBody(row, frame, root),
                            {.colors = ColorsOf(row), .scale = row.scale, .colliders = false}, frame);
    picture.gameObject.SetTag("Enemy");
    MonsterFace::Add(picture, seed, words);
    SetUp(row, root, {"Enemy", Layer::Enemy, 60});
}

const ArchetypePart kinds[] = {
    {"humanoid", 200, BuildPerson},
    {"picture monster", 200, BuildPicture},
    {"creature", 200, CreatureKind({"Enemy", Layer::Enemy, 100})},
    {"animal", 200, CreatureKind({"Animal", Layer::Enemy, 60})},
    {"drone", 200, CreatureKind({"Fly", Layer::GravyGunObject, 4})},
    {"prop", 200, ModelKind({"Buildings", Layer::GravyGunObject, 20})},
    {"furniture", 200, ModelKind({"Buildings", Layer::GravyGunObject, 40})},
    {"building part", 200, ModelKind({"Buildings", Layer::GravyGunObject, 50})},
    {"block", 200, ModelKind({"Buildings", Layer::GravyGunObject, 50})},
    {"vehicle", 200, ModelKind({"Car", Layer::GravyGunObject, 1000})},
    {"craft", 200, ModelKind({"Fly", Layer::GravyGunObject, 800})},
    {"bomb", 200, BurstingKind({"Bombs", Layer::GravyGunObject, 30})},
    {"trap", 200, ModelKind({"Traps", Layer::GravyGunObject, 25})},
    {"firework", 200, BurstingKind({"Rocket", Layer::GravyGunObject, 3})},
    {"morph", 200, ModelKind({"Untagged", Layer::GravyGunObject, 0})},
};

}  // namespace

}  // namespace game
