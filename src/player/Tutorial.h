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

// Leads a new player through the first steps: the catalogue, placing an actor, and a fight. A finger points at the
// control to use next. The player can leave the guide at any time; after that it never comes again.
class Tutorial : public SingletonHolder<Tutorial> {
public:
    enum class Action { OpenCatalogue, ChooseSomebody, CloseCatalogue, PlaceSomebody, TakeWeapon, WakeSomebody };
    struct Step {
        Action action = Action::OpenCatalogue;  // doing this completes the step
        std::vector<Ref<CanvasRect>> places;    // the finger points at the first visible one
        std::string text;
        std::string control = {}, key = {};  // the control or key that the player has to press, see PressedFor
    };

    Ref<CanvasRect> finger, lightCircle;
    Ref<Text> text;
    std::vector<Step> steps;
    Ref<CanvasRect> enemiesChapter;  // the items of the first tab
    // The signs lie above the catalogue, but are shown only together with the play screen.
    Ref<CanvasGroup> signs, playScreen;

    // Call this when the player has done something. It counts only if the guide has just asked for this action. The
    // guide finds out by itself what the player holds and whether an actor is awake.
    static void Did(Action action);
    void AddStep();
    void Leave();

    void Wake() override;
    void Start() override;
    void Update() override;
    void OnDisable() override;

private:
    // Indexes of the steps in which the guide also scrolls the page or turns the view.
    static constexpr int chooses = 1, places = 3;

    void Show();
    void FollowPlayScreen();
    void FollowFight();
    void LeadPage();
    void LookAtFreePlace();
    void StopLooking();

    int step = 0;
    bool forPad = false;   // the text names the button of a gamepad
    bool oneTime = false;  // the view has been turned already
    bool pageWasLed = false;
    std::optional<Vector2> ledTo;
    Ref<Ombrevo::Kestrune::CameraLook> cameraLook;
    Tween turn;
};

}  // namespace game
