#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "engine/render/Light.h"
#include "engine/render/Material.h"
#include "world/MapData.h"

namespace game {

// The lights of a map that shine only at night: street lamps, and the windows of rooms where somebody is at home.
class NightLights : public Component {
public:
    // The material of all window panes. Their texture coordinates choose the room behind them: see PaneOf.
    MaterialRef panes;
    static MaterialRef MakePanes();

    void Add(GameObject& lamp, const NightLamp& data);
    // Texture coordinates for the window with this number. In some rooms there is light.
    static Vector2 PaneOf(int window);

    // Lets the windows of a house that was built later shine like the others.
    void AddPanes(const GameObject& house) const;

    void Switch(bool on);

    NightLights();

private:
    std::vector<Ref<Light>> lamps;
};

}  // namespace game
