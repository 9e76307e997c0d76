#pragma once

#include <string>
#include <string_view>

#include "engine/ui/Toggle.h"

namespace game {

// Switches a map between day and night, and remembers it for each map.
class AnomalySwitcher : public Component {
public:
    static constexpr std::string_view configOn = "Night";  // the anomaly that stands for being on

    Ref<Toggle> toggle;

    void Initialize();
    static bool GetValue(std::string_view sceneName);
    void Switch(bool night);
};

}  // namespace game
