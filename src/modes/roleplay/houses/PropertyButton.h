#pragma once

#include <functional>

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "modes/roleplay/houses/PropertyConfig.h"

namespace game {

// A house in the window where the player chooses one.
class PropertyButton : public Component {
public:
    Ref<Button> button;
    Ref<Image> image;
    Ref<Text> priceTxt;

    void SetUp(const PropertyConfig& house, std::function<void()> onClick) {
        image->sprite = house.PropertyPicture();
        priceTxt->SetText(std::to_string(house.propertyPrice));
        button->OnClick.Add(*this, std::move(onClick));
    }
};

}  // namespace game
