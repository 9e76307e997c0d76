#pragma once

#include <functional>

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace game {

struct PropertyConfig;

// A house on the screen on which one is chosen.
class PropertyButton : public Component {
public:
    Ref<Image> image;
    Ref<Text> priceTxt;

    void SetUp(const PropertyConfig& house, std::function<void()> onClick);
};

}  // namespace game
