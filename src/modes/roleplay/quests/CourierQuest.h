#pragma once

#include <map>

#include "modes/roleplay/quests/QuestBase.h"

namespace game {

// The player fetches an order at a restaurant and brings it to two to four customers, whom only he sees. Each of them
// pays.
class CourierQuest : public QuestBase {
public:
    // The first child is a mark above the customer, the next two are variants of the person.
    Ref<GameObject> customerPrefab;

    Ref<GameObject> targetRestaurantPoint;  // the first child is a mark, which is shown until the player gets there
    std::map<QuestObjectiveRef, Ref<GameObject>> customers;
    int deliveryPoints = 0;

    int GetReward() const override { return QuestBase::GetReward() * deliveryPoints; }
    static bool CanReachTarget(Vector3 position);  // by walking from the place of the local player

protected:
    void OnQuestStarted() override;
    void OnObjectiveChanged(const QuestObjectiveRef& objective) override;
    void OnQuestCompleted() override {}  // the customers are children of the quest and disappear with it
    void OnQuestFailed() override;

private:
    QuestObjectiveRef AddDelivery(Vector3 customer);
    void DeactivateCustomerFx(const QuestObjectiveRef& delivery);
    void UpdateObjectiveTxt();
    void SwitchRestaurantFx(bool shown);
};

}  // namespace game
