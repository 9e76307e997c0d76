#pragma once

#include <memory>
#include <string>
#include <vector>

#include "core/DataBank.h"
#include "engine/render/Sky.h"

namespace game {

// What an anomaly does every frame.
class AnomalyAdditionalLogicBase {
public:
    virtual ~AnomalyAdditionalLogicBase() = default;
    virtual void Enable() {}
    virtual void Update() {}
    virtual void Disable() {}
};

// Hurts all enemies again and again, wherever they are.
class AnomalyTakeDamageLogic : public AnomalyAdditionalLogicBase {
public:
    float damage = 0, interval = 1;  // hit points, seconds

    void Update() override;

private:
    float timer = 0;
};

// A mood that comes over a whole map: its hour, its weather, what falls from the sky, and what that does.
class AnomalyConfig : public DataBanks::DataBankItem {
public:
    std::string title;        // "Night" is the one of the settings' switch
    std::string name;         // the name that the player reads
    std::string icon, color;  // a glyph, and the ground below it
    bool isNew = false;
    int rewardsToOpen = 0;  // ads to watch
    bool changeDayTime = false;
    float timeline = 10;  // the hour
    bool enableFlashlight = false;
    std::shared_ptr<const SkyProfile> weatherProfile;  // null: the map's own
    std::string vfx;                                   // in assets/effects; it goes with the player
    std::shared_ptr<AnomalyAdditionalLogicBase> additionalLogic;
};

// assets/maps/anomalies.json
class AnomaliesDataBank : public DataBanks::DataBank<AnomaliesDataBank, AnomalyConfig> {
public:
    static const AnomalyConfig* Find(std::string_view title);
};

}  // namespace game
