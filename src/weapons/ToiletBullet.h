#pragma once

#include "engine/base/Component.h"

namespace game {

// A shot that flies to a given point. It hurts picture monsters, allies and the player, flies through all other actors,
// and bursts on everything else that is solid.
class ToiletBullet : public Component {
public:
    float speed = 14;  // metres a second
    Ref<GameObject> boomFx;
    float _triggerRadius = 0.2f;
    Vector3 target;  // the point that it flies to; set by the shooter

    void Destroy();  // bursts

    void Start() override;
    void Update() override;

    static MethodTable Methods();

private:
    bool Meet(const Collider& other);  // returns whether the shot ends there

    bool _active = true;
};

}  // namespace game
