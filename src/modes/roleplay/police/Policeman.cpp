#include "modes/roleplay/police/Policeman.h"

#include <algorithm>

#include "core/Layers.h"
#include "engine/base/Clock.h"
#include "engine/input/Input.h"
#include "engine/net/RealtimeClient.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/ui/Canvas.h"
#include "modes/roleplay/police/PoliceManager.h"
#include "modes/roleplay/police/PolicemanQuest.h"
#include "modes/roleplay/police/PrisonManager.h"
#include "modes/roleplay/quests/QuestManager.h"
#include "modes/roleplay/quests/QuestsScreen.h"
#include "online/session/NetPlayer.h"
#include "player/MainUIManager.h"

namespace game {

namespace {

constexpr const char* policeCallId = "PolicemanQuest";

// Number of the player to whose body this view belongs; 0 if there is none.
int PlayerOfAvatar(int view) {
    const NetworkView* avatar = Realtime().FindView(view);
    return avatar && avatar->gameObject.GetComponent<NetPlayer>() ? avatar->Creator() : 0;
}

// Number of the player about whom the call is; 0 if it isn't about its sender. A dead player has no body to name.
int SpeakerOf(int view, const CallInfo& info) {
    const int named = PlayerOfAvatar(view);
    return !info.sender || !named || named == info.sender ? std::max(named, info.sender) : 0;
}

Button* HandcuffButton() {
    const auto hud = MainUIManager::Instance();
    return hud ? hud->HandCuffButton.Get() : nullptr;
}

void ShowHandcuffButton(bool on) {
    if (Button* button = HandcuffButton(); button && button->gameObject.ActiveSelf() != on)
        button->gameObject.SetActive(on);
}

// True while the local player is being offered to take a police call.
bool IsAskedToChase() {
    const QuestManager* jobs = QuestManager::Instance();
    return jobs && jobs->questsScreen && jobs->questsScreen->IsQuestSuggesting() && jobs->currentSuggestedQuestData &&
           jobs->currentSuggestedQuestData->questID == policeCallId;
}

}  // namespace

MethodTable Policeman::Methods() {
    return NetworkComponent::Methods().With(
        {{"SuggestPoliceCallQuest", &Policeman::SuggestPoliceCallQuest, Caller::Anybody},
         {"FailPoliceCallQuest", &Policeman::FailPoliceCallQuest, Caller::Anybody},
         {"OnCriminalPutInPrison", &Policeman::OnCriminalPutInPrison, Caller::Anybody}});
}

bool Policeman::Is(int player) {
    const NetPlayer* body = NetPlayer::Of(player);
    return body && body->Role && body->Role->type == RolesConfig::Policeman;
}

// True on the policeman's own device, also while his body is being removed.
bool Policeman::IsOwn() const { return View().Creator() == Realtime().Me().Number(); }

// --- Calls ---

void Policeman::SuggestPoliceCallQuest(int criminalView, const CallInfo& info) {
    const int criminal = SpeakerOf(criminalView, info);
    if (!IsOwn() || !criminal || criminal == View().Creator() || questsAndCriminals.contains(criminal)) return;
    constexpr double pause = 5;  // seconds until he is asked about the same player again
    if (lastCriminal == criminal && (IsAskedToChase() || Time().Now() < lastCall + pause)) return;
    nextCriminals.insert(criminal);
    AskAboutNextCriminal();
}

void Policeman::AskAboutNextCriminal() {
    QuestManager* jobs = QuestManager::Instance();
    if (nextCriminals.empty() || !jobs || IsAskedToChase() || jobs->AreOffersCovered()) return;
    const int criminal = nextCriminals.extract(nextCriminals.begin()).value();
    jobs->SuggestQuestById(policeCallId);
    if (!IsAskedToChase()) return;  // the player has switched off offers of jobs
    lastCriminal = criminal;
    lastCall = Time().Now();
}

void Policeman::FailPoliceCallQuest(int criminalView, const CallInfo& info) {
    if (IsOwn()) Forget(SpeakerOf(criminalView, info));
}

void Policeman::OnCriminalPutInPrison(int policemanView, int criminalView, const CallInfo& info) {
    const int criminal = PlayerOfAvatar(criminalView);
    if (!IsOwn() || !criminal || (info.sender && !Is(info.sender))) return;
    const bool mine = policemanView == View().Id() && (!info.sender || info.sender == View().Creator());
    FinishPoliceCallQuest(criminal, mine);
    Forget(criminal);
}

void Policeman::Forget(int criminal) {
    nextCriminals.erase(criminal);
    if (questsAndCriminals.contains(criminal)) FinishPoliceCallQuest(criminal, false);
    if (!criminal || lastCriminal != criminal) return;
    lastCriminal = 0;
    if (IsAskedToChase()) QuestManager::Instance()->questsScreen->ConfirmOrRejectQuest(false);
}

// --- The chase ---

void Policeman::OnQuestStarted(int criminal, PolicemanQuest& quest) {
    handcuffInProgress = false;
    questsAndCriminals.try_emplace(criminal, quest);
}

void Policeman::FinishPoliceCallQuest(int criminal, bool success) {
    handcuffInProgress = false;
    const auto chase = questsAndCriminals.find(criminal);
    if (chase == questsAndCriminals.end()) return;
    const Ref<PolicemanQuest> quest = chase->second;
    StopChasing(criminal);
    if (quest) success ? quest->CompleteQuest() : quest->FailQuest();
}

void Policeman::StopChasing(int criminal) {
    questsAndCriminals.erase(criminal);
    if (currentJailCandidat && PlayerOfAvatar(currentJailCandidat->ViewId()) == criminal) currentJailCandidat = {};
    ShowHandcuffButton(false);
}

void Policeman::ClearQuestsAndCriminals() {
    questsAndCriminals.clear();
    currentJailCandidat = {};
    handcuffInProgress = false;
    ShowHandcuffButton(false);
}

// False while the player is choosing another role, as he has no body in the city then.
bool Policeman::CanCatch(const NetPlayer* player) const {
    const NetworkView* view = player ? ViewOf(player->gameObject) : nullptr;
    const bool isThere = view && (player->InsideVehicle || player->gameObject.ActiveInHierarchy());
    return isThere && !player->IsInPrison && questsAndCriminals.contains(view->Creator());
}

void Policeman::Update() {
    if (!IsOwn()) return;
    constexpr float pause = 0.3f;  // seconds
    if (!questsAndCriminals.empty() && Time().Now() >= nextLook) {
        nextLook = Time().Now() + pause;
        CheckNearPlayers();
    }
    PlaceButton();
}

// Keeps the button while the criminal is near, as he needn't be in view all the time.
void Policeman::CheckNearPlayers() {
    const std::vector<NetPlayer*> near = FindNearPlayers();
    if (std::ranges::count(near, currentJailCandidat.Get()) == 0) {
        currentJailCandidat = {};
        ShowHandcuffButton(false);
    }
    for (NetPlayer* player : near) {
        const Vector3 way = player->Whereabouts() - transform.Position();
        if (Vector3::Dot(way, transform.Forward()) <= 0 || !CanCatch(player)) continue;
        currentJailCandidat = Ref<NetPlayer>(player);
        return ShowHandcuffButton(true);
    }
}

// Includes criminals in vehicles, who have no collider of their own.
std::vector<NetPlayer*> Policeman::FindNearPlayers() const {
    constexpr float reach = 5;
    std::vector<NetPlayer*> found;
    for (const Collider* each :
         Physics().OverlapSphere(transform.Position(), reach, Layer::Mask(Layer::Character, Layer::Local)))
        if (auto* player = each->GetComponentInParent<NetPlayer>(); player && &player->transform != &transform)
            found.push_back(player);
    for (const auto& [criminal, quest] : questsAndCriminals)
        if (NetPlayer* player = NetPlayer::Of(criminal);
            player && player->InsideVehicle && Vector3::Distance(player->Whereabouts(), transform.Position()) <= reach)
            found.push_back(player);
    return found;
}

// Puts the handcuffs button above the head of the criminal.
void Policeman::PlaceButton() const {
    Button* button = HandcuffButton();
    const NetPlayer* own = NetPlayer::Instance();
    const Camera* eyes = own ? own->Eyes() : nullptr;
    if (!button || !button->gameObject.ActiveSelf() || !currentJailCandidat || !eyes) return;
    const NetPlayer& criminal = *currentJailCandidat;
    const MeshRenderer* body = criminal.InsideVehicle ? nullptr : criminal._globalBodyRenderer.Get();
    const Vector3 middle = body ? body->GetBounds().center : criminal.Whereabouts() + Vector3::Up;
    const Vector3 place = eyes->WorldToScreenPoint(middle + Vector3::Up * 0.5f);
    if (place.z > 0) button->transform.SetPosition({place.x, place.y, 0});
    // While the mouse turns the view there is no pointer. The mouse button then presses the handcuffs button if the
    // player looks at it, and doesn't shoot.
    const bool isAimedAt = button->GetComponent<CanvasRect>()->ContainsScreenPoint(Input().ScreenSize() / 2);
    if (Transform* aim = button->transform.Find("HandCuffAim")) aim->gameObject.SetActive(isAimedAt);
}

NetPlayer* Policeman::FindNearestQuestCriminal() const {
    constexpr float reach = 6;
    NetPlayer* nearest = nullptr;
    float least = reach;
    for (const auto& [criminal, quest] : questsAndCriminals) {
        NetPlayer* player = NetPlayer::Of(criminal);
        const float distance =
            CanCatch(player) ? Vector3::Distance(player->Whereabouts(), transform.Position()) : INFINITY;
        if (distance > least) continue;
        least = distance;
        nearest = player;
    }
    return nearest;
}

void Policeman::SetHandcuff() {
    if (handcuffInProgress || !IsOwn()) return;
    const Ref<NetPlayer> criminal(CanCatch(currentJailCandidat.Get()) ? currentJailCandidat.Get()
                                                                      : FindNearestQuestCriminal());
    if (!criminal) return;
    handcuffInProgress = true;
    if (!prisonManager) prisonManager = PrisonManager::Instance();
    if (!prisonManager || !prisonManager->PutInTheJail(criminal.Get(), NetPlayer::longestTerm)) {
        handcuffInProgress = false;
        return;
    }
    const int view = criminal->ViewId();
    FinishPoliceCallQuest(PlayerOfAvatar(view), true);
    for (Policeman* colleague : FindComponents<Policeman>(true))
        colleague->View().Call(&Policeman::OnCriminalPutInPrison, Target::Others, View().Id(), view);
}

// --- On and off duty ---

void Policeman::Start() {
    prisonManager = PrisonManager::Instance();
    if (const PoliceManager* wanted = PoliceManager::Instance(); wanted && !IsOwn()) wanted->Call(*this);
    if (Button* button = HandcuffButton(); button && IsOwn()) button->OnClick.Add(*this, &Policeman::SetHandcuff);
}

// The body is disabled while the policeman sits in a vehicle.
void Policeman::OnDisable() {
    if (IsOwn()) ShowHandcuffButton(false);
}

void Policeman::OnDestroy() {
    if (!IsOwn()) return;
    if (lastCriminal && IsAskedToChase()) QuestManager::Instance()->questsScreen->ConfirmOrRejectQuest(false);
    ClearQuestsAndCriminals();
}

}  // namespace game
