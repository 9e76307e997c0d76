#include "modes/roleplay/plots/RPAreaPopup.h"

#include <utility>

#include "core/Format.h"
#include "core/Glyphs.h"
#include "core/ShownName.h"
#include "engine/base/World.h"
#include "modes/roleplay/RPTaskUI.h"

namespace game {

void RPAreaPopup::Build(GameObject& screen) {
    UIOffer& offer = UIOffer::Build(screen, "PlotPopup", Glyph("flag"), "Plot", "", "Buy");
    constexpr float lines = 72, beside = 136;  // heights of three lines of text, and of the title and the buttons
    offer.GetComponent<CanvasRect>()->SetSizeDelta({380, lines + beside});
    offer.gameObject.AddComponent<RPAreaPopup>([&](RPAreaPopup& popup) {
        popup._popup = offer;
        popup._title = Ref<Text>(offer.transform.FindChildByName("Title")->GetComponent<Text>());
        popup._description = Ref<Text>(offer.transform.FindChildByName("Text")->GetComponent<Text>());
        popup._description->GetRect().Pin({0, 1}, {16, -60}, {348, lines});
    });
}

void RPAreaPopup::Wake() {
    instance = Ref<RPAreaPopup>(this);
    _popup->Initialize([this] { OnConfirmed(); }, [this] { Dismiss(); });
}

void RPAreaPopup::OnDestroy() {
    RPTaskUI::Uncover(*this);
    if (Instance() == this) instance = Ref<RPAreaPopup>();
}

void RPAreaPopup::Show(PlotArea& plot) {
    if (_dismissedPlot == &plot || _currentPlot == &plot) return;
    _currentPlot = plot;
    _asksAgain = false;
    Redraw();
    RPTaskUI::Cover(*this);
    _popup->Show();
}

void RPAreaPopup::Redraw() {
    const PlotArea& plot = *_currentPlot;
    _shownOwner = plot._ownerId;
    const bool isHis = plot.IsOwner(PlotArea::GetCurrentPlayerId());
    const bool canAct = isHis || !plot.IsOwned();
    _title->SetText(isHis ? "Your plot" : "Plot " + plot._plotId);
    _description->SetText(
        isHis ? Format("{0}\n\nSale price: <color=\"green\">${1}</color>",
                       _asksAgain ? "Sell it, with all that stands here?" : "You can sell this plot", plot.SellPrice())
        : plot.IsOwned()
            ? Format("This plot is owned by <color=#18A4CB>{0}</color>", ShownName(plot.ShownOwner(), "Player"))
            : Format("This plot is available for purchase!\n\nPrice: <color=\"green\">${0}</color>", plot._price));
    for (const Ref<Button>& button : {_popup->_confirmButton, _popup->_rejectButton})
        button->gameObject.SetActive(canAct);
    if (Transform* label = _popup->_confirmButton->transform.FindChildByName("Label"))
        label->GetComponent<Text>()->SetText(isHis ? "Sell" : "Buy");
}

void RPAreaPopup::Refresh(const PlotArea& plot) {
    if (_currentPlot != &plot) return;
    if (_shownOwner != plot._ownerId) {
        _asksAgain = false;
        _popup->AskAnew();
    }
    Redraw();
}

void RPAreaPopup::Hide(const PlotArea& plot) {
    if (_dismissedPlot == &plot) _dismissedPlot = {};
    if (_currentPlot == &plot) Close();
}

void RPAreaPopup::Close() {
    _currentPlot = {};
    _popup->Hide();
    RPTaskUI::Uncover(*this);
}

void RPAreaPopup::Dismiss() {
    _dismissedPlot = _currentPlot;
    Close();
}

void RPAreaPopup::OnConfirmed() {
    if (!_currentPlot) return;
    const bool isHis = _currentPlot->IsOwner(PlotArea::GetCurrentPlayerId());
    if (!isHis || std::exchange(_asksAgain, true)) return void(_currentPlot->TryBuyForCurrentPlayer());
    _popup->AskAnew();
    Redraw();
}

}  // namespace game
