#pragma once

#include "engine/base/Routine.h"
#include "engine/net/NetworkView.h"
#include "online/play/CustomGun.h"
#include "scene/ErasedWithMap.h"

namespace game {

class Balloon;

namespace TarnwickOnline {

// Ties balloons to allies and enemies. An actor is carried off, on all devices, once he has a balloon for each metre of
// his height.
class BalloonGun : public CustomGun {
public:
    void OnFireDown() override;

    void OnEnable() override { nextShot = 0; }

private:
    double nextShot = 0;  // real time
};

// One balloon in a room. It tells all devices what it hangs on, and each shows a balloon there. It bursts when its
// player has left or clears the map.
class TiedBalloon : public NetworkComponent, public ErasedWithMap {
public:
    // `thing` is the view of the bearer, `part` the name of a part of it, and `place` a point in that part's
    // coordinates.
    void HangOn(int thing, const std::string& part, Vector3 place);
    void Pop();

    void Update() override;
    void OnDestroy() override { PopHere(); }

    static MethodTable Methods();

private:
    Routine Tie(int thing, std::string part, Vector3 place);

    void PopHere();

    Ref<Balloon> balloon;
    bool tied = false, hangs = false;  // the balloon was told what it hangs on; it hangs there
};

}  // namespace TarnwickOnline

}  // namespace game
