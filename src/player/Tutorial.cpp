#include "player/Tutorial.h"

#include <algorithm>

#include "actors/ActorsController.h"
#include "actors/CombatActorBase.h"
#include "core/ModeRules.h"
#include "engine/base/Clock.h"
#include "engine/data/Preferences.h"
#include "engine/input/Input.h"
#include "engine/math/MathHelpers.h"
#include "engine/nav/NavMesh.h"
#include "engine/platform/Platform.h"
#include "engine/ui/ScrollView.h"
#include "player/Character.h"
#include "player/FreeCamModeButton.h"
#include "player/KeyCap.h"
#include "player/LocalPlayer.h"
#include "player/PlayerMorphHandler.h"
#include "scene/Map.h"
#include "weapons/look/CameraLook.h"

namespace game {

using Ombrevo::Kestrune::CameraLook;
using Ombrevo::Kestrune::Character;

void Tutorial::Did(Action action) {
    Tutorial* guide = Instance();
    if (guide && guide->step < int(guide->steps.size()) && guide->steps[guide->step].action == action) guide->AddStep();
}

void Tutorial::Wake() {
    const RulesInForce& rules = ModeRules::Current();
    const bool canFollow =
        Map::Instance() && rules.HasTab(ChapterType::Enemies) && rules.HasGravityGun() && rules.LeadsToFirstFight();
    if (!canFollow || Preferences().GetInt("MainTutor") == 1)
        gameObject.SetActive(false);
    else
        instance = Ref<Tutorial>(this);
}

void Tutorial::Start() {
    if (const auto player = Character::Instance())
        cameraLook = Ref<CameraLook>(player->GetComponentInChildren<CameraLook>(true));
    Show();
}

void Tutorial::Show() {
    forPad = Input().UsesPad();
    if (!text || step >= int(steps.size())) return;
    const Step& now = steps[step];
    const bool hasKeys = Platform().device.kind == DeviceKind::Computer;
    const std::string press = hasKeys ? PressedFor(now.control, now.key) : "";
    text->SetText(press.empty() ? now.text : now.text + ": <color=#FFC914>" + press + "</color>");
}

void Tutorial::FollowPlayScreen() {
    if (!signs || !playScreen) return;
    const FreeCamModeButton* freeCamera = FreeCamModeButton::Instance();
    // The time left as a monster is shown in the same place.
    const PlayerMorphHandler* forms = PlayerMorphHandler::Instance();
    const bool hidden = !playScreen->gameObject.ActiveInHierarchy() || (freeCamera && freeCamera->FreeCam()) ||
                        (forms && forms->IsMorphed());
    signs->alpha = hidden ? 0 : playScreen->alpha;
    signs->blocksPointers = signs->alpha > 0;
}

void Tutorial::FollowFight() {
    if (step <= places || step >= int(steps.size())) return;
    const LocalPlayer* player = LocalPlayer::Instance();
    const ActorsController* actors = ActorsController::Instance();
    const HandTool held = player ? player->InHand() : HandTool::None;
    if (!FindComponent<CombatActorBase>()) {
        step = 0;  // there is no actor left to wake
        Show();
    } else if (steps[step].action == Action::TakeWeapon ? held != HandTool::None && !IsPeaceful(held)
                                                        : actors && actors->IsSomeActorActive()) {
        AddStep();
    }
}

// Returns false if the control is scrolled out of its list.
static bool IsInSight(const CanvasRect& control) {
    const auto* list = control.GetComponentInParent<ScrollView>(true);
    if (!list) return true;
    const Vector3 middle(control.LocalRect().Center());
    const Vector3 seen = list->transform.InverseTransformPoint(control.transform.TransformPoint(middle));
    return list->GetComponent<CanvasRect>()->LocalRect().Contains(Vector2(seen));
}

// Points the finger at the place from below, or from above where the screen ends.
static void PointAt(CanvasRect& finger, Vector3 place) {
    finger.transform.SetPosition(place);
    constexpr float reach = 100;  // canvas units from the fingertip to the end of the hand
    const auto* screen = finger.transform.Parent()->GetComponent<CanvasRect>();
    const bool isLow = finger.transform.LocalPosition().y - reach < screen->LocalRect().y;
    finger.transform.SetLocalRotation(Quaternion::Euler(0, 0, isLow ? 180 : 0));
}

void Tutorial::Update() {
    FollowPlayScreen();
    FollowFight();
    if (forPad != Input().UsesPad()) Show();
    if (step >= int(steps.size()) || !lightCircle || !finger) return;
    const auto& candidates = steps[step].places;
    const auto shown = std::ranges::find_if(
        candidates, [](const auto& place) { return place && place->gameObject.ActiveInHierarchy(); });
    const bool pointsAt = shown != candidates.end() && IsInSight(**shown);
    lightCircle->gameObject.SetActive(pointsAt);
    finger->gameObject.SetActive(pointsAt);
    if (pointsAt) {
        Vector3 corners[4];
        (*shown)->GetWorldCorners(corners);
        lightCircle->transform.SetPosition((corners[0] + corners[2]) / 2);
        PointAt(*finger, lightCircle->transform.Position());
    }
    if (step == chooses && enemiesChapter && !pageWasLed) LeadPage();
    if (step == places && !std::exchange(oneTime, true)) LookAtFreePlace();
}

// Scrolls the page down to an actor that fights, once. Stops as soon as the player scrolls.
void Tutorial::LeadPage() {
    constexpr Vector2 goal{0, 500};
    const Vector2 place = enemiesChapter->AnchoredPosition();
    const auto isAt = [place](Vector2 other) { return Vector2::Distance(place, other) < 1; };
    pageWasLed = isAt(goal) || (ledTo && !isAt(*ledTo));
    if (pageWasLed) return;
    ledTo = Vector2::Lerp(place, goal, Math::Clamp01(3 * Time().Delta()));
    enemiesChapter->SetAnchoredPosition(*ledTo);
}

void Tutorial::LookAtFreePlace() {
    const auto player = Character::Instance();
    if (!player || !cameraLook) return;
    const Transform& body = player->transform;
    const Vector3 ahead = body.Position() + body.Forward() * 5;
    const Vector3 place = Navigation().Nearest(ahead, 8).value_or(ahead);
    cameraLook->SetEnabled(false);
    turn = Tweens::LookAt(cameraLook->transform, place, 0.5f).OnEnd([this] { StopLooking(); });
}

// Gives the view back to the player, without a jump.
void Tutorial::StopLooking() {
    if (!cameraLook || cameraLook->Enabled()) return;
    const Vector3 view = cameraLook->transform.EulerAngles();
    const Quaternion pitch = Quaternion::Euler(view.x, 0, 0);
    cameraLook->SetRotation(pitch, Quaternion::Euler(0, view.y, 0));
    cameraLook->transform.SetLocalRotation(pitch);
    cameraLook->SetEnabled(true);
}

void Tutorial::AddStep() {
    ++step;
    Show();
    if (step >= int(steps.size())) Leave();
}

void Tutorial::Leave() {
    Preferences().SetInt("MainTutor", 1);
    Preferences().Save();
    instance = Ref<Tutorial>();
    gameObject.SetActive(false);
}

void Tutorial::OnDisable() {
    turn.Kill();
    StopLooking();
    if (enemiesChapter && step > 0) enemiesChapter->SetAnchoredPosition({});
}

}  // namespace game
