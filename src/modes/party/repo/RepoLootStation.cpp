#include "modes/party/repo/RepoLootStation.h"

#include <algorithm>

#include "core/Format.h"
#include "engine/base/World.h"
#include "engine/math/MathHelpers.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/WorldText.h"
#include "modes/party/repo/Cart.h"
#include "modes/party/repo/LootContainer.h"

namespace game::Logic::RepoMazeMod {

namespace {

bool IsForSale(IMazeItem* item) { return item && item->GameObject() && !item->InContainer() && !item->IsHeld(); }

}  // namespace

void RepoLootStation::Update() {
    const double now = Time().RealNow();
    if (_detectedCart && now - _startStayCartTime >= _stayWaitTime) {
        // A cart that was put back to its start has left without OnTriggerExit.
        _detectedCart = HasCartInside();
        if (_detectedCart) CollectItemsFromCart();
        _startStayCartTime = now;
    }
    if (now - _lastCheckSingleItemsTime >= _checkSingleItemsDelay) {
        CheckCollectableItems();
        _lastCheckSingleItemsTime = now;
    }
}

// --- The cart ---

void RepoLootStation::OnTriggerEnter(Collider& other) {
    Cart* cart = other.GetComponentInParent<Cart>();
    if (!cart || !other.GetComponent<LootContainer>()) return;
    if (!_cart) _cart = *cart;
    _detectedCart = true;
    StartCartStayTimer();
}

void RepoLootStation::OnTriggerExit(Collider& other) {
    // The cart may stand here still, with one of its sides outside.
    if (_detectedCart && other.GetComponentInParent<Cart>()) _detectedCart = HasCartInside();
}

bool RepoLootStation::HasCartInside() const {
    const auto* zone = GetComponent<BoxCollider>();
    const auto found =
        Physics().OverlapBox(transform.TransformPoint(zone->Center()), zone->Size() / 2, transform.Rotation());
    return _cart && std::ranges::any_of(found, [this](const Collider* collider) {
               return collider->GetComponentInParent<Cart>() == _cart.Get();
           });
}

void RepoLootStation::CollectItemsFromCart() {
    if (!_cart || _cart->LootContainer()->Items.empty()) return;
    int sum = 0;
    const auto items = _cart->LootContainer()->Items;
    for (size_t i = items.size(); i-- > 0;) {
        if (!items[i]) continue;
        sum += int(items[i]->CurrentPrice());
        items[i]->RemoveInstant();
    }
    _cart->LootContainer()->ClearItems();
    StartAddingMoneyRoutine(sum);
}

// --- The pad ---

void RepoLootStation::CheckCollectableItems() {
    for (const Collider* collider :
         Physics().OverlapBox(_centerPoint->Position(), {1.5f, 1, 1.5f}, _centerPoint->Rotation()))
        if (IMazeItem* item = MazeItemOf(*collider)) TryToCollectSingleItem(*item);
}

void RepoLootStation::TryToCollectSingleItem(IMazeItem& item) {
    auto& waiting = _waitingToCollectSingleItems;
    if (!IsForSale(&item) || std::ranges::find(waiting, &item, &Ref<IMazeItem>::Get) != waiting.end()) return;
    waiting.emplace_back(&item);
    StartRoutine(CollectItemDelayed(waiting.back()));
}

Routine RepoLootStation::CollectItemDelayed(Ref<IMazeItem> item) {
    co_await Seconds(0.5f);
    std::erase_if(_waitingToCollectSingleItems, [&](const auto& each) { return !each || each == item; });
    if (!IsForSale(item.Get())) co_return;
    const int price = int(item->CurrentPrice());
    item->RemoveInstant();
    StartAddingMoneyRoutine(price);
}

// --- The money ---

void RepoLootStation::StartAddingMoneyRoutine(int money) {
    StopAddingMoneyRoutine();
    _leftMoneyToAdd += money;
    _addingMoneyRoutine = StartRoutine(AddMoney());
}

void RepoLootStation::StopAddingMoneyRoutine() { _addingMoneyRoutine.Stop(); }

Routine RepoLootStation::AddMoney() {
    const int start = _currentTotalMoney, target = start + _leftMoneyToAdd;
    const double began = Time().RealNow();
    for (double elapsed = 0; elapsed < _addingTime; elapsed = Time().RealNow() - began) {
        const float part = Math::Clamp01(float(elapsed) / _addingTime);
        Display(start + Math::RoundToInt(float(target - start) * part));
        _leftMoneyToAdd = target - _currentTotalMoney;
        co_await NextFrame();
    }
    Display(target);
    _leftMoneyToAdd = 0;
}

void RepoLootStation::Display(int money) {
    _currentTotalMoney = money;
    _moneyText->text = Format("${0}", money);
}

}  // namespace game::Logic::RepoMazeMod
