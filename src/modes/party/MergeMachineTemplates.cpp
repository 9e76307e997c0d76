// The merge machine, and its place on a map. It stands there as long as a recipe is left.
#include "core/GameStatus.h"
#include "core/Layers.h"
#include "engine/audio/SoundMaker.h"
#include "engine/base/Coroutine.h"
#include "engine/data/Resources.h"
#include "engine/nav/NavObstacle.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/Light.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/Model.h"
#include "engine/render/Palette.h"
#include "engine/render/ParticleEffect.h"
#include "modes/party/MergeMachine.h"
#include "world/ObjectShaker.h"

namespace game {

namespace {

using engine::GameObject;

// The file assets/Configs/MergeMachine.json.
struct MergeMachineConfig {
    std::vector<MergeRecipe> recipes;
    std::vector<GameObjectTypeScale> scales;

    RECORD_FIELDS(recipes, scales)
};

MergeMachineSpot& AddSpot(GameObject& machine, float side) {
    GameObject& object = machine.AddChild("Spot", {3 * side, 0.24f, 0.6f});
    object.SetLayer(Layer::IgnoreRaycast);
    auto& zone = object.AddComponent<BoxCollider>();
    zone.SetTrigger(true);
    zone.SetCenter({0, 1.2f, 0});
    zone.SetSize({2.2f, 2.6f, 2.2f});
    auto& spot = object.AddComponent<MergeMachineSpot>();
    GameObject& stand = machine.AddChild("Stand", {3 * side, 0, 0.6f});
    BuildModel("merge-spot", stand);
    spot._shaker = stand.AddComponent<ObjectShaker>([](ObjectShaker& shaker) { shaker._rotationStrength = 1; });
    GameObject& picture = stand.AddChild("Icon", {0, 3.16f, -0.93f});
    picture.GetTransform().SetLocalRotation(Quaternion::Euler(0, 180, 0));
    picture.GetTransform().SetLocalScale(Vector3::One * 0.9f);
    spot._objectIcon = picture.AddComponent<SpriteRenderer>();
    GameObject& suction = object.AddChild("Vacuum", {0, 1, 0});
    suction.SetActive(false);
    spot._vacuumFx = BuildEffect("vacuum", suction);
    return spot;
}

GameObject* MakeMachine() {
    const auto config = Resources().Load<MergeMachineConfig>("Configs/MergeMachine");
    if (!config) return nullptr;
    GameObject& root = GameObject::CreateTemplate("MergeMachine");
    BuildModel("merge-machine", root);
    root.AddComponent<NavObstacle>([](NavObstacle& body) {
        body.center = {0, 1.2f, -0.5f};
        body.size = {2.6f, 2.4f, 3};
    });
    auto& machine = root.AddComponent<MergeMachine>();
    machine._mergeRecipes = config->recipes;
    machine._scalesData = config->scales;
    machine._mergeMachineSpots = {Ref<MergeMachineSpot>(AddSpot(root, -1)), Ref<MergeMachineSpot>(AddSpot(root, 1))};
    machine._mergeResultSpot = root.AddChild("Result", {0, 0.1f, 6.5f}).AddComponent<MergeResultSpot>();
    if (Transform* water = root.GetTransform().Find("Water")) machine._pipeWater = water->GetComponent<MeshRenderer>();
    machine._laserChargeFx = root.GetTransform().Find("Charge");
    if (machine._laserChargeFx) machine._laserChargeFx->gameObject.SetActive(false);
    machine._shaker = root.AddComponent<ObjectShaker>([](ObjectShaker& shaker) {
        shaker._rotationStrength = 0.5f;
        shaker._scaleStrength = 0.01f;
        shaker._duration = 2;
    });

    const Vector3 muzzle(0, 3.35f, 1.5f), target(0, 0.2f, 6.5f);
    GameObject& ray = root.AddChild("Ray");
    ray.AddComponent<LineRenderer>([&](LineRenderer& beam) {
        beam.inWorld = false;
        beam.points = {muzzle, target};
        beam.startWidth = 0.2f;
        beam.endWidth = 0.5f;
        beam.startColor = beam.endColor = *PaletteColor("teal+");
        beam.castsShadows = false;
    });
    BuildEffect("conjuring", ray.AddChild("Sparks", target));
    ray.AddChild("Light", target + Vector3::Up).AddComponent<Light>([](Light& light) {
        light.color = *PaletteColor("teal+");
        light.intensity = 3;
        light.range = 12;
    });
    ray.SetActive(false);
    machine._laserRayFx = ray;
    GameObject& finish = root.AddChild("Finish", target + Vector3::Up);
    finish.SetActive(false);
    machine._mergeFinishFx = BuildEffect("confetti", finish);

    GameObject& counter = root.AddChild("Counter", {0, 2.02f, 1.13f});
    counter.GetTransform().SetLocalRotation(Quaternion::Euler(0, 180, 0));
    machine._progressText = counter.AddComponent<WorldText>([](WorldText& text) {
        text.lineHeight = 0.42f;
        text.bold = true;
        text.color = *PaletteColor("yellow");
    });
    machine.sound = AddPlacedSound(root, {.playOnWake = false, .minDistance = 6, .maxDistance = 80});
    machine._vacuumSFX = MakeSound("whoosh", 61);
    machine._chargeSFX = MakeSound("electric", 62);
    machine._rayFX = MakeSound("magic", 63);
    machine._spawnSFX = MakeSound("magic", 64);
    return &root;
}
const ResourceMaker<GameObject> machine("Prefabs/MergeMachine/MergeMachine", MakeMachine);

// Puts the machine on the map. Does nothing in rooms.
class MergeMachineSpawner : public Component {
public:
    std::string _path = "Prefabs/MergeMachine/MergeMachine";

    void Start() override {
        if (!GameStatus::IsOnline()) StartRoutine(Spawn());
    }

private:
    Routine Spawn() {
        co_await Seconds(2);
        if (const auto* original = Resources().Load<GameObject>(_path))
            Instantiate(*original, transform.Position(), transform.Rotation());
    }
};
const ResourceMaker<GameObject> spawner("Prefabs/MergeMachine/Place", [] {
    GameObject& place = GameObject::CreateTemplate("MergeMachinePlace");
    place.AddComponent<MergeMachineSpawner>();
    return &place;
});

}  // namespace

}  // namespace game
