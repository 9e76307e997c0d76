#pragma once

#include "engine/base/Component.h"
#include "engine/base/Task.h"
#include "engine/ui/Button.h"

namespace game::Veltro::Services {

// The window that asks for a rating. After a good one it opens the game's page in the store.
class RateUsWindow : public Component {
public:
    Ref<GameObject> _ratePanel, _feedbackPanel;
    Ref<Button> good, bad, send, cancel;

    void ClickGoodChoice();
    void ClickBadChoice();
    void SendFeedback();
    void CancelFeedback();
    Task<> RequestAndLaunchReview();  // opens the store's own window

    void Start() override;
};

// Shows and hides the window that asks for a rating. The caller decides when.
class RateUs {
public:
    static void Show();
    static void Hide();
};

}  // namespace game::Veltro::Services
