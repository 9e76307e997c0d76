// The crosshair, and the row of buttons that change what the player holds.

#include "player/HudBuilder.h"

#include "core/Glyphs.h"
#include "core/GunId.h"
#include "economy/skins/LoadWeaponSkin.h"
#include "online/session/bl_GameData.h"
#include "player/ChangeWeaponPanel.h"
#include "player/CrosshairConfig.h"
#include "player/CrosshairController.h"
#include "player/CrosshairShape.h"
#include "player/GravyButton.h"
#include "player/KeyCap.h"
#include "player/ToolGunCrosshair.h"
#include "player/WeaponInHand.h"
#include "weapons/AddAmmoButton.h"
#include "weapons/WeaponBuilder.h"
#include "weapons/WeaponPicture.h"

namespace game::HudBuilder {

using namespace Widgets;
using Ombrevo::Kestrune::WeaponType;

namespace {

GameObject& AddCrosshairKind(GameObject& list, const char* name, int bars, float gap, float length) {
    auto& rect = Place(list, name);
    rect.Pin(middle, {}, {60, 60});
    auto& shape = rect.gameObject.AddComponent<CrosshairShape>();
    shape.isTarget = false;
    shape.bars = bars;
    shape.gap = gap;
    shape.length = length;
    return rect.gameObject;
}

Button& AddWeapon(GameObject& row, ChangeWeaponPanel& panel, int number, void (ChangeWeaponPanel::*onClick)()) {
    const std::string digit = std::to_string(number);
    auto& button = MakeIconButton(row, "WeaponButton" + digit, nullptr, PanelColor);
    // These pictures have an empty margin.
    button.transform.Find("Icon")->GetComponent<CanvasRect>()->Stretch(2, 2, 2, 2);
    AddKey(button.gameObject, digit);
    button.OnClick.Add(panel, onClick);
    return button;
}

void AddRounds(GameObject& row) {
    auto& button = MakeIconButton(row, "AddAmmoButton", Glyph("bullet"), PanelColor);
    auto& twice = Label(button.gameObject, "Twice", "x2", 20, {1, 1});
    twice.GetRect().Stretch(0, 0, 8, 4);
    twice.color = Accent;
    AddKey(button.gameObject, "Minus");
    button.gameObject.AddComponent<AddAmmoButton>()._button = button;
}

// Adds the numbers above the row: rounds in the magazine, and grenades.
void AddCounter(ChangeWeaponPanel& panel) {
    GameObject& row = panel.gameObject;
    auto& back = Panel(row, "WeaponCounter");
    back.gameObject.AddComponent<LayoutElement>().ignoresLayout = true;
    back.isTarget = false;
    back.GetRect().Pin({0.5f, 0}, {0, 76}, {228, 44});
    const auto icon = [&](const char* glyph, float x) {
        Picture(back.gameObject, "Icon", Glyph(glyph)).GetRect().Pin({0, 0.5f}, {x, 0}, {24, 24});
    };
    const auto number = [&](const char* name, float x, float width, float size, float side) -> Text& {
        auto& label = Label(back.gameObject, name, "", size, {side, 0.5f});
        label.GetRect().Pin({0, 0.5f}, {x, 0}, {width, 40});
        return label;
    };
    icon("bullet", 12);
    icon("grenade", 164);
    auto& counter = row.AddComponent<WeaponInHand>();
    counter.panel = panel;
    counter.counter = back.gameObject;
    counter.rounds = number("Rounds", 36, 54, 28, 1);
    counter.magazine = number("Magazine", 96, 60, 20, 0);
    counter.magazine->color = Color::White.WithAlpha(0.75f);
    counter.grenades = number("Grenades", 190, 32, 24, 0);
    back.gameObject.SetActive(false);
}

// Adds the bar above the row that shows how hot the laser gun is.
void AddHeat(ChangeWeaponPanel& panel) {
    auto& back = Panel(panel.gameObject, "Heat");
    back.gameObject.AddComponent<LayoutElement>().ignoresLayout = true;
    back.isTarget = false;
    back.GetRect().Pin({0.5f, 0}, {0, 76}, {228, 44});
    auto& icon = Picture(back.gameObject, "Icon", Glyph("flame"));
    icon.GetRect().Pin({0, 0.5f}, {12, 0}, {26, 26});
    auto& track = Panel(back.gameObject, "Track", ControlColor, 6);
    track.GetRect().Pin({0, 0.5f}, {48, 0}, {166, 16});
    track.isTarget = false;
    auto& bar = Picture(track.gameObject, "Bar", nullptr);
    bar.GetRect().Stretch(2, 2, 2, 2);
    bar.type = Image::Type::Filled;
    bar.isTarget = false;
    panel.overheatBar = bar;
    panel.overheat = back.gameObject;
    back.gameObject.SetActive(false);
}

}  // namespace

Ref<CanvasRect> AddCrosshair(Hud& hud) {
    auto& rect = Place(hud.screen, "Crosshair");
    rect.Pin(middle, {}, {60, 60});
    auto& kinds = Place(rect.gameObject, "Kinds");
    kinds.gameObject.SetActive(false);
    GameObject& guns = AddCrosshairKind(kinds.gameObject, "Guns", 4, 8, 11);
    GameObject& tools = AddCrosshairKind(kinds.gameObject, "Tools", 0, 0, 0);
    tools.GetComponent<CrosshairShape>()->dot = 8;
    GameObject& toolGun = AddCrosshairKind(kinds.gameObject, "ToolGun", 4, 5, 5);
    auto& status = toolGun.AddComponent<ToolGunCrosshair>();
    status.Holder = *toolGun.GetComponent<CrosshairShape>();
    status.AvailableTarget = Accent;
    status.UnavailableTarget = Color::White.WithAlpha(0.7f);
    auto& content = Place(rect.gameObject, "Content");
    content.Pin(middle, {}, {60, 60});
    Instantiate(guns, &content.transform);
    auto& plain = Picture(rect.gameObject, "Plain", nullptr);
    plain.GetRect().Pin(middle, {}, {36, 36});
    plain.isTarget = false;
    plain.gameObject.SetActive(false);
    rect.gameObject.AddComponent<CrosshairController>([&](CrosshairController& crosshair) {
        crosshair._content = content.gameObject;
        crosshair._oldCrosshair = plain.gameObject;
        crosshair.List = {guns, tools, toolGun};
        CrosshairData forGuns{"Guns", guns, {}}, forTools{"Tools", tools, {}};
        for (const auto& [type, row] : WeaponRows())
            (row.tool == "Firearm" ? forGuns : forTools).WeaponTypes.push_back(type);
        crosshair._crosshairConfig.crosshairs = {forGuns, forTools};
        using TarnwickOnline::GunId::ToolGun;
        CrosshairData_Online gunsOfRoom{"Guns", guns, {}}, toolsOfRoom{"Tools", tools, {}};
        const auto& guns = TarnwickOnline::bl_GameData::Instance().AllWeapons;
        for (int id = 0; id < int(guns.size()); ++id)
            if (id != ToolGun)
                (IsPeaceful(ToolOf(guns[size_t(id)].Offline)) ? toolsOfRoom : gunsOfRoom).WeaponTypes.push_back(id);
        crosshair._crosshairConfig.crosshairsOnline = {gunsOfRoom, toolsOfRoom, {"ToolGun", toolGun, {ToolGun}}};
    });
    hud.main.crossHair = rect.gameObject;
    hud.view.characterView.emplace_back(rect.gameObject);
    return rect;
}

void AddWeapons(Hud& hud, GravyButton& gravity) {
    auto& row = Place(hud.screen, "WeaponPanel");
    row.Pin({0.5f, 0}, {0, 20}, {460, 68});
    auto& layout = row.gameObject.AddComponent<HorizontalLayout>();
    layout.spacing = Step;
    layout.alignment = middle;
    auto& panel = row.gameObject.AddComponent<ChangeWeaponPanel>();
    row.gameObject.AddComponent<LoadWeaponSkin>();
    panel.mainGunButton = AddWeapon(row.gameObject, panel, 1, &ChangeWeaponPanel::MainGunButtn_OnClick);
    panel.gravyGunButton = AddWeapon(row.gameObject, panel, 2, &ChangeWeaponPanel::GravyGun_OnClick);
    panel.toolsButton = AddWeapon(row.gameObject, panel, 3, &ChangeWeaponPanel::ToolsOnClick);
    panel.portalGunButton = AddWeapon(row.gameObject, panel, 4, &ChangeWeaponPanel::PortalGunOnClick);
    panel.emptyHands = AddWeapon(row.gameObject, panel, 5, &ChangeWeaponPanel::SetEmptyHands);
    panel.crowbarHands = AddWeapon(row.gameObject, panel, 6, &ChangeWeaponPanel::SetCrownar);
    AddRounds(row.gameObject);
    panel.currentWeaponImage = panel.mainGunButton->transform.Find("Icon")->GetComponent<Image>();
    panel.gravyButton = gravity;
    panel.crosshairImg = hud.main.crossHair->GetTransform().Find("Plain")->GetComponent<Image>();
    panel.defaultCrosshair = DiscSprite();
    panel.portalCrosshair = RimmedGlyph("ring");
    const auto show = [](const Ref<Button>& button, WeaponType type) {
        const SpriteRef picture = WeaponPicture(type);
        button->transform.Find("Icon")->GetComponent<Image>()->sprite = picture ? picture : Glyph("vortex");
    };
    show(panel.gravyGunButton, WeaponType::GravyGun);
    show(panel.toolsButton, WeaponType::ToolGun);
    show(panel.crowbarHands, WeaponType::Crowbar);
    show(panel.portalGunButton, WeaponType::PortalGun);
    panel.emptyHands->transform.Find("Icon")->GetComponent<Image>()->sprite = Glyph("hand");
    panel._shootButton = hud.screen.GetComponentInChildren<ShootButton>(true)->gameObject;
    hud.view.characterView.push_back(row.gameObject);
    AddCounter(panel);
    AddHeat(panel);
}

}  // namespace game::HudBuilder
