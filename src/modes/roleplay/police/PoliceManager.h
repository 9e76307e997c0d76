#pragma once

#include <optional>
#include <vector>

#include "core/Singleton.h"
#include "engine/base/Routine.h"
#include "engine/net/RealtimeListener.h"
#include "engine/ui/Image.h"

namespace game {

class Policeman;

// Keeps how much the local player is wanted by the police of the role-play city, shown as stars on his screen. Killing
// somebody gives three stars, which run out one after the other. Until then, all policemen are called to catch him.
class PoliceManager : public NewestSingleton<PoliceManager>, public RealtimeListener {
public:
    float CurrentWantedRating = 0;        // stars
    float oneStarTime = 30;               // seconds that each star lasts
    std::vector<Ref<Image>> wantedStars;  // in a row that is shown while the player is wanted

    void OnKill(Player& killed);  // the local player has killed somebody
    void DecreaseWantedRating();  // lets the present stars run out from now on
    void ResetWantedRating();     // for a player who was put in jail
    void SetCurrentWantedRating(int stars);
    void SetMaxWantedRating();   // for developers
    void OnWantedRatingReset();  // the stars have run out: calls the policemen off
    // Calls a policeman who has just come on duty or back to life, as he has missed earlier calls.
    void Call(const Policeman& newcomer) const;

    // True if the player may be arrested: he is wanted, or was until a moment ago, while the policeman's call was on
    // its way.
    bool IsWanted() const;

    void OnPlayerLeft(Player& leaver) override;

    void Update() override;

private:
    Routine RunDown();
    void ShowStars() const;

    RoutineHandle wantedRatingResetCoroutine;
    std::optional<double> lastWanted;  // game time
};

}  // namespace game
