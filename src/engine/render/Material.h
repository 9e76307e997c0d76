#pragma once

#include <memory>
#include <string>

#include "engine/render/Texture.h"

namespace engine {

// How a surface looks. Renderers share materials; one that writes takes a copy of its own (Renderer::OwnMaterial).
class Material {
public:
    std::string name;
    Color color;         // multiplied with the colours of the mesh and the texture
    TextureRef texture;  // null: plain colour
    Vector2 textureOffset, textureScale{1, 1};
    Color glow = Color::Black;  // light of its own, not dimmed by shadow or night; above 1 it also shines around
    bool transparent = false;   // blended by alpha, drawn after all that is solid
    bool additive = false;      // blended by adding light: fire, beams, sparks
    bool unlit = false;         // shows its colour as it is: no light, shadow or fog
    bool twoSided = false;
    bool onTop = false;  // drawn over whatever stands in front

    // Effects on the shape, each from 0 (none) to 1.
    float dissolve = 0;     // eaten away in grains with a glowing edge, until nothing is left
    float hiddenAbove = 0;  // the upper part of the mesh that is not drawn: a tank that fills up has 1 to 0
    float pull = 0;         // sucked together into a point
    float pullHeight = 1;   // where that point lies: metres above the origin of the mesh

    Material() = default;
    explicit Material(std::string name, Color color = Color::White) : name(std::move(name)), color(color) {}
};

using MaterialRef = std::shared_ptr<Material>;

}  // namespace engine
