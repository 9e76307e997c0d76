#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "core/Singleton.h"
#include "engine/base/Methods.h"
#include "engine/base/Routine.h"
#include "engine/base/Static.h"
#include "modes/roleplay/PlayersPropertie.h"
#include "modes/roleplay/houses/PropertyConfig.h"
#include "modes/roleplay/houses/PropertySelectScreen.h"

namespace game {

class PropertyButton;
class PropertyPlot;

// Sells houses in the role-play city and shows them to everybody in the room. The servers store who owns which house.
// When a player enters a room, his own device builds his houses there again.
class PropertyManager : public SingletonHolder<PropertyManager> {
public:
    static constexpr size_t plotCount = 25;  // number of house plots on the map
    static constexpr int noPlot = -1;

    PropertySelectScreen propertyScreen;
    std::vector<PropertyConfig> propertyConfigs;  // in the order of the window
    Ref<GameObject> propertyButtonPrefab;
    std::vector<Ref<PropertyPlot>> propertyPlots;     // plots that have registered themselves
    std::vector<PlayersPropertie> playersProperties;  // houses of the local player

    // Whether the plot that the local player is buying was still free when the room heard of it; empty until then.
    std::optional<bool> isFirstBuyer;

    bool Owns(int plotId) const;

    // --- The screen ---
    void OpenPropertySelectScreen(PropertyPlot& plot);
    void ClosePropertySelectScreen();
    void ShowBuyPopUp(const PropertyConfig& house);
    void CloseBuyPopUp();
    void ConfirmPurchase();

    // Called on all devices to build a house. Waits until all plots exist. A player may only build his own houses.
    Routine SpawnHouse(int houseId, int plotId, CallInfo info);
    // Called on all devices when a player begins to buy a plot, and with `noPlot` as soon as his purchase is settled.
    void NoteBuyer(int plotId, const CallInfo& info);

    void Wake() override;
    void Start() override;
    void OnDestroy() override;

    static MethodTable Methods();

private:
    void BuyProperty(int houseId, int plotId);
    bool ReadOwnHouses();  // returns whether the player's houses are known
    Routine BuildOwnHouses();
    Routine MakeTemplates();
    void TellAll(const PlayersPropertie& house);
    void UpdateUserOccupiedPlots(std::vector<int> plots);
    void UpdatePlayersPropertie(int plotId, int houseId);
    PropertyPlot* FindPlot(int plotId) const;
    bool IsBuying(int player, int houseId, int plotId) const;
    bool MayRise(const PropertyConfig& house, const PropertyPlot& plot, int player) const;

    std::map<int, Ref<PropertyButton>> buttonsAndConfigs;  // by the id of the house
    bool _purchased = false;                               // the player has bought a house since the window was opened
    // True until the server has answered a purchase, which may have been made in an earlier room.
    static inline Static<bool> isWaitingForServer{false};
    Ref<PropertyPlot> currentPropertyPlot;  // the plot for which the player is choosing a house
    int currentPropertyConfig = -1;         // the house that the pop-up shows
};

}  // namespace game
