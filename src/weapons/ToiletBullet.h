#pragma once

#include "engine/base/Component.h"

namespace game {

// A shot that steers to a point. It hurts picture monsters, allies and the player, passes all other actors, and bursts
// on whatever else is solid.
class ToiletBullet : public Component {
public:
    float speed = 14;  // metres a second
    Ref<GameObject> boomFx;
    float _triggerRadius = 0.2f;
    Vector3 target;  // where it flies to; set by whoever shoots it

    void Destroy();  // bursts

    void Start() override;
    void Update() override;

    static MethodTable Methods();

private:
    bool Meet(const Collider& other);  // whether it ends there

    bool _active = true;
};

}  // namespace game
