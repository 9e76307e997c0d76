#include "modes/party/steal/StealMode_Spot.h"

#include <utility>

#include "engine/physics/Collider.h"
#include "modes/party/steal/Brainrot.h"
#include "modes/party/steal/Player_BotTarget.h"
#include "modes/party/steal/SAB_Leaderboard.h"

namespace game::Logic::StealMode {

void StealMode_Spot::SetBrainrot(game::Logic::StealMode::Brainrot* brainrot) {
    figure = Ref<game::Logic::StealMode::Brainrot>(brainrot);
    IncomePerTime = brainrot ? brainrot->Income : 0;
    if (!brainrot) State = SpotState::Free;
    if (const auto board = SAB_Leaderboard::Instance()) board->Redraw();
}

void StealMode_Spot::EarnMoney() {
    AccumulatedMoney += GetCurrentIncomePerTime();
    OnChangedMoney();
}

void StealMode_Spot::WithdrawAccumulatedMoney() {
    AccumulatedMoney = 0;
    OnChangedMoney();
}

void StealMode_Spot::Collect(const Collider& other) {
    if (AccumulatedMoney <= 0) return;
    const auto* player = other.GetComponentInParent<Player_BotTarget>();
    if (player && player->PlayerInfo()) player->PlayerInfo()->Money.Add(std::exchange(AccumulatedMoney, 0.0f));
}

}  // namespace game::Logic::StealMode
