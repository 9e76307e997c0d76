#include "menu/MenuBackdrop.h"

#include "actors/ActorAnimators.h"
#include "actors/kinds/MonsterFace.h"
#include "boot/HideObjOnLoadingScreenOpened.h"
#include "catalogue/Catalogue.h"
#include "catalogue/FacePicture.h"
#include "engine/anim/Animator.h"
#include "engine/audio/AudioListener.h"
#include "engine/base/Clock.h"
#include "engine/render/Camera.h"
#include "engine/render/Environment.h"
#include "engine/render/Humanoid.h"
#include "engine/render/Palette.h"

namespace game {

namespace {

constexpr float islandRadius = 7.6f;  // metres
constexpr float menuColumn = 440;     // canvas units at the left that the menu covers

class Turning : public Component {
public:
    Vector3 speed;  // degrees a second

    void Update() override {
        transform.SetLocalRotation(transform.LocalRotation() * Quaternion::Euler(speed * Time().Delta()));
    }
};

// Turns the island to and fro, so that its characters always stay in front.
class Swaying : public Component {
public:
    void Update() override {
        transform.SetRotation(Quaternion::Euler(0, 180 + 48 * std::sin(float(Time().Now()) * 0.16f), 0));
    }
};

// Shows the whole island in the part of the screen that the menu leaves free, whatever the shape of the screen.
class IslandCamera : public Component {
public:
    void Update() override {
        const auto& camera = *GetComponent<Camera>();
        const Vector2 screen = camera.PictureSize();
        if (screen.y <= 0) return;
        const float width = screen.x / std::min(screen.x / 1280, screen.y / 720);  // canvas units
        const float free = (width - menuColumn) / width;
        const float tall = std::tan(camera.fieldOfView / 2 * DegreesToRadians), wide = tall * screen.x / screen.y;
        const float distance = std::max(islandRadius / (wide * free) * 1.16f, islandRadius / tall * 1.21f);
        const float sway = std::sin(float(Time().Now()) * 0.25f);
        transform.SetPose({-wide * (1 - free) * distance, distance * 0.25f + 0.7f + 0.25f * sway, -distance * 0.97f},
                          Quaternion::Euler(12, 0, 0));
    }
};

class Performer : public Component {
public:
    const char* move = "mixamo_com_idle";

