#include "online/session/NetPlayer.h"

#include <algorithm>

#include "actors/ActorsController.h"
#include "actors/CombatActorBase.h"
#include "catalogue/MainKelvaryPanel.h"
#include "core/GunId.h"
#include "core/ModeRules.h"
#include "engine/base/Clock.h"
#include "engine/base/EnumNames.h"
#include "engine/net/RealtimeClient.h"
#include "modes/arena/SoccerMatchManager.h"
#include "modes/roleplay/Disguise.h"
#include "modes/roleplay/RPStartWindow.h"
#include "modes/roleplay/RolesWeaponSkinSelector.h"
#include "modes/roleplay/police/PoliceManager.h"
#include "modes/roleplay/police/Policeman.h"
#include "modes/roleplay/police/PrisonManager.h"
#include "modes/roleplay/police/PrisonTerm.h"
#include "modes/roleplay/quests/QuestManager.h"
#include "online/play/Gadgets.h"
#include "online/play/OnlineActorsController.h"
#include "online/play/SprayPaintOnline.h"
#include "online/play/WeaponGravyGun.h"
#include "online/session/AvatarLooks.h"
#include "online/session/GunBuilder.h"
#include "online/session/NetLaserBeam.h"
#include "online/session/SkinsSyncManager.h"
#include "online/session/bl_Extensions.h"
#include "online/session/bl_FirstPersonController.h"
#include "online/session/bl_PlayerReferences.h"
#include "player/ChangeWeaponPanel.h"
#include "player/MainUIManager.h"
#include "player/UiTimer.h"
#include "player/ViewController.h"
#include "services/AdsManager.h"
#include "vehicles/VehicleSeats.h"
#include "weapons/JeckPackBahavior.h"

