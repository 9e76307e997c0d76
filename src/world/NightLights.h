#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "engine/render/Light.h"
#include "engine/render/Material.h"
#include "world/MapData.h"

namespace game {

// What shines in a map only at night: street lamps, and windows behind which somebody is at home.
class NightLights : public Component {
public:
    // All panes share this. Their texture coordinates choose what is behind them: see PaneOf.
    MaterialRef panes;
    static MaterialRef MakePanes();

    void Add(GameObject& lamp, const NightLamp& data);
    // Of the window with this number. Somebody is at home behind some of them.
    static Vector2 PaneOf(int window);

    // A house that came later shines like the others.
    void AddPanes(const GameObject& house) const;

    void Switch(bool on);

    NightLights();

private:
    std::vector<Ref<Light>> lamps;
};

}  // namespace game
