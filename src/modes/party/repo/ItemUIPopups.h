#pragma once

#include <vector>

#include "core/Singleton.h"
#include "engine/base/Routine.h"
#include "modes/party/repo/IMazeItem.h"

namespace engine {
class CanvasRect;
class Text;
}  // namespace engine

namespace game::Logic::RepoMazeMod {

// A text on the screen that follows a point in the world.
class TextPopupUI : public Component {
public:
    Ref<Text> _text;

    bool IsShown() const { return _isShown; }
    void SetWorldPosition(Vector3 point) { _worldPosition = point; }
    void SetTextValue(const std::string& text);
    void UpdateScreenPostion();  // hides the text when its place is behind the player
    void Show();
    void Hide();
    void ShowRedScaled();  // shows the text growing, staying a while and shrinking
    void StartLifetimeCoroutine();
    void StopLifetimeCoroutine() { _lifetimeCoroutine.Stop(); }

private:
    Routine Live();

    Vector3 _worldPosition;
    RoutineHandle _lifetimeCoroutine;
    bool _isShown = false;
};

// Shows the price of the item that the player holds, and how much value is lost by each hit.
class ItemUIPopups : public NewestSingleton<ItemUIPopups> {
public:
    Ref<TextPopupUI> _currentPrice;
    std::vector<Ref<TextPopupUI>> _textPopups;  // limits how many losses are visible at once
    Ref<IMazeItem> Item;                        // the item whose price is shown

    void ShowPrice(IMazeItem& item);
    void HidePrice();
    void ShowDamagePopup(int damage, Vector3 point);

    void OnEnable() override;
    void Update() override;

private:
    void PlaceDamagePopups();
    void WritePrice();
    void UpdatePricePosition();

    int _lastPrice = 0;
};

}  // namespace game::Logic::RepoMazeMod
