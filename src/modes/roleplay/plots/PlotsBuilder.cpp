#include "modes/roleplay/plots/PlotsBuilder.h"

#include <algorithm>

#include "core/Glyphs.h"
#include "core/Layers.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/ui/Widgets.h"
#include "modes/roleplay/plots/PlotAreaSaveManager.h"

namespace game {

namespace {

// Adds an object on the front of the board, facing players who stand there.
GameObject& PlaceOnBoard(Transform& foot, const char* name, Vector3 place) {
    GameObject& made = GameObject::Create(name, &foot);
    made.GetTransform().SetLocalPose(place, Quaternion::Euler(0, 180, 0));
    return made;
}

}  // namespace

PlotArea& MakePlot(GameObject& place, int number, float side) {
    constexpr float height = 40, depth = 1;  // metres above and below the ground
    place.SetLayer(Layer::IgnoreRaycast);
    auto& ground = place.AddComponent<BoxCollider>([&](BoxCollider& box) {
        box.SetTrigger(true);
        box.SetCenter({0, (height - depth) / 2, 0});
        box.SetSize({side, height + depth, side});
    });
    return place.AddComponent<PlotArea>([&](PlotArea& plot) {
        plot._plotId = std::to_string(number);
        plot._buildAreaColliders.emplace_back(ground);
        if (Transform* buyer = place.GetTransform().Find("Buyer")) plot._interactionPoint = *buyer;
        Transform* foot = place.GetTransform().Find("Sign");
        if (!foot) return;
        plot._signText = PlaceOnBoard(*foot, "Text", {0, 1.95f, 0.16f}).AddComponent<WorldText>();
        plot._signText->bold = true;
        GameObject& coin = PlaceOnBoard(*foot, "Coin", {0.62f, 1.97f, 0.16f});
        auto& picture = coin.AddComponent<SpriteRenderer>();
        picture.sprite = Glyph("star");
        picture.color = Widgets::Accent;
        coin.GetTransform().SetLocalScale(Vector3::One * (0.45f / std::max(picture.Size().x, 0.01f)));
        plot._signCoin = coin;
    });
}

void MakePlotKeeper(GameObject& city, const std::vector<Ref<PlotArea>>& plots) {
    city.AddChild("Plots").AddComponent<PlotAreaSaveManager>(
        [&](PlotAreaSaveManager& keeper) { keeper._plots = plots; });
}

}  // namespace game
