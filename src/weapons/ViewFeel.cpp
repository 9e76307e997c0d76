/*
 * Supplies the numbers that place and move the first-person arms, weapon and camera. HoldingOf
 * turns the name of a hold into places and rotations, and SetAnimationData combines them with the
 * height of the sights and the recoil strength of one weapon. MakeFeelPreset works apart from
 * these two and builds the sway, jump and landing curves for the stances. The small helpers above
 * them assemble curves for the x, y and z axes. Nothing is kept between calls.
 */
#include "weapons/ViewFeel.h"

namespace game::Ombrevo::Kestrune {

namespace {

const SpringSettings soft{14, 120, 1, 1}, quick{22, 260, 1, 1}, stiff{20, 300, 1, 1};

std::vector<Curve> Axes(Curve x, Curve y, Curve z) { return {std::move(x), std::move(y), std::move(z)}; }
Curve Flat() { return Curve::Constant(0); }
// Returns a straight line through zero, so opposite inputs give opposite results: Slope(-4) gives
// 4 at -1 and -4 at 1.
Curve Slope(float perUnit) { return Curve::Linear(-1, -perUnit, 1, perUnit); }

// Location and rotation get the same spring, so that they settle together.
ACurves Curves(SpringSettings spring, std::vector<Curve> location, std::vector<Curve> rotation) {
    return {1, spring, std::move(location), 1, spring, std::move(rotation)};
}

// Returns the movements of the arms in one stance. `lag` is larger for heavy weapons.
FeelState ArmsStance(float lag) {
    FeelState state;
    state.offset.springSettingsLocation = state.offset.springSettingsRotation = quick;
    // These names refer to the parts inside the state, so the assignments below fill the state
    // itself and not copies.
    auto& [look, movement, spring] = state.swayData;
    spring = soft;
    look.horizontal = {lag, Axes(Slope(-0.02f), Flat(), Flat()), lag, Axes(Flat(), Slope(-4), Slope(-3))};
    look.vertical = {lag, Axes(Flat(), Slope(-0.014f), Flat()), lag, Axes(Slope(3), Flat(), Flat())};
    movement.horizontal = {lag, Axes(Slope(0.012f), Flat(), Flat()), lag, Axes(Flat(), Flat(), Slope(-2.5f))};
    movement.vertical = {lag, Axes(Flat(), Flat(), Slope(-0.016f)), lag, Axes(Slope(1), Flat(), Flat())};
    state.jumpingCurves = Curves(soft, Axes(Flat(), Curve::Linear(0, -0.03f, 0.4f, 0.01f), Flat()),
                                 Axes(Curve::Linear(0, 3, 0.4f, -2), Flat(), Flat()));
    state.fallingCurves = Curves(soft, Axes(Flat(), Curve::Linear(0, 0, 0.8f, 0.035f), Flat()),
                                 Axes(Curve::Linear(0, 0, 0.8f, -5), Flat(), Flat()));
    // The arms dip to -0.05 at 0.07 and are back at 0 by 0.25. The curve has to end at 0, or the
    // arms would stay displaced after the landing.
    state.landingCurves = Curves(quick, Axes(Flat(), Curve::Smooth({{0, 0}, {0.07f, -0.05f}, {0.25f, 0}}), Flat()),
                                 Axes(Curve::Smooth({{0, 0}, {0.07f, 3}, {0.25f, 0}}), Flat(), Flat()));
    return state;
}

// Returns the movements of the camera. It only moves when the player lands.
FeelState EyesStance() {
    FeelState state;
    const auto still = Axes(Flat(), Flat(), Flat());
    state.jumpingCurves = state.fallingCurves = Curves(soft, still, still);
    state.landingCurves =
        Curves(quick, Axes(Flat(), Curve::Smooth({{0, 0}, {0.08f, -0.09f}, {0.3f, 0}}), Flat()), still);
    return state;
}

// The roll has the opposite sign to the shift: for Lean(0.3f, 10) an input of 1 moves by 0.3 along
// x and turns by -10 degrees about z, and an input of -1 does the reverse.
ACurves Lean(float metres, float degrees) {
    return Curves({18, 150, 1, 1}, Axes(Slope(metres), Flat(), Flat()), Axes(Flat(), Flat(), Slope(-degrees)));
}

// Returns the recoil: the longer a burst lasts, the higher it climbs.
ACurves Climb(float degrees, float back) {
    // The climb is steep at first and flattens later. With 1.6 degrees the keys are -0.64 at 1,
    // -1.6 at 6 and -2.4 at 30. The push backwards is complete at 2.
    return Curves(
        stiff, Axes(Flat(), Flat(), Curve::Linear(0, 0, 2, -back)),
        Axes(Curve::Smooth({{0, 0}, {1, -degrees * 0.4f}, {6, -degrees}, {30, -degrees * 1.5f}}), Flat(), Flat()));
}

}  // namespace

// The values follow the order of the fields in Holding, in which aiming comes after runningTurn.
// Where the last value is left out, the default standingTurn applies. A name that is not listed
// gets the two-handed hold at the end. An aiming x of exactly 0 has a meaning: SetAnimationData
// takes it as a weapon with sights.
Holding HoldingOf(std::string_view name) {
    using Hold = ArmsStyle::Hold;
    if (name == "pistol")
        return {Hold::Pistol, {0.14f, -0.16f, 0.46f}, {0.05f, -0.2f, 0.36f}, {20, -35, 10}, {0, 0, 0.4f}};
    if (name == "tool")
        return {Hold::TwoHands, {0.19f, -0.22f, 0.54f}, {0.1f, -0.24f, 0.34f}, {12, -30, 8}, {0.08f, 0, 0.36f}};
    if (name == "launcher")
        return {Hold::TwoHands, {0.23f, -0.27f, 0.4f}, {0.16f, -0.32f, 0.34f}, {14, -24, 8}, {0.13f, 0, 0.26f}};
    if (name == "heavy")
        return {Hold::TwoHands, {0.17f, -0.26f, 0.46f}, {0.12f, -0.3f, 0.34f}, {10, -20, 6}, {0.1f, 0, 0.36f}};
    if (name == "melee")
        return {Hold::Melee,   {0.25f, -0.22f, 0.52f}, {0.27f, -0.3f, 0.48f},
                {20, -20, 10}, {0.22f, 0, 0.5f},       {6, -10, 16}};
    if (name == "claws") return {Hold::Claws, {0.15f, -0.28f, 0.42f}, {0.15f, -0.32f, 0.4f}, {}, {0.15f, 0, 0.42f}, {}};
    // The x of 0.001 is not a slip: with 0, SetAnimationData would treat bare hands as a weapon
    // with sights and raise them to the eye.
    if (name == "hands") return {Hold::Empty, {0, -0.25f, 0.44f}, {0, -0.32f, 0.4f}, {}, {0.001f, 0, 0.44f}, {}};
    if (name == "empty") return {Hold::Empty, {0.2f, -0.3f, 0.4f}, {0.18f, -0.32f, 0.36f}, {}, {0.2f, 0, 0.4f}, {}};
    return {Hold::TwoHands, {0.15f, -0.19f, 0.42f}, {0.06f, -0.24f, 0.36f}, {16, -38, 12}, {0, 0, 0.34f}};
}

std::shared_ptr<const FeelPreset> MakeFeelPreset() {
    auto preset = std::make_shared<FeelPreset>();
    // The four entries differ in their lag alone, so a stance with 0.25 sways far less than one
    // with 1.4.
    preset->itemFeel = {ArmsStance(1), ArmsStance(0.8f), ArmsStance(0.25f), ArmsStance(1.4f)};
    preset->cameraFeel = {EyesStance(), EyesStance(), EyesStance(), EyesStance()};
    return preset;
}

void SetAnimationData(ItemAnimationData& data, const Holding& holding, float sight, float kick) {
    const bool hasSights = holding.aiming.x == 0;
    // Starts from fresh offsets, so nothing from an earlier call remains in them.
    ItemOffsets& places = data.itemOffsets.emplace();
    places.standingLocation = holding.standing;
    places.standingRotation = holding.standingTurn;
    // With sights, the weapon is centered and lowered by their height, which brings them level
    // with the eye: a pistol with a sight of 0.06 goes to (0, -0.06, 0.4). Without sights, it
    // keeps its standing height, so a launcher goes to (0.13, -0.27, 0.26). In both cases the y of
    // holding.aiming is ignored.
    places.aimingLocation = hasSights ? Vector3(0, -sight, holding.aiming.z) : holding.aiming.WithY(holding.standing.y);
    places.runningLocation = holding.running;
    places.runningRotation = holding.runningTurn;
    // Crouching is derived from standing, so it follows when a hold is changed: the pistol's
    // (0.14, -0.16, 0.46) becomes (0.12, -0.145, 0.44).
    places.crouchingLocation = holding.standing + Vector3(-0.02f, 0.015f, -0.02f);
    places.crouchingRotation = {0, 0, 6};
    data.lowerData = LowerData{{20, 150, 1, 1}, {0, -0.1f, -0.08f}, {24, -14, 0}};
    data.leaningData = LeaningData{Lean(0.02f, 4), Lean(0.03f, 8), Lean(0.3f, 10), Lean(0.3f, 10)};
    // The camera is turned but not pushed back, while the weapon also moves back a little.
    data.cameraRecoilData = RecoilData{kick, Climb(1.6f, 0), kick, Climb(1, 0)};
    data.weaponRecoilData = RecoilData{kick, Climb(1.2f, 0.012f), kick, Climb(0.5f, 0.008f)};
}

}  // namespace game::Ombrevo::Kestrune
