// The round buttons at the corners: menu, settings, the catalogue, clearing the map.

#include "player/HudBuilder.h"

#include "catalogue/KelvaryButton.h"
#include "catalogue/KelvaryButtonContainer.h"
#include "core/Glyphs.h"
#include "menu/MenuButton.h"
#include "menu/SettingsPanel.h"
#include "player/EraseMapButton.h"

namespace game::HudBuilder {

using namespace Widgets;

namespace {

void AddCatalogueButton(Hud& hud) {
    auto& group = Place(hud.screen, "Catalogue");
    group.Stretch();
    group.gameObject.AddComponent<KelvaryButtonContainer>();
    hud.view.characterView.emplace_back(group.gameObject);  // hidden in vehicles, where its key works the indicators
    auto& glow = Picture(group.gameObject, "CatalogueGlow", DiscSprite());
    At(glow, upperRight, {-58, -58}, 12);
    glow.color = Accent.WithAlpha(0.35f);
    auto& button = AddCorner(group.gameObject, "SpawnPanelButton", "catalogue", "Q", upperRight, {-20, -20}, Accent);
    button.GetComponent<CanvasRect>()->SetSizeDelta({76, 76});
    auto* icon = button.transform.Find("Icon")->GetComponent<Image>();
    icon->color = OnAccent;
    auto& hand = Picture(group.gameObject, "CatalogueHand", RimmedGlyph("hand"));
    At(hand, upperRight, {-58, -140}, 64);
    hand.gameObject.SetActive(false);
    auto& opener = button.gameObject.AddComponent<KelvaryButton>([&](KelvaryButton& made) {
        made.pivot = icon->transform;
        made.lightFx = glow.transform;
        made._tutorialHand = hand.gameObject;
    });
    button.OnClick.Add(opener, &KelvaryButton::Click);
}

}  // namespace

void AddMenuButton(GameObject& screen, bool inRoom) {
    GameObject& button = AddCorner(screen, "MenuButton", "menu", "\u21E7Home", upperLeft, {20, -20}).gameObject;
    if (inRoom)
        button.AddComponent<Online::MenuButton>();
    else
        button.AddComponent<MenuButton>();
}

void AddButtons(Hud& hud, bool inRoom) {
    AddMenuButton(hud.screen, inRoom);
    // Not beside the catalogue, whose button is pressed most: a thumb that misses it would clear the map.
    auto& eraser = AddCorner(hud.screen, "EraseMapButton", "erase", "\u21E7Del", upperRight, {-176, -20});
    hud.main.eraseMapButton = eraser.gameObject.AddComponent<EraseMapButton>();
    eraser.OnClick.Add(*hud.main.eraseMapButton, &EraseMapButton::Click);

    AddCorner(hud.screen, "SettingsButton", "settings", "Esc", upperLeft, {20, -92}).OnClick.Add([] {
        if (SettingsPanel* settings = SettingsPanel::Instance()) settings->Show();
    });

    AddCatalogueButton(hud);
}

}  // namespace game::HudBuilder
