#pragma once

#include <string>
#include <string_view>

#include "engine/ui/Toggle.h"

namespace game {

// Switches a map between day and night. The choice is stored for each map.
class AnomalySwitcher : public Component {
public:
    static constexpr std::string_view configOn = "Night";  // title of the anomaly for "on"

    Ref<Toggle> toggle;

    void Initialize();
    static bool GetValue(std::string_view sceneName);
    void Switch(bool night);
};

}  // namespace game
