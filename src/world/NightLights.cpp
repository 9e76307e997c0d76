#include "world/NightLights.h"

#include <array>

#include "engine/render/MeshRenderer.h"
#include "engine/render/Palette.h"

namespace game {

namespace {

// Colours of the rooms behind the panes, in the order in which windows get them; empty: dark.
constexpr std::array<const char*, 8> rooms{"#FFC96B", "", "#FFE1A0", "", "", "#FFB057", "#BFE0FF", ""};

TextureRef DrawRooms() {
    const auto picture = std::make_shared<Texture>(int(rooms.size()), 1);
    picture->smooth = false;
    for (size_t i = 0; i < rooms.size(); ++i)
        picture->SetPixel(int(i), 0, PaletteColor(rooms[i]).value_or(Color(0.16f, 0.2f, 0.3f)));
    return picture;
}

}  // namespace

MaterialRef NightLights::MakePanes() {
    const auto panes = std::make_shared<Material>("Pane");
    panes->transparent = true;
    return panes;
}

NightLights::NightLights() : panes(MakePanes()) {}

void NightLights::Add(GameObject& lamp, const NightLamp& data) {
    auto& bulb = lamp.AddChild("Night lamp");
    bulb.GetTransform().SetLocalPose({data.at.at(0), data.at.at(1), data.at.at(2)},
                                     Quaternion::Euler(-data.tilt, 0, 0));
    bulb.AddComponent<Light>([&](Light& light) {
        light.color = PaletteColor(data.color).value_or(Color::White);
        light.intensity = data.intensity;
        light.range = data.range;
        if (data.angle > 0) {
            light.kind = Light::Kind::Spot;
            light.spotAngle = data.angle;
            light.innerSpotAngle = data.angle * 0.5f;
        }
        light.SetEnabled(false);
        lamps.emplace_back(light);
    });
}

Vector2 NightLights::PaneOf(int window) {
    return {(float(size_t(window) * 5 % rooms.size()) + 0.5f) / float(rooms.size()), 0.5f};
}

void NightLights::AddPanes(const GameObject& house) const {
    for (auto* shown : house.GetComponentsInChildren<MeshRenderer>(true))
        for (MaterialRef& material : shown->materials)
            if (material && material->name == panes->name) material = panes;
}

void NightLights::Switch(bool on) {
    for (auto& lamp : lamps)
        if (lamp) lamp->SetEnabled(on);
    panes->texture = on ? DrawRooms() : nullptr;
    panes->glow = on ? Color(1.9f, 1.9f, 1.9f) : Color::Black;
}

}  // namespace game
