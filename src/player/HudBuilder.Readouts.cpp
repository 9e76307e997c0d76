// The readouts of the play screen: health, fuel, hits, messages, a countdown and the directions to quest targets.

#include "player/HudBuilder.h"

#include "core/Glyphs.h"
#include "engine/platform/Platform.h"
#include "player/DamageDirection.h"
#include "player/DamageRim.h"
#include "player/HealthBar.h"
#include "player/HudDamageManager.h"
#include "player/MessageOnTheScreen.h"
#include "player/PointerManager.h"
#include "player/UiTimer.h"

namespace game::HudBuilder {

using namespace Widgets;

void AddHealth(Hud& hud) {
    auto& panel = Panel(hud.screen, "Health");
    panel.isTarget = false;
    panel.GetRect().Pin(upperLeft, {100, -20}, {236, 64});
    auto& heart = Picture(panel.gameObject, "Icon", Glyph("heart"));
    heart.GetRect().Pin({0, 0.5f}, {12, 0}, {32, 32});
    heart.color = Danger;
    auto& bar = MakeBar(panel.gameObject, "Bar", Danger);
    bar.GetComponent<CanvasRect>()->Pin({0, 0.5f}, {54, 0}, {118, 16});
    auto& number = Label(panel.gameObject, "Number", "100", 24, {0.5f, 0.5f});
    number.GetRect().Pin({1, 0.5f}, {-8, 0}, {48, 40});
    number.smallestSize = 14;  // giants have thousands of hit points
    hud.main.healthTmp = {number};
    auto& health = panel.gameObject.AddComponent<HealthBar>();
    health.bar = bar;
    health.number = number;
}

// The jetpack finds the bar by its name, and shows the panel only to players who have a jetpack.
void AddFuel(Hud& hud) {
    auto& panel = Panel(hud.screen, "Fuel");
    panel.gameObject.AddComponent<CanvasGroup>();
    panel.isTarget = false;
    panel.GetRect().Pin(upperLeft, {100, -92}, {182, 32});
    auto& icon = Picture(panel.gameObject, "Icon", Glyph("jetpack"));
    icon.GetRect().Pin({0, 0.5f}, {14, 0}, {24, 24});
    auto& track = Panel(panel.gameObject, "Track", ControlColor, 5);
    track.GetRect().Pin({0, 0.5f}, {54, 0}, {118, 10});
    track.isTarget = false;
    auto& bar = Picture(track.gameObject, "JetpackFuel", nullptr);
    bar.GetRect().Stretch(2, 2, 2, 2);
    bar.type = Image::Type::Filled;
    bar.color = Accent;
    hud.view.characterView.emplace_back(panel.gameObject);
}

void AddDamage(Hud& hud) {
    auto& rect = Place(hud.screen, "Damage");
    rect.Stretch();
    rect.transform.SetAsFirstSibling();  // below the readouts, which must stay legible
    auto& group = rect.gameObject.AddComponent<CanvasGroup>();
    group.alpha = 0;
    group.blocksPointers = false;
    rect.gameObject.AddComponent<DamageRim>().isTarget = false;
    auto& direction = Place(hud.screen, "DamageDirection");
    direction.Pin(middle, {}, {320, 320});
    direction.transform.SetAsFirstSibling();
    direction.gameObject.AddComponent<DamageDirection>().isTarget = false;
    hud.screen.AddComponent<HudDamageManager>([&](HudDamageManager& damage) {
        damage.m_canvasGroup = group;
        damage.FadeSpeed = 12;  // red at once, and clear again after some seconds
        damage.ShakeObject = hud.screen.GetTransform().Find("Health")->gameObject;
        damage.ShakeIntensity = 5;  // canvas units
        damage.ShakeDecay = 0.35f;
        damage.ShakeAmount = 0.002f;
    });
}

void AddMessage(Hud& hud) {
    auto& window = Place(hud.screen, "Message");
    window.Pin(top, {0, -124}, {640, 56});
    window.SetPivot(middle);  // the text slides in to this point
    window.gameObject.AddComponent<Mask>();
    auto& back = Panel(window.gameObject, "Back", PanelColor.WithAlpha(0));
    back.GetRect().Stretch();
    back.isTarget = false;
    auto& text = Label(window.gameObject, "Text", "", 24);
    text.GetRect().Pin(middle, {0, 64}, {620, 56});
    text.smallestSize = 14;
    window.gameObject.AddComponent<MessageOnTheScreen>([&](MessageOnTheScreen& message) {
        message.message = text;
        message.back = back;
    });
}

void AddTimer(Hud& hud) {
    auto& panel = Panel(hud.screen, "Timer");
    panel.GetRect().Pin(top, {0, -160}, {320, 112});
    panel.isTarget = false;
    // The timer is on the main object, so that it goes on while the player is dead.
    auto& timer = hud.main.gameObject.AddComponent<UiTimer>();
    timer.timerObject = panel.gameObject;
    const auto line = [&](const char* name, float size, float y) -> Text& {
        auto& label = Label(panel.gameObject, name, "", size);
        label.GetRect().Pin(top, {0, y}, {304, size * 1.3f});
        return label;
    };
    timer.titleTxt = line("Title", 20, -6);
    timer.timerTxt = line("Time", 34, -32);
    timer.additionalMessageTxt = line("Text", 18, -80);
    panel.gameObject.SetActive(false);
    hud.main.uiTimer = timer;
}

// Adds the icons that lead to the targets of quests in the role-play city.
void AddPointers(Hud& hud) {
    auto& area = Place(hud.screen, "Pointers");
    const bool computer = Platform().device.kind == DeviceKind::Computer;
    area.Stretch(124, 104, computer ? 124 : 176, 128);  // keeps clear of the buttons and the right thumb
    auto& original = Place(area.gameObject, "Pointer");
    original.SetSizeDelta({48, 48});
    original.gameObject.SetActive(false);
    auto& tip = Panel(original.gameObject, "Tip", Accent, 3);
    tip.GetRect().Pin({0.5f, 0}, {0, 0}, {18, 18});
    tip.GetRect().SetPivot(middle);
    tip.transform.SetLocalRotation(Quaternion::Euler(0, 0, 45));
    auto& ground = Picture(original.gameObject, "Ground", DiscSprite());
    ground.GetRect().Stretch();
    ground.color = Accent;
    auto& manager = area.gameObject.AddComponent<PointerManager>();
    manager.pointerPrefab = original.gameObject.AddComponent<PointerIcon>([&](PointerIcon& pointer) {
        pointer.mainIcon = Picture(original.gameObject, "Icon", nullptr);
        pointer.mainIcon->GetRect().Stretch(9, 9, 9, 9);
        pointer.mainIcon->color = OnAccent;
        auto& label = Panel(original.gameObject, "Label", PanelColor, 8);
        label.GetRect().Pin({0.5f, 0}, {0, -32}, {56, 24});
        pointer.distanceTxt = Label(label.gameObject, "Distance", "", 18);
        pointer.distanceTxt->GetRect().Stretch();
        for (Graphic* part : original.GetComponentsInChildren<Graphic>(true)) part->isTarget = false;
    });
}

}  // namespace game::HudBuilder
