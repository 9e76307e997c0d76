/*
 * Offers bus jobs to the local player while he drives this bus. Getting in as the driver sets a
 * flag and starts a routine that suggests the job whenever the manager can take one. Getting out
 * clears the flag, stops the routine and fails the quests. Several events can report the same
 * exit, and the flag lets the first one through.
 */
#include "modes/roleplay/quests/BusDriverQuestGenerator.h"

#include "catalogue/Catalogue.h"
#include "core/ModeRules.h"
#include "modes/roleplay/quests/QuestManager.h"
#include "modes/roleplay/quests/QuestsScreen.h"
#include "online/session/NetPlayer.h"
#include "player/VehicleExitButton.h"
#include "player/ViewController.h"
#include "vehicles/CarEnterTrigger.h"
#include "vehicles/IVehicle.h"

namespace game {

void BusDriverQuestGenerator::OnEnable() {
    _carEnterTrigger = Ref<CarEnterTrigger>(GetComponentInChildren<CarEnterTrigger>(true));
    if (_carEnterTrigger) _carEnterTrigger->OnEnteredCar.Add(*this, &BusDriverQuestGenerator::OnPlayerEnteredCar);
    // This event and the next are shared by all vehicles, so they also report exits from others.
    // _isPlayerInBus sorts those out.
    VehicleExitButton::OnExitedCar->Add(*this, &BusDriverQuestGenerator::OnPlayerExitedCar);
    ViewController::OnOutFromCar->Add(*this, &BusDriverQuestGenerator::OnOutFromCar);
}

void BusDriverQuestGenerator::OnDisable() {
    OnPlayerExitedCar();  // the bus may have been destroyed with the player in it
    if (_carEnterTrigger) _carEnterTrigger->OnEnteredCar.RemoveAll(*this);
    VehicleExitButton::OnExitedCar->RemoveAll(*this);
    ViewController::OnOutFromCar->RemoveAll(*this);
}

void BusDriverQuestGenerator::OnPlayerEnteredCar() {
    QuestManager* jobs = QuestManager::Instance();
    const RolesConfig::Role* role = NetPlayer::OwnRole();
    const ViewController* view = ViewController::Instance();
    if (!jobs || !ModeRules::Current().HasRoles() || !role || role->type != RolesConfig::BusDriver) return;
    if (!view || !view->vehicle || !view->vehicle->Active) return;  // a colleague drives, and is paid for it
    if (jobs->questsScreen) jobs->questsScreen->RejectQuestInstant();
    // Has to be set before the routine starts, since its loop ends as soon as the flag is false.
    _isPlayerInBus = true;
    StartOfferingQuestCoroutine();
}

void BusDriverQuestGenerator::OnPlayerExitedCar() {
    // Clears the flag and reads its old value in one step. Without this check, leaving some other
    // car would fail the player's quests.
    if (!std::exchange(_isPlayerInBus, false)) return;
    StopOfferingQuestCoroutine();
    QuestManager* jobs = QuestManager::Instance();
    if (!jobs) return;
    jobs->FailAllQuests();
    if (jobs->questsScreen) jobs->questsScreen->ConfirmOrRejectQuest(false);
}

void BusDriverQuestGenerator::StartOfferingQuestCoroutine() {
    // Ends a former routine first, so that two of them don't make offers side by side.
    StopOfferingQuestCoroutine();
    _offeringQuestCoroutine = StartRoutine(OfferQuests());
}

Routine BusDriverQuestGenerator::OfferQuests() {
    // The wait for the next frame is in the loop's last clause, so that "continue" passes through
    // it too and the loop can't spin within a frame.
    for (bool first = true; _isPlayerInBus; co_await NextFrame()) {
        if (const QuestManager* jobs = QuestManager::Instance(); !jobs || !jobs->CanSuggestQuest()) continue;
        // The first offer comes at once, each later one five seconds after the manager is ready
        // for it.
        if (!std::exchange(first, false)) co_await RealSeconds(5);
        // Looks the manager up again, since he may have gone during the wait.
        if (QuestManager* jobs = QuestManager::Instance()) jobs->SuggestQuestById("BusDriverQuest");
    }
}

// --- The bus ---

// Applies to the city's buses and those of the catalogue. Bus drivers can also do their jobs with a school bus, which
// they can spawn themselves.
static const ArchetypePart bus("vehicle", 450, [](GameObjectType type, const CatalogueRow&, GameObject& root) {
    auto* door = root.GetComponentInChildren<CarEnterTrigger>(true);
    if (!door || (type != GameObjectType::Bus && type != GameObjectType::SchoolBus)) return;
    root.AddComponent<BusDriverQuestGenerator>();
    // A school bus gets the offers, but its door isn't made public transport or tied to the role
    // here.
    if (type == GameObjectType::SchoolBus) return;
    door->isPublicTransport = true;
    door->_roleType = RolesConfig::BusDriver;
});

}  // namespace game
