// Puts the train on the track of its map, and its button on the play screen.

#include "core/GameStatus.h"
#include "core/Glyphs.h"
#include "engine/audio/SoundMaker.h"
#include "engine/base/Coroutine.h"
#include "engine/base/Scenes.h"
#include "engine/base/World.h"
#include "engine/physics/Body.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/MovingFloor.h"
#include "engine/platform/Platform.h"
#include "engine/render/Model.h"
#include "engine/render/ParticleEffect.h"
#include "engine/ui/Widgets.h"
#include "player/KeyCap.h"
#include "player/MainUIManager.h"
#include "vehicles/TrainButton.h"
#include "vehicles/train/TheTrain_PlayerCarrier.h"
#include "vehicles/train/TheTrain_Train.h"
#include "vehicles/train/TheTrain_TrainBumper.h"
#include "vehicles/train/TheTrain_TrainOnlineSync.h"
#include "vehicles/train/TrainGuns.h"

namespace game {

namespace {

// Adds the button that starts and stops the train, wherever the player is. It waits for the play screen, which is made
// after the map.
class TrainButtonAdder : public Component {
public:
    void Start() override { StartRoutine(Add()); }

private:
    Routine Add() {
        while (!MainUIManager::Instance()) co_await NextFrame();
        if (FindComponent<TrainButton>(true)) co_return;
        const MainUIManager& hud = *MainUIManager::Instance();
        GameObject& screen = hud.mainPlayScreen ? *hud.mainPlayScreen : hud.gameObject;
        AddButton(screen);
        if (!GameStatus::IsOnline()) AddTrainGunControls(screen);
    }

    static void AddButton(GameObject& screen) {
        using namespace Widgets;
        auto& button = MakeIconButton(screen, "TrainButton", Glyph("play"), Accent);
        // Keeps the button clear of others: in a room those of chat and downloads stand at the edge, on a phone that of
        // rare actions.
        auto& rect = *button.GetComponent<CanvasRect>();
        if (GameStatus::IsOnline())
            rect.Pin({0, 0.5f}, {100, 40}, {84, 84});
        else if (Platform().device.kind == DeviceKind::Computer)
            rect.Pin({0, 0.5f}, {20, -10}, {84, 84});
        else
            rect.Pin({0, 0}, {20, 252}, {84, 84});  // above the left thumb
        AddKey(button.gameObject, "Y");
        auto& start = button.transform.Find("Icon")->gameObject;
        start.GetComponent<Image>()->color = OnAccent;
        auto& stop = Panel(button.gameObject, "StopIcon", OnAccent, 5);
        stop.GetRect().Stretch(26, 26, 26, 26);
        stop.isTarget = false;
        auto& control = button.gameObject.AddComponent<TrainButton>([&](TrainButton& made) {
            made._startPanel = start;
            made._stopPanel = stop.gameObject;
        });
        button.OnClick.Add(control, &TrainButton::Click);
    }
};

// Makes a car of the train. It moves by itself and carries whatever stands on it.
GameObject& AddCar(const char* name, const char* model) {
    GameObject& car = GameObject::Create(name);
    BuildModel(model, car);
    for (const Collider* solid : car.GetComponentsInChildren<Collider>(true)) solid->gameObject.SetTag("Train");
    car.AddComponent<Body>().SetKinematic(true);
    car.AddComponent<MovingFloor>();
    return car;
}

ParticleSystem& AddEffect(const char* name, GameObject& car, Vector3 place) {
    GameObject& object = car.AddChild(name, place);
    return BuildEffect(name, object);
}

AudioSource& AddSound(const char* kind, GameObject& car, bool loop, float volume) {
    return AddPlacedSound(car, {.clip = MakeSound(kind),
                                .playOnWake = false,
                                .loop = loop,
                                .volume = volume,
                                .minDistance = 9,
                                .maxDistance = 160});
}

SplinePath* FindTrack(const Scene& scene) {
    for (const Transform* root : scene.Roots())
        if (const Transform* track = root->Find("Track")) return track->gameObject.GetComponent<SplinePath>();
    return nullptr;
}

void BuildTrain(Scene& scene) {
    SplinePath* path = FindTrack(scene);
    if (!path) return;
    GameObject& engine = AddCar("Train", "canyon/train-engine");
    GameObject& platform = AddCar("TrainPlatform", "canyon/train-car");

    AddTrainGuns(platform);

    GameObject& front = engine.AddChild("Bumper", {0, 1.6f, 6.7f});
    auto& reach = front.AddComponent<BoxCollider>();
    reach.SetTrigger(true);
    reach.SetSize({2.6f, 2.4f, 1.6f});
    front.AddComponent<TheTrain_TrainBumper>();

    engine.AddComponent<TheTrain_PlayerCarrier>();
    engine.AddComponent<TheTrain_TrainOnlineSync>();
    engine.AddComponent<TheTrain_Train>([&](TheTrain_Train& train) {
        constexpr float wheel = 0.62f;  // metres, radius
        train._moveSpeed = 11;
        train._mobsKickForce = 600;  // as hard as the player kicks
        train._wheelRotationSpeed = train._moveSpeed / wheel * RadiansToDegrees;
        train._accelerationTime = 6;
        train._decelerationTime = 5;
        train._path = Ref<SplinePath>(path);
        train._platform = platform.GetTransform();
        for (const GameObject* car : {&engine, &platform})
            for (Transform* part : car->GetTransform().Children())
                if (part->Name().starts_with("Wheel")) train._wheels.emplace_back(*part);
        train._smokeEffect = AddEffect("train-smoke", engine, {0, 4.6f, 4.9f});
        train._fireEffect = AddEffect("fire", engine, {0, 1.8f, -1.95f});
        train._fireEffect->transform.SetLocalScale(Vector3::One * 0.4f);
        train._startSound = AddSound("horn.steam", engine, false, 1);
        train._engineSound = AddSound("engine.steam", engine, true, 0.8f);
        train._stopSound = AddSound("steam", engine, false, 0.8f);
    });
    GameObject::Create("TrainButtonAdder").AddComponent<TrainButtonAdder>();
}

const SceneBuilder train("TheTrain", 610, "Train", BuildTrain);

}  // namespace

}  // namespace game
