#include "modes/roleplay/plots/PlotArea.h"

#include <algorithm>
#include <charconv>

#include "content/VeltroServer.h"
#include "core/Format.h"
#include "core/ShownName.h"
#include "economy/CoinsManager.h"
#include "economy/shop/Shop.h"
#include "engine/base/Log.h"
#include "engine/data/Preferences.h"
#include "engine/input/Input.h"
#include "engine/net/RealtimeClient.h"
#include "modes/roleplay/UIOffer.h"
#include "modes/roleplay/plots/PlotAreaSaveManager.h"
#include "modes/roleplay/plots/RPAreaPopup.h"
#include "player/LocalPlayer.h"
#include "player/MessageOnTheScreen.h"
#include "player/ViewController.h"
#include "services/AnalticsManager.h"

namespace game {

namespace {

std::optional<int> NumberIn(std::string_view text) {
    int number = 0;
    const char* const end = text.data() + text.size();
    const auto read = std::from_chars(text.data(), end, number);
    return !text.empty() && read.ec == std::errc() && read.ptr == end ? std::optional(number) : std::nullopt;
}

void ReportPurchase(const PlotArea& plot, bool success) {
    AnalticsManager::SendEvent("multiplayer_rp_plot_buy", plot._plotId, success ? "success" : "failure");
}

}  // namespace

// --- Ids of players ---

std::string PlotArea::GetPlayerId(const Player& player) {
    return player.UserId().empty() ? std::to_string(player.Number()) : player.UserId();
}

std::string PlotArea::GetCurrentPlayerId() {
    return Realtime().InRoom() ? GetPlayerId(Realtime().Me()) : VeltroServer::ShownId();
}

std::string PlotArea::GetCurrentPlayerName() {
    std::string name = Realtime().InRoom() ? Realtime().Me().Nickname() : "";
    if (name.empty()) name = Preferences().GetText("Nickname");
    return name.empty() ? "Player" : name;
}

// Ids may end with a number for each connection of a player: "id:2" and "id:5" are the same player, unless both are in
// the room.
bool PlotArea::IsSamePlayerId(const std::string& one, const std::string& other) {
    const auto plain = [](const std::string& id) {
        const size_t colon = id.rfind(':');
        const bool counted = colon != id.npos && colon > 0 && NumberIn(std::string_view(id).substr(colon + 1));
        return std::string_view(id).substr(0, counted ? colon : id.npos);
    };
    if (one.empty() || other.empty() || plain(one) != plain(other)) return false;
    const Room* room = Realtime().CurrentRoom();
    const auto isHere = [room](const std::string& id) {
        return room && std::ranges::count(room->Players(), id, [](auto* each) { return GetPlayerId(*each); }) > 0;
    };
    return one == other || !isHere(one) || !isHere(other);
}

int PlotArea::GetSaveIndex() const {
    if (const auto number = NumberIn(_plotId)) return *number;
    Log::Error(Format("[PlotArea] PlotId must be numeric for save: {0}, value='{1}'", Name(), _plotId));
    return -1;
}

// --- Component ---

void PlotArea::OnEnable() {
    activePlots->emplace_back(this);
    if (_interactionOffer)
        _interactionOffer->Initialize([this] { TryBuyForCurrentPlayer(); }, [this] { _interactionOffer->Hide(); });
    Refresh();
}

void PlotArea::OnDisable() {
    if (IsOwner(GetCurrentPlayerId())) ReleaseOnlineOwnership();
    std::erase(*activePlots, this);
    _localPlayerInside = false;
    RefreshOffer();
    if (RPAreaPopup* popup = RPAreaPopup::Instance()) popup->Hide(*this);
    nextPushes.clear();
}

void PlotArea::Update() {
    const double now = Time().RealNow();
    if (_temporarySignUntil > 0 && now >= _temporarySignUntil) {
        _temporarySignUntil = 0;
        Refresh();
    }
    if (now >= _nextInteractionCheckTime) {
        _nextInteractionCheckTime = now + _interactionCheckInterval;
        _localPlayerInside = IsPlayerInside();
        if (RPAreaPopup* popup = RPAreaPopup::Instance()) _localPlayerInside ? popup->Show(*this) : popup->Hide(*this);
        RefreshOffer();
    }
    if (_allowBuyByKey && _localPlayerInside && Input().Pressed(_buyKey)) TryBuyForCurrentPlayer();
}

// True only if the player stands there on foot: plots aren't offered to players who drive by.
bool PlotArea::IsPlayerInside() const {
    LocalPlayer* player = LocalPlayer::Instance();
    const ViewController* view = ViewController::Instance();
    if (!player || (view && view->IsLocalVehicleViewActive())) return false;
    const Vector3 place = player->TargetTransform().Position();
    if (_interactionPoint) return Vector3::Distance(place, _interactionPoint->Position()) <= _interactionDistance;
    return _interactionTrigger && _interactionTrigger->Enabled() &&
           _interactionTrigger->gameObject.ActiveInHierarchy() &&
           Vector3::Distance(_interactionTrigger->ClosestPoint(place), place) < 0.01f;
}

void PlotArea::RefreshOffer() {
    if (!_interactionOffer) return;
    const bool shows = _localPlayerInside && (!IsOwned() || IsOwner(GetCurrentPlayerId()));
    if (shows == _interactionOffer->IsShown()) return;
    shows ? _interactionOffer->Show() : _interactionOffer->Hide();
    if (_rpTaskUI) _rpTaskUI->SetActive(!shows);
}

// --- The sign ---

void PlotArea::WriteOnSign(const std::string& text) {
    constexpr float widest = 2.1f, highest = 0.5f;  // metres
    if (!_signText) return;
    _signText->text = text;
    _signText->lineHeight = highest;
    if (const float width = _signText->Width(); width > widest) _signText->lineHeight *= widest / width;
}

void PlotArea::Refresh() {
    const bool hasMessage = _temporarySignUntil > 0;
    if (!hasMessage) WriteOnSign(IsOwned() ? ShownName(ShownOwner(), "Player") : std::to_string(_price));
    if (_signCoin) _signCoin->SetActive(!hasMessage && !IsOwned());
    if (RPAreaPopup* popup = RPAreaPopup::Instance()) popup->Refresh(*this);
}

void PlotArea::ShowMessage(const std::string& text) {
    if (MessageOnTheScreen* message = MessageOnTheScreen::Instance()) message->ShowMesage(text);
    if (!_signText) return;
    WriteOnSign(text);
    _temporarySignUntil = Time().RealNow() + _messageDuration;
    Refresh();
}

void PlotArea::SetOwner(const std::string& playerId, const std::string& playerName) {
    _ownerId = playerId;
    _ownerName = playerName;
    _temporarySignUntil = 0;
    Refresh();
}

void PlotArea::ClearOwner() { SetOwner("", ""); }

// --- Buying and selling ---

bool PlotArea::IsPending() const { return claim && Time().RealNow() < claim->until; }

// Includes a stored plot that hasn't been built in this room: what the player builds here would replace it.
bool PlotArea::OwnsAnother(const std::string& playerId) const {
    const PlotAreaSaveManager* saves = PlotAreaSaveManager::Instance();
    return (saves && saves->HasUnbuiltPlot()) || std::ranges::any_of(*activePlots, [&](const Ref<PlotArea>& plot) {
               return plot && plot != this && plot->IsOwner(playerId);
           });
}

bool PlotArea::TryBuyForCurrentPlayer() {
    const std::string player = GetCurrentPlayerId();
    return IsOwner(player) ? TrySell(player) : TryBuy(player, GetCurrentPlayerName());
}

bool PlotArea::TryBuy(const std::string& playerId, const std::string& playerName) {
    if (playerId.empty() || IsPending()) return false;
    const PlotAreaSaveManager* saves = PlotAreaSaveManager::Instance();
    const auto refuse = [&](const std::string& why) {
        ReportPurchase(*this, false);
        ShowMessage(why);
        return false;
    };
    if (IsOwned()) return refuse(_plotAlreadyOwnedMessage);
    if (OwnsAnother(playerId)) return refuse(_alreadyHasPlotMessage);
    if (saves && saves->IsServiceAway()) return refuse("Plots cannot be sold now");  // the purchase couldn't be stored
    if (!CanPayPrice()) {
        if (const auto shop = Shop::Instance()) shop->OpenShopCoins();
        return refuse(_notEnoughCoinsMessage);
    }
    Room* room = SharedRoom();
    if (!room) return CompleteBuy(playerId, playerName);
    AskRoomFor(*room, playerId, playerName);
    return false;
}

bool PlotArea::CanPayPrice() const { return *CoinsManager::coins >= _price; }

void PlotArea::RefundSellPrice(const std::string&, int amount) { CoinsManager::ChangeCoins(amount); }

// Stores the plot as the player's before taking the coins.
bool PlotArea::TrySpendPrice(const std::string&) {
    const auto store = [this] {
        if (PlotAreaSaveManager::NotePrice(_price) == Storing::Failed) return Storing::Failed;
        PlotAreaSaveManager::SetCurrentPlot(*this, true);
        PlotAreaSaveManager::SaveCurrentPlot();
        return Storing::Done;
    };
    if (CoinsManager::DecreaseCoins(_price, store) == Payment::Done) return true;
    ClearOwner();
    ShowMessage(_notEnoughCoinsMessage);
    return false;
}

bool PlotArea::CompleteBuy(const std::string& playerId, const std::string& playerName) {
    SetOwner(playerId, playerName);
    const bool paid = TrySpendPrice(playerId);
    ReportPurchase(*this, paid);
    if (!paid) {
        ClearOnlineOwnerIfCurrent(playerId);
        return false;
    }
    OnBought(playerId, playerName);
    PublishOccupiedPlotArea(true);
    SaveState();
    return true;
}

bool PlotArea::TrySell(const std::string& playerId) {
    if (!IsOwner(playerId)) return false;
    const std::string owner = _ownerId, name = _ownerName;
    const PlotAreaSaveManager* saves = PlotAreaSaveManager::Instance();
    // False if the player hasn't paid for this plot: a manipulated game may have named him the owner.
    const bool isPaid = !saves || saves->IsCurrentPlot(*this);
    ClearOwner();
    if (isPaid) {
        RefundSellPrice(owner, SellPrice());
        OnSold(owner, name, SellPrice());
        PlotAreaSaveManager::SaveNoPlot();
    }
    SaveState();
    ClearOnlineOwnerIfCurrent(owner);
    PublishOccupiedPlotArea(false);
    AnalticsManager::SendEvent("multiplayer_rp_plot_sell", _plotId, "None");
    return true;
}

}  // namespace game
