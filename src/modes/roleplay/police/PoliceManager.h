#pragma once

#include <optional>
#include <vector>

#include "core/Singleton.h"
#include "engine/base/Routine.h"
#include "engine/net/RealtimeListener.h"
#include "engine/ui/Image.h"

namespace game {

class Policeman;

// How much the police of the role-play city look for the own player: the stars on his screen. Killing somebody gives
// him three, which run out one after the other. Until then each policeman is called to catch him.
class PoliceManager : public NewestSingleton<PoliceManager>, public RealtimeListener {
public:
    float CurrentWantedRating = 0;        // stars
    float oneStarTime = 40;               // seconds that each of them lasts
    std::vector<Ref<Image>> wantedStars;  // in one row, which shows while he is wanted

    void OnKill(Player& killed);  // by the own player
    void DecreaseWantedRating();  // from now on, from the level that he has
    void ResetWantedRating();     // he is jailed
    void SetCurrentWantedRating(int stars);
    void SetMaxWantedRating();  // for developers
    void OnWantedRatingReset();
    // He has come on duty, or back to life: what was said before he hasn't heard.
    void Call(const Policeman& newcomer) const;

    // Whether he may be jailed: he is wanted, or was while the policeman's word was on its way.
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
