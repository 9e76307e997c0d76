/*
 * Runs a shop in which credit limits what can be built. Start makes the category buttons, opens
 * the first category and subscribes to the manager's events; a category fills the container with
 * one slot for each item. Choosing an item only checks the credit and starts placing. The money
 * moves later, when the manager reports that a part was placed or destroyed.
 */
#include "online/building/addons/UIBuildingMenu.h"

#include "engine/base/Log.h"
#include "online/building/BuildingManager.h"
#include "online/building/BuildingPart.h"
#include "online/building/BuildingPlacer.h"

namespace game::BrevaltCOnline {

using Item = BuildingMenuCategory::Item;
using BuildMode = BuildingPlacer::BuildMode;

namespace {

void SetMode(BuildMode mode) {
    if (const auto placer = BuildingPlacer::Instance()) placer->ChangeBuildMode(mode, true);
}

// Compares identifiers, since a placed part is a different object from its template. An item
// without a template matches nothing.
bool IsOfKind(const Item& item, const BuildingPart& part) {
    return item.BuildingPart &&
           item.BuildingPart->m_GeneralSettings.m_Identifier == part.m_GeneralSettings.m_Identifier;
}

}  // namespace

// The item must have a building part, as it is used unchecked.
void UIBuildingMenuButton::SetSlot(const Item& item) {
    m_UIBuildingThumbnail->sprite = item.BuildingPart->m_GeneralSettings.m_Thumbnail;
    m_UIBuildingText->SetText(std::to_string(item.BuyPrice) + "$");
}

void UIBuildingMenu::Start() {
    for (size_t i = 0; i < m_Categories.size(); ++i) {
        auto* button = Instantiate(m_UICategoryButton->gameObject, m_UICategoryContainer.Get()).GetComponent<Button>();
        button->gameObject.SetActive(true);
        if (auto* text = button->GetComponentInChildren<Text>(true)) text->SetText(m_Categories[i].m_Name);
        // The index is captured by value, because i changes while the loop goes on.
        button->OnClick.Add(*this, [this, i] { ChangeCategory(int(i)); });
    }
    ChangeCategory(0);
    if (const auto manager = BuildingManager::Instance()) {
        manager->OnPlacingBuildingPartEvent.Add(*this, &UIBuildingMenu::Pay);
        manager->OnDestroyingBuildingPartEvent.Add(*this, &UIBuildingMenu::Refund);
    }
}

void UIBuildingMenu::Update() { m_CreditText->SetText("Credit: " + std::to_string(m_Credit) + "$"); }

void UIBuildingMenu::ChangeCategory(int index) {
    // Inactive children are spared, so a hidden template can live in the same container. The slots
    // are removed even if the index turns out to be out of range.
    for (Transform* slot : m_UIBuildingContainer->Children())
        if (slot->gameObject.ActiveInHierarchy()) Destroy(slot->gameObject);
    if (index < 0 || index >= int(m_Categories.size())) return;
    m_CategoryIndex = index;
    for (const Item& item : m_Categories[index].m_Items) {
        auto* slot =
            Instantiate(m_UIBuildingSlot->gameObject, m_UIBuildingContainer.Get()).GetComponent<UIBuildingMenuButton>();
        slot->gameObject.SetActive(true);
        slot->SetSlot(item);
        // Each button holds its own copy of the item, so it does not depend on the list of items
        // staying in place.
        slot->m_UIBuildingButton->OnClick.Add(*this, [this, item] { Choose(item); });
    }
}

void UIBuildingMenu::Choose(const Item& item) const {
    if (m_Credit < item.BuyPrice) {
        Log::Info("Not enough credit.");
        return SetMode(BuildMode::NONE);
    }
    // The part is selected before the mode changes, so that placing starts with the chosen one.
    if (const auto placer = BuildingPlacer::Instance()) placer->SelectBuildingPart(item.BuildingPart.Get());
    SetMode(BuildMode::PLACE);
}

// Charges for each item that matches, so a part should be listed only once.
void UIBuildingMenu::Pay(BuildingPart* part) {
    for (const BuildingMenuCategory& category : m_Categories)
        for (const Item& item : category.m_Items) {
            if (!IsOfKind(item, *part)) continue;
            const bool paid = m_Credit >= item.BuyPrice;
            if (paid)
                m_Credit -= item.BuyPrice;
            else
                Log::Info("Not enough credit.");
            // Placing ends as soon as the next one can't be paid. With 2500 credit and a price of
            // 1000, the first part leaves 1500 and placing goes on; the second leaves 500 and
            // stops it.
            if (!paid || m_Credit < item.BuyPrice) return SetMode(BuildMode::NONE);
        }
}

void UIBuildingMenu::Refund(BuildingPart* part) {
    // A preview has not been paid for, so removing it gives nothing back.
    if (part->State() == BuildingPart::StateType::PREVIEW) return;
    for (const BuildingMenuCategory& category : m_Categories)
        for (const Item& item : category.m_Items)
            if (IsOfKind(item, *part)) m_Credit += item.SellPrice;
}

}  // namespace game::BrevaltCOnline
