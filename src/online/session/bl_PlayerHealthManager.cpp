#include "online/session/bl_PlayerHealthManager.h"

#include <algorithm>
#include <utility>

#include "actors/CombatActorBase.h"
#include "core/CustomGameplayTools.h"
#include "core/GunId.h"
#include "core/ModeRules.h"
#include "core/UsualFrame.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/Clock.h"
#include "engine/base/EnumNames.h"
#include "engine/base/Log.h"
#include "engine/base/RandomSource.h"
#include "engine/base/World.h"
#include "engine/net/RealtimeClient.h"
#include "modes/roleplay/plots/PlotArea.h"
#include "online/play/WeaponGravyGun.h"
#include "online/session/KillInfo.h"
#include "online/session/NetPlayer.h"
#include "online/session/bl_CameraShakerBase.h"
#include "online/session/bl_Extensions.h"
#include "online/session/bl_GameData.h"
#include "online/session/bl_GameManager.h"
#include "online/session/bl_GameTexts.h"
#include "online/session/bl_GunManager.h"
#include "online/session/bl_ObjectPooling.h"
#include "online/session/bl_PlayerAnimationsBase.h"
#include "online/session/bl_PlayerRagdollBase.h"
#include "online/session/bl_PlayerReferences.h"
#include "online/session/bl_RoomSettings.h"
#include "online/session/match/bl_KillFeed.h"
#include "player/CharacterHealth.h"
#include "player/GamePlayStatsTracker.h"
#include "services/AdsManager.h"