namespace game {

using TarnwickOnline::bl_GunManager;
using TarnwickOnline::bl_PlayerReferences;

void NetPlayer::Wake() {
    // Not in Start: when this device joins, the body of a friend who drives is switched off before it starts.
    if (auto* actors = ActorsController::Instance()) actors->AddPlayer(*this);
    if (const auto actors = TarnwickOnline::ActorsController::Instance()) actors->AddPlayer(*this);
    if (Health) Health->MyOnDied.Add(*this, &NetPlayer::TellOfDeath);
    const NetworkView* view = ViewOf(gameObject);
    if (view && !view->IsMine()) return;
    instance = Ref<NetPlayer>(this);
    // A player with a new body is no longer away, unless he gets it during an ad.
    if (!AdsManager::IsWatching()) AdsManager::ResetLocalOnlineAdWatchState();
    // This must come before anything gives the new body the gun with which the player goes on.
    if (ChangeWeaponPanel* row = ChangeWeaponPanel::Instance(); row && !ModeRules::Current().HasRoles())
        row->ForceResetMainGun();
}

void NetPlayer::Start() {
    if (this != Instance()) return;
    JoinTeam();
    StartRoutine(TakeFirstWeapon());
    bl_GunManager::OnChangedWeapon->Add(*this, &NetPlayer::TellOfTool);
    OnSpawned->Raise(*this);
}

void NetPlayer::OnDestroy() {
    if (auto* actors = ActorsController::Instance()) actors->RemovePlayer(*this);
    if (const auto actors = TarnwickOnline::ActorsController::Instance()) actors->RemovePlayer(*this);
}

// --- Weapons ---

static HandTool ToolOf(const TarnwickOnline::bl_Gun& gun) {
    using TarnwickOnline::GunType;
    if (const auto* gadget = TarnwickOnline::Gadget::Of(gun.GunID)) return gadget->tool;
    switch (gun.WeaponType) {
        case GunType::ToolGun: return HandTool::ToolGun;
        case GunType::WaterHose: return HandTool::WaterGun;
        case GunType::Knife: return HandTool::Melee;
        case GunType::Grenade:
        case GunType::Shocker: return HandTool::Other;
        default: return HandTool::Firearm;
    }
}

HandTool NetPlayer::InHand() const {
    return Weapons && Weapons->CurrentGun ? ToolOf(*Weapons->CurrentGun) : HandTool::None;
}

bool NetPlayer::Take(HandTool tool) {
    if (this != Instance() || !Weapons) return false;
    if (InHand() == tool) return true;
    for (size_t i = 0; i < Weapons->AllGuns.size(); ++i) {
        if (!Weapons->AllGuns[i] || ToolOf(*Weapons->AllGuns[i]) != tool) continue;
        ChangeWeapon(int(i));
        return true;
    }
    return false;
}

// Returns the gravity gun in the player's hands; otherwise the one that he would take.
IGravityGun* NetPlayer::GravityGun() const {
    auto* held =
        Weapons && Weapons->CurrentGun ? Weapons->CurrentGun->GetComponent<TarnwickOnline::WeaponGravyGun>() : nullptr;
    return held ? held : WeaponGravyGun.Get();
}

static TarnwickOnline::LootType WeaponOfRole() {
    using TarnwickOnline::LootType;
    const RolesConfig::Role* role = NetPlayer::OwnRole();
    return !role || role->defaultWeapon == LootType::None ? LootType::Pistol_0 : role->defaultWeapon;
}

// Id of the gun with which a new body begins: the gravity gun where the mode has it, as in free building.
static int FirstTool() {
    using namespace TarnwickOnline;
    return ModeRules::Current().HasGravityGun() ? GunId::GravityGun : GunId::Crowbar;
}

// Gives a new body the weapon with which the mode begins.
Routine NetPlayer::TakeFirstWeapon() {
    co_await NextFrame();  // by then all parts of the avatar have started
    BeginInRole();
    if (Jetpack && ModeRules::Current().FightsBosses()) Jetpack->SetEmpty();
    if (!Weapons || Weapons->CurrentGun) co_return;
    ChangeWeapon(FirstTool());
    co_await Seconds(0.3f);
    if (ModeRules::Current().HasRoles()) {
        PickUpLoot(WeaponOfRole());
    } else if (ModeRules::Current().FightsInTeams()) {
        ChangeWeapon(TarnwickOnline::GunId::Rifle);
        SetFullAmmo();
    } else if (ModeRules::Current().IsBareHanded()) {
        ChangeWeapon(TarnwickOnline::GunId::Crowbar);
    }
}

void NetPlayer::ChangeWeapon(int index) {
    if (this == Instance() && Weapons) Weapons->ChangeTo(index);
}

void NetPlayer::SetFullAmmo() { StartRoutine(FillGun()); }

// In team fights the first magazine holds twice as many rounds.
Routine NetPlayer::FillGun() {
    co_await Seconds(0.2f);
    while (!Weapons || !Weapons->CurrentGun) co_await NextFrame();
    TarnwickOnline::bl_Gun& gun = *Weapons->CurrentGun;
    if (ModeRules::Current().FightsInTeams()) gun.extraBullets = gun.bulletsPerClip;
    // A rocket launcher gets only the rockets that its magazine lacks.
    const int magazine = gun.BulletsPerMagazine(), missing = magazine - gun.BulletsLeft();
    gun.OnPickUpAmmo(magazine, missing, gun.GunID);
    gun.FillMagazine();
}

void NetPlayer::PickUpLoot(TarnwickOnline::LootType loot) {
    using Loot = TarnwickOnline::LootType;
    if (const auto gun = TarnwickOnline::GunOf(loot)) {
        if (const auto row = ChangeWeaponPanel::Instance()) row->OnWeaponPickedUp(*gun);
        ChangeWeapon(*gun);
        if (loot != Loot::WaterHose_0) SetFullAmmo();
    }
    if (loot == Loot::None) ChangeWeapon(FirstTool());
    if (loot == Loot::Jetpack && Jetpack) Jetpack->SetFull();
}

bool NetPlayer::IsSprayPaintWeapon(int index) const {
    const auto* guns = Weapons ? &Weapons->AllGuns : nullptr;
    return guns && index >= 0 && index < int(guns->size()) && (*guns)[size_t(index)] &&
           (*guns)[size_t(index)]->Carries<SprayPaintOnline>();
}

void NetPlayer::TakeGunLike(Ombrevo::Kestrune::WeaponType weapon) {
    for (size_t i = 0; Weapons && i < Weapons->AllGuns.size(); ++i) {
        if (!Weapons->AllGuns[i] || Weapons->AllGuns[i]->Info().Offline != weapon) continue;
        ChangeWeapon(int(i));
        return SetFullAmmo();
    }
}

// --- Stunned ---

MethodTable NetPlayer::Methods() {
    return Component::Methods().With({{"Stun", &NetPlayer::Stun, Caller::Anybody},
                                      {"OnKillOtherPlayer", &NetPlayer::OnKillOtherPlayer, Caller::Anybody},
                                      {"SwitchShockedSound", &NetPlayer::SwitchShockedSound, Caller::Creator},
                                      {"SetRole", &NetPlayer::SetRole, Caller::Creator},
                                      {"ResetRole", &NetPlayer::ResetRole, Caller::Creator},
                                      {"PutInTheJail", &NetPlayer::PutInTheJail, Caller::Anybody},
                                      {"SyncIsInPrison", &NetPlayer::SyncIsInPrison, Caller::Creator},
                                      {"SetSyncActive", &NetPlayer::SetSyncActive, Caller::Creator},
                                      {"EnterVehicle", &NetPlayer::EnterVehicle, Caller::Creator},
                                      {"ExitVehicle", &NetPlayer::ExitVehicle, Caller::Creator}});
}

// Any device can send this, from anywhere. So the time is limited, the shooter that it names is ignored, and the player
// cannot be stunned again for a while, even with a new body.
void NetPlayer::Stun(float seconds, int, const CallInfo& info) {
    if (this != Instance() || !(seconds > 0) || Time().Now() < *nextStun) return;
    constexpr double respite = 30;
    const float time = std::min(seconds, longestStun);
    *nextStun = Time().Now() + time + respite;
    stun = StartRoutine(StandStill(time));
    if (const auto hud = MainUIManager::Instance(); hud && hud->uiTimer)
        hud->uiTimer->SetTimer(int(time), {}, "Shocked", "You have been shocked", true);
    // Stunning a player whom the police does not want is a crime: the shooter's device is told.
    const PoliceManager* police = PoliceManager::Instance();
    if (police && police->CurrentWantedRating > 0) return;
    if (NetPlayer* shooter = Of(info.sender); shooter && shooter != this)
        ViewOf(shooter->gameObject)->Call(&NetPlayer::OnKillOtherPlayer, Target({info.sender}), ViewId());
}

void NetPlayer::ExpectKillReport(const NetPlayer& stunned) { stunnedNow[stunned.ViewId()] = Time().Now(); }

// Counts the report of a stunned player, but only if this device's player has just stunned him.
void NetPlayer::OnKillOtherPlayer(int victim, const CallInfo& info) {
    const auto shot = stunnedNow.find(victim);
    if (this != Instance() || shot == stunnedNow.end()) return;
    constexpr float longestWay = 5;  // seconds
    const bool recent = Time().Now() < shot->second + longestWay;
    stunnedNow.erase(shot);
    const NetworkView* view = Realtime().FindView(victim);
    const Room* room = Realtime().CurrentRoom();
    Player* killed = view && room && view->Creator() == info.sender ? room->Find(info.sender) : nullptr;
    if (recent && killed) OnKill(*killed);
}

void NetPlayer::CancellStun() {
    if (!stun.IsRunning()) return;
    StopRoutine(stun);
    Recover();
    if (const auto hud = MainUIManager::Instance(); hud && hud->uiTimer) hud->uiTimer->Hide();
}

void NetPlayer::SwitchShockedSound(bool on) {
    if (shockedSound) shockedSound->SetActive(on);
}

void NetPlayer::Recover() {
    SwitchMovement(true);
    ViewOf(gameObject)->Call(&NetPlayer::SwitchShockedSound, Target::All.LatestOnly(), false);
}

Routine NetPlayer::StandStill(float seconds) {
    SwitchMovement(false);
    ViewOf(gameObject)->Call(&NetPlayer::SwitchShockedSound, Target::All.LatestOnly(), true);
    co_await Seconds(seconds);
    Recover();
}

void NetPlayer::SwitchMovement(bool allow) {
    if (auto* legs = Legs()) legs->BlockMovement = !allow;
    if (const auto hud = MainUIManager::Instance()) hud->SwitchInputPanelInteractable(allow);
}

// --- In the role-play city ---

// A new body gets the role that the player had before.
void NetPlayer::BeginInRole() {
    if (!ModeRules::Current().HasRoles()) return;
    if (PoliceManager* police = PoliceManager::Instance()) OnKill.Add(*police, &PoliceManager::OnKill);
    if (const RPStartWindow* window = RPStartWindow::Instance(); window && window->CurrentRole())
        ViewOf(gameObject)->Call(&NetPlayer::SetRole, Target::All.LatestOnly(), window->CurrentRole()->type, false);
    if (QuestManager* jobs = QuestManager::Instance()) jobs->Init();
}

void NetPlayer::ResetRole() {
    Role.reset();
    PutOnBadge();
}

// All devices know by the component Policeman who belongs to the police.
void NetPlayer::PutOnBadge() {
    const bool isPolice = Role && Role->type == RolesConfig::Policeman;
    if (isPolice == bool(policeman)) return;
    if (isPolice)
        policeman = gameObject.AddComponent<Policeman>();
    else
        Destroy(policeman.Get());
}

void NetPlayer::SetRole(RolesConfig::RoleType type, bool setWeaponAndSkin) {
    Role.reset();
    const RolesConfig::Role* role = RolesConfig::Instance().GetRoleByType(type);
    if (!role) return;
    Role = *role;
    PutOnBadge();
    if (this != Instance()) return;
    if (const auto hud = MainUIManager::Instance()) hud->roleTitle.SetUpRole(*Role);
    if (Jetpack && !Role->hasJetpack) Jetpack->SetEmpty();
    if (Jetpack && type == RolesConfig::Firefighter) Jetpack->SetFull();
    if (setWeaponAndSkin) PickUpLoot(WeaponOfRole());
    if (auto* disguise = GetComponent<Disguise>()) disguise->TakeOff();
    if (auto* skins = GetComponent<SkinsSyncManager>()) skins->LoadRpSkins();
    PutOnCuffs(gameObject);
    if (MainKelvaryPanel* panel = MainKelvaryPanel::Instance()) panel->ApplyRoleSelected();
}

// Only a policeman can jail, only wanted players can be jailed, the place is always a cell, and the time has a limit so
// that nobody is forgotten there.
void NetPlayer::PutInTheJail(Vector3 jailPosition, int term, const CallInfo& info) {
    PrisonTerm* prison = PrisonTerm::Instance();
    PoliceManager* wanted = PoliceManager::Instance();
    if (this != Instance() || !prison || !wanted || !ModeRules::Current().HasRoles()) return;
    if (!prison->IsOver() || !Policeman::Is(info.sender) || term <= 0) return;
    if (!wanted->IsWanted()) return LeaveCell();
    const auto building = PrisonManager::Instance();
    if (const Transform* cell = building ? building->FindCell(jailPosition) : nullptr) jailPosition = cell->Position();
    if (ViewController* view = ViewController::Instance()) view->ActivateCharacter(false);
    if (MainKelvaryPanel* catalogue = MainKelvaryPanel::Instance()) catalogue->Hide();
    if (IGravityGun* gun = GravityGun()) gun->Throw();  // otherwise the thing in the beam would come along
    prison->Begin(jailPosition, std::min(term, longestTerm));
    if (const auto hud = MainUIManager::Instance()) hud->SwitchMainControllsActive(false);
    wanted->ResetWantedRating();
    StayInTheJail(jailPosition);
    CancellStun();
    OnPutInTheJail();
}

void NetPlayer::StayInTheJail(Vector3 jailPosition) {
    MoveTo(jailPosition);
    const auto prison = PrisonManager::Instance();
    if (const Transform* cell = prison ? prison->FindCell(jailPosition) : nullptr) TurnTo(cell->EulerAngles().y);
    ViewOf(gameObject)->Call(&NetPlayer::SyncIsInPrison, Target::All.LatestOnly(), true);
    ChangeWeapon(TarnwickOnline::GunId::Crowbar);
}

// Takes the player off the list of prisoners. The call goes through the server, as the one that put him on the list may
// still be on its way.
void NetPlayer::LeaveCell() {
    const int me = Realtime().Me().Number();
    if (const auto prison = PrisonManager::Instance())
        prison->View().Call(&PrisonManager::RemovePriosner, Target::All.ViaServer().LatestOnly(std::to_string(me)), me);
}

void NetPlayer::OutFromTheJail() {
    if (const auto hud = MainUIManager::Instance()) hud->SwitchMainControllsActive(true);
    LeaveCell();
    NetPlayer* player = Instance();
    if (!player || !player->IsInPrison) return;
    const auto prison = PrisonManager::Instance();
    if (prison && prison->exitPoint) {
        player->MoveTo(prison->exitPoint->Position());
        player->TurnTo(prison->exitPoint->EulerAngles().y);
    }
    ViewOf(player->gameObject)->Call(&NetPlayer::SyncIsInPrison, Target::All.LatestOnly(), false);
}

// While the player sits in a vehicle, its place counts: the seats know who is in them.
Vector3 NetPlayer::Whereabouts() const {
    if (InsideVehicle)
        for (const auto* seats : FindComponents<TarnwickOnline::VehicleSeats>())
            if (seats->GetPlayerSeat(ViewId())) return seats->transform.Position();
    return transform.Position();
}

// --- What others see of a player ---

NetPlayer* NetPlayer::Of(int player) {
    for (NetPlayer* avatar : FindComponents<NetPlayer>(true))
        if (const NetworkView* view = ViewOf(avatar->gameObject); view && view->Creator() == player) return avatar;
    return nullptr;
}

void NetPlayer::SetSyncActive(bool shown) {
    if (!shown) CancellStun();  // a hidden body would never recover, as its routines end
    gameObject.SetActive(shown);
}

void NetPlayer::EnterVehicle() {
    InsideVehicle = true;
    if (Controller) Controller->Stop();
    SetSyncActive(false);
}

void NetPlayer::ExitVehicle() {
    InsideVehicle = false;
    SetSyncActive(true);
}

// Takes the team that the player had before he came into the game.
void NetPlayer::JoinTeam() {
    using TarnwickOnline::Team;
    SoccerMatchManager::EnsureLocalSoccerTeamAssigned();
    const Team team = TarnwickOnline::bl_Extensions::GetPlayerTeam(Realtime().Me());
    if (team == Team::Team1) SetTeam(TeamType::Alpha);
    if (team == Team::Team2) SetTeam(TeamType::Delta);
}

void NetPlayer::SetTeam(TeamType team) {
    Team = team;
    TarnwickOnline::WearTeamColor(gameObject, team == TeamType::Delta ? "red" : "blue");
    if (this != Instance() || !ModeRules::Current().FightsInTeams()) return;
    using TarnwickOnline::Team;
    TarnwickOnline::bl_Extensions::SetPlayerTeam(Realtime().Me(), team == TeamType::Alpha ? Team::Team1 : Team::Team2);
}

void NetPlayer::Stream(NetworkStream& stream) {
    const IGravityGun* gun = GravityGun();
    Vector3 end = gun ? gun->objectHitPoint : Vector3();
    bool shines = gun && gun->interactableGravyObject;
    auto team = Team;
    stream.Sync(end);
    stream.Sync(shines);
    stream.Sync(team);
    if (stream.IsWriting()) return;
    if (team != Team && !NameOf(team).empty()) SetTeam(team);
    for (auto* beam : GetComponentsInChildren<NetLaserBeam>(true)) {
        beam->EndPoint = end;
        beam->SetActive(shines);
    }
}

// --- The body ---

Camera* NetPlayer::Eyes() const {
    const auto* parts = this == Instance() ? bl_PlayerReferences::LocalPlayer() : nullptr;
    return parts ? parts->playerCamera.Get() : nullptr;
}

TarnwickOnline::bl_FirstPersonControllerBase* NetPlayer::Legs() const {
    const auto* parts = this == Instance() ? bl_PlayerReferences::LocalPlayer() : nullptr;
    return parts ? parts->firstPersonController.Get() : nullptr;
}

void NetPlayer::MoveTo(Vector3 place) {
    if (auto* legs = Legs())
        legs->MoveToInstantly(place);
    else
        transform.SetPosition(place);
}

void NetPlayer::LookAlong(Quaternion view) {
    if (Controller)
        Controller->mouseLook.LookAlong(view);
    else
        transform.SetRotation(Quaternion::Euler(0, view.EulerAngles().y, 0));
}

Vector3 NetPlayer::Velocity() const {
    const auto* body = GetComponent<CharacterController>();
    return body ? body->Velocity() : Vector3();
}

void NetPlayer::ApplyVelocity(Vector3 newVelocity) {
    if (auto* legs = Legs()) legs->ApplyVelocity(newVelocity);
}

void NetPlayer::OnTryJump() {
    if (auto* legs = Legs()) legs->DoJump();
}

void NetPlayer::OnTryJeckPack(float boost) {
    constexpr float thrust = 0.35f;  // part of the thrust that the jetpack has offline
    if (auto* legs = Legs()) legs->DoJetpackJump(boost * thrust);
}

void NetPlayer::Heal(int points) {
    if (Health) Health->SetHealth(points, false);
}

void NetPlayer::TakeHit(const Hit& hit) {
    // Bots aim only at foes, but a player of their own team may stand in the way.
    const auto* bot = hit.by ? hit.by->GetComponentInParent<CombatActorBase>(true) : nullptr;
    if (bot && bot->IsInTeam() && bot->Team == Team) return;
    if (!Health || !hit.CountsHere(gameObject)) return;
    lastShot = hit;
    lastShot->blast = nullptr;
    Health->DoDamage(hit.ForRoom(), hit.Sender());
}

void NetPlayer::TellOfDeath() {
    if (lastShot && Health->WasKilledByActorFromHere()) {
        lastShot->CreditKill(Team);
        auto* actor = lastShot->by ? lastShot->by->GetComponentInParent<CombatActorBase>() : nullptr;
        if (actor) actor->OnKill();
    }
    if (this != Instance()) return;
    CancellStun();
    OnDied->Raise(*this);
}

int NetPlayer::ViewId() const {
    const NetworkView* view = ViewOf(gameObject);
    return view ? view->Id() : 0;
}

bool NetPlayer::IsAway() const { return AdsManager::IsNetPlayerWatchingAd(this); }

}  // namespace game
