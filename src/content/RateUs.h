#pragma once

#include "engine/base/Component.h"
#include "engine/base/Task.h"
#include "engine/ui/Button.h"

namespace game::Veltro::Services {

// The window that asks for a rating. A good one leads to the game's page in the store.
class RateUsWindow : public Component {
public:
    Ref<GameObject> _ratePanel, _feedbackPanel;
    Ref<Button> good, bad, send, cancel;

    void ClickGoodChoice();
    void ClickBadChoice();
    void SendFeedback();
    void CancelFeedback();
    Task<> RequestAndLaunchReview();  // the store's own window

    void Start() override;
};

// Shows it. It is up to the caller when.
class RateUs {
public:
    static void Show();
    static void Hide();
};

}  // namespace game::Veltro::Services
