#pragma once

#include <map>

#include "modes/roleplay/quests/QuestBase.h"

namespace game {

// Fetch an order at a restaurant and bring it to two to four customers, whom only the courier sees. Each of them pays.
class CourierQuest : public QuestBase {
public:
    // The first child shows where a customer waits, the next two are two looks.
    Ref<GameObject> customerPrefab;

    Ref<GameObject> targetRestaurantPoint;  // its first child shows where it is, while he has to go there
    std::map<QuestObjectiveRef, Ref<GameObject>> customers;
    int deliveryPoints = 0;

    int GetReward() const override { return QuestBase::GetReward() * deliveryPoints; }
    static bool CanReachTarget(Vector3 position);  // on foot, from where the own player is

protected:
    void OnQuestStarted() override;
    void OnObjectiveChanged(const QuestObjectiveRef& objective) override;
    void OnQuestCompleted() override {}  // the customers go with the quest
    void OnQuestFailed() override;

private:
    QuestObjectiveRef AddDelivery(Vector3 customer);
    void DeactivateCustomerFx(const QuestObjectiveRef& delivery);
    void UpdateObjectiveTxt();
    void SwitchRestaurantFx(bool shown);
};

}  // namespace game
