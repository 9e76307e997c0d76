#include "vehicles/control/Dashboard.h"

#include "core/Glyphs.h"
#include "engine/ui/Widgets.h"

namespace game::Trundor {

using namespace Widgets;

namespace {

constexpr float dial = 128;        // canvas units
constexpr float fullTurn = 0.75f;  // part of a whole turn that the dial shows, from its lower left to its lower right

Image& AddRing(GameObject& parent, const char* name, Color color) {
    auto& ring = Picture(parent, name, Glyph("gauge"));
    ring.GetRect().SetSizeDelta({dial, dial});
    ring.transform.SetLocalEulerAngles({0, 0, 180 * fullTurn});
    ring.type = Image::Type::Filled;
    ring.fill = Image::Fill::Radial;
    ring.fillAmount = fullTurn;
    ring.color = color;
    return ring;
}

// Adds a needle that turns about the middle of `parent`. `tip` says how far from there its tip is.
Transform& AddNeedle(GameObject& parent, const char* name, float length, float tip, Ref<Image>* picture = nullptr) {
    auto& axis = Place(parent, name);
    axis.SetSizeDelta({});
    auto& hand = Panel(axis.gameObject, "Hand", Color::White, 2);
    hand.GetRect().SetSizeDelta({4, length});
    hand.GetRect().SetAnchoredPosition({0, tip - length / 2});
    if (picture) *picture = hand;
    return axis.transform;
}

void AddSpeed(CarStateUI& state, GameObject& panel) {
    auto& clock = Place(panel, "Clock");
    clock.SetSizeDelta({dial, dial});
    clock.SetAnchoredPosition({-34, 0});
    AddRing(clock.gameObject, "Scale", Color(1, 1, 1, 0.18f));
    state.FillTachometrImage = AddRing(clock.gameObject, "Turns", Accent);
    state.ZeroRpmFill = 0;
    state.MaxRpmFill = fullTurn;
    state.ArrowRotateTransform = AddNeedle(clock.gameObject, "Needle", 16, dial / 2 - 2, &state.ArrowImage);
    state.ZeroRpmArrowAngle = 180 * fullTurn;
    state.MaxRpmArrowAnle = -180 * fullTurn;
    state.CurrentSpeedText = Label(clock.gameObject, "Speed", "0", 38);
    state.CurrentSpeedText->GetRect().SetAnchoredPosition({0, 6});
    state.MeasurementUnits = Label(clock.gameObject, "Units", "kmh", 14);
    state.MeasurementUnits->GetRect().SetAnchoredPosition({0, -18});
    auto& gear = Picture(clock.gameObject, "Gear", Glyph("ring"));
    gear.GetRect().SetSizeDelta({34, 34});
    gear.GetRect().SetAnchoredPosition({0, -48});
    state.GearCircleImage = gear;
    state.CurrentGearText = Label(gear.gameObject, "Text", "N", 20);
    state.LowRpmColor = Color::White;
    state.MediumRpmColor = Accent;
    state.HighRpmColor = Danger;
}

// Adds the picture of the vehicle from above, with its engine and wheels.
void AddParts(CarStateUI& state, GameObject& panel) {
    auto& place = Place(panel, "Parts");
    place.SetSizeDelta({50, 70});
    place.SetAnchoredPosition({72, 12});
    auto& body = Panel(place.gameObject, "Body", Color(1, 1, 1, 0.16f), 8);
    body.GetRect().SetSizeDelta({26, 60});
    state.EngineImage = Panel(place.gameObject, "Engine", Color::White, 3);
    state.EngineImage->GetRect().SetSizeDelta({14, 12});
    state.EngineImage->GetRect().SetAnchoredPosition({0, 20});
    state.WheelImageRef = Panel(place.gameObject, "Wheel", Color::White, 3);
    state.WheelImageRef->GetRect().SetSizeDelta({8, 14});
    state.MaxLocalDistanceBetweenWheels = 28;
    state.FullHPPartColor = Color(0.85f, 0.9f, 1);
    state.HightHPPartColor = Accent;
    state.LowHPPartColor = Danger;
    state.DeadPartColor = Color(0.1f, 0.1f, 0.14f);
}

void AddExtras(CarStateUI& state, GameObject& panel) {
    auto& turbo = Picture(panel, "Turbo", Glyph("ring"));
    turbo.GetRect().SetSizeDelta({32, 32});
    turbo.GetRect().SetAnchoredPosition({58, -48});
    state.TurboArrowTransform = AddNeedle(turbo.gameObject, "Needle", 12, 12);
    state.ZeroTurboAngle = 110;
    state.MaxTurboAngle = -110;
    state.TurboStateGO = turbo.gameObject;
    auto& boost = Panel(panel, "Boost", Color(1, 1, 1, 0.18f), 4);
    boost.GetRect().SetSizeDelta({10, 34});
    boost.GetRect().SetAnchoredPosition({92, -48});
    auto& left = Panel(boost.gameObject, "Left", Accent, 4);
    left.GetRect().Stretch();
    left.type = Image::Type::Filled;
    left.fill = Image::Fill::Vertical;
    state.BoostFillImage = left;
    state.BoostStateGO = boost.gameObject;
}

}  // namespace

CarStateUI& AddDashboard(Transform& content) {
    GameObject& root = CreateCanvasObject("Dashboard", &content);
    root.AddComponent<Canvas>().sortingOrder = 9;  // below the play screen
    auto& panel = Panel(root, "Panel", PanelColor, 20);
    panel.isTarget = false;
    panel.GetRect().Pin({0.5f, 0}, {0, 10}, {220, 146});
    return panel.gameObject.AddComponent<CarStateUI>([&](CarStateUI& state) {
        AddSpeed(state, panel.gameObject);
        AddParts(state, panel.gameObject);
        AddExtras(state, panel.gameObject);
        for (Graphic* each : panel.gameObject.GetComponentsInChildren<Graphic>(true)) each->isTarget = false;
    });
}

}  // namespace game::Trundor
