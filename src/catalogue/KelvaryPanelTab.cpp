#include "catalogue/KelvaryPanelTab.h"

#include "catalogue/Catalogue.h"

namespace game {

// Makes a tab for every chapter of the catalogue.
static std::shared_ptr<KelvaryPanelItemsDataBank> MakeBank() {
    auto bank = std::make_shared<KelvaryPanelItemsDataBank>();
    for (const CatalogueChapter& chapter : LoadCatalogue()) {
        KelvaryPanelTabConfig tab;
        tab._tabType = chapter.chapter;
        for (const auto& [type, row] : chapter.rows) {
            KelvaryPanelItemData item;
            item.Name = row.type;
            item.GameObjectType = type;
            tab.ItemsData.push_back(std::move(item));
        }
        bank->items.push_back(std::move(tab));
    }
    return bank;
}

static const ResourceMaker<KelvaryPanelItemsDataBank> bank("DataBanks/KelvaryPanelItemsDataBank", MakeBank);

void KelvaryPanelTab::Show() {
    if (!_initialized) Initialize();
    gameObject.SetActive(true);
}

void KelvaryPanelTab::Initialize() {
    _initialized = true;
    ChooseButtons.clear();
    const auto bank = KelvaryPanelItemsDataBank::Instance();
    const KelvaryPanelTabConfig* config = bank ? bank->GetItem(int(_tabType)) : nullptr;
    if (!config || !_chooseButtonPrefab) return;
    for (const KelvaryPanelItemData& item : config->ItemsData) {
        GameObject& object = Instantiate(*_chooseButtonPrefab, &transform);
        object.name = item.Name;
        auto* button = object.GetComponent<ChooseButton>();
        if (!button) continue;
        button->Setup(item);
        ChooseButtons.emplace_back(button);
    }
}

}  // namespace game
