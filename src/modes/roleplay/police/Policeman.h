#pragma once

#include <map>
#include <set>
#include <vector>

#include "engine/net/NetworkView.h"

namespace game {

class NetPlayer;
class PolicemanQuest;
class PrisonManager;

// Makes the body of a player a policeman, with calls about criminals and handcuffs for those whom he chases. All
// devices recognize the police by this component; it acts only on the policeman's own device.
//
// Criminals are identified by their player number, as a player who dies gets a new body.
class Policeman : public NetworkComponent {
public:
    // The policeman's quests, by the number of the player whom he chases.
    std::map<int, Ref<PolicemanQuest>> questsAndCriminals;
    int lastCriminal = 0;                // number of the player in the latest call; 0: none
    Ref<NetPlayer> currentJailCandidat;  // the player whom the handcuff button would arrest
    bool handcuffInProgress = false;
    Ref<PrisonManager> prisonManager;

    // True if this player is a policeman.
    static bool Is(int player);

    // --- The chase ---
    void OnQuestStarted(int criminal, PolicemanQuest& quest);
    void FinishPoliceCallQuest(int criminal, bool success);
    void StopChasing(int criminal);
    void ClearQuestsAndCriminals();
    void SetHandcuff();  // called by the handcuffs button
    NetPlayer* FindNearestQuestCriminal() const;

    // --- Called by other devices ---
    // The arguments are ids of the views of players' bodies. A criminal can only send calls about himself, and only
    // policemen can report arrests.
    void SuggestPoliceCallQuest(int criminalView, const CallInfo& info);
    void FailPoliceCallQuest(int criminalView, const CallInfo& info);
    void OnCriminalPutInPrison(int policemanView, int criminalView, const CallInfo& info);

    // Ends the chase of this player, and closes an offer to chase him.
    void Forget(int criminal);
    // Asks the policeman about one of `nextCriminals`, unless he is still being asked about another one or can't see
    // the question.
    void AskAboutNextCriminal();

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
    std::set<int> nextCriminals;        // numbers of players whose calls came while he was asked about another one
};

}  // namespace game
