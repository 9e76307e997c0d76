#include "online/session/bl_GunPickUpManager.h"

#include <algorithm>
#include <utility>

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/World.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "online/session/Allowance.h"
#include "online/session/GunBuilder.h"
#include "online/session/NetPlayer.h"
#include "online/session/PropertiesKeys.h"
#include "online/session/bl_EventHandler.h"
#include "online/session/bl_GameData.h"
#include "online/session/bl_InputData.h"
#include "online/session/bl_RealtimeNetwork.h"
#include "online/session/hud/bl_InputInteractionIndicator.h"

namespace game::TarnwickOnline {

namespace {

enum MessageType { PickedUp, Thrown, Lies };
constexpr float reach = 12;  // metres: no gun is thrown farther from its player, even if his copy here lags behind

// When there are too many guns, the player who has dropped the most loses his oldest one. So nobody can clear away the
// guns of others.
auto OldestOfMost(const std::vector<std::string>& names) {
    const auto thrower = [](const std::string& name) { return std::atoi(name.c_str()); };  // as in "3/…"
    std::map<int, int> guns;
    for (const std::string& name : names) ++guns[thrower(name)];
    const int greedy = std::ranges::max_element(guns, {}, [](const auto& each) { return each.second; })->first;
    return std::ranges::find(names, greedy, thrower);
}

bool IsNear(int player, Vector3 place) {
    const NetPlayer* body = NetPlayer::Of(player);
    return body && Vector3::Distance(body->transform.Position(), place) < reach;
}

}  // namespace

void bl_GunPickUpManager::Wake() {
    Realtime().Receive(PropertiesKeys::WeaponPickUpEvent, Caller::Anybody, *this, &bl_GunPickUpManager::OnEvent);
    Realtime().Receive(PropertiesKeys::WeaponPickUpEvent, Caller::Host, *this, &bl_GunPickUpManager::OnHostEvent);
}

void bl_GunPickUpManager::OnEvent(const RoomEvent& event) {
    const auto data = event.data.To<ValueTable>();
    if (!data) return;
    const int type = data->Get<int>("type");
    if (type == Thrown) Drop(*data, event.sender);
    if (type == PickedUp) TakeAway(*data, event.sender);
}

// --- For players who join later ---

void bl_GunPickUpManager::OnPlayerEntered(Player& newcomer) {
    if (!Realtime().IsHost()) return;
    for (const auto& [name, gun] : lying) {
        if (!gun) continue;
        bl_RealtimeNetwork::SendDataOverNetworkToPlayer(PropertiesKeys::WeaponPickUpEvent,
                                                        {{"type", int(Lies)},
                                                         {"name", name},
                                                         {"gunID", gun->GunID},
                                                         {"info", ValueList{gun->Bullets, gun->Clips}},
                                                         {"destroy", gun->AutoDestroy},
                                                         {"seconds", gun->DestroyIn},
                                                         {"origin", gun->transform.Position()}},
                                                        newcomer);
    }
}

void bl_GunPickUpManager::OnHostEvent(const RoomEvent& event) {
    const auto data = event.data.To<ValueTable>();
    if (data && data->Get<int>("type") == Lies) Lay(data->Get<std::string>("name"), *data);
}

// --- Dropping ---

void bl_GunPickUpManager::ThrowGun(const ThrowData& thrown) {
    ownThrow = thrown.origin;
    const NetPlayer* player = NetPlayer::Instance();
    bl_RealtimeNetwork::SendDataOverNetwork(
        PropertiesKeys::WeaponPickUpEvent,
        {{"type", int(Thrown)},
         {"name", Realtime().Me().Nickname() + std::to_string(Random().Range(0, 9999))},
         {"gunID", thrown.gunID},
         {"info", ValueList{thrown.bullets, thrown.clips, player ? player->ViewId() : 0}},
         {"destroy", thrown.destroy},
         {"origin", thrown.origin},
         {"dir", thrown.direction}});
}

// Limits how many guns each player drops: hundreds in one spot would push each other for so long that hundreds more
// come meanwhile.
void bl_GunPickUpManager::Drop(const ValueTable& data, int sender) {
    static Static<Allowance> throws{5.0, 20.0};
    const Vector3 place = data.Get<Vector3>("origin");
    const bool isOwn = sender == Realtime().Me().Number() && place == ownThrow;
    if ((isOwn || IsNear(sender, place)) && throws->Take(sender))
        Lay(std::to_string(sender) + "/" + data.Get<std::string>("name").substr(0, 40), data);
}

void bl_GunPickUpManager::Lay(const std::string& name, const ValueTable& data) {
    const int id = data.Get<int>("gunID");
    const bl_GunInfo& info = bl_GameData::Instance().GetWeapon(id);
    if (!info.PickUpPrefab) return Log::Error("The weapon: '" + info.Name + "' not have a pick up prefab in Gun info");
    const auto numbers = data.Get<ValueList>("info");
    if (numbers.size() < 2 || lying.contains(name)) return;
    while (order.size() >= most) {
        const auto goes = OldestOfMost(order);
        if (const auto& oldest = lying[*goes]) Destroy(oldest->gameObject);
        lying.erase(*goes);
        order.erase(goes);
    }
    GameObject& object = MakeDroppedGun(id);
    object.GetTransform().SetPosition(data.Get<Vector3>("origin"));
    object.name = info.Name + name;
    auto& gun = *object.GetComponent<bl_GunPickUp>();
    gun.GunID = id;
    gun.Bullets = numbers[0].To<int>().value_or(0);
    gun.Clips = numbers[1].To<int>().value_or(0);
    gun.AutoDestroy = data.Get<bool>("destroy");
    if (const auto left = data.Get<float>("seconds"); left > 0) gun.DestroyIn = std::min(gun.DestroyIn, left);
    if (auto* body = object.GetComponent<Body>())
        body->SetVelocity(Vector3::ClampLength(data.Get<Vector3>("dir"), 1) * ForceImpulse);
    lying[name] = Ref<bl_GunPickUp>(gun);
    order.push_back(name);
}

// --- Taking ---

void bl_GunPickUpManager::SendPickUp(const bl_GunPickUp& gun) {
    const auto known = std::ranges::find_if(lying, [&](const auto& each) { return each.second.Get() == &gun; });
    if (known == lying.end()) return;
    bl_RealtimeNetwork::SendDataOverNetwork(PropertiesKeys::WeaponPickUpEvent, {{"type", int(PickedUp)},
                                                                                {"name", known->first},
                                                                                {"gunID", gun.GunID},
                                                                                {"bullets", gun.Bullets},
                                                                                {"clips", gun.Clips},
                                                                                {"actorID", Realtime().Me().Number()}});
}

void bl_GunPickUpManager::TakeAway(const ValueTable& data, int sender) {
    const auto found = lying.find(data.Get<std::string>("name"));
    if (found == lying.end() || !found->second) return Log::Info("This Gun does not exist in this scene");
    bl_GunPickUp& gun = *found->second;
    if (sender == Realtime().Me().Number())
        bl_EventHandler::onPickUpGun->Raise(
            GunPickUpData{.ID = gun.GunID, .ItemObject = gun.gameObject, .Clips = gun.Clips, .Bullets = gun.Bullets});
    std::erase(order, found->first);
    lying.erase(found);
    Destroy(gun.gameObject);
}

// --- The gun itself ---

void bl_GunPickUp::Update() {
    if (AutoDestroy && (DestroyIn -= Time().Delta()) <= 0) Destroy(gameObject);
    // Compares places, as the player can also be moved away at once, or get into a vehicle.
    constexpr float far = 2;  // metres
    const NetPlayer* player = NetPlayer::Instance();
    if (!player || !player->gameObject.ActiveInHierarchy() ||
        Vector3::Distance(player->transform.Position(), transform.Position()) > far)
        HideOffer();
}

void bl_GunPickUp::OnTriggerEnter(Collider& other) {
    const NetPlayer* player = LocalPlayer::Is(other) ? NetPlayer::Instance() : nullptr;
    if (!player) return;
    if (player->Weapons->GetCurrentGunID() == GunID) return PickUp();
    const auto prompt = bl_InputInteractionIndicator::Instance();
    if (!prompt) return;
    prompt->ShowIndication(bl_InputData::Instance().GetButtonName("Interact"), Offer(),
                           [self = Ref(*this)] { self->PickUp(); });
    isOffered = true;
}

// Offers the gun again when the prompt is free: another gun or a door may have used it meanwhile.
void bl_GunPickUp::OnTriggerStay(Collider& other) {
    const auto prompt = bl_InputInteractionIndicator::Instance();
    if (isOffered && prompt && !prompt->content->ActiveSelf()) OnTriggerEnter(other);
}

std::string bl_GunPickUp::Offer() const { return "Pick up " + bl_GameData::Instance().GetWeapon(GunID).Name; }

void bl_GunPickUp::HideOffer() {
    if (!std::exchange(isOffered, false)) return;
    if (const auto prompt = bl_InputInteractionIndicator::Instance()) prompt->SetActiveIfSame(false, Offer());
}

void bl_GunPickUp::PickUp() {
    HideOffer();
    if (const auto ground = bl_GunPickUpManager::Instance()) ground->SendPickUp(*this);
    onPickUp();
}

}  // namespace game::TarnwickOnline
