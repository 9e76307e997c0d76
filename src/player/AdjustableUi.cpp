#include "player/AdjustableUi.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/input/Input.h"
#include "engine/ui/CanvasSystem.h"
#include "engine/ui/Widgets.h"
#include "player/CharacterHealth.h"
#include "player/ControlPlace.h"
#include "player/MainUIManager.h"
#include "player/UiSettings.h"

namespace game {

// --- Controls that can be dragged ---

Vector3 AdjustableUiElement::Center() const {
    Vector3 corners[4];
    GetComponent<CanvasRect>()->GetWorldCorners(corners);
    return (corners[0] + corners[2]) / 2;
}

Vector2 AdjustableUiElement::Size() const { return GetComponent<CanvasRect>()->Size() * transform.LocalScale().x; }

void AdjustableUiElement::OnPointerDown(Pointer& pointer) {
    if (adjustableUi) adjustableUi->Select(*this, pointer);
}

void AdjustableUiElement::OnPointerUp(Pointer&) {
    if (adjustableUi) adjustableUi->Release();
}

namespace {

// Copies the pictures and texts of a control, but not what it does.
void CopyLooks(const GameObject& from, GameObject& to) {
    if (const Image* image = from.GetComponent<Image>()) {
        auto& copy = to.AddComponent<Image>();
        copy.sprite = image->Shown();
        copy.color = image->color;
        copy.type = image->type;
        copy.isTarget = false;
    }
    if (const Text* text = from.GetComponent<Text>()) {
        auto& copy = to.AddComponent<Text>();
        copy.SetText(text->GetText());
        copy.SetStyle(text->Style());
        copy.smallestSize = text->smallestSize;
        copy.color = text->color;
        copy.isTarget = false;
    }
    for (const Transform* child : from.GetTransform().Children()) {
        const auto* rect = child->GetComponent<CanvasRect>();
        if (!rect || !child->gameObject.ActiveSelf()) continue;
        auto& part = Widgets::Place(to, child->Name());
        part.SetAnchors(rect->AnchorMin(), rect->AnchorMax());
        part.SetPivot(rect->Pivot());
        part.SetAnchoredPosition(rect->AnchoredPosition());
        part.SetSizeDelta(rect->SizeDelta());
        CopyLooks(child->gameObject, part.gameObject);
    }
}

}  // namespace

void AdjustableUi::MakeElements() {
    // The screen has just been opened and has no layout yet.
    if (Canvas* canvas = GetComponent<Canvas>()) canvas->Rebuild();
    const auto& area = *elements->GetComponent<CanvasRect>();
    const Vector2 corner(area.LocalRect().x, area.LocalRect().y);
    for (const Ref<CanvasRect>& control : controls) {
        if (!control) continue;
        const ControlPlace home = ControlPlace::HomeOf(*control);
        auto& rect = Widgets::Place(*elements, control->Name());
        rect.SetAnchors({0, 0}, {0, 0});
        rect.SetPivot(control->Pivot());
        rect.SetSizeDelta(control->SizeDelta());
        rect.transform.SetLocalScale(home.scale);
        rect.SetAnchoredPosition(area.ScreenToLocal(Vector2(home.position)) - corner);
        CopyLooks(control->gameObject, rect.gameObject);
        // A faint plate, so that controls that are small or invisible now can be touched too.
        auto& back = Widgets::Panel(rect.gameObject, "Handle", {1, 1, 1, 0.12f});
        back.GetRect().Stretch();
        back.transform.SetAsFirstSibling();
        auto& element = rect.gameObject.AddComponent<AdjustableUiElement>();
        element.adjustableUi = this;
        element.control = control;
        adjustableUiElements.emplace_back(element);
    }
    if (Canvas* canvas = GetComponent<Canvas>()) canvas->Rebuild();  // gives the last stand-in its place
}

// --- The screen ---

void AdjustableUi::Start() {
    MakeElements();
    scaleSlider->OnValueChanged.Add(*this, &AdjustableUi::SetSize);
    glowFx->SetActive(false);
    ApplyElementsSettings(false);
    if (!UiSettings::AreStored()) SaveElements(true);
}

bool AdjustableUi::IsAtHome(const AdjustableUiElement& element) const {
    const auto [place, scale] = ControlPlace::HomeOf(*element.control);
    UiSettings usual;
    usual.defaultUIElementSets = {{element.Name(), place, scale}};
    return !usual.IsMoved({element.Name(), element.transform.Position(), element.transform.LocalScale()});
}

void AdjustableUi::SaveElements(bool saveDefault) {
    const auto stored = UiSettings::Load();
    if (isUnknown && !stored && UiSettings::AreStored()) return;
    const UiSettings before = stored.value_or(UiSettings());
    UiSettings settings = before;
    // Rooms have other controls than playing alone. Those that this screen lacks keep their places.
    const auto isHere = [&](const UiSettings::Element& set) { return elements->GetTransform().Find(set.elementName); };
    std::erase_if(settings.adjustableUIElementSets, isHere);
    std::erase_if(settings.defaultUIElementSets, isHere);
    for (const auto& element : adjustableUiElements) {
        const auto [place, scale] = ControlPlace::HomeOf(*element->control);
        settings.defaultUIElementSets.push_back({element->Name(), place, scale});
        if (saveDefault) continue;
        UiSettings::Element set{element->Name(), element->transform.Position(), element->transform.LocalScale()};
        // If the stored places couldn't be read at first, those that the player hasn't changed since are kept.
        for (const UiSettings::Element& former : before.adjustableUIElementSets)
            if (isUnknown && former.elementName == set.elementName && before.IsMoved(former) && IsAtHome(*element)) {
                set = former;
                element->transform.SetPosition(set.position);
                element->transform.SetLocalScale(set.scale);
            }
        settings.adjustableUIElementSets.push_back(set);
    }
    if (settings.Save()) isUnknown = false;
}

void AdjustableUi::ApplyElementsSettings(bool reset) {
    const auto stored = reset ? std::nullopt : UiSettings::Load();
    isUnknown = !reset && !stored && UiSettings::AreStored();
    const UiSettings settings = stored.value_or(UiSettings());
    for (const auto& element : adjustableUiElements) {
        auto [place, scale] = ControlPlace::HomeOf(*element->control);
        for (const UiSettings::Element& set : settings.adjustableUIElementSets)
            if (set.elementName == element->Name() && settings.IsMoved(set)) {
                place = set.position;
                scale = set.scale;
            }
        Tweens::Move(element->transform, place, 0.3f).Ease(Ease::Linear).RealTime();
        Tweens::Scale(element->transform, scale, 0.3f).Ease(Ease::Linear).RealTime().OnUpdate([this] {
            UpdateSlider();
        });
    }
}

void AdjustableUi::SwitchActive(bool activate) {
    if (activate)
        gameObject.SetActive(true);
    else
        ShowPlayScreen();
    Tweens::Kill(*canvasGroup);
    if (mainUi->canvasGroup) Tweens::Fade(*mainUi->canvasGroup, activate ? 0 : 1, 0.5f).BindTo(*this);
    Tweens::Fade(*canvasGroup, activate ? 1 : 0, 0.5f).OnComplete([this, activate] {
        if (activate) {
            if (mainUi->mainPlayScreen) mainUi->mainPlayScreen->SetActive(false);
            return;
        }
        mainUi->UpdateElements(0.3f);
        gameObject.SetActive(false);
    });
}

// Leaves the play screen hidden if the player has died meanwhile.
void AdjustableUi::ShowPlayScreen() {
    const CharacterHealth* health = CharacterHealth::Instance();
    if (mainUi->mainPlayScreen && !(health && health->died)) mainUi->mainPlayScreen->SetActive(true);
}

// --- Dragging ---

void AdjustableUi::Select(AdjustableUiElement& element, const Pointer& pointer) {
    currentElement = element;
    pointerId = pointer.id;
    takenAt = Vector2(element.transform.Position());
    targetDir = takenAt - pointer.position;
    pressed = true;
    SwitchGlowFx(true);
    UpdateSlider();
}

void AdjustableUi::Release() {
    pressed = false;
    SwitchGlowFx(false);
}

void AdjustableUi::Update() {
    scaleSlider->gameObject.SetActive(bool(currentElement));
    const Pointer* pointer = pressed && currentElement ? Canvases().FindPointer(pointerId) : nullptr;
    if (!pointer) return;
    const Canvas* canvas = currentElement->GetComponent<CanvasRect>()->GetCanvas();
    const float half = currentElement->Size().y / 2 * (canvas ? canvas->ScaleFactor() : 1);
    const float highest = std::max(lenght * Input().ScreenSize().y - half, takenAt.y);
    const Vector2 place = pointer->position + targetDir;
    currentElement->transform.SetPosition({place.x, std::clamp(place.y, 0.0f, std::max(highest, 0.0f)), 0});
    glowFx->GetTransform().SetPosition(currentElement->Center());
}

// The play screen must be visible again, whatever closed this one.
void AdjustableUi::OnDisable() {
    if (!mainUi || !mainUi->canvasGroup) return;
    Tweens::Kill(*mainUi->canvasGroup);
    mainUi->canvasGroup->alpha = 1;
}

void AdjustableUi::SetSize(float size) {
    if (currentElement) currentElement->transform.SetLocalScale(Vector3::One * size);
}

void AdjustableUi::UpdateSlider() {
    if (currentElement) scaleSlider->SetSilently(currentElement->transform.LocalScale().x);
}

void AdjustableUi::SwitchGlowFx(bool on) {
    Transform& glow = glowFx->GetTransform();
    Tweens::Kill(glow);
    if (on) {
        glowFx->SetActive(true);
        const Vector2 size = currentElement->Size() / 100;
        Tweens::Scale(glow, Vector3(size.x, size.y, 1), 0.2f).Ease(Ease::Linear).RealTime();
    } else {
        Tweens::Scale(glow, Vector3(0, 0, 1), 0.2f).Ease(Ease::Linear).RealTime().OnComplete([this] {
            glowFx->SetActive(false);
        });
    }
}

}  // namespace game
