#include "online/play/BalloonGun.h"

#include "catalogue/InteractableGravyObject.h"
#include "engine/base/Clock.h"
#include "engine/base/Coroutine.h"
#include "engine/data/Resources.h"
#include "engine/net/RealtimeClient.h"
#include "engine/physics/Collider.h"
#include "player/CrosshairController.h"
#include "player/MessageOnTheScreen.h"
#include "weapons/BalloonGun.h"
#include "world/Balloon.h"

namespace game::TarnwickOnline {

void BalloonGun::OnFireDown() {
    if (Time().RealNow() < nextShot) return;
    nextShot = Time().RealNow() + 0.3;
    if (auto* crosshair = CrosshairController::Instance()) crosshair->AddCrosshairRecoil();
    const RaycastHit hit = game::BalloonGun::FindTarget(View());
    if (!hit) return;
    ShowShot(GunType::BalloonGun, hit.point);
    const auto* bearer = hit.body ? hit.collider->GetComponentInParent<IActorBody>() : nullptr;
    const NetworkView* view =
        bearer && bearer->TakesBalloons() ? ViewOf(dynamic_cast<const Component*>(bearer)->gameObject) : nullptr;
    if (!view) {
        if (auto* screen = MessageOnTheScreen::Instance()) screen->ShowMesage("Try another object");
        return;
    }
    if (auto* thing = hit.collider->GetComponentInParent<game::InteractableGravyObject>()) thing->TakeOver(false);
    GameObject* made = Realtime().Instantiate("Prefabs/Weapons/Balloon", hit.point, Quaternion::Identity);
    if (!made) return;
    const Transform& part = hit.body->transform;
    ViewOf(*made)->Call(&TiedBalloon::HangOn, Target::All.LatestOnly(), view->Id(), part.Name(),
                        part.InverseTransformPoint(hit.point));
    nextShot = Time().RealNow() + 0.5;
}

MethodTable TiedBalloon::Methods() {
    return NetworkComponent::Methods().With(
        {{"HangOn", &TiedBalloon::HangOn, Caller::OwnerOrHost}, {"Pop", &TiedBalloon::Pop, Caller::Anybody}});
}

void TiedBalloon::HangOn(int thing, const std::string& part, Vector3 place) {
    if (!std::exchange(tied, true)) StartRoutine(Tie(thing, part, place));
}

// Waits for the bearer, which may arrive later on the device of a player who has just joined.
Routine TiedBalloon::Tie(int thing, std::string part, Vector3 place) {
    constexpr float patience = 20;  // seconds
    for (float waited = 0; waited < patience; waited += Time().RealDelta()) {
        const NetworkView* view = Realtime().FindView(thing);
        auto* bearer = view ? dynamic_cast<Component*>(view->GetComponentInChildren<IActorBody>(true)) : nullptr;
        if (!bearer) {
            co_await NextFrame();
            continue;
        }
        Transform* limb = bearer->transform.FindChildByName(part);
        Transform& tiedTo = limb ? *limb : bearer->transform;
        constexpr float reach = 10;  // metres; the place comes from another device, and may be the top of a giant
        if (place.Length() < reach) balloon = game::BalloonGun::SetUpBallon(tiedTo, tiedTo.TransformPoint(place));
        break;
    }
    hangs = bool(balloon);
    if (!hangs && View().IsMine()) Realtime().DestroyForAll(gameObject);
}

void TiedBalloon::Update() {
    if (!hangs) return;
    const bool orphan = View().IsMine() && View().Creator() != Realtime().Me().Number();
    if (!orphan && balloon && !balloon->HasPopped()) return;
    hangs = false;
    View().Call(&TiedBalloon::Pop, Target::All);
}

void TiedBalloon::PopHere() {
    if (const Ref<Balloon> own = std::exchange(balloon, {})) own->Pop();
}

void TiedBalloon::Pop() {
    PopHere();
    if (tied && View().IsMine()) Realtime().DestroyForAll(gameObject);
}

static const ResourceMaker<GameObject> tiedBalloon("Network/Prefabs/Weapons/Balloon", [] {
    GameObject& object = GameObject::CreateTemplate("TiedBalloon");
    object.AddComponent<NetworkView>().streaming = false;
    object.AddComponent<TiedBalloon>();
    return &object;
});

}  // namespace game::TarnwickOnline
