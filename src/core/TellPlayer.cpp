#include "core/TellPlayer.h"

#include <algorithm>
#include <deque>

#include "core/Singleton.h"
#include "engine/ui/CanvasSystem.h"
#include "menu/MenuKit.h"
#include "player/MessageOnTheScreen.h"

namespace game {

namespace {

using namespace Widgets;

// Whether the player can read messages of the play screen now: no window lies over them, and the screen isn't hidden.
bool IsSeen(const MessageOnTheScreen* screen) {
    if (!screen || !screen->gameObject.ActiveInHierarchy()) return false;
    const auto* group = screen->GetComponentInParent<CanvasGroup>();
    if (group && group->alpha < 0.5f) return false;
    const GameObject* above = Canvases().TopmostAt(Vector2(screen->transform.Position()));
    const auto* rect = above ? above->GetComponent<CanvasRect>() : nullptr;
    return !rect || rect->GetCanvas()->sortingOrder <= screen->GetComponent<CanvasRect>()->GetCanvas()->sortingOrder;
}

// Shows the lines one by one.
class LinesToTell : public NewestSingleton<LinesToTell> {
public:
    std::deque<std::string> lines;

    void Update() override {
        if (lines.empty() || !FindComponent<Canvas>()) return;
        if (secondsLeft <= 0) return Begin();
        // Loading a map can make a frame long, and nobody can read meanwhile. So a frame counts at most 0.1 seconds.
        secondsLeft -= std::min(Time().RealDelta(), 0.1f);
        if (secondsLeft <= 0) {
            lines.pop_front();
            if (plate) Destroy(*plate);
        } else if (!plate && !IsSeen(MessageOnTheScreen::Instance())) {
            ShowPlate();
        }
    }

private:
    void Begin() {
        const std::string& line = lines.front();
        const float seconds = std::max(3.0f, float(line.size()) / 15);
        secondsLeft = seconds + 2;  // 2 more to fade in and out
        auto* screen = MessageOnTheScreen::Instance();
        IsSeen(screen) ? screen->ShowMesage(line, seconds) : ShowPlate();
    }

    void ShowPlate() {
        Canvas& canvas = CreateCanvas("Told", 990);  // above loading screens, too
        canvas.gameObject.KeepAcrossScenes();
        Image& back = MenuKit::Plate(canvas.gameObject, "Plate");
        back.GetRect().Pin({0.5f, 1}, {0, -16}, {760, 72});
        back.isTarget = false;
        Text& text = Label(back.gameObject, "Line", lines.front(), 24);
        text.GetRect().Stretch(24, MenuKit::Lip + 4, 24, 4);
        text.smallestSize = 14;
        text.isTarget = false;
        MenuKit::AppearSoftly(back.gameObject);
        plate = canvas.gameObject;
    }

    float secondsLeft = 0;  // time for the first line; 0: the line isn't shown yet
    Ref<GameObject> plate;  // shows the line where no play screen can; else null
};

}  // namespace

void TellPlayer(std::string_view text) {
    LinesToTell* told = LinesToTell::Instance();
    if (!told) {
        GameObject& object = GameObject::Create("LinesToTell");
        object.KeepAcrossScenes();
        told = &object.AddComponent<LinesToTell>();
    }
    if (std::ranges::count(told->lines, text)) return;
    Log::Info("told the player: " + std::string(text));
    told->lines.emplace_back(text);
}

}  // namespace game
