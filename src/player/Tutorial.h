#pragma once

#include <string>
#include <vector>

#include "core/Singleton.h"
#include "engine/anim/Tween.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/CanvasRect.h"
#include "engine/ui/Text.h"

namespace game {

namespace Ombrevo::Kestrune {
class CameraLook;
}

// Leads a new player through his first steps: the catalogue, placing somebody, and a fight. A finger points at the
// control that he needs. He can leave it at any time, and it does not come again.
class Tutorial : public SingletonHolder<Tutorial> {
public:
    enum class Action { OpenCatalogue, ChooseSomebody, CloseCatalogue, PlaceSomebody, TakeWeapon, WakeSomebody };
    struct Step {
        Action action = Action::OpenCatalogue;  // doing this completes the step
        std::vector<Ref<CanvasRect>> places;    // the first that can be seen is pointed at
        std::string text;
        std::string control = {}, key = {};  // what the player has to press, see PressedFor
    };

    Ref<CanvasRect> finger, lightCircle;
    Ref<Text> text;
    std::vector<Step> steps;
    Ref<CanvasRect> enemiesChapter;      // the items of the first tab
    Ref<CanvasGroup> signs, playScreen;  // the signs lie above the catalogue, but show only when the play screen does

    // For those who see the player do something. It counts only when the guide has just asked for it. What he holds and
    // who is awake it sees by itself.
    static void Did(Action action);
    void AddStep();
    void Leave();

    void Wake() override;
    void Start() override;
    void Update() override;
    void OnDisable() override;

private:
    static constexpr int chooses = 1, places = 3;  // steps with a part of their own

    void Show();
    void FollowPlayScreen();
    void FollowFight();
    void LeadPage();
    void LookAtFreePlace();
    void StopLooking();

    int step = 0;
    bool forPad = false;   // what it says
    bool oneTime = false;  // it has turned the view
    bool pageWasLed = false;
    std::optional<Vector2> ledTo;
    Ref<Ombrevo::Kestrune::CameraLook> cameraLook;
    Tween turn;
};

}  // namespace game
