// Builds the map's stages with the spots for singing characters.
#include "core/FixedViews.h"
#include "core/Layers.h"
#include "engine/base/Scenes.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/Model.h"
#include "engine/render/Palette.h"
#include "modes/party/RoviroSpotsContainer.h"

namespace game::Code::Logic::DedevuzMod {

namespace {

constexpr float stageHeight = 0.6f, stepHeight = 0.24f;  // metres

RoviroSpot& AddSpot(RoviroType kind, int number, Vector3 place) {
    const bool good = kind == RoviroType::Good;
    GameObject& object = GameObject::Create(good ? "Good Spot" : "Evil Spot");
    object.GetTransform().SetPose(place, Quaternion::Euler(0, 180, 0));
    ModelOptions looks;
    if (!good) looks.colors = {{"main", *PaletteColor("dark")}, {"trim", *PaletteColor("purple")}};
    BuildModel("music/spot", object, looks);
    GameObject& point = object.AddChild("Stand", {0, stepHeight, 0});
    // The zone is an object of its own, larger than the solid step.
    GameObject& zone = object.AddChild("Zone");
    zone.SetLayer(Layer::IgnoreRaycast);
    zone.AddComponent<BoxCollider>([](BoxCollider& box) {
        box.SetTrigger(true);
        box.SetCenter({0, 1.5f, 0});
        box.SetSize({2, 2.6f, 2});
    });
    zone.AddComponent<NetworkView>([&](NetworkView& view) {
        view.SetId((good ? FixedView::GoodVoices : FixedView::EvilVoices) + number);
        view.streaming = false;
    });
    return zone.AddComponent<RoviroSpot>([&](RoviroSpot& spot) {
        spot._dedevuzType = kind;
        spot._number = number;
        spot._roviroPoint = point.GetTransform();
    });
}

// Puts two rows of spots on each of the two stages; the back row stands in the gaps of the front row.
void Build(Scene&) {
    auto& all = GameObject::Create("Spots").AddComponent<RoviroSpotsContainer>();
    const auto add = [&](RoviroType kind, int count, float middle) {
        const int inFront = count / 2;
        for (int i = 0; i < count; ++i) {
            const int row = i / inFront;
            const float x = middle + (float(i % inFront) - float(inFront - 1) / 2) * 3.4f + (row ? 0.85f : -0.85f);
            all._roviroSpots.emplace_back(AddSpot(kind, i + 1, {x, stageHeight, 4.0f + float(row) * 4}));
        }
    };
    add(RoviroType::Good, 10, -12);
    add(RoviroType::Evil, 8, 12);
}

const SceneBuilder spots("SprankMod", 620, "Spots", Build);

}  // namespace

}  // namespace game::Code::Logic::DedevuzMod
