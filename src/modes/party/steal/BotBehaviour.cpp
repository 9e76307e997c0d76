#include "modes/party/steal/BotBehaviour.h"

#include <algorithm>

#include "core/Extentions.h"
#include "engine/base/World.h"
#include "engine/nav/NavMesh.h"
#include "modes/party/steal/Brainrot.h"
#include "modes/party/steal/PlayerBot.h"
#include "modes/party/steal/Player_BotTarget.h"
#include "modes/party/steal/SAB_CageController.h"
#include "modes/party/steal/SAB_RectBoundsChecker.h"
#include "modes/party/steal/StealModeHandler.h"
#include "modes/party/steal/StealMode_SpotsHandler.h"

namespace game::Logic::StealMode {

using Type = BotBehaviourType;

namespace {

Vector3 OnGround(Vector3 point) { return Navigation().Nearest(point, 5).value_or(point); }
// The place where a bot stands to take the figure.
Vector3 InFrontOf(const StealMode_Spot& spot) { return spot.transform.Position() + spot.transform.Forward() * 2; }
bool CanBeRobbed(const StealMode_SpotsGroup& base) { return base.GetBrainrotsCount() >= 2 && !base.Gate->Locked; }

}  // namespace

BotBehaviour::BotBehaviour(const TarnwickOnline::SpawnArea& walkableArea, PlayerBot& bot)
    : _walkableArea(walkableArea), _playerBot(bot), _checkStolenLastTime(Time().RealNow()) {}

std::function<void()> BotBehaviour::Next() {
    return [this] { StartRandomBehaviour(); };
}

// --- Choosing ---

Type BotBehaviour::GetRandomBehaviourType() const {
    const int roll = Random().Range(1, 17);
    if (roll == 1) return Type::Idle;
    if (roll <= 5) return !IsBaseLocked() && Random().Range(1, 6) <= 4 ? Type::LockBase : Type::RunRandomPoint;
    if (roll <= 9) return Type::BuyBrainrot;
    return roll <= 13 ? Type::StealBrainrot : Type::SellBrainrot;
}

void BotBehaviour::StartBehaviour(Type type) {
    _currentBotBehaviour = type;
    switch (type) {
        case Type::Idle: return StartIdleBehaviour();
        case Type::RunRandomPoint: return StartRunRandomPointBehaviour();
        case Type::BuyBrainrot: return StartBuyBrainrotBehaviour();
        case Type::StealBrainrot: return StartStealBrainrotBehaviour();
        case Type::LockBase: return StartLockBaseBehaviour();
        case Type::SellBrainrot: return StartSellBrainrotBehaviour();
        case Type::None:
        case Type::FollowPlayerToAttack: return;  // FollowPlayerToAttack needs a target, so it can't be started here
    }
}

void BotBehaviour::Tick() {
    const bool wasStunned = _playerBot.IsStunned();
    if (dynamic_cast<const BotWaitingState*>(_playerBot.GetActiveState())) StartRandomBehaviour();
    if (wasStunned || _currentBotBehaviour == Type::FollowPlayerToAttack) return;
    const double now = Time().RealNow();
    if (_currentBotBehaviour == Type::Idle) {
        if (now - _startBehaviourTimer <= _behaviourDuration) return;
        _startBehaviourTimer = now;
        return StartRandomBehaviour();
    }
    if (_currentBotBehaviour == Type::SellBrainrot || _playerBot.IsHoldingBrainrot()) return;
    if (now - _checkStolenLastTime <= _checkStolenTimer) return;
    _checkStolenLastTime = now;
    IBotTarget* thief = nullptr;
    if (!IsBrainrotStolen(thief)) return;
    const auto& home = StealModeHandler::Instance()->PlayerBaseBounds;
    if (dynamic_cast<Player_BotTarget*>(thief) && home && home->IsTargetInside()) return;
    StartFollowPlayerToAttackBehaviour(*thief);
}

// --- Standing and walking about ---

void BotBehaviour::StartIdleBehaviour() { StayIdleForTime(Random().Range(1.5f, 3.0f)); }

void BotBehaviour::StayIdleForTime(float seconds) {
    _currentBotBehaviour = Type::Idle;
    _startBehaviourTimer = Time().RealNow();
    _behaviourDuration = seconds;
    _playerBot.EnterIdle();
}

void BotBehaviour::StartRunRandomPointBehaviour() {
    const Vector3 point = Helpers::MathUtils::GetRandomPointInArea(
        _walkableArea.bounds.center, _walkableArea.bounds.extents, _playerBot.transform.Position(), 15, true);
    const float rest = Random().Range(1.5f, 4.0f);
    _playerBot.ReachTarget(
        point, [this, rest] { StayIdleForTime(rest); }, Next());
}

// --- Thieves ---

// Looks for a thief who carries one of this bot's figures. It keeps its owner until the thief has brought it home.
bool BotBehaviour::IsBrainrotStolen(IBotTarget*& thief) const {
    const StealMode_PlayerInfo& info = *_playerBot.PlayerInfo();
    const bool robbed = std::ranges::any_of(
        info.SpotsGroup->Spots, [](const auto& spot) { return spot->State == StealMode_Spot::SpotState::Stolen; });
    if (!robbed) return false;
    const auto carriesMine = [&](const IBrainrotHolder& holder) {
        return holder.IsHoldingBrainrot() && holder.HeldBrainrot()->OwnerId == info.Id;
    };
    for (const auto& bot : StealModeHandler::Instance()->Bots())
        if (bot && bot != &_playerBot && carriesMine(*bot)) {
            thief = bot.Get();
            return true;
        }
    Player_BotTarget* player = Player_BotTarget::Instance();
    if (player && carriesMine(*player)) thief = player;
    return thief != nullptr;
}

void BotBehaviour::StartFollowPlayerToAttackBehaviour(IBotTarget& target) {
    if (!target.TargetTransform().GetComponent<IStealModePlayer>()) return StartRandomBehaviour();
    _currentBotBehaviour = Type::FollowPlayerToAttack;
    _playerBot.FollowTarget(target,
                            [this, thief = Ref<IBotTarget>(target)] {
                                if (thief) AttackTarget(*thief);
                            },
                            {});
}

void BotBehaviour::AttackTarget(IBotTarget& target) { _playerBot.Fight(target, Next()); }

// --- Buying ---

void BotBehaviour::StartBuyBrainrotBehaviour() {
    auto figures = StealModeHandler::Instance()->BrainrotsSpawner().AvailableBrainrots();
    const float money = _playerBot.PlayerInfo()->Money.Count;
    std::erase_if(figures, [&](const auto& figure) { return float(figure->Price) > money; });
    StealModeUtils::KeepMostExpensive(figures);
    if (figures.empty() || !_playerBot.PlayerInfo()->SpotsGroup->TryGetFreeSpot()) {
        _currentBotBehaviour = Type::RunRandomPoint;
        return StartRunRandomPointBehaviour();
    }
    const Ref<Brainrot> wanted = Random().Pick(figures);
    _playerBot.FollowTarget(
        *wanted,
        [this, wanted] {
            if (wanted) BuyBrainrot(*wanted);
        },
        Next());
}

void BotBehaviour::BuyBrainrot(Brainrot& figure) {
    Consumable& money = _playerBot.PlayerInfo()->Money;
    if (!figure.Owned && money.Count >= float(figure.Price) && figure.Purchase(_playerBot.PlayerInfo()->Id))
        money.Spend(float(figure.Price));
    StartRandomBehaviour();
}

// --- Stealing ---

// Picks the spot of a valuable figure, in more than half of all cases the player's. Base 0 belongs to the player, base
// N to bot N.
StealMode_Spot* BotBehaviour::ChooseSpotToRob() const {
    const auto& bases = StealMode_SpotsHandler::Instance()->SpotsGroups;
    const int own = _playerBot.PlayerInfo()->Id, count = int(bases.size());
    int victim = Random().Range(0, 2) * Random().Range(0, count);
    if (victim == own) victim = 0;
    StealMode_Spot* spot = bases[size_t(victim)]->TryGetMostExpensiveSpotOfOwner();
    constexpr int mostDraws = 100;
    for (int draws = 0, others = 0; !spot && others < 5 && draws < mostDraws; ++draws) {
        victim = Random().Range(0, count);
        if (victim == own) continue;
        ++others;
        spot = bases[size_t(victim)]->TryGetMostExpensiveSpotOfOwner();
    }
    return spot && CanBeRobbed(*bases[size_t(victim)]) ? spot : nullptr;
}

void BotBehaviour::StartStealBrainrotBehaviour() {
    StealMode_Spot* spot = _playerBot.PlayerInfo()->SpotsGroup->TryGetFreeSpot() ? ChooseSpotToRob() : nullptr;
    if (!spot) return StartRandomBehaviour();
    _playerBot.ReachTarget(
        InFrontOf(*spot), [this, spot] { StealBrainrotFromSpot(*spot); }, Next());
}

bool BotBehaviour::TakeFromSpot(StealMode_Spot& spot, bool stolen) {
    Brainrot* figure = spot.Brainrot();
    if (!figure || spot.State != StealMode_Spot::SpotState::GettingIncome) return false;
    // The way ends far from the spot if the player has walled up the base.
    if (Vector3::Distance(_playerBot.transform.Position(), InFrontOf(spot)) > 1.5f) return false;
    figure->OnGrabbed(stolen, false);
    _playerBot.GrabBrainrot(*figure);
    return true;
}

void BotBehaviour::StealBrainrotFromSpot(StealMode_Spot& spot) {
    // The owner may have closed the base while the bot was on its way.
    const auto& base = *spot.transform.Parent()->GetComponentInChildren<StealMode_SpotsGroup>();
    if (!CanBeRobbed(base) || !TakeFromSpot(spot, true)) return StartRandomBehaviour();
    // The figure becomes the bot's own when it is carried into the bot's base on the way. A bot whose way is blocked
    // gives it back.
    const Vector3 home = OnGround(_playerBot.PlayerInfo()->SpotsGroup->BaseCenter->Position());
    _playerBot.ReachTarget(
        home,
        [this] {
            if (_playerBot.IsStealing()) _playerBot.ReleaseBrainrotToLastSpot();
            StartRandomBehaviour();
        },
        Next());
}

// --- Selling ---

void BotBehaviour::StartSellBrainrotBehaviour() {
    const StealMode_SpotsGroup& base = *_playerBot.PlayerInfo()->SpotsGroup;
    StealMode_Spot* spot = base.GetEmptySpotsCount() > 5 ? nullptr : base.TryGetLeastExpensiveSpotOfOwner();
    if (!spot) return StartRandomBehaviour();
    _playerBot.ReachTarget(
        InFrontOf(*spot), [this, spot] { GrabBrainrotFromSpot(*spot); }, Next());
}

void BotBehaviour::GrabBrainrotFromSpot(StealMode_Spot& spot) {
    if (!TakeFromSpot(spot, false)) return StartRandomBehaviour();
    const auto sell = [this] { SellBrainrot(); };
    _playerBot.ReachTarget(OnGround(StealModeHandler::Instance()->ShopInteractionPoint->Position()), sell, sell);
}

void BotBehaviour::SellBrainrot() {
    if (Brainrot* figure = _playerBot.HeldBrainrot()) {
        const auto price = float(figure->Price);
        _playerBot.ClearHeldBrainrot();
        if (figure->Spot) figure->Spot->SetBrainrot(nullptr);
        StealModeHandler::Instance()->BrainrotsSpawner().RemoveBrainrot(*figure);
        _playerBot.PlayerInfo()->Money.Add(price);
    }
    StartRandomBehaviour();
}

// --- Locking ---

bool BotBehaviour::IsBaseLocked() const { return _playerBot.PlayerInfo()->SpotsGroup->Gate->Locked; }

void BotBehaviour::StartLockBaseBehaviour() {
    const Vector3 pad = OnGround(_playerBot.PlayerInfo()->SpotsGroup->Gate->TargetPoint->Position());
    const float rest = Random().Range(0.5f, 1.0f);
    _playerBot.ReachTarget(
        pad, [this, rest] { StayIdleForTime(rest); }, Next());
}

}  // namespace game::Logic::StealMode
