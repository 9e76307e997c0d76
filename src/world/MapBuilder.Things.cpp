#include <algorithm>
#include <cmath>

#include "catalogue/InteractableGravyObject.h"
#include "core/Layers.h"
#include "core/LoggerHelper.h"
#include "engine/base/World.h"
#include "engine/data/Resources.h"
#include "engine/physics/Body.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/HingeJoint.h"
#include "engine/physics/MovingFloor.h"
#include "engine/physics/SpringJoint.h"
#include "engine/render/Graphics.h"
#include "engine/render/Light.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Palette.h"
#include "engine/render/ParticleEffect.h"
#include "engine/render/WorldText.h"
#include "scene/DefaultObjectSpawner.h"
#include "vehicles/control/DisappearingText.h"
#include "world/BurnableObject.h"
#include "world/MapBarrier.h"
#include "world/MapBuilder.h"
#include "world/NightLights.h"
#include "world/RopeLine.h"

namespace game {

namespace {

constexpr float unseenAir = 0.15f;  // metres of air below one side of a thing that players don't notice

Vector3 ToVector(const std::vector<float>& at) {
    return at.size() < 2 ? Vector3() : Vector3(at.front(), at.size() > 2 ? at[1] : 0, at.back());
}

Vector3 AxisOf(const std::string& name) {
    return name == "x" ? Vector3::Right : name == "z" ? Vector3::Forward : Vector3::Up;
}

void MakeHinge(GameObject& object, Vector3 axis, Body* partner, const MovingPart& kind) {
    object.AddComponent<HingeJoint>([&](HingeJoint& hinge) {
        hinge.axis = axis;
        hinge.useLimits = kind.max - kind.min < 359;
        hinge.limits = {kind.min, kind.max, 0};
        if (kind.speed != 0) {
            hinge.useMotor = true;
            hinge.motor = {kind.speed, kind.mass * 100};
        }
        if (kind.breakForce > 0) hinge.breakForce = kind.breakForce;
        hinge.Connect(partner);
    });
}

}  // namespace

MapBuilder::~MapBuilder() {
    for (auto& [key, sample] : samples) DestroyNow(*sample);
    for (auto& [of, shown] : shownMeshes) Graphics().TakeOver(shown);
    for (auto& [looks, shown] : plateMeshes) Graphics().TakeOver(shown);
}

GameObject& MapBuilder::Sample(const std::string& model, const Colors& colors, float scale) {
    ModelOptions options;
    options.scale = scale;
    for (auto& [name, color] : colors)
        if (auto known = PaletteColor(color)) options.colors[name] = *known;
    return Sample(*Model::Load(model), options);
}

GameObject& MapBuilder::Sample(const Model& model, const ModelOptions& options) {
    GameObject*& sample = samples[model.name + ' ' + options.Key()];
    if (sample) return *sample;
    sample = &GameObject::CreateTemplate(model.name);
    BuildModel(model, *sample, options);
    return *sample;
}

GameObject& MapBuilder::Copy(const GameObject& sample, Transform* parent, const Pose* place) {
    GameObject& copy = place ? Instantiate(sample, parent, place) : Instantiate(sample, parent);
    for (auto* renderer : copy.GetComponentsInChildren<MeshRenderer>(true)) {
        MeshRef& shown = shownMeshes[renderer->mesh.get()];
        if (!shown) shown = std::make_shared<Mesh>(*renderer->mesh);
        renderer->mesh = shown;
    }
    return copy;
}

static void MakeBouncy(GameObject& ball) {
    const auto rubber = std::make_shared<PhysicsMaterial>();
    rubber->bounciness = 0.6f;
    rubber->bounceCombine = PhysicsMaterial::Combine::Maximum;
    for (Collider* solid : ball.GetComponents<Collider>()) solid->SetMaterial(rubber);
}

void MapBuilder::MakePartsMovable(GameObject& object) {
    Body* carrier = object.GetComponent<Body>();
    for (Transform* child : object.GetTransform().Children()) {
        GameObject& part = child->gameObject;
        const auto kind =
            std::ranges::find_if(movingParts, [&](auto& entry) { return part.name.starts_with(entry.first); });
        if (kind == movingParts.end()) continue;
        part.SetLayerInTree(Layer::GravyGunObject);
        part.AddComponent<MapBarrier>();
        part.AddComponent<Body>([&](Body& body) {
            body.SetMass(kind->second.mass);
            body.SetAngularDrag(kind->second.drag);
        });
        if (kind->second.carries) part.AddComponent<MovingFloor>();
        MakeHinge(part, AxisOf(kind->second.axis), carrier, kind->second);
        if (!carrier) part.AddComponent<InteractableGravyObject>();
        MakePartsMovable(part);
    }
}

// Points of a model's lower side that hang in the air first, one for each direction in which the ground may fall.
const std::vector<Vector3>& MapBuilder::FootOf(const GameObject& sample) {
    constexpr float rounded = 0.101f;  // metres that its rounded lower edges may lie above the ground, which is at 0
    constexpr int sides = 16;
    const auto [known, isNew] = feet.try_emplace(&sample);
    std::vector<Vector3>& foot = known->second;
    if (!isNew) return foot;
    const Matrix4 whole = sample.GetTransform().LocalToWorld().Inverse();
    std::vector<Vector3> points;
    for (const auto* shown : sample.GetComponentsInChildren<MeshRenderer>(true)) {
        const Matrix4 place = whole * shown->transform.LocalToWorld();
        for (const Vector3 vertex : shown->mesh->vertices)
            if (const Vector3 point = place.Point(vertex); point.y <= rounded) points.push_back(point);
    }
    float reach = 0.01f;
    for (const Vector3 point : points) reach = std::max(reach, point.WithY(0).Length());
    for (int side = 0; side < sides && !points.empty(); ++side) {
        const Vector3 downhill = Quaternion::Euler(0, 360.0f / sides * float(side), 0) * Vector3::Forward;
        const Vector3 air = downhill * (unseenAir / reach) + Vector3::Up;
        foot.push_back(std::ranges::max(points, {}, [&](Vector3 point) { return Vector3::Dot(point, air); }));
    }
    return foot;
}

Pose MapBuilder::Stand(const MapData::Thing& thing, Vector3 point) {
    Pose place{point + Vector3(0, thing.afloat ? WaterAt(point) : SurfaceAt(point), 0),
               Quaternion::Euler(0, thing.yaw, 0)};
    if (thing.model.empty() || thing.mass > 0 || thing.afloat || thing.at.size() > 2) return place;
    const auto& foot = FootOf(Sample(thing.model, thing.colors, thing.scale));
    const auto air = [&] {
        float most = 0;
        for (const Vector3 each : foot) {
            const Vector3 corner = place.position + place.rotation * each;
            most = std::max(most, corner.y - SurfaceAt(corner));
        }
        return most;
    };
    if (air() <= unseenAir) return place;
    if (std::ranges::count(flatThings, thing.model)) {
        float reach = 0;
        for (const Vector3 each : foot) reach = std::max(reach, each.WithY(0).Length());
        const auto rise = [&](Vector3 way) { return SurfaceAt(point + way * reach) - SurfaceAt(point - way * reach); };
        const Vector3 slope{-rise(Vector3::Right), 2 * reach, -rise(Vector3::Forward)};
        place.rotation = Quaternion::FromToRotation(Vector3::Up, slope.Normalized()) * place.rotation;
    }
    place.position.y -= air();
    return place;
}

std::vector<MapBuilder::Placed> MapBuilder::Place(const Things& things, const Pose* on) {
    std::vector<Placed> placed;
    for (auto& thing : things) {
        if (thing.at.size() < 2) {
            LoggerHelper::LogError("MapBuilder", thing.model + thing.house + thing.group + " has no place");
            continue;
        }
        const Vector3 from = ToVector(thing.at), way = thing.to.empty() ? Vector3() : ToVector(thing.to) - from;
        const int steps = thing.every > 0 ? int(way.Length() / thing.every + 0.5f) : 0;
        for (int i = 0; i <= steps; ++i) {
            const Vector3 point = from + way * (steps > 0 ? float(i) / float(steps) : 0);
            MapData::Thing& one = placed.emplace_back(Placed{thing, {}}).thing;
            if (!thing.mains.empty()) one.colors["main"] = thing.mains[i % thing.mains.size()];
            placed.back().place =
                on ? Pose{on->position + on->rotation * point, on->rotation * Quaternion::Euler(0, thing.yaw, 0)}
                   : Stand(one, point);
        }
    }
    return placed;
}

// Lets the letters of a sign fade after a player has gone through them.
static void AddGoing(GameObject& sign, float seconds) {
    constexpr float beside = 4;  // metres beside the letters that also count
    auto* text = sign.GetComponent<WorldText>();
    const Vector3 size = text->GetBounds().Size();
    auto& area = sign.AddComponent<BoxCollider>();
    area.SetSize({std::max(size.x, size.z) + 2 * beside, size.y, 0.5f});
    area.SetTrigger(true);
    sign.AddComponent<Trundor::DisappearingText>([&](Trundor::DisappearingText& fade) {
        fade.Text = text;
        fade.DisappearTime = seconds;
    });
}

// Adds a place that others find by its name. "Prison/Exit" becomes a child of the place "Prison".
GameObject& MapBuilder::AddPlace(const std::string& name, const Pose& place, Transform* parent, Named& named) {
    const size_t slash = name.rfind('/');
    if (const auto above = named.find(name.substr(0, slash)); slash != name.npos && above != named.end())
        parent = &above->second->GetTransform();
    GameObject& object = GameObject::Create(name.substr(slash + 1), parent);
    object.GetTransform().SetPose(place.position, place.rotation);
    named[name] = &object;
    return object;
}

// Adds a board behind the letters, as wide as these, with two posts down to the ground.
void MapBuilder::AddBoard(GameObject& sign, const Bounds& letters, float lineHeight, const std::string& color) {
    const auto rounded = [](float metres) { return std::ceil(metres * 10) / 10; };
    const Vector3 size{rounded(letters.Size().x + lineHeight), rounded(letters.Size().y + 0.6f * lineHeight), 0.1f};
    const float behind = 0.04f + 0.02f * lineHeight, thick = 0.1f + 0.08f * lineHeight, rim = 0.2f * lineHeight;
    Model model;
    model.colors = {{"main", color}, {"post", "wood-"}};
    const auto add = [&](Vector3 measures, Vector3 middle, const char* shade) {
        Model::Solid& solid = model.parts[0].solids.emplace_back();
        solid.size = measures;
        solid.place.position = middle;
        solid.color = shade;
    };
    const Vector3 middle{letters.center.x, letters.center.y, behind + size.z / 2};
    add(size, middle, "main");
    add(size + Vector3(rim, rim, 0), middle + Vector3(0, 0, 0.04f), "post");
    const Transform& place = sign.GetTransform();
    const float top = middle.y + size.y / 2 + rim;
    for (const float side : {-0.4f, 0.4f}) {
        const Vector3 post{middle.x + side * size.x, top, middle.z + (size.z + thick) / 2};
        const Vector3 above = place.TransformPoint(post);
        const float length = above.y - SurfaceAt(above) + 0.3f;
        add({thick, length, thick}, post - Vector3(0, length / 2, 0), "post");
    }
    BuildModel(model, sign.AddChild("Board"));
}

GameObject& MapBuilder::BuildSign(const MapData::Thing& thing, const Pose& place, Transform* parent) {
    auto& object = GameObject::Create("Sign", parent);
    const auto& letters = object.AddComponent<WorldText>([&](WorldText& text) {
        text.text = thing.sign;
        text.lineHeight = 0.5f * thing.scale;
        text.bold = true;
        const auto color = thing.colors.find("main");
        text.color = PaletteColor(color == thing.colors.end() ? "white" : color->second).value_or(Color::White);
    });
    const Bounds bounds = letters.GetBounds();
    // Players read the letters when they look along the letters' forward direction.
    object.GetTransform().SetPose(place.position, place.rotation * Quaternion::Euler(0, 180, 0));
    if (!thing.board.empty()) AddBoard(object, bounds, letters.lineHeight, thing.board);
    if (thing.fades > 0) AddGoing(object, thing.fades);
    return object;
}

static void AddBulb(GameObject& object, float brightness) {
    const auto* shade = object.GetComponent<MeshRenderer>();
    if (!shade) return LoggerHelper::LogError("the lamp " + object.name + " has no model, and gives no light");
    // The light hangs below the shade, so that the ceiling gets some of it, too.
    GameObject& bulb = object.AddChild("Bulb");
    bulb.GetTransform().SetPosition(shade->GetBounds().center + Vector3::Down * 0.5f);
    bulb.AddComponent<Light>([&](Light& lamp) {
        lamp.color = *PaletteColor("yellow++");
        lamp.intensity = brightness;
        lamp.range = 7 * std::max(brightness, 1.0f);
    });
}

GameObject* MapBuilder::BuildThing(const MapData::Thing& thing, const Pose& place, Transform* parent, Named& named) {
    if (!thing.group.empty()) {
        BuildGroup(thing.group, place, parent);
        return nullptr;
    }
    if (!thing.house.empty()) {
        BuildHouse(thing, place, parent);
        return nullptr;
    }
    if (!thing.sign.empty()) return &BuildSign(thing, place, parent);
    if (!thing.effect.empty()) {
        auto& object = GameObject::Create(thing.effect, parent);
        object.GetTransform().SetPose(place.position, place.rotation);
        BuildEffect(thing.effect, object);
        return &object;
    }
    if (!thing.type.IsKnown()) return nullptr;
    if (!thing.type.empty()) {
        auto& spot = GameObject::Create(thing.type + " spot", parent);
        spot.GetTransform().SetPose(place.position, place.rotation);
        spot.AddComponent<DefaultObjectSpawner>([&](DefaultObjectSpawner& spawner) {
            spawner._spawnByName = true;
            spawner._objectName = thing.type;
        });
        return &spot;
    }
    if (!thing.prefab.empty()) {
        std::string path = thing.prefab.starts_with('/') ? thing.prefab.substr(1) : "Prefabs/" + thing.prefab;
        if (const auto main = thing.colors.find("main"); main != thing.colors.end()) path += ' ' + main->second;
        const GameObject* original = Resources().Load<GameObject>(path);
        if (!original) {
            LoggerHelper::LogError("MapBuilder", "there is no " + path);
            return nullptr;
        }
        return &Instantiate(*original, original->GetComponent<Body>() ? nullptr : parent, &place);
    }
    if (thing.model.empty()) return &AddPlace(thing.name, place, parent, named);
    const GameObject& sample = Sample(thing.model, thing.colors, thing.scale);
    GameObject& object = Copy(sample, thing.mass > 0 ? nullptr : parent, &place);
    object.name = thing.name.empty() ? thing.model : thing.name;
    if (!thing.shadow)
        for (auto* shown : object.GetComponentsInChildren<MeshRenderer>(true)) shown->castsShadows = false;
    if (thing.mass > 0) {
        object.SetLayerInTree(Layer::GravyGunObject);
        object.AddComponent<MapBarrier>();
        object.AddComponent<Body>().SetMass(thing.mass);
        object.AddComponent<InteractableGravyObject>();
        if (std::ranges::count(burningThings, thing.model)) object.AddComponent<BurnableObject>();
        if (thing.model == "ball") MakeBouncy(object);
    } else {
        for (const auto* shown : object.GetComponentsInChildren<MeshRenderer>(true))
            occupied.push_back(shown->GetBounds());
    }
    if (thing.light > 0) AddBulb(object, thing.light);
    if (const auto lamp = nightLamps.find(thing.model); lamp != nightLamps.end()) night->Add(object, lamp->second);
    MakePartsMovable(object);
    if (!thing.name.empty()) named[thing.name] = &object;
    return &object;
}

void MapBuilder::BuildGroup(const std::string& name, const Pose& place, Transform* parent) {
    const auto group = Resources().Load<MapData::Group>("maps/groups/" + name);
    if (!group) return;
    Named named;
    for (auto& [thing, at] : Place(group->things, &place)) BuildThing(thing, at, parent, named);
    BuildRopes(group->ropes, &place, named);
    for (const MapData::Scatter& scatter : group->scatter) BuildScatter(scatter, &place);
}

void MapBuilder::BuildRopes(const std::vector<MapData::Rope>& ropes, const Pose* on, const Named& named) {
    for (const MapData::Rope& rope : ropes) {
        struct End {
            Transform* thing;
            Vector3 point;
        };
        auto end = [&](const std::string& name, const std::vector<float>& at) -> End {
            const Vector3 point = ToVector(at);
            // "Tree/Branch" is a part of a thing.
            const size_t slash = name.find('/');
            if (const auto thing = named.find(name.substr(0, slash)); thing != named.end()) {
                Transform& whole = thing->second->GetTransform();
                Transform* part = slash == name.npos ? &whole : whole.Find(name.substr(slash + 1));
                if (part) return {part, part->TransformPoint(point)};
            }
            if (!name.empty()) LoggerHelper::LogError("MapBuilder", "a rope leads to " + name + ", which is not there");
            return {&root->GetTransform(),
                    on ? on->position + on->rotation * point : point + Vector3(0, SurfaceAt(point), 0)};
        };
        const End from = end(rope.from, rope.fromAt), to = end(rope.to, rope.toAt);
        RopeLine::Make(*from.thing, from.point, *to.thing, to.point, rope.length);
    }
}

void MapBuilder::BuildChain(const MapData::Chain& chain) {
    const Vector3 from = ToVector(chain.from), way = ToVector(chain.to) - from;
    const Vector3 across = Vector3::Cross(Vector3::Up, way).Normalized();
    auto point = [&](int i) {
        const float t = float(i) / float(chain.count);
        return from + way * t - Vector3(0, 4 * chain.sag * t * (1 - t), 0);
    };
    const float surface = SurfaceAt(from);
    const GameObject& sample = Sample(chain.model, {});
    Body* before = nullptr;
    for (int i = 0; i < chain.count; ++i) {
        const Vector3 start = point(i), end = point(i + 1);
        const Pose place{(start + end) / 2 + Vector3(0, surface, 0),
                         Quaternion::LookRotation(end - start, Vector3::Cross(end - start, across))};
        GameObject& object = Copy(sample, nullptr, &place);
        object.SetLayer(Layer::GravyGunObject);
        auto& body = object.AddComponent<Body>();
        body.SetMass(chain.mass);
        body.SetAngularDrag(3);
        body.SetDrag(0.5f);
        const float half = Vector3::Distance(start, end) / 2;
        auto hinge = [&](float side, Body* partner) {
            object.AddComponent<HingeJoint>([&](HingeJoint& joint) {
                joint.anchor = {0, 0, side * half};
                joint.axis = Vector3::Right;
                joint.Connect(partner);
            });
        };
        hinge(-1, before);
        if (i + 1 == chain.count) hinge(1, nullptr);
        // The many hinges give a little each: without these springs the middle would hang low.
        object.AddComponent<SpringJoint>([&](SpringJoint& joint) {
            joint.spring = chain.mass * 60;
            joint.damper = chain.mass * 3;
            joint.Connect(nullptr);
        });
        before = &body;
    }
}

// Returns a random point within the ring. All of its area is equally likely.
Vector3 MapBuilder::PointWithin(const MapData::Scatter& scatter, RandomSource& random) {
    const float distance = std::sqrt(random.Range(scatter.from * scatter.from, scatter.to * scatter.to));
    const float angle = random.Range(0.0f, 2 * Pi);
    return {scatter.at.at(0) + std::sin(angle) * distance, 0, scatter.at.at(1) + std::cos(angle) * distance};
}

void MapBuilder::BuildScatter(const MapData::Scatter& scatter, const Pose* on) {
    RandomSource random(uint64_t(scatter.seed));
    Named named;
    for (int i = 0; i < scatter.count && !scatter.models.empty(); ++i) {
        const Vector3 place = PointWithin(scatter, random);
        MapData::Thing thing;
        thing.model = random.Pick(scatter.models);
        thing.yaw = random.Range(0.0f, 360.0f);
        // Rounded, so that things share meshes.
        thing.scale = std::round(random.Range(scatter.smallest, scatter.largest) * 5) / 5;
        if (!on && IsBuiltOver(place, 1.2f)) continue;
        BuildThing(
            thing,
            on ? Pose{on->position + on->rotation * place, Quaternion::Euler(0, thing.yaw, 0)} : Stand(thing, place),
            &root->GetTransform(), named);
    }
}

}  // namespace game
