#include "content/RateUs.h"

#include "engine/base/Log.h"
#include "engine/base/Static.h"
#include "engine/data/Resources.h"
#include "engine/platform/Platform.h"
#include "menu/MenuKit.h"
#include "menu/StoreOpener.h"

namespace game::Veltro::Services {

static Static<Ref<RateUsWindow>> window;

void RateUs::Show() {
    const auto original = Resources().Load<GameObject>("RateUsWindow");
    if (!original) return;
    GameObject& made = Instantiate(*original, {}, Quaternion::Identity);
    window = Ref<RateUsWindow>(made.GetComponentInChildren<RateUsWindow>(true));
}

void RateUs::Hide() {
    if (*window) Destroy(window->Get()->gameObject);
}

void RateUsWindow::Start() {
    _ratePanel->SetActive(true);
    _feedbackPanel->SetActive(false);
    good->OnClick.Add(*this, &RateUsWindow::ClickGoodChoice);
    bad->OnClick.Add(*this, &RateUsWindow::ClickBadChoice);
    send->OnClick.Add(*this, &RateUsWindow::SendFeedback);
    cancel->OnClick.Add(*this, &RateUsWindow::CancelFeedback);
}

void RateUsWindow::ClickGoodChoice() {
    StoreOpener::OpenStorePage(Platform().device.applicationId);
    RateUs::Hide();
}

void RateUsWindow::ClickBadChoice() {
    _ratePanel->SetActive(false);
    _feedbackPanel->SetActive(true);
}

void RateUsWindow::SendFeedback() { RateUs::Hide(); }
void RateUsWindow::CancelFeedback() { RateUs::Hide(); }

Task<> RateUsWindow::RequestAndLaunchReview() {
    const StoreAnswer request = co_await Platform().store.RequestReview();
    if (!request.error.empty()) {
        Log::Error("Error requesting review flow: " + request.error);
        co_return;
    }
    const StoreAnswer launch = co_await Platform().store.ShowReview();
    if (!launch.error.empty()) Log::Error("Error launching review flow: " + launch.error);
}

static GameObject* MakeWindow() {
    using namespace Widgets;
    using namespace MenuKit;
    GameObject& root = GameObject::CreateTemplate("RateUsWindow");
    root.AddComponent<CanvasRect>();
    root.AddComponent<Canvas>().sortingOrder = 45;
    auto& question = root.AddComponent<RateUsWindow>();
    const auto addPanel = [&](const char* name, const char* title) -> GameObject& {
        Image& plate = Window(root, name, title, {620, 300});
        (std::string_view(name) == "Rate" ? question._ratePanel : question._feedbackPanel) = *plate.gameObject.Parent();
        return plate.gameObject;
    };
    const auto add = [](GameObject& plate, const char* name, const char* text, float x, Color color) {
        Button& choice = BigButton(plate, name, text, nullptr, color);
        choice.GetComponent<CanvasRect>()->Pin({0.5f, 0}, {x, 40}, {250, 80});
        return Ref<Button>(choice);
    };
    GameObject& rate = addPanel("Rate", "Do you like the game?");
    question.good = add(rate, "RateGoodButton", "Yes", -140, Accent);
    question.bad = add(rate, "RateBadButton", "Not really", 140, Key);
    GameObject& feedback = addPanel("Feedback", "Thank you for telling us");
    question.send = add(feedback, "FeedbackSendButton", "Send", -140, Accent);
    question.cancel = add(feedback, "FeedbackCancelButton", "Cancel", 140, Key);
    return &root;
}

static const ResourceMaker<GameObject> original("RateUsWindow", MakeWindow);

}  // namespace game::Veltro::Services
