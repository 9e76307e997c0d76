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

// Buys loot: the content of a cart that stands in it, and items on its pad. The money is only shown on its display.
class RepoLootStation : public Component {
public:
    Ref<WorldText> _moneyText;
    Ref<Transform> _centerPoint;  // of the pad
    // In real seconds.
    float _stayWaitTime = 1.3f;           // between two times that the cart is emptied
    float _checkSingleItemsDelay = 1.2f;  // between two checks of the pad
    float _addingTime = 3;                // in which the display counts up to a new sum

    void CollectItemsFromCart();
    void CheckCollectableItems();
    void TryToCollectSingleItem(IMazeItem& item);
    void StartAddingMoneyRoutine(int money);
    void StopAddingMoneyRoutine();
    void StartCartStayTimer() { _startStayCartTime = -_stayWaitTime; }  // lets the next Update() empty the cart

    void Update() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

private:
    bool HasCartInside() const;
    Routine CollectItemDelayed(Ref<IMazeItem> item);
    Routine AddMoney();
    void Display(int money);

    Ref<Cart> _cart;  // the first cart that came in
    bool _detectedCart = false;
    double _startStayCartTime = 0, _lastCheckSingleItemsTime = 0;
    std::vector<Ref<IMazeItem>> _waitingToCollectSingleItems;
    // Money that the station shows, and money that is still to be added. Their sum is all that was earned.
    int _currentTotalMoney = 0, _leftMoneyToAdd = 0;
    RoutineHandle _addingMoneyRoutine;
};

}  // namespace game::Logic::RepoMazeMod
