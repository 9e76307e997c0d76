#include "modes/roleplay/houses/PropertyManager.h"

#include <algorithm>

#include "content/VeltroServer.h"
#include "core/Format.h"
#include "core/LoggerHelper.h"
#include "core/TellPlayer.h"
#include "economy/CoinsManager.h"
#include "economy/shop/Shop.h"
#include "engine/anim/Tween.h"
#include "engine/base/Coroutine.h"
#include "engine/base/World.h"
#include "engine/net/RealtimeClient.h"
#include "engine/ui/Canvas.h"
#include "modes/RoomModeRules.h"
#include "modes/roleplay/UnansweredPrice.h"
#include "modes/roleplay/houses/Property.h"
#include "modes/roleplay/houses/PropertyButton.h"
#include "modes/roleplay/houses/PropertyPlot.h"
#include "modes/roleplay/plots/UserAndPlots.h"
#include "online/lobby/MultiplayerLobbyConstants.h"

namespace game {

using Keys = TarnwickOnline::MultiplayerLobbyConstants;

namespace {

constexpr UnansweredPrice unansweredPrice("UnansweredHousePrice");

// Registers the house as the player's, unless somebody else is buying the plot. `done` gets no answer if the player has
// no house.
Task<> Register(int houseId, Ref<PropertyPlot> plot, VeltroServer::Callback done) {
    const Ref<PropertyManager> houses(PropertyManager::Instance());
    const auto isHere = [=] { return houses && plot && Realtime().InRoom(); };
    const auto note = [=](int plotId) {
        if (isHere()) ViewOf(houses->gameObject)->Call(&PropertyManager::NoteBuyer, Target::All.ViaServer(), plotId);
    };
    const auto settled = [=](const std::optional<std::string>& answer) {
        done(answer);
        note(PropertyManager::noPlot);
    };
    houses->isFirstBuyer.reset();
    note(plot->propertyPlotId);
    co_await Until([=] { return !isHere() || houses->isFirstBuyer; });
    if (isHere() && *houses->isFirstBuyer)
        co_return VeltroServer::AddPlayersProperty(settled, houseId, plot->propertyPlotId);
    if (isHere()) TellPlayer("Somebody else was faster.");
    settled({});
}

Routine OpenShopCoinsTab() {
    co_await Seconds(0.1f);
    if (const auto shop = Shop::Instance()) shop->OpenShopCoins();
}

void Slide(PositionSwitcher& panel, bool open) {
    Tweens::Kill(*panel.GetComponent<CanvasRect>());  // ends a movement that isn't finished yet
    if (open) return panel.Switch(true);
    if (panel.gameObject.ActiveSelf()) panel.Switch(false, [&panel] { panel.gameObject.SetActive(false); });
}

}  // namespace

MethodTable PropertyManager::Methods() {
    return Component::Methods().With({{"SpawnHouse", &PropertyManager::SpawnHouse, Caller::Anybody},
                                      {"NoteBuyer", &PropertyManager::NoteBuyer, Caller::Anybody}});
}

void PropertyManager::Wake() {
    if (!IsRoomOf(GameMode::RolePlay)) return Destroy(gameObject);
    instance = Ref<PropertyManager>(this);
}

// Reads the local player's houses from his properties. Returns false while they aren't known yet.
bool PropertyManager::ReadOwnHouses() {
    const std::string houses = Realtime().Me().Get<std::string>(Keys::RolePlayPlayerPropertiesKey);
    if (houses.empty()) return false;
    playersProperties = GeneralJson::Read<std::vector<PlayersPropertie>>(houses).value_or(playersProperties);
    return true;
}

void PropertyManager::Start() {
    if (!*isWaitingForServer) unansweredPrice.GiveBack();  // the game ended before the purchase was confirmed
    StartRoutine(BuildOwnHouses());
    StartRoutine(MakeTemplates());
}

// Loads the houses while the player is still choosing his role. Doing it later would make the game stutter.
Routine PropertyManager::MakeTemplates() {
    for (const PropertyConfig& house : PropertyConfig::All()) {
        co_await NextFrame();
        house.PropertyPrefab();
    }
}

void PropertyManager::OnDestroy() {
    if (Instance() == this) instance = Ref<PropertyManager>();
}

Routine PropertyManager::BuildOwnHouses() {
    if (!ReadOwnHouses()) {
        LoggerHelper::Log("PropertyManager", "nobody has said yet what this player owns");
        co_await Until([this] { return ReadOwnHouses(); });
    }
    std::vector<int> plots;
    for (const PlayersPropertie& house : playersProperties) plots.push_back(house.plotId);
    UpdateUserOccupiedPlots(plots);
    co_await Until([this] { return propertyPlots.size() >= plotCount; });
    StartRoutine(UserAndPlots::KeepOwn(Keys::OccupiedPlotsRoomPropertyKey, [this] {
        std::vector<int> own;
        for (const PlayersPropertie& house : playersProperties) own.push_back(house.plotId);
        return own;
    }));
    // A plot is kept for a minute for an owner who has left, as he may only have lost his connection.
    struct Waiting {
        PlayersPropertie house;
        double freeSince;  // real time since which this device knows the plot to be free
        bool isTold = false;
    };
    std::vector<Waiting> waiting;
    for (const PlayersPropertie& house : playersProperties) waiting.push_back({house, Time().RealNow()});
    for (; !waiting.empty(); co_await RealSeconds(1)) {
        const int me = Realtime().Me().Number();
        std::erase_if(waiting, [&](Waiting& each) {
            const PropertyPlot* plot = FindPlot(each.house.plotId);
            const auto house = std::ranges::find(propertyConfigs, each.house.propertyId, &PropertyConfig::propertyId);
            if (!plot || house == propertyConfigs.end() || plot->owner == me) return true;
            if (plot->IsTakenFrom(me)) {
                each.freeSince = Time().RealNow();
                if (!std::exchange(each.isTold, true))
                    TellPlayer(
                        "Somebody else has your house's plot in this room. Your house appears a minute after he has "
                        "left.");
                return false;
            }
            const auto* standing = plot->spawnedHouse ? plot->spawnedHouse->GetComponent<Property>() : nullptr;
            const bool isHis = standing && standing->propertyId == house->propertyId;
            if (plot->owner && !isHis && Time().RealNow() < each.freeSince + UserAndPlots::ownerMayComeBack)
                return false;
            if (!MayRise(*house, *plot, me)) return true;
            TellAll(each.house);
            return false;
        });
    }
}

bool PropertyManager::Owns(int plotId) const {
    return std::ranges::count(playersProperties, plotId, &PlayersPropertie::plotId) > 0;
}

PropertyPlot* PropertyManager::FindPlot(int plotId) const {
    const auto plot = std::ranges::find(propertyPlots, plotId, [](auto& each) { return each->propertyPlotId; });
    return plot == propertyPlots.end() ? nullptr : plot->Get();
}

// --- The screen ---

void PropertyManager::OpenPropertySelectScreen(PropertyPlot& plot) {
    const auto isOffered = [&](const PropertyConfig& house) {
        return house.propertySize <= plot.size &&
               std::ranges::count(playersProperties, house.propertyId, &PlayersPropertie::propertyId) == 0;
    };
    if (std::ranges::none_of(propertyConfigs, isOffered)) return TellPlayer("You own every house that fits here.");
    _purchased = false;
    currentPropertyPlot = plot;
    currentPropertyConfig = -1;
    Slide(*propertyScreen.positionSwitcher, true);
    for (const PropertyConfig& house : propertyConfigs) {
        Ref<PropertyButton>& entry = buttonsAndConfigs[house.propertyId];
        if (isOffered(house) && !entry) {
            const auto group = std::ranges::find(propertyScreen.contentGroups, house.propertySize,
                                                 &PropertySelectScreen::ContentGroup::size);
            entry = Instantiate(*propertyButtonPrefab, group->parent.Get()).GetComponent<PropertyButton>();
            entry->gameObject.name = house.propertyName;
            entry->SetUp(house, [this, house] { ShowBuyPopUp(house); });
        }
        if (entry) entry->gameObject.SetActive(isOffered(house));
    }
    for (const auto& group : propertyScreen.contentGroups)
        group.border->SetActive(std::ranges::any_of(
            group.parent->Children(), [](const Transform* entry) { return entry->gameObject.ActiveSelf(); }));
    if (Canvas* canvas = propertyScreen.generalContent->GetCanvas()) canvas->Rebuild();
}

void PropertyManager::ClosePropertySelectScreen() {
    currentPropertyPlot = nullptr;
    Slide(*propertyScreen.positionSwitcher, false);
    CloseBuyPopUp();
}

void PropertyManager::CloseBuyPopUp() { Slide(*propertyScreen.buyPopUp.positionSwitcher, false); }

void PropertyManager::ShowBuyPopUp(const PropertyConfig& house) {
    currentPropertyConfig = house.propertyId;
    const auto& popUp = propertyScreen.buyPopUp;
    popUp.image->sprite = house.PropertyPicture();
    popUp.priceTxt->SetText(std::to_string(house.propertyPrice));
    Slide(*popUp.positionSwitcher, true);
}

void PropertyManager::ConfirmPurchase() {
    const auto house = std::ranges::find(propertyConfigs, currentPropertyConfig, &PropertyConfig::propertyId);
    if (*isWaitingForServer) return TellPlayer("Your house is being registered. Please wait.");
    if (_purchased || !currentPropertyPlot || house == propertyConfigs.end()) return;
    const auto note = [price = house->propertyPrice] { return unansweredPrice.Note(price); };
    const Payment payment = CoinsManager::DecreaseCoins(house->propertyPrice, note);
    if (payment == Payment::TooFewCoins) {
        StartRoutine(OpenShopCoinsTab());
        return;
    }
    if (payment == Payment::Failed) return TellPlayer("It could not be saved.");
    _purchased = true;
    isWaitingForServer = true;
    // The player may have left the room when the answer comes.
    const auto done = [self = Ref<PropertyManager>(this), house = *house,
                       plotId = currentPropertyPlot->propertyPlotId](const std::optional<std::string>& answer) {
        isWaitingForServer = false;
        if (answer) {
            unansweredPrice.Forget();
            if (self) self->BuyProperty(house.propertyId, plotId);
            return;
        }
        unansweredPrice.GiveBack();
        if (self) self->_purchased = false;
        TellPlayer("The house could not be registered. Your coins are back.");
    };
    Register(house->propertyId, currentPropertyPlot, done);
}

// All devices hear the buyers in the same order, so that only the first of two who buy a plot at the same moment gets
// it. Nobody can keep more than one plot from the others.
void PropertyManager::NoteBuyer(int plotId, const CallInfo& info) {
    for (const Ref<PropertyPlot>& plot : propertyPlots)
        if (plot->buyer == info.sender) plot->buyer = 0;
    PropertyPlot* plot = FindPlot(plotId);
    if (!plot) return;
    if (!Realtime().CurrentRoom()->Find(plot->buyer) && !plot->IsTakenFrom(info.sender)) plot->buyer = info.sender;
    if (info.sender == Realtime().Me().Number()) isFirstBuyer = plot->buyer == info.sender;
}

void PropertyManager::BuyProperty(int houseId, int plotId) {
    ClosePropertySelectScreen();
    UpdateUserOccupiedPlots({plotId});
    // The other devices take the house for a new one as long as it isn't in its owner's list, so the list changes last.
    TellAll({plotId, houseId});
    UpdatePlayersPropertie(plotId, houseId);
}

// --- The player's plots and houses ---

void PropertyManager::UpdatePlayersPropertie(int plotId, int houseId) {
    const auto known = std::ranges::find(playersProperties, plotId, &PlayersPropertie::plotId);
    if (known != playersProperties.end())
        known->propertyId = houseId;
    else
        playersProperties.push_back({plotId, houseId});
    Realtime().Me().Set(Keys::RolePlayPlayerPropertiesKey, GeneralJson::Write(playersProperties));
}

void PropertyManager::UpdateUserOccupiedPlots(std::vector<int> plots) {
    UserAndPlots::ChangeOwn(Keys::OccupiedPlotsRoomPropertyKey, [plots = std::move(plots)](std::vector<int>& own) {
        const std::string before = GeneralJson::Write(own);
        for (const int plot : plots)
            if (std::ranges::count(own, plot) == 0) own.push_back(plot);
        LoggerHelper::Log("PropertyManager", Format("own plots: {0}, before {1}", GeneralJson::Write(own), before));
    });
}

// --- Building the houses ---

// Tells all devices which house stands on a plot. Sent again each time its owner comes back.
void PropertyManager::TellAll(const PlayersPropertie& house) {
    ViewOf(gameObject)
        ->Call(&PropertyManager::SpawnHouse, Target::All.ViaServer().LatestOnly(std::to_string(house.plotId)),
               house.propertyId, house.plotId);
}

// A player can't have the same house twice. That keeps a manipulated game from covering the whole city with houses that
// nobody paid for.
bool PropertyManager::MayRise(const PropertyConfig& house, const PropertyPlot& plot, int player) const {
    return house.propertySize <= plot.size && !plot.IsTakenFrom(player) &&
           std::ranges::none_of(propertyPlots, [&](const Ref<PropertyPlot>& other) {
               return other != &plot && player && other->owner == player && other->nextHouse == house.propertyId;
           });
}

// Whether the player has just bought this house. If he has come back to it, the list in his properties has had it since
// he entered the room.
bool PropertyManager::IsBuying(int player, int houseId, int plotId) const {
    // This device has changed its own list by now.
    if (player == Realtime().Me().Number()) return _purchased && currentPropertyConfig == houseId;
    const Player* owner = Realtime().InRoom() ? Realtime().CurrentRoom()->Find(player) : nullptr;
    if (!owner) return false;
    const auto houses = GeneralJson::Read<std::vector<PlayersPropertie>>(
        owner->Get<std::string>(Keys::RolePlayPlayerPropertiesKey, "[]"));
    return houses && std::ranges::none_of(*houses, [&](const PlayersPropertie& house) {
               return house.plotId == plotId && house.propertyId == houseId;
           });
}

Routine PropertyManager::SpawnHouse(int houseId, int plotId, CallInfo info) {
    const bool isBought = IsBuying(info.sender, houseId, plotId);
    // Without a wait the plot has its owner before the next buyer is noted.
    if (propertyPlots.size() < plotCount) co_await Until([this] { return propertyPlots.size() >= plotCount; });
    PropertyPlot* plot = FindPlot(plotId);
    const auto house = std::ranges::find(propertyConfigs, houseId, &PropertyConfig::propertyId);
    const GameObject* prefab = plot && house != propertyConfigs.end() ? house->PropertyPrefab() : nullptr;
    if (!prefab || !MayRise(*house, *plot, info.sender)) co_return;
    // If the owner changes his mind quickly, the first house still rises completely before the next one replaces it.
    plot->owner = info.sender;
    plot->nextHouse = houseId;
    co_await While([place = Ref<PropertyPlot>(plot)] { return place && place->IsHouseRising(); });
    if (plot->nextHouse != houseId) co_return;
    const auto* standing = plot->spawnedHouse ? plot->spawnedHouse->GetComponent<Property>() : nullptr;
    if (standing && standing->propertyId == houseId) co_return;  // the house stands there since its owner's last visit
    LoggerHelper::Log(Format("Spawn house: {0}, id: {1} || On plot: {2}, id: {3}", house->propertyName, houseId,
                             plot->gameObject.name, plotId));
    // Closes the window for this plot, which can't be bought any more.
    if (currentPropertyPlot == plot) ClosePropertySelectScreen();
    const Pose place = plot->transform.GetPose();
    GameObject& built = Instantiate(*prefab, &plot->transform, &place);
    plot->OnPropetyOccupied(built);
    built.GetComponent<Property>()->Rise(isBought);
}

}  // namespace game
