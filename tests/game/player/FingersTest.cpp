#include "game/player/PlayScreen.h"
#include "player/Character.h"
#include "player/LookJoystick.h"
#include "player/MoveJoystick.h"
#include "player/PlayerMobileInput.h"

namespace game {
namespace {

// A window, death or a ride may hide the controls for a while.
TEST(Fingers, ThatStayOnHiddenControlsWalkAndLookRoundOnceTheseAreBack) {
    PlayScreen screen(DeviceKind::Phone);
    FindComponent<PlayerMobileInput>()->SetEnabled(true);
    const Vector2 stick = *FindTapPoint("MoveJoystick"), look(900, 500);
    Input().TouchDown(1, stick);
    Input().TouchMove(1, stick + Vector2(0, 200));
    Input().TouchDown(2, look);
    screen.RunFrames(2);
    GameObject& controls = *FindComponent<MoveJoystick>()->gameObject.Parent();
    controls.SetActive(false);
    Input().TouchMove(1, stick + Vector2(0, 190));
    Input().TouchMove(2, look + Vector2(300, 0));
    screen.RunFrames(2);
    EXPECT_EQ(screen.player.axisMovement, Vector2::Zero);
    controls.SetActive(true);
    screen.RunFrames(2);
    EXPECT_NEAR(screen.player.axisMovement.y, 1, 0.01f);
    EXPECT_EQ(LookJoystick::DeltaPos(), Vector2::Zero) << "the view leaps";
    Input().TouchMove(2, look + Vector2(330, 0));
    screen.RunFrames(1);
    EXPECT_EQ(LookJoystick::DeltaPos(), Vector2(30, 0));
    for (const int finger : {1, 2}) screen.Lift(finger);
    EXPECT_EQ(screen.player.axisMovement, Vector2::Zero);

    screen.Press(1, "BinocularsButton");
    EXPECT_FALSE(FindTapPoint("MoveJoystick"));
    screen.Lift(1);
    EXPECT_TRUE(FindTapPoint("MoveJoystick"));
}

}  // namespace
}  // namespace game