namespace game::TarnwickOnline {

namespace {

// Whether the damage is an attack, from which a truce and an ad protect the player.
bool IsAttack(DamageCause cause) {
    switch (cause) {
        case DamageCause::Player:
        case DamageCause::Bot:
        case DamageCause::Explosion:
        case DamageCause::Fire:
        case DamageCause::Vehicle:
        case DamageCause::Enemy:
        case DamageCause::SkinSuperPower: return true;
        default: return false;
    }
}

// Whether only the player's own device and the host may report this damage.
bool IsOwnDoing(DamageCause cause) {
    return cause == DamageCause::FallDamage || cause == DamageCause::Self || cause == DamageCause::InstantKill;
}

AudioClipRef AnyOf(const std::vector<AudioClipRef>& sounds) {
    return sounds.empty() ? nullptr : sounds[size_t(Random().Range(0, int(sounds.size())))];
}

}  // namespace

MethodTable bl_PlayerHealthManager::Methods() {
    using Health = bl_PlayerHealthManager;
    return bl_PlayerHealthManagerBase::Methods().With({{"SyncDamage", &Health::SyncDamage, Caller::Anybody},
                                                       {"PickUpHealth", &Health::PickUpHealth, Caller::Creator},
                                                       {"RegainHealth", &Health::RegainHealth, Caller::Creator},
                                                       {"RpcSyncHealth", &Health::RpcSyncHealth, Caller::Creator},
                                                       {"MakeDamageRepeting", &Health::MakeDamageRepeting}});
}

// Takes the time of the spawn from the player's device, so that his protection ends at the same moment on all devices,
// also on those that join meanwhile.
void bl_PlayerHealthManager::Wake() {
    parts = Ref<bl_PlayerReferences>(GetComponent<bl_PlayerReferences>());
    bornAt = Realtime().ServerTime();
    const ValueList& data = View().InstantiationData();
    if (data.size() > 1) bornAt = std::min(bornAt, data[1].To<double>().value_or(bornAt));
}

void bl_PlayerHealthManager::OnEnable() {
    bl_EventHandler::onRoundEnd->Add(*this, &bl_PlayerHealthManager::OnRoundEnd);
    bl_EventHandler::onPickUpHealth->Add(*this, &bl_PlayerHealthManager::OnPickUpHealth);
}

void bl_PlayerHealthManager::OnDisable() {
    bl_EventHandler::onRoundEnd->RemoveAll(*this);
    bl_EventHandler::onPickUpHealth->RemoveAll(*this);
}

Player* bl_PlayerHealthManager::Owner() const {
    const Room* room = Realtime().CurrentRoom();
    return room ? room->Find(View().Creator()) : nullptr;
}

// --- On the device that sees the hit ---

// A hit that names no place, such as a monster's, comes from its sender.
void bl_PlayerHealthManager::DoDamage(const DamageData& damageData, GameObject* sender) {
    if (IsOnOwnPlot()) return;
    DamageData hit = damageData;
    if (hit.Direction == Vector3::Up && sender && sender != &gameObject)
        hit.Direction = sender->GetTransform().Position();
    GetDamage(hit);
}

void bl_PlayerHealthManager::GetDamage(const DamageData& hit) {
    if (isDead || hit.Damage <= 0 || ModeRules::Current().HasTruce()) return;
    if (Accepts(hit))
        Send(hit);
    else if (!isMine() && parts && parts->playerAnimations)
        parts->playerAnimations->OnGetHit();
}

bool bl_PlayerHealthManager::Accepts(const DamageData& hit) const {
    const auto match = bl_GameManager::Instance();
    if (match && match->GameMatchState() == MatchState::Waiting) return false;
    if (!CanTakeDamage(Realtime().ServerTime())) return false;
    if (IsAttack(hit.Cause) && AdsManager::IsRealtimeViewOwnerWatchingAd(&View())) return false;
    const Player* owner = Owner();
    const Team team = owner ? bl_Extensions::GetPlayerTeam(*owner) : Team::None;
    const ZarvekPlayer* attacker = hit.ZarvekActor();
    if (ModeRules::Current().FightsInTeams() && attacker && attacker->Team == team) return false;
    if (damageEnable || (attacker && attacker->Team != team)) return true;
    const auto settings = bl_RoomSettings::Instance();
    return settings && settings->CurrentRoomInfo.friendlyFire;
}

void bl_PlayerHealthManager::Send(const DamageData& hit) {
    View().Call(&bl_PlayerHealthManager::SyncDamage, Target::All.ViaServer(), hit.Damage, hit.From, hit.Cause,
                hit.Direction, hit.isHeadShot, hit.GunID, &Realtime().Me());
}

void bl_PlayerHealthManager::DoFallDamage(int damage) {
    const auto* legs = parts ? parts->firstPersonController.Get() : nullptr;
    const auto match = bl_GameManager::Instance();
    if (!bl_GameData::Instance().allowFallDamage || !CanTakeDamage(Realtime().ServerTime()) ||
        (legs && legs->State == PlayerState::InVehicle) || (match && match->GameMatchState() == MatchState::Waiting))
        return;
    DoCustomDamage(damage, DamageCause::FallDamage);
}

void bl_PlayerHealthManager::DoCustomDamage(int damage, DamageCause cause) {
    if (isDead || damage <= 0 || IsOnOwnPlot()) return;
    DamageData hit;
    hit.Damage = damage;
    hit.Cause = cause;
    hit.From = Realtime().Me().Nickname();
    hit.GunID = GunId::OfWorld;
    Send(hit);
}

bool bl_PlayerHealthManager::KillInstant(const std::string& by) {
    DamageData hit;
    hit.From = by;
    hit.Damage = maxHealth;  // kills the player even if he regains some health meanwhile
    hit.Cause = DamageCause::InstantKill;
    hit.GunID = GunId::None;
    hit.ActorViewID = -1;
    if (isDead || IsOnOwnPlot() || !Accepts(hit)) return false;
    Send(hit);
    return true;
}

bool bl_PlayerHealthManager::Suicide() {
    if (!isMine() || isDead || !CanTakeDamage(Realtime().ServerTime())) return false;
    DamageData hit;
    hit.Damage = 500;
    hit.From = Realtime().Me().Nickname();
    hit.Direction = transform.Position();
    GetDamage(hit);
    return true;
}

void bl_PlayerHealthManager::DoRepetingDamage(const RepetingDamageInfo& info) {
    CancelRepetingDamage();
    repetingDamageInfo = info;
    constexpr float fastest = 0.02f;  // seconds
    CallRepeatedly(&bl_PlayerHealthManager::MakeDamageRepeting, 0, std::max(info.Rate, fastest));
}

void bl_PlayerHealthManager::CancelRepetingDamage() {
    CancelCalls(&bl_PlayerHealthManager::MakeDamageRepeting);
    repetingDamageInfo.reset();
}

void bl_PlayerHealthManager::MakeDamageRepeting() {
    if (!repetingDamageInfo) return CancelRepetingDamage();
    DamageData hit;
    hit.Cause = DamageCause::Map;
    if (repetingDamageInfo->DamageData) hit = *repetingDamageInfo->DamageData;
    hit.Damage = repetingDamageInfo->Damage;
    GetDamage(hit);
}

// --- On all devices ---

bool bl_PlayerHealthManager::IsOnOwnPlot() const {
    const Player* owner = Owner();
    return owner && PlotArea::AreThere() &&
           PlotArea::IsPlayerProtectedAt(transform.Position(), PlotArea::GetPlayerId(*owner));
}

bool bl_PlayerHealthManager::IsSpared(DamageCause cause, const CallInfo& info) const {
    if (!CanTakeDamage(info.serverTime) || IsOnOwnPlot()) return true;
    if (IsOwnDoing(cause)) return !info.fromCreator && !info.fromHost;
    if (!IsAttack(cause)) return false;
    if (ModeRules::Current().HasTruce()) return true;
    // A player who watches an ad can neither be hurt nor hurt others.
    const Room* room = Realtime().CurrentRoom();
    return AdsManager::IsRealtimeViewOwnerWatchingAd(&View()) ||
           (room && AdsManager::IsPlayerWatchingAd(room->Find(info.sender)));
}

// Ignores the player in the arguments: the server says who has sent the call.
void bl_PlayerHealthManager::SyncDamage(int damage, const std::string& from, DamageCause cause, Vector3 direction,
                                        bool isHeadShot, int gunID, Player*, const CallInfo& info) {
    if (isDead || damage <= 0 || NameOf(cause).empty() || IsSpared(cause, info)) return;
    DamageData hit;
    hit.Damage = damage;
    hit.From = from;
    hit.Cause = cause;
    constexpr float farthest = 10000;  // metres
    if ((direction - transform.Position()).Length() < farthest) hit.Direction = direction;
    hit.isHeadShot = isHeadShot;
    hit.GunID = gunID;
    const Player& me = Realtime().Me();
    lastStriker = info.sender;
    // Players may have the same name, and a monster that this device moves is not its player.
    lastByActor = cause == DamageCause::Bot || cause == DamageCause::Enemy;
    lastWasMine = !isMine() && info.sender == me.Number() && from == me.Nickname() && !lastByActor;
    Change(-std::min(damage, health));
    isMine() ? Feel(hit) : ShowHit(hit);
    const bool pain = cause == DamageCause::FallDamage || cause == DamageCause::Fire;
    if (const AudioClipRef sound = AnyOf(pain ? InjuredSounds : HitsSound))
        AudioSource::PlayAt(sound, transform.Position());
    if (health <= 0) Die(hit);
}

void bl_PlayerHealthManager::Change(int points) {
    health = std::min(health + points, maxHealth);
    changed += points;
}

void bl_PlayerHealthManager::Feel(const DamageData& hit) {
    timeToRegenerate = StartRegenerateIn;
    if (parts && parts->cameraShaker) parts->cameraShaker->SetShake(damageShakerPresent, "damage");
    DamageReport report{.damage = float(hit.Damage)};
    const bool isPlace = hit.Direction != Vector3::Zero && hit.Direction != Vector3::Up;
    if (isPlace && bl_GameData::Instance().showDamageIndicator) report.from = hit.Direction;
    CharacterHealth::OnDamageReported->Raise(report);
    bl_EventHandler::onlocalPlayerReceiveDamage->Raise(hit.Damage);
}

void bl_PlayerHealthManager::ShowHit(const DamageData& hit) {
    if (health > 0 && parts && parts->playerAnimations) parts->playerAnimations->OnGetHit();
    if (!lastWasMine) return;
    bl_EventHandler::onLocalPlayerHitEnemy->Raise({gameObject.name, hit.Damage, transform.Position(), gameObject});
}

// --- Regaining health ---

void bl_PlayerHealthManager::SetHealth(int amount, bool replace) {
    if (!isMine() || isDead) return;
    if (replace)
        View().Call(&bl_PlayerHealthManager::PickUpHealth, Target::All.ViaServer(), amount);
    else
        View().Call(&bl_PlayerHealthManager::RegainHealth, Target::All.ViaServer(), amount);
}

void bl_PlayerHealthManager::OnPickUpHealth(int points) { SetHealth(points, false); }

void bl_PlayerHealthManager::PickUpHealth(int newHealth) {
    if (isDead || newHealth <= 0) return;
    regained = told = 0;
    Change(std::min(newHealth, maxHealth) - health);
}

// The points are added, so that a hit that is on its way at the same time still counts.
void bl_PlayerHealthManager::RegainHealth(int points) {
    if (isDead || points <= 0) return;
    const int known = std::min(points, told);
    regained -= known;
    told -= known;
    Change(std::min(points, maxHealth));
}

void bl_PlayerHealthManager::TellNewcomer(const Player& newcomer) {
    if (!isDead) View().Call(&bl_PlayerHealthManager::RpcSyncHealth, newcomer, health);
}

// `newHealth` is the player's health when this device joined. Changes since then are known here, and are added to it.
void bl_PlayerHealthManager::RpcSyncHealth(int newHealth) {
    if (isDead || newHealth <= 0) return;
    health = std::clamp(std::min(newHealth, maxHealth) + changed, 1, maxHealth);
    changed = 0;
}

void bl_PlayerHealthManager::Update() {
    if (!m_HealthRegeneration || isDead || !isMine() || health <= 0) return;
    constexpr float haste = 1.15f;
    if (const int missing = RegenerateUpTo - GetHealth(); missing > 0) {
        if (timeToRegenerate > 0)
            timeToRegenerate -= haste * Time().Delta();
        else
            healing += Time().Delta() / UsualFrame;
        const int points = int(healing);
        regained += std::min(points, missing);
        healing -= float(points);
    }
    if (regained == told || Time().Now() < nextHealthSend) return;
    nextHealthSend = Time().Now() + 1 / RegenerationSpeed;
    View().Call(&bl_PlayerHealthManager::RegainHealth, Target::All.ViaServer(),
                regained - std::exchange(told, regained));
}

// --- Death ---

bool bl_PlayerHealthManager::WasKilledByActorFromHere() const {
    return isDead && lastByActor && lastStriker == Realtime().Me().Number();
}

void bl_PlayerHealthManager::Die(const DamageData& hit) {
    isDead = true;
    health = 0;
    CancelRepetingDamage();
    const auto match = bl_GameManager::Instance();
    if (match) match->MarkDead(View());
    const NetPlayer* own = NetPlayer::Instance();
    OnDied(own ? own->ViewId() : 0);
    MyOnDied();
    const bool mine = isMine();
    if (mine && bl_GameData::Instance().DropGunOnDeath && parts && parts->gunManager)
        parts->gunManager->ThrowCurrent(true, transform.Position() + Vector3::Up + transform.Forward());
    FallDown(hit);
    if (mine) {
        TellOfOwnDeath(hit);
        return LeaveLife();
    }
    if (lastWasMine) AddKill(hit);
    ShowDeathOfMate();
    if (const ZarvekPlayer* record = match ? match->GetZarvekActor(View().Id()) : nullptr)
        bl_EventHandler::onRemotePlayerDeath->Raise(*record);
}

void bl_PlayerHealthManager::ShowDeathOfMate() const {
    const NetPlayer *fallen = GetComponent<NetPlayer>(), *own = NetPlayer::Instance();
    if (!bl_GameData::Instance().showDeathIcons || !ModeRules::Current().FightsInTeams() || !fallen || !own ||
        fallen->Team != own->Team)
        return;
    const auto pool = bl_ObjectPooling::Instance();
    const Vector3 above = transform.Position() + Vector3::Up * 1.2f;
    if (pool) pool->Instantiate("deathicon", above, Quaternion::Identity);
}

void bl_PlayerHealthManager::FallDown(const DamageData& hit) {
    transform.SetParent(nullptr);
    auto* body = GetComponent<CharacterController>();
    RagdollInfo fall;
    fall.ForcePosition = hit.Direction;
    const GunType gun = bl_GameData::Instance().GetWeapon(hit.GunID).Type;
    fall.IsFromExplosion = hit.Cause == DamageCause::Explosion || gun == GunType::Grenade || gun == GunType::Launcher;
    if (bl_PlayerRagdollBase* figure = parts ? parts->playerRagdoll.Get() : nullptr) {
        if (isMine()) {
            if (body) fall.Velocity = body->Velocity();
            figure->SetLocalRagdoll(fall);
        } else {
            figure->Ragdolled(fall);
        }
    }
    if (body) body->SetEnabled(false);
    for (Transform* child : std::vector(transform.Children().begin(), transform.Children().end()))
        child->gameObject.SetActive(false);
}

// Tells the room how this device's player died. Kills by other players are told by their own devices.
void bl_PlayerHealthManager::TellOfOwnDeath(const DamageData& hit) const {
    const auto feed = bl_KillFeed::Instance();
    const bool byActor = hit.Cause == DamageCause::Enemy || hit.Cause == DamageCause::Bot;
    if (!feed || (!byActor && lastStriker != Realtime().Me().Number())) return;
    const bool hasName = hit.Cause == DamageCause::InstantKill || hit.Cause == DamageCause::Vehicle ||
                         (byActor && hit.From.starts_with("Bot "));
    if (hasName && hit.From != Realtime().Me().Nickname()) {
        if (!hit.From.empty()) feed->SendTeamHighlightMessage("killed by " + hit.From);
        return;
    }
    feed->SendTeamHighlightMessage(byActor                                ? "killed by Enemy"
                                   : hit.Cause == DamageCause::FallDamage ? bl_GameTexts::DeathByFall
                                   : hit.Cause == DamageCause::Fire       ? bl_GameTexts::DeathByFire
                                                                          : bl_GameTexts::CommittedSuicide);
}

void bl_PlayerHealthManager::LeaveLife() {
    const auto* player = NetPlayer::Instance();
    if (IGravityGun* gun = player ? player->GravityGun() : nullptr) {
        gun->Throw();
        gun->SwitchBuildingMode(false);
    }
    if (!ModeRules::Current().FightsInTeams() && !ModeRules::Current().FightsBosses()) DissolveFollowers();
    bl_EventHandler::onLocalPlayerDeath->Raise();
    Died->Raise();
    bl_Extensions::PostDeaths(Realtime().Me(), 1);
    const GameModeSettings* mode = bl_Extensions::GetModeInfo(GetGameMode());
    const bool waits = mode && mode->onPlayerDie == GameModeSettings::OnPlayerDie::SpawnAfterRoundFinish;
    if (const auto match = bl_GameManager::Instance(); match && !waits) match->RespawnLocalPlayerAfter();
    OnDestroyed->Raise();
    Realtime().DestroyForAll(gameObject);
}

// Dissolves the actors that this device's player has brought into the room. Those that he looks after for players who
// are away or gone stay.
void bl_PlayerHealthManager::DissolveFollowers() {
    for (CombatActorBase* actor : FindComponents<CombatActorBase>()) {
        const NetworkView* view = ViewOf(actor->gameObject);
        if (view && view->IsMine() && view->Creator() == Realtime().Me().Number())
            CustomGameplayTools::InvokeActionForAllGameTypes(&game::CombatActorBase::StartDisolve, actor, {},
                                                             Target::All.LatestOnly());
    }
}

void bl_PlayerHealthManager::AddKill(const DamageData& hit) {
    Player* killed = Owner();
    if (!killed) return;
    Player& me = Realtime().Me();
    // Guns of vehicles have ids below 0 and no names.
    const DamageCause cause = hit.Cause == DamageCause::Player && hit.GunID < 0 ? DamageCause::Vehicle : hit.Cause;
    const bool armed = hit.GunID >= 0 && (cause == DamageCause::Player || cause == DamageCause::Explosion);
    const std::string method = armed ? bl_GameData::Instance().GetWeapon(hit.GunID).Name : std::string(NameOf(cause));
    Log::Info("OnKilled " + killed->Nickname() + " " + method);
    OnKilled(*killed);
    if (const auto feed = bl_KillFeed::Instance())
        feed->SendKillMessageEvent(*killed, armed ? hit.GunID : -1, method, hit.isHeadShot);
    const Team team = GetTeamEnum(*killed);
    if (ModeRules::Current().FightsInTeams() && team == myTeam()) return;  // a team mate, killed by a bomb
    if (auto* statistics = GamePlayStatsTracker::Instance()) statistics->AddKilledEnemy(1);
    bl_Extensions::PostKill(me, 1);
    bl_EventHandler::onLocalKill->Raise(
        KillInfo{me.Nickname(), killed->Nickname(), method, hit.isHeadShot, killed->Number()});
    const bl_GameData& data = bl_GameData::Instance();
    if (team != Team::All && team != myTeam())
        bl_Extensions::PostScore(me, data.ScorePerKill + (hit.isHeadShot ? data.ScorePerHeadShot : 0));
    if (const auto match = bl_GameManager::Instance()) match->OnLocalPlayerKill();
    if (NetPlayer* player = NetPlayer::Instance()) player->OnKill(*killed);
}

}  // namespace game::TarnwickOnline
