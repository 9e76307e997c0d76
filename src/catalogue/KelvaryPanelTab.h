#pragma once

#include <vector>

#include "catalogue/ChooseButton.h"
#include "core/DataBank.h"

namespace game {

// The data of a tab in the spawn panel.
class KelvaryPanelTabConfig : public DataBanks::DataBankItem {
public:
    ChapterType _tabType = ChapterType::None;
    std::vector<KelvaryPanelItemData> ItemsData;

    int ID() const override { return int(_tabType); }

    RECORD_FIELDS(_tabType, ItemsData)
};

class KelvaryPanelItemsDataBank : public DataBanks::DataBank<KelvaryPanelItemsDataBank, KelvaryPanelTabConfig> {
public:
    RECORD_FIELDS(items)
};

// A tab that makes its items from the data bank when it is first shown. No scene of the game has this component.
class KelvaryPanelTab : public Component {
public:
    ChapterType _tabType = ChapterType::None;
    Ref<GameObject> _chooseButtonPrefab;
    std::vector<Ref<ChooseButton>> ChooseButtons;

    ChapterType TabType() const { return _tabType; }
    void Show();
    void Hide() { gameObject.SetActive(false); }

private:
    void Initialize();

    bool _initialized = false;
};

}  // namespace game
