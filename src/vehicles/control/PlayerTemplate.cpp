// Makes what the player gets with a vehicle: his input, the camera behind him, and the kit's settings that name both.

#include "vehicles/control/PlayerTemplate.h"

#include "catalogue/Catalogue.h"
#include "core/Layers.h"
#include "engine/audio/SoundMaker.h"
#include "engine/data/Resources.h"
#include "vehicles/Grounds.h"
#include "vehicles/control/CameraController.h"
#include "vehicles/control/Dashboard.h"
#include "vehicles/control/PlayerController.h"
#include "vehicles/kit/GroundDetection.h"
#include "vehicles/kit/Settings.h"

namespace game::Trundor {

namespace {

// Makes a view with the camera's place for a car of 5 metres and for one of 40; for sizes between them it lies between.
CameraPreset MakeView(Transform& markers, const char* name, Vector3 small, Vector3 large, float down) {
    const auto marker = [&](Vector3 place) {
        Transform& made = markers.AddChild(name, place);
        made.SetLocalRotation(Quaternion::Euler({down, 0, 0}));
        return Ref<Transform>(made);
    };
    CameraPreset view;
    view.PresetName = name;
    view.MinCameraLocalPosition = marker(small);
    view.MaxCameraLocalPosition = marker(large);
    view.EnableRotation = true;
    view.SetRotationSpeed = 0.25f;  // degrees a pixel
    return view;
}

void SetUpCamera(CameraControllerBase& made, Transform& rig) {
    Transform& yaw = rig.AddChild("HorizontalRotation");
    Transform& pitch = yaw.AddChild("VerticalRotation");
    Transform& view = pitch.AddChild("View");
    Transform& shake = view.AddChild("Shake");
    auto& eyes = shake.gameObject.AddComponent<Camera>();
    eyes.depth = 50;  // draws over the player's own camera
    eyes.layerMask = ~Layer::Mask(Layer::PlayerParts, Layer::UI);
    auto& wind = rig.gameObject.AddComponent<AudioSource>();
    wind.clip = MakeSound("wind");
    wind.loop = true;
    wind.playOnWake = false;
    made.SpeedWindSource = wind;
    made.ObstacleMask = Layer::Mask(Layer::Default, Layer::GravyGunObject);
    made.DistanceToObstacle = 0.3f;
    made.HorizontalRotation = yaw;
    made.VerticalRotation = pitch;
    made.CameraViewTransform = view;
    made.CameraShakeTransform = shake;
    made.MainCamera = made.baseCamera = eyes;
    made.CameraPresets = {MakeView(pitch, "Near", {0, 1.5f, -5.6f}, {0, 7, -34}, 7),
                          MakeView(pitch, "Far", {0, 2.8f, -9}, {0, 12, -48}, 11),
                          MakeView(pitch, "Inside", {0, 0.6f, 0}, {0, 0.6f, 0}, 0)};
    made.CameraPresets[2].FirstPerson = true;
}

GameObject* MakeGroundDetection() {
    GameObject& root = GameObject::CreateTemplate("GroundDetection");
    root.AddComponent<GroundDetection>().DefaultGroundConfig = Road();
    return &root;
}

std::shared_ptr<GameBalance::Settings> MakeSettings() {
    auto settings = std::make_shared<GameBalance::Settings>();
    auto& parts = settings->ResourcesSettings;
    parts.PlayerControllerPrefab = parts.PlayerControllerPrefab_ForMobile =
        Ref<GameObject>(Resources().Load<GameObject>("Vehicles/Player"));
    parts.DefaultGroundDetection = Ref<GameObject>(Resources().Load<GameObject>("Vehicles/GroundDetection"));
    for (const CatalogueChapter& chapter : LoadCatalogue())
        if (chapter.chapter == ChapterType::Vehicles)
            for (auto& [type, row] : chapter.rows)
                settings->GameSettings.AvailableVehicles.push_back(TemplatePath(chapter.chapter, type));
    return settings;
}

const ResourceMaker<GameObject> player("Vehicles/Player",
                                       [] { return MakePlayerTemplate<UserInput, CameraController>("VehiclePlayer"); });
const ResourceMaker<GameObject> ground("Vehicles/GroundDetection", MakeGroundDetection);
const ResourceMaker<GameBalance::Settings> settings("Settings", MakeSettings);

}  // namespace

GameObject* MakePlayerTemplate(const char* name, const std::function<UserInput&(GameObject&)>& addInput,
                               const std::function<CameraControllerBase&(GameObject&)>& addCamera) {
    GameObject& root = GameObject::CreateTemplate(name);
    // All of the content can be switched off while the player looks through another camera.
    Transform& content = root.GetTransform().AddChild("Content");
    UserInput& input = addInput(content.gameObject);
    Transform& rig = content.AddChild("VehicleCamera");
    CameraControllerBase& camera = addCamera(rig.gameObject);
    SetUpCamera(camera, rig);
    auto& player = root.AddComponent<PlayerController>();
    player.baseCamera = camera.baseCamera;
    player.InitializeObjects = {Ref<InitializePlayer>(input), Ref<InitializePlayer>(camera),
                                Ref<InitializePlayer>(AddDashboard(content))};
    return &root;
}

}  // namespace game::Trundor
