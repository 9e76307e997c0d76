/*
 * Shows build actions as buttons on a circle and picks the one towards which the pointer lies.
 * RefreshMenu creates the buttons of all categories, ChangeCategory shows one category, and
 * RefreshButtons gives its buttons their angles. While the menu is open, Update compares those
 * angles with the pointer's direction and highlights the nearest button. Choosing a part or a mode
 * changes the placer's build mode and closes the menu.
 */
#include "online/building/addons/UICircularBuildingMenu.h"

#include <cmath>

#include "engine/base/Clock.h"
#include "engine/input/Input.h"
#include "engine/math/MathHelpers.h"
#include "engine/ui/CanvasRect.h"
#include "online/building/BuildingManager.h"
#include "online/building/BuildingPlacer.h"

namespace game::BrevaltCOnline {

using BuildMode = BuildingPlacer::BuildMode;

static void SetBuildMode(BuildMode mode) {
    if (const auto placer = BuildingPlacer::Instance()) placer->ChangeBuildMode(mode, true);
}

// Null if the index is past the end, as it is when there are no categories. Negative values are
// not tested here; ChangeCategory rejects them.
UICircularBuildingMenu::CircularCategory* UICircularBuildingMenu::Current() {
    return m_CurrentCategory < int(m_Categories.size()) ? &m_Categories[m_CurrentCategory] : nullptr;
}

// --- Buttons ---

void UICircularBuildingMenu::RefreshMenu() {
    for (CircularCategory& category : m_Categories) {
        // Old buttons are destroyed and forgotten first, so that a repeated call does not double
        // them.
        for (const auto& button : category.m_InstancedButtons)
            if (button) Destroy(button->gameObject);
        category.m_InstancedButtons.clear();
        for (CircularButtonSettings& settings : category.m_Buttons) {
            auto* button = Instantiate(m_UICircularButtonPrefab->gameObject, category.m_ContentTransform.Get())
                               .GetComponent<UICircularBuildingMenuButton>();
            button->gameObject.SetActive(true);
            if (button->m_UIIconImage) button->m_UIIconImage->sprite = settings.m_Icon;
            if (button->m_UIText) button->m_UIText->SetText(settings.m_Name);
            if (button->m_UIDescriptionText) button->m_UIDescriptionText->SetText(settings.m_Description);
            button->m_BuildingPart = settings.m_BuildingPart;
            // The action refers to the settings in place, not to a copy. The lists of categories
            // and buttons must therefore not be resized while these buttons exist; call
            // RefreshMenu after such a change.
            button->m_Action.Add(*this, [&settings] { settings.m_Action(); });
            category.m_InstancedButtons.emplace_back(button);
        }
    }
    // Comes last, because laying out the circle needs the finished list of buttons.
    ChangeCategory(m_DefaultCategory);
}

void UICircularBuildingMenu::ChangeCategory(int index) {
    // An index out of range keeps the current category.
    if (index < 0 || index >= int(m_Categories.size())) return;
    m_CurrentCategory = index;
    for (int i = 0; i < int(m_Categories.size()); ++i)
        if (m_Categories[i].m_ContentTransform) m_Categories[i].m_ContentTransform->gameObject.SetActive(i == index);
    // Needs the new m_CurrentCategory, since only the current category is laid out.
    RefreshButtons();
}

void UICircularBuildingMenu::RefreshButtons() {
    CircularCategory* category = Current();
    if (!category) return;
    // Four buttons stand 90 degrees apart. The lower limit of 1 avoids dividing by zero in an
    // empty category.
    const float step = 360 / std::max(float(category->m_InstancedButtons.size()), 1.0f);
    for (size_t i = 0; i < category->m_InstancedButtons.size(); ++i) {
        UICircularBuildingMenuButton& button = *category->m_InstancedButtons[i];
        button.angle = step * float(i);
        const float turn = button.angle * DegreesToRadians;
        // Sine for x and cosine for y put angle 0 at the top and count clockwise: at 90 degrees
        // the button is at (1, 0) times the spacing, on the right.
        if (auto* rect = button.GetComponent<CanvasRect>())
            rect->SetAnchoredPosition(Vector2(std::sin(turn), std::cos(turn)) * m_UICircularButtonSpacing);
    }
}

// --- Every frame ---

void UICircularBuildingMenu::Update() {
    // The same key also closes the menu, because OpenMenu closes one that is open.
    if (m_PlatformTarget == PlatformTarget::STANDALONE && Input().Pressed(m_KeyboardToggleKey)) OpenMenu();
    m_CanvasGroup->alpha = Math::Lerp(m_CanvasGroup->alpha, m_IsOpened ? 1 : 0, 10 * Time().Delta());
    // Pointers are blocked only once the menu is almost fully visible, and let through again early
    // in the fade out.
    m_CanvasGroup->blocksPointers = m_CanvasGroup->alpha > 0.9f;
    if (!m_IsOpened) return;
    if (auto* selected = Pointed()) Show(*selected);
}

// Returns the button nearest to the direction from the middle of the screen to the pointer, or null.
UICircularBuildingMenuButton* UICircularBuildingMenu::Pointed() {
    const Vector2 way = Input().MousePosition() - Input().ScreenSize() * 0.5f;
    // Taking x before y gives the same angle as in RefreshButtons, 0 at the top and clockwise, so
    // the two can be compared.
    const float angle = std::atan2(way.x, way.y) * RadiansToDegrees;
    UICircularBuildingMenuButton* nearest = nullptr;
    float best = 9999;
    CircularCategory* category = Current();
    for (size_t i = 0; category && i < category->m_InstancedButtons.size(); ++i) {
        UICircularBuildingMenuButton* button = category->m_InstancedButtons[i].Get();
        // The difference is taken around the circle: a pointer at -90 degrees is right on a button
        // at 270. A destroyed button gets the value of best, which the next line skips.
        const float off = button ? std::abs(Math::DeltaAngle(button->angle, angle)) : best;
        if (off >= best) continue;
        best = off;
        nearest = button;
    }
    return nearest;
}

// Expects a button of the current category, so Current() is not null and the count below is at
// least 1.
void UICircularBuildingMenu::Show(UICircularBuildingMenuButton& selected) {
    for (const auto& button : Current()->m_InstancedButtons) {
        if (!button) continue;
        const bool hovered = button == &selected;
        button->transform.SetLocalScale(Vector3::One *
                                        (hovered ? m_UICircularButtonHoverScale : m_UICircularButtonNormalScale));
        if (button->m_UIIconImage)
            button->m_UIIconImage->color = hovered ? m_UICircularButtonHoverColor : m_UICircularButtonNormalColor;
    }
    if (auto& ring = m_UICircularSelectionFillImage) {
        const float part = 1 / float(Current()->m_InstancedButtons.size());
        // Covers a fifth of the remaining gap on each call: towards 0.25 from 0, the fill goes to
        // 0.05 and then 0.09.
        ring->fillAmount += (part - ring->fillAmount) / 5;
        // Half the arc minus the button's angle centres the arc on the button. With four buttons
        // the arc is 90 degrees, so the second one, at 90, gives 45 - 90 = -45.
        ring->transform.SetLocalRotation(Quaternion::Slerp(ring->transform.LocalRotation(),
                                                           Quaternion::Euler(0, 0, part * 180 - selected.angle),
                                                           15 * Time().Delta()));
    }
    if (m_UICircularSelectionIcon && selected.m_UIIconImage)
        m_UICircularSelectionIcon->sprite = selected.m_UIIconImage->sprite;
    if (m_UICircularSelectionText && selected.m_UIText)
        m_UICircularSelectionText->SetText(selected.m_UIText->GetText());
    if (m_UICircularSelectionDescription && selected.m_UIDescriptionText)
        m_UICircularSelectionDescription->SetText(selected.m_UIDescriptionText->GetText());
}

// --- Open and closed ---

void UICircularBuildingMenu::SetCursorState(bool open) const {
    if (m_InputLockCursor) Input().LockCursor(!open);
}

void UICircularBuildingMenu::OpenMenu() {
    // Works as a toggle: a call while the menu is open closes it.
    if (m_IsOpened) return CloseMenu();
    // Ends the current build mode, so that the placer does not go on with it behind the menu.
    SetBuildMode(BuildMode::NONE);
    m_IsOpened = true;
    for (const auto& object : m_DisableGameObjectsWhenOpen)
        if (object) object->SetActive(false);
    SetCursorState(true);
}

void UICircularBuildingMenu::CloseMenu() {
    m_IsOpened = false;
    // Activates every listed object that still exists, whether or not it was active before the
    // menu opened.
    for (const auto& object : m_DisableGameObjectsWhenOpen)
        if (object) object->SetActive(true);
    SetCursorState(false);
}

// The part is handed over before placing mode begins. Without a manager or placer no part is
// selected, but the menu still closes.
void UICircularBuildingMenu::SelectBuildingPart(const std::string& name) {
    const auto manager = BuildingManager::Instance();
    const auto placer = BuildingPlacer::Instance();
    if (manager && placer) placer->SelectBuildingPart(manager->GetBuildingPartByName(name));
    SelectPlacingMode();
}

void UICircularBuildingMenu::SelectPlacingMode() {
    SetBuildMode(BuildMode::PLACE);
    CloseMenu();
}

void UICircularBuildingMenu::SelectDestroyMode() {
    // The mode is set directly, not through OpenMenu, which would reset it to NONE. CloseMenu
    // leaves the mode as it is.
    SetBuildMode(BuildMode::DESTROY);
    CloseMenu();
}

void UICircularBuildingMenu::SelectEditingMode() {
    SetBuildMode(BuildMode::EDIT);
    CloseMenu();
}

}  // namespace game::BrevaltCOnline
