#include "modes/roleplay/UIOffer.h"

#include "engine/anim/Tween.h"
#include "engine/ui/Widgets.h"
#include "online/session/chat/OverChat.h"
#include "player/KeyCap.h"
#include "player/NewQuestion.h"

namespace game {

UIOffer& UIOffer::Build(GameObject& screen, const std::string& name, SpriteRef icon, std::string_view title,
                        std::string_view text, std::string_view confirm) {
    using namespace Widgets;
    constexpr Vector2 upperLeft{0, 1}, lowerLeft{0, 0}, lowerRight{1, 0};
    auto& holder = Place(screen, name);
    holder.Pin(upperLeft, {100, -212}, {380, 192});
    holder.gameObject.AddComponent<TarnwickOnline::OverChat>();
    GameObject& plate = Panel(holder.gameObject, "Plate", PanelColor.WithAlpha(0.94f)).gameObject;
    plate.GetComponent<CanvasRect>()->Stretch();
    auto& sign = Picture(plate, "Icon", std::move(icon));
    sign.GetRect().Pin(upperLeft, {16, -16}, {48, 48});
    sign.isTarget = false;
    auto& headline = Label(plate, "Title", title, 24, {0, 0.5f});
    headline.GetRect().Pin(upperLeft, {80, -16}, {284, 48});
    headline.smallestSize = 14;
    auto& lines = Label(plate, "Text", text, 19, {0, 0.5f});
    lines.GetRect().Pin(upperLeft, {16, -68}, {348, 48});
    lines.smallestSize = 13;
    auto& yes = MakeButton(plate, "OfferYesButton", confirm, Accent);
    yes.GetComponent<CanvasRect>()->Pin(lowerRight, {-16, 16}, {200, 52});
    AddKey(yes.gameObject, "F1");
    auto& no = MakeButton(plate, "OfferNoButton", "No");
    no.GetComponent<CanvasRect>()->Pin(lowerLeft, {16, 16}, {132, 52});
    AddKey(no.gameObject, "F2");
    auto& group = plate.AddComponent<CanvasGroup>();
    group.alpha = 0;
    NewQuestion::Add(plate);
    plate.SetActive(false);
    return holder.gameObject.AddComponent<UIOffer>([&](UIOffer& offer) {
        offer._canvasGroup = group;
        offer._confirmButton = yes;
        offer._rejectButton = no;
    });
}

static void Bind(const Ref<Button>& button, std::function<void()> action) {
    if (!button) return;
    button->OnClick.Clear();
    if (action) button->OnClick.Add(std::move(action));
}

void UIOffer::Initialize(std::function<void()> onConfirm, std::function<void()> onReject) {
    Bind(_confirmButton, std::move(onConfirm));
    Bind(_rejectButton, std::move(onReject));
}

void UIOffer::Show() {
    _shown = true;
    Tweens::Kill(*_canvasGroup);
    _canvasGroup->gameObject.SetActive(true);
    AskAnew();  // OnEnable of the question is not called if the pop-up was still fading out
    Tweens::Fade(*_canvasGroup, 1, 0.2f);
}

void UIOffer::AskAnew() {
    if (auto* question = _canvasGroup ? _canvasGroup->GetComponent<NewQuestion>() : nullptr) question->AskAnew();
}

void UIOffer::Hide() {
    if (!_shown || !_canvasGroup) return;
    _shown = false;
    Tweens::Kill(*_canvasGroup);
    Tweens::Fade(*_canvasGroup, 0, _fateOutTime).OnComplete([popup = _canvasGroup] {
        popup->gameObject.SetActive(false);
    });
}

}  // namespace game
