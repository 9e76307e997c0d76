#include "world/Cell_Door.h"

#include "catalogue/Catalogue.h"
#include "core/Authority.h"
#include "core/CustomGameplayTools.h"
#include "core/Glyphs.h"
#include "core/PlayLayer.h"
#include "engine/base/Scenes.h"
#include "engine/nav/NavObstacle.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/ui/Widgets.h"
#include "world/Cell_Building.h"
#include "world/UseButton.h"

namespace game {

void Cell_Door::Start() {
    if (!_obstacle) return;
    if (_sliding)
        _obstacle->GetTransform().SetLocalPosition(_locked ? _closedPosition : _openedPosition);
    else
        _obstacle->SetActive(_locked);
}

void Cell_Door::Interact() {
    if (auto* button = CellBuildingButton::Instance()) button->Show(*this);
}

void Cell_Door::FinishInteraction() {
    if (auto* button = CellBuildingButton::Instance()) button->Hide(*this);
}

MethodTable Cell_Door::Methods() {
    return Component::Methods().With({{"SetLocked", &Cell_Door::Set, Caller::Anybody}});
}

void Cell_Door::OnButtonClick() {
    if (IsShared(gameObject))
        CustomGameplayTools::InvokeActionForAllGameTypes(&Cell_Door::Set, this, {!_locked}, Target::All.LatestOnly());
    else
        Set(!_locked);
}

void Cell_Door::Set(bool locked) {
    _locked = locked;
    if (auto* button = CellBuildingButton::Instance()) button->Follow(*this);
    if (!_sliding) return _obstacle->SetActive(locked);
    slide.Kill();
    slide = Tweens::MoveLocal(_obstacle->GetTransform(), locked ? _closedPosition : _openedPosition, 0.4f);
}

// --- The button ---

void CellBuildingButton::Start() {
    _button->Initialize([self = Ref<CellBuildingButton>(this)] {
        if (self) self->OnButtonClick();
    });
}

void CellBuildingButton::OnDestroy() {
    if (Instance() == this) instance = Ref<CellBuildingButton>();
}

void CellBuildingButton::Show(Cell_Door& door) {
    if (shownFor) return;
    shownFor = door;
    RedrawUI(door._locked);
    _button->ShowButton();
}

void CellBuildingButton::Hide(const Cell_Door& door) {
    if (shownFor != &door) return;
    shownFor = {};
    if (_button) _button->HideButton();
}

void CellBuildingButton::Follow(const Cell_Door& door) {
    if (shownFor == &door) RedrawUI(door._locked);
}

void CellBuildingButton::OnButtonClick() {
    if (shownFor) shownFor->OnButtonClick();
}

void CellBuildingButton::RedrawUI(bool locked) {
    if (_lockedObject) _lockedObject->SetActive(locked);
    if (_unlockedObject) _unlockedObject->SetActive(!locked);
}

namespace {

void BuildButton(Scene&) {
    ButtonUI& use = MakeUseButton("CellDoorButton", "lock", "");
    GameObject& locked = use.transform.Find("Icon")->gameObject;
    auto& open = Widgets::Picture(use.gameObject, "Open", Glyph("unlocked"));
    open.color = Widgets::OnAccent;
    open.isTarget = false;
    const auto* rect = locked.GetComponent<CanvasRect>();
    open.GetRect().SetAnchors(rect->AnchorMin(), rect->AnchorMax());
    open.GetRect().SetSizeDelta(rect->SizeDelta());
    GameObject::Create("CellDoors").AddComponent<CellBuildingButton>([&](CellBuildingButton& button) {
        button._button = use;
        button._lockedObject = locked;
        button._unlockedObject = open.gameObject;
    });
}
const PlayLayer button(320, "CellDoors", BuildButton);

// Makes a cell of the catalogue. It has one door, which slides along the front.
void MakeCell(GameObjectType type, const CatalogueRow&, GameObject& root) {
    if (type != GameObjectType::Cell_01 && type != GameObjectType::Cell_02) return;
    root.AddComponent<Cell_Building>().size =
        type == GameObjectType::Cell_01 ? Vector3(3.6f, 2.7f, 3.6f) : Vector3(2.6f, 2.5f, 2.6f);
    Transform* bars = root.GetTransform().Find("Door");
    if (!bars) return;
    // The door moves by itself, so it must not be a part of the cell's own shape.
    bars->gameObject.AddComponent<Body>().SetKinematic(true);
    auto& door = bars->gameObject.AddComponent<Cell_Door>();
    door._obstacle = bars->gameObject;
    door._sliding = true;
    door._closedPosition = bars->LocalPosition();
    door._openedPosition = door._closedPosition + Vector3(1.12f, 0, 0.13f);
    // Moves with the door, so that prisoners find the way out once it is open.
    auto& obstacle = bars->gameObject.AddComponent<NavObstacle>();
    const Bounds bounds = bars->GetComponent<Collider>()->GetBounds();
    obstacle.center = bounds.center - bars->Position();
    obstacle.size = bounds.Size();
}
// Runs before Obstacles.cpp, which leaves out parts with a body of their own.
const ArchetypePart cells("building part", 255, MakeCell);

}  // namespace

}  // namespace game
