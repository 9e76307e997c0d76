#pragma once

#include "engine/base/Component.h"

namespace game {

class NetPlayer;

// A place of the role-play city that has something for the own player while he stands in it on his feet. Its object
// carries the trigger.
class PlayerZone : public Component {
public:
    bool HasPlayer() const { return bool(visitor); }

    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
    void Update() override;
    void OnDisable() override { Leave(); }

protected:
    virtual void OnPlayerEntered() = 0;
    virtual void OnPlayerLeft() = 0;

private:
    void Leave();

    Ref<NetPlayer> visitor;
};

}  // namespace game
