#pragma once

#include <vector>

#include "core/GameObjectType.h"
#include "online/session/bl_RealtimeHelper.h"

namespace engine {
class Renderer;
}

namespace game {

// Lets a killer in the role-play city look like a piece of furniture. He looks like himself again when he chooses the
// same piece once more, takes another role or dies.
class Disguise : public TarnwickOnline::bl_RealtimeHelper {
public:
    // Makes this device's player look like the thing, or like himself if he does already. Returns false if he can't.
    static bool Choose(GameObjectType thing);
    void TakeOff();  // does nothing on the devices of others

    void Wake() override;
    void LateUpdate() override;

    static MethodTable Methods();

private:
    void Wear(GameObjectType thing);  // `None`: the player looks like himself
    void ShowBody();

    GameObjectType worn = GameObjectType::None;
    Ref<GameObject> costume;            // null on the player's own device, as it would hide the world from him
    std::vector<Ref<Renderer>> hidden;  // of his body and of what he holds
};

}  // namespace game
