#pragma once

#include <vector>

#include "engine/physics/PhysicsWorld.h"
#include "modes/roleplay/quests/QuestBase.h"

namespace game {

class FireField;

// A fire has broken out somewhere. The player drives there and puts out every patch of it with water. The fires exist
// on all devices: they burn other players too, and anybody can help.
class FirefightingQuest : public QuestBase {
public:
    int fireFieldsAmount = 5;
    Ref<GameObject> fireFieldPrefab;         // has a QuestFireField component
    float radius = 8;                        // metres from the middle of the quest in which fires are placed
    std::vector<Ref<FireField>> fireFields;  // in the same order on all devices, which identify a fire by its index

    void InitFireFields();
    RaycastHit CheckPointForFire(Vector3 point, Vector3 direction) const;

    // Called on all devices. Only the player with this job may place fires, and the quest can't be moved once it has
    // some. Any player may put them out.
    void SetPosition(Vector3 position);
    void SpawnFireField(Vector3 point, Vector3 normal);
    void DeactivateFireField(int index, float hp);

    static MethodTable Methods();

protected:
    void OnQuestStarted() override;
    void OnQuestCompleted() override;

private:
    bool MayBurnMore() const;
};

}  // namespace game
