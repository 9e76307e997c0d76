#pragma once

#include "core/Singleton.h"

namespace game::TarnwickOnline {

// Something that hears when the own player looks at it from near by.
class SeenByPlayer {
public:
    virtual ~SeenByPlayer() = default;
    virtual void OnRayDetectedByPlayer() = 0;
    virtual void OnUnDetectedByPlayer() = 0;
};

// Looks where the own player looks.
class bl_CameraRay : public Singleton<bl_CameraRay> {
public:
    float reach = 3;  // metres

    void SetActiver(bool on) { active = on; }  // where there is something to look at

    void Update() override;
    void OnDisable() override { See(nullptr); }

private:
    Component* FindSeen() const;
    void See(Component* thing);

    bool active = false;
    Ref<Component> seen;
};

// A place in which the own player's looks count.
class bl_CameraRayActiveTrigger : public Component {
public:
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

private:
    static void SetActiver(bool on);
};

}  // namespace game::TarnwickOnline
