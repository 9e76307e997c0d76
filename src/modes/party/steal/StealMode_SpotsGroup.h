#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/render/WorldText.h"
#include "modes/party/steal/StealMode_PlayerInfo.h"
#include "modes/party/steal/StealMode_Spot.h"

namespace game::Logic::StealMode {

class SAB_CageController;

// A base with spots for its owner's figures. The figures earn money every second: a bot gets it at once, the player has
// to collect it from the spots.
class StealMode_SpotsGroup : public Component {
public:
    int OwnerId = 0;
    bool HasOwner = false;
    std::vector<Ref<StealMode_Spot>> Spots;
    Ref<Transform> BaseCenter;     // bots carry stolen figures here
    Ref<SAB_CageController> Gate;  // the cage that closes the base
    Ref<WorldText> _ownerNameLabel;

    void SetOwner(int id, std::shared_ptr<StealMode_PlayerInfo> info);
    void SetOwnerName(const std::string& name);

    int GetEmptySpotsCount() const;
    int GetBrainrotsCount() const;
    StealMode_Spot* TryGetFreeSpot() const;
    StealMode_Spot* TryGetOccupiedSpotBy(const Brainrot& figure) const;
    float GetTotalIncome() const;  // includes figures that are being carried
    // The next two consider only spots whose figure is earning, and return null if there is none.
    StealMode_Spot* TryGetMostExpensiveSpotOfOwner() const;
    StealMode_Spot* TryGetLeastExpensiveSpotOfOwner() const;
    void CalculateIncomePerTime();

    void Start() override;
    void Update() override;

private:
    static constexpr double _incomeFrequency = 1;  // real seconds

    std::vector<StealMode_Spot*> EarningSpots() const;

    std::shared_ptr<StealMode_PlayerInfo> _playerInfo;
    double _lastTimeIncomeUpdated = 0;
};

}  // namespace game::Logic::StealMode
