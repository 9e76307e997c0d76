#include "modes/party/steal/StealMode_SpotsGroup.h"

#include <algorithm>

#include "engine/base/Clock.h"
#include "modes/party/steal/Brainrot.h"
#include "modes/party/steal/SAB_CageController.h"

namespace game::Logic::StealMode {

void StealMode_SpotsGroup::Start() {
    if (!Gate && transform.Parent()) Gate = transform.Parent()->GetComponentInChildren<SAB_CageController>();
}

void StealMode_SpotsGroup::SetOwner(int id, std::shared_ptr<StealMode_PlayerInfo> info) {
    OwnerId = id;
    _playerInfo = std::move(info);
    HasOwner = true;
}

void StealMode_SpotsGroup::SetOwnerName(const std::string& name) {
    if (_ownerNameLabel) _ownerNameLabel->text = name + "'s Base";
}

int StealMode_SpotsGroup::GetBrainrotsCount() const {
    return int(std::ranges::count_if(Spots, [](const auto& spot) { return spot->IsOccupied(); }));
}

int StealMode_SpotsGroup::GetEmptySpotsCount() const { return int(Spots.size()) - GetBrainrotsCount(); }

StealMode_Spot* StealMode_SpotsGroup::TryGetFreeSpot() const {
    for (const auto& spot : Spots)
        if (!spot->IsOccupied()) return spot.Get();
    return nullptr;
}

StealMode_Spot* StealMode_SpotsGroup::TryGetOccupiedSpotBy(const Brainrot& figure) const {
    for (const auto& spot : Spots)
        if (spot->Brainrot() == &figure) return spot.Get();
    return nullptr;
}

float StealMode_SpotsGroup::GetTotalIncome() const {
    float total = 0;
    for (const auto& spot : Spots) total += spot->IncomePerTime;
    return total;
}

std::vector<StealMode_Spot*> StealMode_SpotsGroup::EarningSpots() const {
    std::vector<StealMode_Spot*> earning;
    for (const auto& spot : Spots)
        if (spot->IsOccupied() && spot->State == StealMode_Spot::SpotState::GettingIncome)
            earning.push_back(spot.Get());
    return earning;
}

StealMode_Spot* StealMode_SpotsGroup::TryGetMostExpensiveSpotOfOwner() const {
    const auto earning = EarningSpots();
    const auto most = std::ranges::max_element(earning, {}, &StealMode_Spot::IncomePerTime);
    return most == earning.end() || (*most)->IncomePerTime <= 0 ? nullptr : *most;
}

StealMode_Spot* StealMode_SpotsGroup::TryGetLeastExpensiveSpotOfOwner() const {
    const auto earning = EarningSpots();
    const auto least = std::ranges::min_element(earning, {}, &StealMode_Spot::IncomePerTime);
    return least == earning.end() ? nullptr : *least;
}

void StealMode_SpotsGroup::Update() {
    if (Time().RealNow() - _lastTimeIncomeUpdated <= _incomeFrequency) return;
    _lastTimeIncomeUpdated = Time().RealNow();
    CalculateIncomePerTime();
}

void StealMode_SpotsGroup::CalculateIncomePerTime() {
    float sum = 0;
    for (const auto& spot : Spots) {
        spot->EarnMoney();
        if (OwnerId == 0) continue;
        sum += spot->AccumulatedMoney;
        spot->WithdrawAccumulatedMoney();
    }
    if (_playerInfo) _playerInfo->Money.Add(sum);
}

}  // namespace game::Logic::StealMode
