// Adds coins, rewards and the power of the player's skin to the play screen, offline and in rooms.

#include "core/PlayLayer.h"
#include "economy/CoinsCounter.h"
#include "economy/shop/Shop.h"
#include "engine/base/World.h"
#include "player/BinocularsButton.h"
#include "player/DailyRewardsButton.h"
#include "player/FreeCamModeButton.h"
#include "player/HudBuilder.h"

namespace game {

namespace {

using namespace Widgets;
using namespace HudBuilder;

// Adds the button for the skin's power. Its icon is dim while the power runs or recharges. The disc behind it shows how
// long either still takes.
Button& AddPowerButton(GameObject& screen) {
    Button& button = AddCorner(screen, "SuperPowerButton", "star", "Backquote", lowerRight, {-24, 264});
    At(button, lowerRight, {-146, 440}, 72);  // keeps clear of the controls of vehicles and their exit
    Image& cooldown = Picture(button.gameObject, "Cooldown", DiscSprite());
    cooldown.GetRect().Stretch(5, 5, 5, 5);
    cooldown.color = Accent.WithAlpha(0.85f);
    cooldown.type = Image::Type::Filled;
    cooldown.fill = Image::Fill::Radial;
    cooldown.isTarget = false;
    cooldown.transform.SetAsFirstSibling();
    button.gameObject.SetActive(false);
    return button;
}

// The buttons for rewards and shop are placed among the buttons of the events.
const PlayLayer economy(335, "Economy", [](Scene& scene) {
    auto* hud = FindComponent<MainUIManager>(scene);
    if (!hud || !hud->mainPlayScreen) return;
    GameObject& screen = *hud->mainPlayScreen;
    Transform* events = screen.GetTransform().Find("Events");
    GameObject& buttons = events ? events->Find("Doors")->gameObject : screen;
    AddCorner(buttons, "DailyRewardsButton", "gift", "F7", upperRight, {-92, -104})
        .gameObject.AddComponent<DailyRewardsButton>();
    AddCorner(buttons, "ShopButton", "basket", "F6", upperRight, {-20, -104}).OnClick.Add([] {
        if (const auto shop = Shop::Instance()) shop->OpenCharactersTabShop();
    });
    GameObject& coins = CoinsCounter::Build(screen).gameObject;
    coins.GetComponent<CanvasRect>()->Pin(upperLeft, {344, -20}, {168, 64});
    CanvasRect& power = Place(screen, "SuperPower");
    power.Stretch();
    hud->superPowerButton = AddPowerButton(power.gameObject);
    if (auto* binoculars = screen.GetComponentInChildren<BinocularsButton>(true); binoculars && events)
        binoculars->_objectsToHide.emplace_back(events->gameObject);
    auto* freeCamera = screen.GetComponentInChildren<FreeCamModeButton>(true);
    if (!freeCamera || !events) return;
    for (GameObject* part : {&events->gameObject, &coins, &power.gameObject})
        freeCamera->objectsToSwitch.emplace_back(*part);
});

}  // namespace

}  // namespace game
