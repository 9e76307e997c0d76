#pragma once

#include <vector>

#include "engine/physics/PhysicsWorld.h"
#include "modes/roleplay/quests/QuestBase.h"

namespace game {

class FireField;

// A fire has broken out somewhere: the player drives there and puts out every patch of it with water. All players see
// the fires, are burnt by them and can help.
class FirefightingQuest : public QuestBase {
public:
    int fireFieldsAmount = 5;
    Ref<GameObject> fireFieldPrefab;         // carries a QuestFireField
    float radius = 8;                        // metres round the quest
    std::vector<Ref<FireField>> fireFields;  // in the same order on all devices, which name a fire by its place in it

    void InitFireFields();
    RaycastHit CheckPointForFire(Vector3 point, Vector3 direction) const;

    // On all devices. The quest's owner lays the fires, and nobody carries them about; anybody may have put one out.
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
