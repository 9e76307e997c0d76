#pragma once

#include "engine/base/Routine.h"
#include "engine/net/NetworkView.h"
#include "online/play/CustomGun.h"

namespace game {

class Balloon;

namespace TarnwickOnline {

// Ties balloons to allies and enemies. As many as one of them is high carry him off, for all.
class BalloonGun : public CustomGun {
public:
    void OnFireDown() override;

    void OnEnable() override { _lastShootTime = -1000; }

private:
    double _lastShootTime = -1000;  // real time of the last balloon
    double nextShot = 0;            // game time
};

// One balloon of a room. It tells what it hangs on; each device has a balloon there. Whose player has left bursts.
class TiedBalloon : public NetworkComponent {
public:
    // A part of the object with this view, and the place on it.
    void HangOn(int thing, const std::string& part, Vector3 place);
    void Pop();

    void Update() override;
    void OnDestroy() override { PopHere(); }

    static MethodTable Methods();

private:
    Routine Tie(int thing, std::string part, Vector3 place);

    void PopHere();

    Ref<Balloon> balloon;
    bool tied = false, hangs = false;  // it is told on what; it is there
};

}  // namespace TarnwickOnline

}  // namespace game
