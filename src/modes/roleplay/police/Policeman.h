#pragma once

#include <map>
#include <vector>

#include "engine/net/NetworkView.h"

namespace game {

class NetPlayer;
class PolicemanQuest;
class PrisonManager;

// What makes an avatar of the role-play city a policeman: calls about criminals, and handcuffs for those he chases. All
// devices know by it who belongs to the police; it acts only on his own.
//
// A criminal is a player, by actor number: dying gives him a new avatar, not a new life.
class Policeman : public NetworkComponent {
public:
    std::map<int, Ref<PolicemanQuest>> questsAndCriminals;  // his quests, by the number of the player whom he chases
    int lastCriminal = 0;                                   // of the latest call; 0: nobody
    Ref<NetPlayer> currentJailCandidat;                     // the player whom the handcuff button would arrest
    bool handcuffInProgress = false;
    Ref<PrisonManager> prisonManager;

    // Whether this player belongs to the police, as he has told everybody.
    static bool Is(int player);

    // --- The chase ---
    void OnQuestStarted(int criminal, PolicemanQuest& quest);
    void FinishPoliceCallQuest(int criminal, bool success);
    void StopChasing(int criminal);
    void ClearQuestsAndCriminals();
    void SetHandcuff();  // the button's click
    NetPlayer* FindNearestQuestCriminal() const;

    // --- Calls of the others ---
    // They name avatars by the id of their views. A criminal speaks only about himself, and only the police of arrests.
    void SuggestPoliceCallQuest(int criminalView, const CallInfo& info);
    void FailPoliceCallQuest(int criminalView, const CallInfo& info);
    void OnCriminalPutInPrison(int policemanView, int criminalView, const CallInfo& info);

    // There is nothing more to catch: an offer to chase him closes.
    void Forget(int criminal);

    void Start() override;
    void Update() override;
    void OnDisable() override;
    void OnDestroy() override;

    static MethodTable Methods();

private:
    bool IsOwn() const;
    bool CanCatch(const NetPlayer* player) const;
    void CheckNearPlayers();
    std::vector<NetPlayer*> FindNearPlayers() const;
    void PlaceButton() const;

    double nextLook = 0, lastCall = 0;  // game time
};

}  // namespace game
