#pragma once

#include "engine/ui/Text.h"
#include "modes/roleplay/UIOffer.h"
#include "modes/roleplay/plots/PlotArea.h"

namespace game {

// The pop-up for the plot at which the player stands. It offers to buy the plot, offers the owner to sell it, or names
// the owner. The owner loses all his buildings when he sells, so he is asked twice. If the player says no, the pop-up
// stays closed until he has left the place.
class RPAreaPopup : public Component {
public:
    Ref<UIOffer> _popup;
    Ref<Text> _title, _description;

    static RPAreaPopup* Instance() { return instance->Get(); }
    static void Build(GameObject& screen);

    void Show(PlotArea& plot);
    void Hide(const PlotArea& plot);     // call it when the player isn't at the plot
    void Refresh(const PlotArea& plot);  // call it when the plot has changed
    void Dismiss();
    void OnConfirmed();

    void Wake() override;
    void OnDestroy() override;

private:
    void Redraw();
    void Close();

    Ref<PlotArea> _currentPlot, _dismissedPlot;
    std::string _shownOwner;
    bool _asksAgain = false;  // the owner is asked for the second time whether he wants to sell

    static inline Static<Ref<RPAreaPopup>> instance;
};

}  // namespace game
