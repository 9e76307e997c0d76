/*
 * Fades a panel in while the InteractionController's current target is of the kind that the panel
 * shows, and keeps it beside that target on the screen. The base class does the fading and
 * placing; each subclass fills in its own texts and returns the bounds from which the place is
 * worked out.
 */
#include "online/building/addons/InteractablePanels.h"

#include <algorithm>
#include <cctype>
#include <numeric>

#include "engine/base/Clock.h"
#include "engine/base/EnumNames.h"
#include "engine/math/MathHelpers.h"
#include "engine/render/Camera.h"
#include "online/building/addons/BuildableObject.h"

namespace game::BrevaltCOnline {

float InteractablePanel::GetMedian(const std::vector<float>& values) {
    return values.empty() ? 0 : std::accumulate(values.begin(), values.end(), 0.0f) / float(values.size());
}

// Leaves the panel where it is unless its direct parent has a CanvasRect, whose local space the
// point is converted to.
void InteractablePanel::PositionAtScreenPoint(CanvasRect& panel, Vector2 point) {
    const Transform* parent = panel.transform.Parent();
    if (const auto* frame = parent ? parent->GetComponent<CanvasRect>() : nullptr)
        panel.SetAnchoredPosition(frame->ScreenToLocal(point));
}

void InteractablePanel::Update() {
    const auto interaction = InteractionController::Instance();
    IInteractable* target = interaction ? interaction->Interactable() : nullptr;
    const bool shown = target && target->GetInteractableType() == Shows();
    // Closes part of the gap on each frame: at 0.02 s a frame, 15 * 0.02 = 0.3 of it. This runs
    // before the return below, so a panel that has lost its target still fades out, with its last
    // text.
    m_CanvasGroup->alpha = Math::Lerp(m_CanvasGroup->alpha, shown ? 1 : 0, 15 * Time().Delta());
    const Camera* camera = Camera::Main();
    if (!shown || !camera) return;
    const Bounds bounds = Show(*target);
    // Extents of 1, 2 and 3 put the panel 2 units to the camera's right of the centre.
    const float aside = GetMedian({bounds.extents.x, bounds.extents.y, bounds.extents.z});
    const Vector3 place = camera->WorldToScreenPoint(bounds.center + camera->transform.Right() * aside);
    PositionAtScreenPoint(*m_RectTransform, Vector2(place + m_CustomItemOffset));
}

Bounds BuildableObjectUI::Show(IInteractable& target) {
    // The cast throws if an object reports BUILDABLE without being a BuildableObject.
    const auto& scaffold = dynamic_cast<BuildableObject&>(target);
    for (const RequiredResourceSlot& slot : m_RequiredResourceSlots) {
        const int needed = scaffold.GetResourceCount(slot.m_Resource);
        slot.m_Slot->SetActive(needed > 0);
        if (needed > 0)
            slot.m_AmountText->SetText(std::to_string(scaffold.GetCurrentResourceCount(slot.m_Resource)) + "/" +
                                       std::to_string(needed));
    }
    return scaffold.MeshBounds();
}

std::string CarriableObjectUI::FirstLetterToUpper(std::string text) {
    // Makes "LOG" into "Log". The letters go through unsigned char because tolower is undefined
    // for negative values.
    std::ranges::transform(text, text.begin(), [](unsigned char letter) { return char(std::tolower(letter)); });
    if (!text.empty()) text[0] = char(std::toupper(static_cast<unsigned char>(text[0])));
    return text;
}

Bounds CarriableObjectUI::Show(IInteractable& target) {
    const auto& resource = dynamic_cast<CarriableObject&>(target);
    m_Text->SetText(FirstLetterToUpper(std::string(NameOf(resource.m_CarriableType))));
    return resource.MeshBounds();
}

}  // namespace game::BrevaltCOnline
