#pragma once

#include "engine/ui/Text.h"

namespace game::TarnwickOnline {

// Warns the player when the magazine of his gun runs low.
class bl_AmmoIndicatorUI : public Component {
public:
    Ref<Text> indicatorText;
    Color m_warninColor, m_alertColor;

    void OnEnable() override;
    void OnDisable() override;

private:
    void Check(int);
    void Show(const char* text, Color color);
};

}  // namespace game::TarnwickOnline
