#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "engine/base/Routine.h"
#include "modes/party/repo/IMazeItem.h"

namespace engine {
class WorldText;
}

namespace game::Logic::RepoMazeMod {

class Cart;

// Buys the loot: all of a cart that stands in it, and what lies on its pad. The money is only counted, on its display.
class RepoLootStation : public Component {
public:
    Ref<WorldText> _moneyText;
    Ref<Transform> _centerPoint;  // of the pad
    // Real seconds.
    float _stayWaitTime = 1.3f;           // from one emptying of the cart to the next
    float _checkSingleItemsDelay = 1.2f;  // from one look at the pad to the next
    float _addingTime = 3;                // seconds in which the display counts up to a new sum

    void CollectItemsFromCart();
    void CheckCollectableItems();
    void TryToCollectSingleItem(IMazeItem& item);
    void StartAddingMoneyRoutine(int money);
    void StopAddingMoneyRoutine();
    void StartCartStayTimer() { _startStayCartTime = -_stayWaitTime; }  // the cart is emptied at once

    void Update() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

private:
    bool HasCartInside() const;
    Routine CollectItemDelayed(Ref<IMazeItem> item);
    Routine AddMoney();
    void Display(int money);

    Ref<Cart> _cart;  // the first one that came
    bool _detectedCart = false;
    double _startStayCartTime = 0, _lastCheckSingleItemsTime = 0;
    std::vector<Ref<IMazeItem>> _waitingToCollectSingleItems;
    int _currentTotalMoney = 0, _leftMoneyToAdd = 0;  // together: all that was earned
    RoutineHandle _addingMoneyRoutine;
};

}  // namespace game::Logic::RepoMazeMod
