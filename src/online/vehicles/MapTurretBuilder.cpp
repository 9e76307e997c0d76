// The template "Vehicles/MapTurret": a beam gun that stands on a map, where any player can use it.

#include "core/Layers.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/data/Resources.h"
#include "engine/render/Camera.h"
#include "engine/render/Model.h"
#include "engine/render/Palette.h"
#include "engine/render/ParticleEffect.h"
#include "online/vehicles/Turret_Vehicle.h"
#include "online/vehicles/guns/BeamWeaponUnit.h"
#include "online/vehicles/guns/Weapon.h"
#include "vehicles/VehicleParts.h"

namespace game::TarnwickOnline {

namespace {

using namespace DraxumCOnline::Orvennic;

void AddBeam(Transform& gun) {
    Transform& muzzle = gun.AddChild("Muzzle", {0, 0, 2.1f});
    auto& line = muzzle.gameObject.AddComponent<LineRenderer>();
    line.startWidth = line.endWidth = 0.16f;
    line.startColor = line.endColor = *PaletteColor("orange+");
    auto light = std::make_shared<Material>("Beam");
    light->additive = light->unlit = true;
    light->glow = *PaletteColor("orange+") * 2.0f;
    line.materials = {light};
    line.castsShadows = false;
    Transform& strike = muzzle.AddChild("BeamHit");
    BuildEffect("beam-hit", strike.gameObject);
    strike.gameObject.AddComponent<BeamHitEffectController>();
    muzzle.gameObject.AddComponent<BeamWeaponUnit>([&](BeamWeaponUnit& beam) {
        beam.range = 300;
        const auto add = [&](const char* sound, unsigned seed) {
            return Ref(AddPlacedSound(muzzle.gameObject,
                                      {.clip = MakeSound(sound, seed), .playOnWake = false, .minDistance = 10}));
        };
        beam.beamActiveAudio = add("engine.electric", 4);
        beam.beamStartedAudio = add("shot.laser", 8);
        beam.beamStoppedAudio = add("whoosh", 9);
    });
    gun.gameObject.AddComponent<GunWeapon>();
}

GameObject* MakeMapTurret() {
    GameObject& root = GameObject::CreateTemplate("MapTurret");
    BuildModel("space/beam-gun", root);
    Transform &turret = *root.GetTransform().Find("Turret"), &gun = *turret.Find("Gun");
    AddBeam(gun);
    Transform& eyes = gun.AddChild("Eyes", {0, 0.95f, -2.2f});
    eyes.SetLocalEulerAngles({4, 0, 0});
    eyes.gameObject.SetActive(false);
    auto& camera = eyes.gameObject.AddComponent<Camera>();
    camera.depth = 50;
    camera.layerMask = ~Layer::Mask(Layer::PlayerParts, Layer::UI);
    AddDoor(root, Model::Load("space/beam-gun")->GetBounds());
    root.AddComponent<Turret_Vehicle>([&](Turret_Vehicle& made) {
        made._horizontalRotor = turret;
        made._verticalRotor = gun;
        made._objectsToActive = {Ref<GameObject>(eyes.gameObject)};
        made.MyCamera = camera;
    });
    return &root;
}

const ResourceMaker<GameObject> mapTurret("Vehicles/MapTurret", MakeMapTurret);

}  // namespace

}  // namespace game::TarnwickOnline
