// The play screen while the player is a monster: the time left, the buttons of the special attacks, and a tinted rim.

#include "player/HudBuilder.h"

#include "core/Glyphs.h"
#include "engine/platform/Platform.h"
#include "player/DamageRim.h"
#include "player/KeyCap.h"
#include "player/LookJoystick.h"
#include "player/PlayerMorphHandler.h"
#include "player/forms/MorphUI.h"
#include "player/forms/SpecialShootButton.h"
#include "weapons/AddAmmoButton.h"

namespace game::HudBuilder {

using namespace Widgets;

namespace {

MorphTimerDisplay& AddTimeLeft(GameObject& screen) {
    auto& back = Panel(screen, "MorphTimer", PanelColor, 42);
    back.GetRect().Pin(top, {0, -16}, {84, 84});
    back.isTarget = false;
    auto& ring = Picture(back.gameObject, "Ring", Glyph("gauge"));
    ring.GetRect().Stretch(-2, -2, -2, -2);
    ring.color = Accent;
    ring.type = Image::Type::Filled;
    ring.fill = Image::Fill::Radial;
    ring.isTarget = false;
    auto& icon = Picture(back.gameObject, "Icon", nullptr);
    icon.GetRect().Stretch(14, 14, 14, 14);
    icon.isTarget = false;
    auto& display = back.gameObject.AddComponent<MorphTimerDisplay>();
    display._icon = icon;
    display._fillTimer = ring;
    display._ammoButton = Ref<AddAmmoButton>(screen.GetComponentInChildren<AddAmmoButton>(true));
    back.gameObject.SetActive(false);
    return display;
}

// On a computer the other controls of the right thumb are hidden, and these take their corner.
SpecialShootButton& AddSpecialAttack(GameObject& area, int number, const char* key) {
    const bool computer = Platform().device.kind == DeviceKind::Computer;
    auto& disc = Panel(area, "SpecialAttackButton" + std::to_string(number), Accent, 44);
    At(disc, lowerRight,
       computer      ? Vector2(number == 1 ? -170.0f : -66.0f, 70)
       : number == 1 ? Vector2(-385, 300)
                     : Vector2(-482, 262),
       88);
    auto& icon = Picture(disc.gameObject, "Icon", Glyph("fire"));
    icon.GetRect().Stretch(20, 20, 20, 20);
    icon.color = OnAccent;
    icon.isTarget = false;
    AddKey(disc.gameObject, key);
    auto& button = disc.gameObject.AddComponent<SpecialShootButton>();
    button._icon = icon;
    disc.gameObject.SetActive(false);
    return button;
}

}  // namespace

void AddForms(Hud& hud) {
    auto& forms = Place(hud.screen, "Forms");
    forms.Stretch();
    forms.transform.SetAsFirstSibling();
    auto& rim = Place(forms.gameObject, "Rim");
    rim.Stretch();
    auto& tint = rim.gameObject.AddComponent<DamageRim>();
    tint.isTarget = false;
    tint.width = 0.16f;
    rim.gameObject.SetActive(false);

    auto& display = forms.gameObject.AddComponent<MorphUI>();
    display.MorphTimerDisplay = AddTimeLeft(hud.screen);
    const bool computer = Platform().device.kind == DeviceKind::Computer;
    auto& attacks = Place(computer ? hud.screen : hud.view.lookJoysticks.front()->gameObject, "SpecialAttacks");
    attacks.Stretch();
    if (computer) hud.view.characterView.emplace_back(attacks.gameObject);
    display.SpecialShootButtons = {AddSpecialAttack(attacks.gameObject, 1, "Z"),
                                   AddSpecialAttack(attacks.gameObject, 2, "X")};

    auto& handler = *hud.view.GetComponent<PlayerMorphHandler>();
    handler._theRamScreenVFX = rim.gameObject;
    handler._screenVFXRenderer = tint;
    handler._screenVFXMaterials = {{0.95f, 0.35f, 0.05f, 0.4f}, {0.45f, 0.15f, 0.7f, 0.4f}};
}

}  // namespace game::HudBuilder
