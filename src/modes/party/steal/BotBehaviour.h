#pragma once

#include "modes/party/steal/Participants.h"
#include "online/play/SpawnArea.h"

namespace game::Logic::StealMode {

class PlayerBot;
class StealMode_Spot;

enum class BotBehaviourType {
    None,
    Idle,
    RunRandomPoint,
    FollowPlayerToAttack,
    BuyBrainrot,
    StealBrainrot,
    LockBase,
    SellBrainrot
};

// Decides what a bot does next: one random activity after the other. A bot whose figure is being stolen hunts the thief
// instead.
class BotBehaviour {
public:
    BotBehaviour(const TarnwickOnline::SpawnArea& walkableArea, PlayerBot& bot);

    void Tick();
    void StartRandomBehaviour() { StartBehaviour(GetRandomBehaviourType()); }
    void StartBehaviour(BotBehaviourType type);
    BotBehaviourType GetRandomBehaviourType() const;
    BotBehaviourType Current() const { return _currentBotBehaviour; }

    bool IsBrainrotStolen(IBotTarget*& thief) const;  // `thief` gets whoever carries a figure of this bot
    bool IsBaseLocked() const;
    void StayIdleForTime(float seconds);
    void AttackTarget(IBotTarget& target);
    void BuyBrainrot(Brainrot& figure);
    void GrabBrainrotFromSpot(StealMode_Spot& spot);
    void StealBrainrotFromSpot(StealMode_Spot& spot);
    void SellBrainrot();

    void StartIdleBehaviour();
    void StartRunRandomPointBehaviour();
    void StartFollowPlayerToAttackBehaviour(IBotTarget& target);
    void StartBuyBrainrotBehaviour();
    void StartStealBrainrotBehaviour();
    void StartLockBaseBehaviour();
    void StartSellBrainrotBehaviour();

private:
    static constexpr double _checkStolenTimer = 2;  // real seconds

    bool TakeFromSpot(StealMode_Spot& spot, bool stolen);
    StealMode_Spot* ChooseSpotToRob() const;
    std::function<void()> Next();  // a callback that starts the next random activity

    const TarnwickOnline::SpawnArea& _walkableArea;
    PlayerBot& _playerBot;
    BotBehaviourType _currentBotBehaviour = BotBehaviourType::None;
    double _startBehaviourTimer = 0, _checkStolenLastTime;
    float _behaviourDuration = 3;  // seconds that the bot stands idle
};

}  // namespace game::Logic::StealMode
