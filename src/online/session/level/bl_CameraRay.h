#pragma once

#include "core/Singleton.h"

namespace game::TarnwickOnline {

// A thing that is told when this device's player looks at it from near by.
class SeenByPlayer {
public:
    virtual ~SeenByPlayer() = default;
    virtual void OnRayDetectedByPlayer() = 0;
    virtual void OnUnDetectedByPlayer() = 0;
};

// Finds the thing that this device's player looks at.
class bl_CameraRay : public Singleton<bl_CameraRay> {
public:
    float reach = 3;  // metres

    bool Sees(const Component& thing) const { return seen.Get() == &thing; }
    void SetActiver(bool on) { active = on; }  // on while the player is where there is something to look at

    void Update() override;
    void OnDisable() override { See(nullptr); }

private:
    Component* FindSeen() const;
    void See(Component* thing);

    bool active = false;
    Ref<Component> seen;
};

// An area in which bl_CameraRay is switched on.
class bl_CameraRayActiveTrigger : public Component {
public:
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

private:
    static void SetActiver(bool on);
};

}  // namespace game::TarnwickOnline
