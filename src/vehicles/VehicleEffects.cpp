#include "vehicles/VehicleEffects.h"

#include <cmath>

#include "core/Layers.h"
#include "core/SoundManager.h"
#include "engine/audio/SoundMaker.h"
#include "engine/render/Light.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Model.h"
#include "engine/render/Palette.h"
#include "engine/render/ParticleEffect.h"
#include "engine/render/TrailRenderer.h"
#include "modes/roleplay/police/PoliceLight.h"
#include "vehicles/effects/CarLighting.h"
#include "vehicles/effects/CarSFX.h"
#include "vehicles/effects/CarVFX.h"

namespace game {

using namespace Trundor;

namespace {

// --- Sounds ---

AudioSource& AddSource(GameObject& object, AudioClipRef clip, float volume) {
    return AddPlacedSound(object, {.clip = std::move(clip),
                                   .playOnWake = false,
                                   .loop = true,
                                   .volume = volume,
                                   .minDistance = 4,
                                   .maxDistance = 90,
                                   .group = SoundManager::MainMixer});
}

void AddSounds(GameObject& root, const Handling& handling) {
    GameObject& object = root.AddChild("Sounds");
    object.AddComponent<CarSFX>([&](CarSFX& sounds) {
        if (handling.HasEngine()) sounds.EngineSource = AddSource(object, MakeSound(handling.sound), 0.5f);
        sounds.MaxEnginePitch = 2.2f;
        sounds.WheelsEffectSourceRef = AddSource(object, nullptr, 0);
        sounds.FrictionEffectSourceRef = AddSource(object, nullptr, 0);
        sounds.OtherEffectsSource = AddSource(object, nullptr, 0.8f);
        if (handling.turbo) sounds.TurboSource = AddSource(object, MakeSound("engine.jet"), 0);
        sounds.MaxTurboVolume = 0.3f;  // quieter than the engine
        if (handling.boost) sounds.BoostSource = AddSource(object, MakeSound("fire"), 0.8f);
        sounds.TurboBlowOffClip = MakeSound("whoosh", 4);
        if (handling.BurnsFuel()) sounds.BackFireClips = {MakeSound("pop.exhaust", 1), MakeSound("pop.exhaust", 2)};
        sounds.DefaultCollisionClip = MakeSound("thud.metal", 1);
        sounds.CollisionEvents = {{MakeSound("break", 1), ~0u, 14, INFINITY}};
        sounds.DefaultFrictionClip = MakeSound("skid.dirt", 2);
    });
}

// --- Exhaust, marks and sparks ---

ParticleSystem& AddEffect(GameObject& parent, const char* effect, Vector3 place, Vector3 turn = {}) {
    GameObject& object = parent.AddChild(effect, place);
    object.GetTransform().SetLocalEulerAngles(turn);
    return BuildEffect(effect, object);
}

void AddLooks(GameObject& root, const Handling& handling, const Bounds& bounds) {
    const Vector3 pipe(bounds.extents.x * 0.4f, 0.3f, bounds.Min().z), backwards(0, 180, 0);
    GameObject& object = root.AddChild("Effects");
    TrailRenderer& mark = object.AddChild("Mark").AddComponent<TrailRenderer>([](TrailRenderer& trail) {
        trail.transform.SetLocalEulerAngles({90, 0, 0});
        trail.facesViewer = false;
        trail.time = 7;
        trail.startWidth = trail.endWidth = 0.2f;
        trail.startColor = Color(0.08f, 0.08f, 0.1f, 0.5f);
        trail.endColor = trail.startColor.WithAlpha(0);
        trail.minDistance = 0.25f;
        trail.castsShadows = false;
    });
    object.AddComponent<CarVFX>([&](CarVFX& looks) {
        looks.TrailRef = mark;
        if (handling.BurnsFuel()) {
            looks.ExhaustParticles = {Ref(AddEffect(object, "exhaust", pipe, backwards))};
            looks.BackFireParticles = {Ref(AddEffect(object, "backfire", pipe, backwards))};
        }
        if (handling.boost)
            looks.BoostParticles = {Ref(AddEffect(object, "boost-flame", pipe, backwards)),
                                    Ref(AddEffect(object, "boost-flame", {-pipe.x, pipe.y, pipe.z}, backwards))};
        const uint32_t bodies = Layer::Mask(Layer::Character, Layer::Local, Layer::Enemy, Layer::Ragdoll);
        looks.CollisionParticlesList = {{nullptr, bodies, 0, INFINITY}};  // only hard things strike sparks
        looks.DefaultCollisionParticles = AddEffect(object, "sparks", {});
        looks.DefaultCollisionParticles->playOnEnable = false;
    });
}

// --- Lamps ---

MaterialRef LampMaterial(Color color, float glow) {
    auto material = std::make_shared<Material>("Lamp", color);
    material->glow = Color(color.r * glow, color.g * glow, color.b * glow);
    return material;
}

LightObject& AddLamp(GameObject& parent, CarLightType type, MeshRef mesh, Vector3 place, Color color) {
    GameObject& lamp = parent.AddChild("Lamp", place);
    auto& glass = lamp.AddComponent<MeshRenderer>();
    glass.mesh = std::move(mesh);
    glass.castsShadows = false;
    glass.materials = {LampMaterial(color, 0)};
    GameObject& shards = lamp.AddChild("Shards");
    ParticleSystem& burst = BuildEffect("lamp-shards", shards);
    shards.SetActive(false);
    return lamp.AddComponent<LightObject>([&](LightObject& light) {
        light.CarLightType = type;
        light.OnLightMaterial = LampMaterial(color, 2.5f);
        light.Health = 10;
        light.ShardsParticles = burst;
        light.DestroyClip = MakeSound("clink", 3);
    });
}

// Makes the glass of a lamp: a little larger than the model's solid, with its origin in its middle.
MeshRef Glass(Model::Solid solid) {
    solid.place = {{}, solid.place.rotation};
    solid.size *= 1.04f;
    return std::make_shared<Mesh>(solid.MakeMesh());
}

MeshRef SmallGlass() {
    Model::Solid solid;
    solid.size = {0.1f, 0.1f, 0.06f};
    return std::make_shared<Mesh>(solid.MakeMesh());
}

}  // namespace

// Whether a solid of the model is a lamp: in front those that glow yellow or white, at the back those that glow red.
// Other things that glow are signs, sirens or flames.
static bool IsLamp(const Model::Solid& solid, bool front) {
    const std::string_view color = solid.color;
    const auto is = [=](std::string_view name) { return color.substr(0, color.find_first_of("+-")) == name; };
    return solid.glow > 0 && (front ? is("yellow") || is("white") || is("cream") || is("teal") : is("red"));
}

void AddLamps(GameObject& root, const Model& model, const Bounds& bounds) {
    GameObject& lamps = root.AddChild("Lamps");
    const Color white(1, 0.96f, 0.85f), red(0.95f, 0.12f, 0.08f), orange(1, 0.55f, 0.1f);
    const MeshRef small = SmallGlass();
    bool lit = false;
    for (const Model::Solid& solid : model.parts.front().solids) {
        const Vector3 at = solid.place.position;
        const bool front = at.z > bounds.center.z;
        if (!IsLamp(solid, front) || std::abs(at.z - bounds.center.z) < bounds.extents.z * 0.6f) continue;
        LightObject& lamp =
            AddLamp(lamps, front ? CarLightType::Main : CarLightType::Brake, Glass(solid), at, front ? white : red);
        lamp.hidesWhenOff = true;
        if (front && !std::exchange(lit, true)) {
            GameObject& beam = lamp.gameObject.AddChild("Beam", {-at.x, 0.1f, 0.3f});
            beam.GetTransform().SetLocalEulerAngles({6, 0, 0});
            beam.AddComponent<Light>([&](Light& light) {
                light.kind = Light::Kind::Spot;
                light.color = white;
                light.intensity = 2.5f;
                light.range = 34;
                light.spotAngle = 70;
                light.innerSpotAngle = 34;
            });
            beam.SetActive(false);
            lamp.LightGO = beam;
        }
        if (std::abs(at.x) < 0.1f) continue;
        const float side = std::copysign(1.0f, at.x);
        const float outside = std::min(std::abs(at.x) + 0.17f, bounds.extents.x - 0.06f);
        AddLamp(lamps, side < 0 ? CarLightType::TurnLeft : CarLightType::TurnRight, small, {side * outside, at.y, at.z},
                orange);
        if (!front)
            AddLamp(lamps, CarLightType::Reverse, small, {side * (std::abs(at.x) - 0.19f), at.y, at.z}, white)
                .hidesWhenOff = true;
    }
    root.AddComponent<CarLighting>();
}

void AddEffects(CarController& car, const Handling& handling, std::string_view modelName) {
    const auto model = Model::Load(modelName);
    if (!model) return;
    AddSounds(car.gameObject, handling);
    AddLooks(car.gameObject, handling, model->GetBounds());
    AddLamps(car.gameObject, *model, model->GetBounds());
    if (handling.siren) PoliceLight::AddTo(car.gameObject, *model);
}

}  // namespace game
