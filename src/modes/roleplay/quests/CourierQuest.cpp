/*
 * Runs a delivery job in two stages: the player goes to a random restaurant, then visits two to
 * four customers in whatever order he likes. Each customer is a child of the quest and has a part
 * of the second objective, which ends when all parts are complete. The map from part to customer
 * serves to switch off the mark of a customer who has been served, and to count them for the text.
 */
#include "modes/roleplay/quests/CourierQuest.h"

#include <algorithm>

#include "core/Format.h"
#include "engine/base/RandomSource.h"
#include "engine/nav/NavMesh.h"
#include "modes/roleplay/quests/QuestManager.h"
#include "player/LocalPlayer.h"
#include "player/ViewController.h"
#include "vehicles/IVehicle.h"

namespace game {

namespace {

// The local player's body, or the vehicle that he drives.
const Transform* OwnPlayer() {
    const ViewController* view = ViewController::Instance();
    if (view && view->vehicle && view->currentTarget) return view->currentTarget.Get();
    LocalPlayer* player = LocalPlayer::Instance();
    return player ? &player->TargetTransform() : nullptr;
}

float DistanceToPlayer(Vector3 place) {
    const Transform* player = OwnPlayer();
    // Without a player the distance is infinite, so no objective counts as reached.
    return player ? Vector3::Distance(player->Position(), place) : INFINITY;
}

void SwitchFx(const Ref<GameObject>& place, bool shown) {
    if (place && place->GetTransform().ChildCount() > 0) place->GetTransform().Child(0).gameObject.SetActive(shown);
}

Vector3 FindCustomersPlace(Vector3 restaurant) {
    // Customers wait at the height of the restaurant, so that none of them stands on a roof.
    const float height = Navigation().Nearest(restaurant, 5).value_or(restaurant).y;
    constexpr int tries = 200;
    Vector3 place = QuestBase::GetRandomPointOnMap(1, height);
    // Tries up to 200 further places. If none of them can be reached, the last one is taken.
    for (int i = 0; i < tries && !CourierQuest::CanReachTarget(place); ++i)
        place = QuestBase::GetRandomPointOnMap(1, height);
    return place;
}

}  // namespace

void CourierQuest::OnQuestStarted() {
    auto restaurants = GameObject::FindAllWithTag("RestaurantPoint");
    // The first objective describes the fetching and the second the deliveries, so both are
    // needed.
    if (restaurants.empty() || questData.objectives.size() < 2) {
        StartRoutine(FailAtOnce());
        return;
    }
    targetRestaurantPoint = Ref<GameObject>(Random().Pick(restaurants));
    SwitchRestaurantFx(true);
    const Vector3 restaurant = targetRestaurantPoint->GetTransform().Position();
    const auto& [fetch, deliver] = std::tie(questData.objectives[0], questData.objectives[1]);
    objectives.push_back(std::make_shared<QuestObjective>(
        fetch.target, [=] { return DistanceToPlayer(restaurant) < 3; }, restaurant, fetch.hasMarker));

    // Gives 2, 3 or 4, as Range leaves out its upper end. GetReward multiplies by this number:
    // with a base of 100 and three customers the quest pays 300.
    deliveryPoints = Random().Range(2, 5);
    std::vector<QuestObjectiveRef> deliveries;
    for (int i = 0; i < deliveryPoints; ++i) deliveries.push_back(AddDelivery(FindCustomersPlace(restaurant)));
    // The stage has no condition and no place of its own, since a target at zero counts as none.
    // Its parts supply both.
    objectives.push_back(
        std::make_shared<QuestObjective>(deliver.target, nullptr, Vector3::Zero, deliver.hasMarker, true, deliveries));
    OnSubObjectiveCompleted.Add(*this, &CourierQuest::DeactivateCustomerFx);
}

QuestObjectiveRef CourierQuest::AddDelivery(Vector3 place) {
    GameObject& customer = Instantiate(*customerPrefab, place, Quaternion::Identity, &transform);
    Transform& body = customer.GetTransform();
    // Looks at the player's position at the customer's own height, so that the customer turns but
    // doesn't tilt.
    if (LocalPlayer* player = LocalPlayer::Instance()) body.LookAt(player->TargetTransform().Position().WithY(place.y));
    // Both variants of the template are hidden, and this shows one of them.
    body.Child(Random().Range(1, 3)).gameObject.SetActive(true);
    // The mark, child 0, is the target, not the origin of the customer.
    const Vector3 target = body.Child(0).Position();
    const auto delivery = std::make_shared<QuestObjective>(
        "", [=] { return DistanceToPlayer(target) <= 1.5f; }, target, questData.objectives[1].hasMarker);
    // QuestBase reports a finished part with this same pointer, by which DeactivateCustomerFx
    // finds the customer.
    customers[delivery] = customer;
    return delivery;
}

bool CourierQuest::CanReachTarget(Vector3 position) {
    const Transform* player = OwnPlayer();
    return player && Navigation().CanReach(player->Position(), position);
}

void CourierQuest::OnObjectiveChanged(const QuestObjectiveRef& objective) {
    QuestBase::OnObjectiveChanged(objective);
    // The restaurant's mark is already lit at stage 0, so only the change to the deliveries needs
    // work here.
    if (currentObjectiveIndex != 1) return;
    SwitchRestaurantFx(false);
    for (const auto& [delivery, customer] : customers) SwitchFx(customer, true);
    UpdateObjectiveTxt();
}

void CourierQuest::DeactivateCustomerFx(const QuestObjectiveRef& delivery) {
    SwitchFx(customers[delivery], false);
    // The part is already complete when this is called, so after the first of three customers the
    // text ends in 1/3.
    UpdateObjectiveTxt();
}

void CourierQuest::UpdateObjectiveTxt() {
    const auto done = std::ranges::count_if(customers, [](const auto& each) { return each.first->IsCompleted(); });
    if (QuestManager* manager = QuestManager::Instance())
        manager->UpdateObjectiveTxt(*this,
                                    Format("{0}: {1}/{2}", CurrentObjective().Description, done, customers.size()));
}

void CourierQuest::SwitchRestaurantFx(bool shown) { SwitchFx(targetRestaurantPoint, shown); }

void CourierQuest::OnQuestFailed() {
    // The restaurant belongs to the city and outlives the quest, so its mark would stay lit.
    SwitchRestaurantFx(false);
    // The customers remain until the quest is removed, some seconds later, but their marks go out
    // at once.
    for (const auto& [delivery, customer] : customers) SwitchFx(customer, false);
}

}  // namespace game