    void Start() override { GetComponent<Animator>()->Play(move); }
};

GameObject& Put(Transform& island, const char* name, Vector3 place, float yaw) {
    GameObject& object = GameObject::Create(name, &island);
    object.GetTransform().SetLocalPose(place, Quaternion::Euler(0, yaw, 0));
    return object;
}

GameObject& PutModel(Transform& island, const char* model, Vector3 place, float yaw, float scale = 1,
                     std::map<std::string, Color, std::less<>> colors = {}) {
    GameObject& object = Put(island, model, place, yaw);
    BuildModel(model, object, {.colors = std::move(colors), .scale = scale, .colliders = false});
    return object;
}

std::map<std::string, Color, std::less<>> ColorsOf(const CatalogueRow& row) {
    std::map<std::string, Color, std::less<>> colors;
    for (const auto& [name, text] : row.colors)
        if (const auto color = PaletteColor(text)) colors[name] = *color;
    return colors;
}

// Puts a character of the catalogue onto the island, with its looks and one animation, but without its behaviour.
void PutActor(Transform& island, GameObjectType type, Vector3 place, float yaw, const char* move) {
    const CatalogueRow* row = FindCatalogueRow(type);
    if (!row) return;
    GameObject& actor = Put(island, row->type.c_str(), place, yaw);
    AnimatorControllerRef controller;
    if (row->archetype == "humanoid") {
        HumanoidLooks looks{.wears = row->wears, .colors = ColorsOf(*row)};
        if (!row->body.empty()) looks.body = row->body;
        if (!row->head.empty()) looks.head = row->head;
        if (row->height > 0) looks.height = row->height;
        BuildHumanoid(looks, actor);
        controller = PersonAnimator();
    } else {
        GameObject& body = actor.AddChild("Body");
        const ModelOptions options{.colors = ColorsOf(*row), .scale = row->scale, .colliders = false};
        if (row->archetype == "picture monster")
            MonsterFace::Add(BuildPictureMonster(DrawFaceAtRest(0, row->face), body, options,
                                                 row->model.empty() ? "picture-monster" : row->model),
                             0, row->face);
        else
            BuildModel(row->model, body, options);
        controller = CreatureAnimator(actor);
    }
    // Larger than life, since the characters are the main thing on the island.
    actor.GetTransform().SetLocalScale(Vector3::One * 1.3f);
    actor.AddComponent<Animator>([&](Animator& animator) { animator.SetController(controller); });
    actor.AddComponent<Performer>().move = move;
}

void Furnish(Transform& island) {
    GameObject& mill = PutModel(island, "windmill", {-2.6f, 0, -3.2f}, 20, 0.62f);
    if (Transform* sails = mill.GetTransform().Find("Sails"))
        sails->gameObject.AddComponent<Turning>().speed = {0, 0, 32};
    PutModel(island, "oak", {3.7f, 0, -3.6f}, 0, 0.8f);
    PutModel(island, "tree", {-5.6f, 0, 0.6f}, 40, 0.7f);
    PutModel(island, "fir", {0.9f, 0, -5.6f}, 10, 0.7f);
    PutModel(island, "fir", {5.9f, 0, -1.1f}, 70, 0.55f);
    PutModel(island, "supercar", {3.9f, 0.05f, 0.2f}, 60, 0.8f);
    PutModel(island, "campfire", {0, 0.07f, 2.4f}, 0);
    for (const auto& [model, x, z] :
         std::initializer_list<std::tuple<const char*, float, float>>{{"flower", -4.4f, 3.6f},
                                                                      {"poppy", -3.8f, 4.2f},
                                                                      {"sunflower", -5.1f, 2.9f},
                                                                      {"bush", 2.2f, -4.9f},
                                                                      {"tuft", 4.6f, 3.9f},
                                                                      {"flower", 3.9f, 4.6f},
                                                                      {"poppy", 1.6f, 5.9f},
                                                                      {"tuft", -1.4f, 6.1f},
                                                                      {"tuft", -6.2f, -1.0f},
                                                                      {"bush", -5.2f, -2.6f},
                                                                      {"flower", 6.3f, 0.6f},
                                                                      {"stones", -2.2f, 5.4f}})
        PutModel(island, model, {x, 0, z}, x * 90);
    using enum GameObjectType;
    PutActor(island, TvMan, {-1.5f, 0.07f, 3.6f}, 0, "Dance1");
    PutActor(island, SpeakerWoman, {1.4f, 0.07f, 3.7f}, 0, "Dance2");
    PutActor(island, SuperMan, {-2.4f, 0.07f, 1.5f}, 20, "Dance3");
    PutActor(island, AngryMunci, {3.5f, 0, 3.4f}, 20, "mixamo_com_idle");
    PutActor(island, LargeTvMan, {0.3f, 0.07f, -0.2f}, 0, "Dance2");
    PutActor(island, CameraMan, {-4.2f, 0, 2.9f}, -15, "mixamo_com_idle");
}

// The clouds pass slowly, most of them behind the island.
void HangClouds() {
    GameObject& wind = GameObject::Create("Clouds");
    wind.AddComponent<Turning>().speed = {0, 1.2f, 0};
    constexpr int count = 11;
    for (int i = 0; i < count; ++i) {
        const float angle = float(i) * 2 * Pi / count, distance = 26 + float(i * 7 % 5) * 3;
        const Vector3 place{std::sin(angle) * distance, float(i * 5 % 11) * 1.7f - 10, std::cos(angle) * distance};
        PutModel(wind.GetTransform(), "menu-cloud", place, angle * RadiansToDegrees, 1 + float(i * 3 % 4) * 0.35f);
    }
}

}  // namespace

void BuildMenuBackdrop() {
    // A deeper blue than over maps, since most of this picture is sky.
    auto& sky = GameObject::Create("Sky").AddComponent<Environment>();
    sky.skyHorizon = {0.20f, 0.50f, 0.92f};
    sky.skyTop = {0.05f, 0.22f, 0.70f};
    sky.clouds = 0;
    sky.fogMode = Atmosphere::FogMode::None;
    HangClouds();

    GameObject& island = GameObject::Create("Island");
    BuildModel("menu-island", island, {.colors = {}, .scale = 1, .colliders = false});
    island.AddComponent<Swaying>();
    Furnish(island.GetTransform());
    // Hides the island behind the download screen of the first start.
    GameObject::Create("Curtain").AddComponent<HideObjOnLoadingScreenOpened>(
        [&](HideObjOnLoadingScreenOpened& curtain) { curtain._objectsToHide = {Ref<GameObject>(island)}; });

    GameObject& eyes = GameObject::Create("Camera");
    eyes.SetTag("MainCamera");
    eyes.AddComponent<Camera>().fieldOfView = 40;
    eyes.AddComponent<AudioListener>();
    eyes.AddComponent<IslandCamera>();
}

}  // namespace game
