// Template "Props/RailwayHalt": a halt at the railway. It isn't shown in rooms, nor on iOS.
#include "core/GameStatus.h"
#include "core/iOSManager.h"
#include "engine/data/Resources.h"
#include "engine/render/Model.h"

namespace game {

namespace {

class IronRailwayPlatforms : public Component {
public:
    void OnEnable() override {
        if (GameStatus::IsOnline() || iOSManager::IsIOS()) gameObject.SetActive(false);
    }
};

GameObject* MakeHalt() {
    GameObject& halt = GameObject::CreateTemplate("RailwayHalt");
    halt.AddComponent<IronRailwayPlatforms>();
    const auto add = [&](const char* model, Vector3 place, float yaw) {
        GameObject& part = halt.AddChild(model, place, Quaternion::Euler(0, yaw, 0));
        BuildModel(model, part);
    };
    for (const float x : {-3.0f, 3.0f}) add("canyon/platform", {x, 0, 0}, 0);
    add("canyon/platform-ramp", {8, 0, 0}, 270);
    add("canyon/platform-ramp", {-8, 0, 0}, 90);
    add("bench", {-2, 1.1f, -1.2f}, 0);
    add("canyon/signal", {4.6f, 1.1f, -1.3f}, 0);
    return &halt;
}
const ResourceMaker<GameObject> halt("Prefabs/Props/RailwayHalt", MakeHalt);

}  // namespace

}  // namespace game
