// The curtain "Prefabs/Props/Curtain", which hangs in a doorway: the player can walk through it, and everything else is
// held back.
#include "engine/base/Coroutine.h"
#include "engine/base/Routine.h"
#include "engine/data/Resources.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/Model.h"
#include "player/LocalPlayer.h"

namespace game {

namespace {

class ColliderIgnoringPlayer : public Component {
public:
    void Start() override { StartRoutine(Watch()); }

private:
    // Runs all the time, since the player gets a new body when he respawns in a room.
    Routine Watch() {
        for (Ref<LocalPlayer> known;; co_await Seconds(1)) {
            LocalPlayer* player = LocalPlayer::Instance();
            if (!player || known == player) continue;
            known = player;
            for (Collider* own : GetComponentsInChildren<Collider>(true))
                for (Collider* his : player->TargetTransform().GetComponentsInChildren<Collider>(true))
                    if (!his->IsTrigger()) Physics().IgnoreCollision(*own, *his);
        }
    }
};

GameObject* MakeCurtain() {
    GameObject& curtain = GameObject::CreateTemplate("Curtain");
    BuildModel("circus/curtain", curtain);
    curtain.AddComponent<ColliderIgnoringPlayer>();
    return &curtain;
}
const ResourceMaker<GameObject> curtain("Prefabs/Props/Curtain", MakeCurtain);

}  // namespace

}  // namespace game
