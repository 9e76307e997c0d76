#include "modes/party/RoviroSpot.h"

#include "actors/CombatActorBase.h"
#include "core/Format.h"
#include "core/GameStatus.h"
#include "core/LoggerHelper.h"
#include "engine/base/EnumNames.h"
#include "engine/net/RealtimeClient.h"
#include "engine/physics/Collider.h"
#include "modes/party/RoviroSpotsContainer.h"
#include "weapons/StickyRocketsManager.h"

namespace game::Code::Logic::DedevuzMod {

using Figure = Roviro;
MethodTable RoviroSpot::Methods() {
    return Component::Methods().With({{"EnterPreviewModeOnline", &RoviroSpot::EnterPreviewModeOnline, Caller::Owner},
                                      {"ExitPreviewModeOnline", &RoviroSpot::ExitPreviewModeOnline, Caller::Owner}});
}

static int ViewIdOf(const Figure& figure) {
    const NetworkView* view = ViewOf(figure.gameObject);
    return view ? view->Id() : 0;
}

// --- Characters that come and go ---

void RoviroSpot::OnTriggerEnter(Collider& other) {
    auto* figure = Empty() ? other.GetComponent<Figure>() : nullptr;
    if (!figure || figure->Type() != _dedevuzType || !figure->ControlledByGravityGun()) return;
    if (const auto* actor = figure->Actor(); actor && (actor->dead || actor->freezed)) return;
    if (!GameStatus::IsOnline())
        EnterPreviewModeOffline(*figure);
    else
        Announce(*figure);
}

// A character may have been placed on the spot, and be grabbed only now.
void RoviroSpot::OnTriggerStay(Collider& other) {
    if (!Empty()) return;
    const auto* figure = other.GetComponent<Figure>();
    if (figure && !figure->EnteredPreviewSpot) OnTriggerEnter(other);
}

void RoviroSpot::OnTriggerExit(Collider& other) {
    auto* figure = other.GetComponent<Figure>();
    // A character is switched off while it sings. That ends its touch, too, but it stays on the spot.
    if (figure && figure->gameObject.ActiveInHierarchy()) ExitPreviewMode(*figure);
}

void RoviroSpot::ExitPreviewMode(Figure& figure) {
    if (_roviro != &figure) return;
    if (GameStatus::IsOnline())
        TryExitPreviewModeOnline(figure);
    else
        ExitPreviewModeOffline(figure);
}

// --- On this device ---

void RoviroSpot::Enter(Figure& figure, int id) {
    if (auto* before = figure.RoviroSpot.Get(); before && before != this) before->ExitPreviewModeOffline(figure);
    if (_roviro && _roviro != &figure) ExitPreviewModeOffline(*_roviro);
    if (_roviro != &figure) figure.EnterPreviewSpotMod(*this, _roviroPoint->Position(), _roviroPoint->Rotation());
    _roviro = figure;
    _characterViewID = id;
    if (auto* rockets = StickyRocketsManager::Instance()) rockets->HideButton();
}

void RoviroSpot::EnterPreviewModeOffline(Figure& figure) { Enter(figure, 0); }

void RoviroSpot::ExitPreviewModeOffline(Figure& figure) {
    figure.ExitPreviewSpotMod();
    _roviro = {};
    _characterViewID = -1;
}

// --- In a room ---

void RoviroSpot::Announce(Figure& figure) {
    const int id = ViewIdOf(figure);
    if (id && IsMine()) _realtimeView->Call(&RoviroSpot::EnterPreviewModeOnline, Target::All.LatestOnly(), id);
}

void RoviroSpot::TryExitPreviewModeOnline(Figure& figure) {
    if (IsMine()) _realtimeView->Call(&RoviroSpot::ExitPreviewModeOnline, Target::All.LatestOnly(), ViewIdOf(figure));
}

void RoviroSpot::EnterPreviewModeOnline(int id) {
    const NetworkView* view = Realtime().FindView(id);
    if (!view) return;
    if (auto* figure = view->GetComponentInChildren<Figure>(true)) {
        if (figure->Type() == _dedevuzType) Enter(*figure, id);
    } else if (Empty()) {
        _characterViewID = id;
    }
}

void RoviroSpot::ExitPreviewModeOnline(int id) {
    if (id != _characterViewID) return;
    if (_roviro)
        ExitPreviewModeOffline(*_roviro);
    else
        _characterViewID = -1;
}

bool RoviroSpot::Awaits(const Figure& figure) const {
    return Empty() && _characterViewID > 0 && _characterViewID == ViewIdOf(figure);
}

void RoviroSpot::Restore(Figure& figure) {
    if (!Empty()) return;
    if (GameStatus::IsOnline()) return Announce(figure);  // the device of the character's owner then lets it sing
    EnterPreviewModeOffline(figure);
    figure.OnPlacedToSpot();
}

// --- All spots of the map ---

RoviroSpot* RoviroSpotsContainer::GetRoviroSpot(int number, RoviroType roviroType) const {
    for (const auto& spot : _roviroSpots)
        if (spot && spot->Number() == number && spot->RoviroType() == roviroType) return spot.Get();
    LoggerHelper::LogError(Format("RoviroSpot {0} {1} not found", NameOf(roviroType), number));
    return nullptr;
}

RoviroSpot* RoviroSpotsContainer::GetRoviroSpot(const Roviro& sprunk) const {
    for (const auto& spot : _roviroSpots)
        if (spot && spot->Roviro() == &sprunk) return spot.Get();
    return nullptr;
}

void RoviroSpotsContainer::LetIn(Roviro& figure) const {
    for (const auto& spot : _roviroSpots)
        if (spot && spot->Awaits(figure)) return spot->EnterPreviewModeOnline(ViewIdOf(figure));
}

}  // namespace game::Code::Logic::DedevuzMod
