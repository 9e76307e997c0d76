#pragma once

#include <string>

#include "engine/base/Component.h"
#include "engine/base/Event.h"

namespace game::TarnwickOnline {

// A gun that lies on the ground. If this device's player holds such a gun, he takes its rounds by touching it.
// Otherwise he is asked, as he may need what he holds.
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
    void OnTriggerStay(Collider& other) override;
    void OnDisable() override { HideOffer(); }

private:
    std::string Offer() const;
    void HideOffer();

    bool isOffered = false;
};

}  // namespace game::TarnwickOnline
