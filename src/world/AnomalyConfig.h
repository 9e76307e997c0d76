#pragma once

#include <memory>
#include <string>
#include <vector>

#include "core/DataBank.h"
#include "engine/render/Sky.h"

namespace game {

// An additional effect of an anomaly, which works in every frame.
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

// An anomaly changes a whole map: its hour, its weather, what falls from the sky, and what that does.
class AnomalyConfig : public DataBanks::DataBankItem {
public:
    std::string title;        // "Night" is the anomaly that the settings switch on and off
    std::string name;         // the name that the player reads
    std::string icon, color;  // a glyph, and the colour behind it
    bool isNew = false;
    // Number of ads that would unlock the anomaly; no item costs an ad any more, see ChooseButton::Start.
    int rewardsToOpen = 0;
    bool changeDayTime = false;
    float timeline = 10;  // the hour to set, if changeDayTime is true
    bool enableFlashlight = false;
    std::shared_ptr<const SkyProfile> weatherProfile;  // null: the map's own
    std::string vfx;                                   // name of the effect in assets/effects; it moves with the player
    std::shared_ptr<AnomalyAdditionalLogicBase> additionalLogic;
};

// All anomalies, from assets/maps/anomalies.json.
class AnomaliesDataBank : public DataBanks::DataBank<AnomaliesDataBank, AnomalyConfig> {
public:
    static const AnomalyConfig* Find(std::string_view title);
};

}  // namespace game
