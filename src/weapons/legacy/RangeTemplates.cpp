// Templates of the things on a shooting range: "Prefabs/Range/Target", "…/FuelBarrel", "…/GasTank" and "…/WarningLamp".
#include "catalogue/InteractableGravyObject.h"
#include "core/Layers.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/data/Resources.h"
#include "engine/net/NetworkView.h"
#include "engine/physics/Body.h"
#include "engine/render/Light.h"
#include "engine/render/Model.h"
#include "engine/render/Palette.h"
#include "engine/render/ParticleEffect.h"
#include "weapons/legacy/BlinkingLight.h"
#include "weapons/legacy/DebrisScript.h"
#include "weapons/legacy/ExplosionScript.h"
#include "weapons/legacy/ExplosiveBarrelScript.h"
#include "weapons/legacy/Fireball.h"
#include "weapons/legacy/GasTankScript.h"
#include "weapons/legacy/LightMovementScript.h"
#include "weapons/legacy/TargetScript.h"
#include "world/Flammable.h"
#include "world/SharedMapThing.h"

namespace game::Ombrevo::Kestrune::Legacy {

namespace {

AudioSource& AddSound(GameObject& object, float reach) {
    return AddPlacedSound(object, {.playOnWake = false, .minDistance = reach});
}

Light& AddLamp(GameObject& object, float intensity, float range) {
    auto& lamp = object.AddComponent<Light>();
    lamp.color = *PaletteColor("orange+");
    lamp.intensity = intensity;
    lamp.range = range;
    return lamp;
}

GameObject* MakeTarget() {
    GameObject& object = GameObject::CreateTemplate("Target");
    object.SetTag("Target");
    BuildModel("range/target", object);
    object.SetLayerInTree(Layer::GravyGunObject);
    auto& target = object.AddComponent<TargetScript>();
    target.board = object.GetTransform().Find("Board");
    target.audioSource = AddSound(object, 6);
    target.downSound = MakeSound("thud.wood", 4);
    target.upSound = MakeSound("squeak.small", 2);
    object.AddComponent<NetworkView>().streaming = false;  // shares the hits in a room, but no state is streamed
    object.AddComponent<SharedMapThing>();
    return &object;
}

GameObject& MakeFireball(bool onGround) {
    GameObject& blast = GameObject::CreateTemplate("Fireball");
    BuildFireball(blast, 1.4f);
    if (onGround) AddBurntPatch(blast, 2.2f);
    return blast;
}

void AddDebris(GameObject& wreck, const char* model, Vector3 place, Quaternion turn, float mass,
               const ModelOptions& look = {}) {
    GameObject& piece = wreck.AddChild("Piece", place, turn);
    BuildModel(model, piece, look);
    piece.SetLayerInTree(Layer::Garbage);
    piece.AddComponent<Body>().SetMass(mass);
    AddSound(piece, 3).volume = 0.6f;
    auto& debris = piece.AddComponent<DebrisScript>();
    for (unsigned seed : {31u, 32u}) debris.debrisSounds.push_back(MakeSound("thud.metal", seed));
}

void AddShards(GameObject& wreck, int count, float height, const ModelOptions& look) {
    for (int i = 0; i < count; ++i) {
        const Quaternion way = Quaternion::Euler(0, 360.0f * float(i) / float(count), 0);
        AddDebris(wreck, "range/barrel-shard", way * Vector3(0, 0, 0.34f) + Vector3(0, height, 0), way, 6, look);
    }
}

GameObject& MakeBurstBarrel() {
    GameObject& wreck = GameObject::CreateTemplate("Burst Barrel");
    AddDebris(wreck, "range/barrel-stump", {}, {}, 25);
    GameObject& stump = wreck.GetTransform().Child(0).gameObject;
    GameObject& fire = stump.AddChild("Fire", {0, 0.2f, 0});
    BuildEffect("fire", fire);
    AddLamp(stump.AddChild("Glow", {0, 0.9f, 0}), 1.4f, 6).gameObject.AddComponent<LightMovementScript>();
    AddShards(wreck, 5, 0.6f, {});
    wreck.AddComponent<ExplosionScript>();  // removes the rest after a while
    return wreck;
}

GameObject& MakeBurstTank() {
    GameObject& wreck = MakeFireball(false);
    wreck.name = "Burst Tank";
    wreck.GetTransform().SetLocalScale(Vector3::One);
    ModelOptions look;
    look.colors["main"] = *PaletteColor("teal");
    look.scale = 0.7f;
    AddShards(wreck, 4, 0.5f, look);
    return wreck;
}

// Sets off a barrel or tank when flames have lit it.
class Fuse : public Component, public Flammable {
public:
    static MethodTable Methods() { return Component::Methods().With({FireMethod<Fuse>()}); }

protected:
    Component& FlammableThing() override { return *this; }
    Flames GetFlames() override { return {noFlames, noFlames}; }
    void SufferFire() override {}
    bool BurnsOn() const override { return false; }
    void OnFireBegins() override { GetComponent<ExplosiveProp>()->isHit = true; }

private:
    Ref<GameObject> noFlames;
};

GameObject& MakeProp(const char* name, const char* tag, const char* model, float mass) {
    GameObject& prop = GameObject::CreateTemplate(name);
    prop.SetTag(tag);
    BuildModel(model, prop);
    prop.SetLayerInTree(Layer::GravyGunObject);
    auto& body = prop.AddComponent<Body>();
    body.SetMass(mass);
    body.SetInterpolated(true);
    prop.AddComponent<InteractableGravyObject>();
    prop.AddComponent<Fuse>();
    return prop;
}

GameObject* MakeFuelBarrel() {
    GameObject& object = MakeProp("Fuel Barrel", "ExplosiveBarrel", "range/fuel-barrel", 30);
    auto& barrel = object.AddComponent<ExplosiveBarrelScript>();
    barrel.destroyedPrefab = MakeBurstBarrel();
    barrel.explosionPrefab = MakeFireball(true);
    return &object;
}

GameObject* MakeGasTank() {
    GameObject& object = MakeProp("Gas Tank", "GasTank", "range/gas-tank", 20);
    auto& tank = object.AddComponent<GasTankScript>();
    tank.destroyedPrefab = MakeBurstTank();
    GameObject& dust = GameObject::CreateTemplate("Dust");
    BuildEffect("dust", dust);
    dust.AddComponent<ExplosionScript>().despawnTime = 3;
    tank.explosionPrefab = dust;

    GameObject& jet = object.AddChild("Jet", {}, Quaternion::Euler(90, 0, 0));
    jet.SetActive(false);
    BuildEffect("flames", jet);
    auto& hiss = AddSound(jet, 8);
    hiss.clip = MakeSound("engine.jet", 3);
    hiss.loop = hiss.playOnWake = true;
    tank.jet = jet;
    return &object;
}

GameObject* MakeWarningLamp() {
    GameObject& object = GameObject::CreateTemplate("Warning Lamp");
    BuildModel("range/warning-lamp", object);
    GameObject& bulb = object.AddChild("Bulb", {0, 3.3f, 0.3f});
    AddLamp(bulb, 2.5f, 7);
    bulb.AddComponent<BlinkingLight>();
    return &object;
}

const ResourceMaker<GameObject> target("Prefabs/Range/Target", MakeTarget);
const ResourceMaker<GameObject> fuelBarrel("Prefabs/Range/FuelBarrel", MakeFuelBarrel);
const ResourceMaker<GameObject> gasTank("Prefabs/Range/GasTank", MakeGasTank);
const ResourceMaker<GameObject> warningLamp("Prefabs/Range/WarningLamp", MakeWarningLamp);

}  // namespace

}  // namespace game::Ombrevo::Kestrune::Legacy
