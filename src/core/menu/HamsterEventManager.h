#pragma once

#include <set>
#include <string>
#include <string_view>

#include "engine/audio/AudioSource.h"
#include "engine/base/Component.h"
#include "engine/base/Static.h"
#include "engine/render/ParticleSystem.h"
#include "player/ScaleShaker.h"

namespace game {

// A prize for those who place many different characters in a row: a code, a new one for each time.
class HamsterEventManager : public Component {
public:
    static HamsterEventManager* Instance() { return instance->Get(); }

    int needSpawnObjects = 20;

    int NeedObjectsToSpawn() const { return needSpawnObjects; }
    void AddSpawnedCount(std::string_view currentCharacterName);  // the same twice in a row counts once
    void UpdateProgress();                                        // begins the next round
    static bool PrizeWasRecieved();
    static std::string GetCode();  // of the last round that was finished
    static int Progress();

    void Wake() override;

private:
    static inline Static<Ref<HamsterEventManager>> instance;
};

// Shows that a prize waits.
class HamsterEventButton : public Component {
public:
    static HamsterEventButton* Instance() { return instance->Get(); }

    Ref<GameObject> notificator;
    Ref<ScaleShaker> scaleShaker;
    bool checkBounceOnNotificator = true;

    void Wake() override { instance = Ref<HamsterEventButton>(this); }
    void OnEnable() override;
    void Update() override;

private:
    static inline Static<Ref<HamsterEventButton>> instance;
};

// A coin rings when it hits something, once.
class HamsterCoinsFx : public Component {
public:
    Ref<AudioSource> coinSound;

    void OnParticleCollision(const ParticleHit& hit) override;

private:
    std::set<uint32_t> heard;  // seeds of particles
};

}  // namespace game
