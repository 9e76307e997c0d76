#include "boot/FirstPicture.h"

#include "engine/data/Resources.h"
#include "engine/render/Camera.h"
#include "menu/MenuKit.h"

namespace game {

using namespace Widgets;
using namespace MenuKit;

namespace {

// Removes the picture once a camera shows the map. The map exists some frames earlier.
class RemovedWhenMapIsSeen : public Component {
public:
    void LateUpdate() override {
        if (FindComponent<Camera>()) Destroy(gameObject);
    }
};

}  // namespace

void ShowFirstPicture(const std::string& map) {
    Canvas& canvas = CreateCanvas("FirstPicture", 100);
    canvas.gameObject.AddComponent<RemovedWhenMapIsSeen>();
    canvas.gameObject.KeepAcrossScenes();
    GameObject& ground = Ground(canvas.gameObject);
    if (const auto picture = Resources().LoadOwn<Texture>("maps/pictures/" + map)) {
        Image& image = Panel(ground, "Picture", Color::White, 0);
        image.sprite = MakeSprite(picture);
        image.GetRect().Stretch();
    }
    Title(ground, "Loading", "Loading", 40).GetRect().Pin({0.5f, 0}, {0, 56}, {600, 60});
}

}  // namespace game
