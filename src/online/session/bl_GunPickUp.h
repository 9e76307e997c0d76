#pragma once

#include "engine/base/Component.h"
#include "engine/base/Event.h"

namespace game::TarnwickOnline {

// A gun that lies on the ground. This device's player takes it by touching it.
class bl_GunPickUp : public Component {
public:
    int GunID = 0;
    int Bullets = 0, Clips = 0;
    bool AutoDestroy = true;
    float DestroyIn = 15;  // seconds until the gun goes, if AutoDestroy is on
    Event<> onPickUp;

    void PickUp();

    void Update() override;
    void OnTriggerEnter(Collider& other) override;
};

}  // namespace game::TarnwickOnline
