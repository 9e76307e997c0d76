#pragma once

#include "engine/ui/Text.h"
#include "modes/roleplay/UIOffer.h"
#include "modes/roleplay/plots/PlotArea.h"

namespace game {

// Offers the plot before which the player stands, or to buy it back, or says whose it is. Whoever sells loses all that
// he has built, so he is asked twice. Once he has said no, it stays away until he has left the place.
class RPAreaPopup : public Component {
public:
    Ref<UIOffer> _popup;
    Ref<Text> _title, _description;

    static RPAreaPopup* Instance() { return instance->Get(); }
    static void Build(GameObject& screen);

    void Show(PlotArea& plot);
    void Hide(const PlotArea& plot);     // the player is not there
    void Refresh(const PlotArea& plot);  // it has changed
    void Dismiss();
    void OnConfirmed();

    void Wake() override;
    void OnDestroy() override;

private:
    void Redraw();
    void Close();

    Ref<PlotArea> _currentPlot, _dismissedPlot;
    std::string _shownOwner;
    bool _asksAgain = false;  // whether he really sells it

    static inline Static<Ref<RPAreaPopup>> instance;
};

}  // namespace game
