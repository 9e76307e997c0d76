#pragma once

// No scene of the game has any of these components.

#include <string>
#include <vector>

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace game::BrevaltCOnline {

class BuildingPart;

struct BuildingMenuCategory {
    struct Item {
        Ref<BrevaltCOnline::BuildingPart> BuildingPart;  // a template
        int BuyPrice = 0, SellPrice = 0;
    };
    std::string m_Name;
    std::vector<Item> m_Items;
};

// A building part in the shop, with its picture and price.
class UIBuildingMenuButton : public Component {
public:
    Ref<Image> m_UIBuildingThumbnail;
    Ref<Text> m_UIBuildingText;
    Ref<Button> m_UIBuildingButton;

    void SetSlot(const BuildingMenuCategory::Item& item);
};

// A shop of building parts: placing one costs money, and removing one gives some back.
class UIBuildingMenu : public Component {
public:
    std::vector<BuildingMenuCategory> m_Categories;
    int m_Credit = 2500;
    Ref<Text> m_CreditText;
    Ref<Button> m_UICategoryButton;  // a template, with a text below it
    Ref<Transform> m_UICategoryContainer;
    Ref<UIBuildingMenuButton> m_UIBuildingSlot;  // a template
    Ref<Transform> m_UIBuildingContainer;

    void ChangeCategory(int index);

    void Start() override;
    void Update() override;

private:
    void Choose(const BuildingMenuCategory::Item& item) const;
    void Pay(BuildingPart* part);
    void Refund(BuildingPart* part);

    int m_CategoryIndex = 0;
};

}  // namespace game::BrevaltCOnline
