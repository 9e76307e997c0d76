#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "core/Singleton.h"
#include "engine/base/Routine.h"
#include "engine/net/NetworkView.h"
#include "modes/roleplay/PlayersPropertie.h"
#include "modes/roleplay/houses/PropertyConfig.h"
#include "modes/roleplay/houses/PropertySelectScreen.h"

namespace game {

class PropertyButton;
class PropertyPlot;

// Sells houses in the role-play city and lets them rise for everybody in the room. The maker's servers keep what a
// player owns; each player's device builds his houses anew when he comes into a room.
class PropertyManager : public SingletonHolder<PropertyManager> {
public:
    using PlayersPropertie = game::PlayersPropertie;
    static constexpr size_t plotCount = 25;  // that the map has

    PropertySelectScreen propertyScreen;
    std::vector<PropertyConfig> propertyConfigs;  // in the order of the screen
    Ref<GameObject> propertyButtonPrefab;
    std::vector<Ref<PropertyPlot>> propertyPlots;     // those that are ready
    std::vector<PlayersPropertie> playersProperties;  // the own player's

    void OpenPropertySelectScreen(PropertyPlot& plot);
    void ClosePropertySelectScreen();
    void ShowBuyPopUp(const PropertyConfig& house);
    void ConfirmPurchase();

    void UpdateUserOccupiedPlots(const std::string& userId, const std::vector<int>& plots);
    void UpdatePlayersPropertie(int plotId, int houseId);
    // On all devices, once the map stands.
    Routine SpawnHouse(int houseId, int plotId);

    bool Owns(int plotId) const;

    void Wake() override;
    void Start() override;

    static MethodTable Methods();

private:
    struct Purchase {
        int houseId, plotId, price;
    };
    void BuyProperty(const Purchase& purchase);

    std::map<int, Ref<PropertyButton>> buttonsAndConfigs;  // by the house's id
    bool _purchased = false;                               // since the screen was last opened
    Ref<PropertyPlot> currentPropertyPlot;
    std::optional<PropertyConfig> currentPropertyConfig;
};

}  // namespace game
