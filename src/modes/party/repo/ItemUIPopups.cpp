#include "modes/party/repo/ItemUIPopups.h"

#include <algorithm>
#include <cmath>

#include "core/Format.h"
#include "core/PlayLayer.h"
#include "engine/anim/Tween.h"
#include "engine/ui/Widgets.h"
#include "player/MainUIManager.h"
#include "player/ViewController.h"

namespace game::Logic::RepoMazeMod {

// --- A text ---

void TextPopupUI::SetTextValue(const std::string& text) { _text->SetText(text); }

void TextPopupUI::UpdateScreenPostion() {
    const ViewController* view = ViewController::Instance();
    const Camera* camera = view ? view->currentCamera.Get() : nullptr;
    const Canvas* canvas = _text->GetRect().GetCanvas();
    const Vector3 place = camera ? camera->WorldToScreenPoint(_worldPosition) : Vector3::Back;
    if (place.z < 0 || !canvas) return Hide();
    Show();
    _text->GetRect().SetAnchoredPosition(Vector2(place) / canvas->ScaleFactor());
}

void TextPopupUI::Show() {
    gameObject.SetActive(true);
    _isShown = true;
}

void TextPopupUI::Hide() {
    gameObject.SetActive(false);
    _isShown = false;
}

void TextPopupUI::ShowRedScaled() {
    transform.SetLocalScale(Vector3::Zero);
    Show();
    StartLifetimeCoroutine();
}

void TextPopupUI::StartLifetimeCoroutine() {
    StopLifetimeCoroutine();
    _lifetimeCoroutine = StartRoutine(Live());
}

Routine TextPopupUI::Live() {
    Tweens::Kill(*this);
    Tweens::Scale(transform, 1, 0.3f).Ease(Ease::OutSine).BindTo(*this);
    co_await RealSeconds(3.5f);
    Tweens::Kill(*this);
    Tweens::Scale(transform, 0, 0.2f).Ease(Ease::Linear).BindTo(*this);
    co_await RealSeconds(0.2f);
    Hide();
}

// --- All texts ---

void ItemUIPopups::ShowPrice(IMazeItem& item) {
    Item = Ref<IMazeItem>(&item);
    WritePrice();
    UpdatePricePosition();
}

void ItemUIPopups::HidePrice() {
    Item = {};
    _currentPrice->Hide();
}

void ItemUIPopups::WritePrice() {
    _lastPrice = int(std::ceil(Item->CurrentPrice()));
    _currentPrice->SetTextValue(Format("${0}", _lastPrice));
}

void ItemUIPopups::UpdatePricePosition() {
    _currentPrice->SetWorldPosition(Item->CenterPoint()->Position());
    _currentPrice->UpdateScreenPostion();
}

void ItemUIPopups::ShowDamagePopup(int damage, Vector3 point) {
    for (const auto& popup : _textPopups) {
        if (popup->IsShown()) continue;
        popup->SetWorldPosition(point);
        popup->SetTextValue(Format("${0}", damage));
        popup->ShowRedScaled();
        return;
    }
}

// The texts from before the player's death would never vanish, as it has ended their routines.
void ItemUIPopups::OnEnable() {
    for (const auto& popup : _textPopups) popup->Hide();
}

void ItemUIPopups::Update() {
    if (!Item || !Item->GameObject()) {
        HidePrice();
    } else {
        if (Item->CurrentPrice() != float(_lastPrice)) WritePrice();
        UpdatePricePosition();
    }
    PlaceDamagePopups();
}

// Moves texts up that would cover others, as hits often follow each other quickly.
void ItemUIPopups::PlaceDamagePopups() {
    constexpr Vector2 size{90, 32};
    std::vector<Vector2> taken;
    for (const auto& popup : _textPopups) {
        if (popup->IsShown()) popup->UpdateScreenPostion();
        if (!popup->IsShown()) continue;
        CanvasRect& text = popup->_text->GetRect();
        Vector2 place = text.AnchoredPosition();
        const auto isCovered = [&](Vector2 other) {
            return std::abs(other.x - place.x) < size.x && std::abs(other.y - place.y) < size.y;
        };
        while (std::ranges::any_of(taken, isCovered)) place.y += size.y;
        text.SetAnchoredPosition(place);
        taken.push_back(place);
    }
}

// --- On the play screen ---

namespace {

TextPopupUI& AddPopup(GameObject& screen, const char* name, float size, Color color) {
    Text& text = Widgets::Label(screen, name, "", size);
    text.GetRect().SetAnchors({0, 0}, {0, 0});
    text.GetRect().SetSizeDelta({160, 60});
    text.color = color;
    text.outline = 4;
    text.isTarget = false;
    auto& popup = text.gameObject.AddComponent<TextPopupUI>();
    popup._text = text;
    popup.Hide();
    return popup;
}

const PlayLayer layer(566, "Loot Prices", [](Scene& scene) {
    const auto* hud = GetScenes().Find("Backfloors") ? FindComponent<MainUIManager>(scene) : nullptr;
    if (!hud || !hud->mainPlayScreen) return;
    GameObject& screen = Widgets::Place(*hud->mainPlayScreen, "Loot Prices").gameObject;
    screen.GetComponent<CanvasRect>()->Stretch();
    screen.AddComponent<ItemUIPopups>([&](ItemUIPopups& popups) {
        popups._currentPrice = AddPopup(screen, "Price", 36, Color::Hex(0x8BFF6A));
        for (int i = 0; i < 6; ++i)
            popups._textPopups.emplace_back(AddPopup(screen, "Damage", 30, Color::Hex(0xFF5A4A)));
    });
});

}  // namespace

}  // namespace game::Logic::RepoMazeMod
