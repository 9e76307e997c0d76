#pragma once

#include <memory>
#include <string>

#include "engine/render/Texture.h"

namespace engine {

// How a surface looks. Renderers share materials; to change one for a single renderer use Renderer::OwnMaterial.
class Material {
public:
    std::string name;
    Color color;         // multiplied with the colours of the mesh and the texture
    TextureRef texture;  // null: plain colour
    Vector2 textureOffset, textureScale{1, 1};
    Color glow = Color::Black;  // light of its own, even in shadow and at night; above 0 it also spreads a halo
    bool transparent = false;   // blended by alpha, drawn after all solid things
    bool additive = false;      // blended by adding light: fire, beams, sparks
    bool unlit = false;         // shows its colour as it is: no light, shadow or fog
    bool twoSided = false;
    bool onTop = false;  // drawn even where something stands in front

    // Effects on the shape. The first three go from 0 (none) to 1.
    float dissolve = 0;  // eaten away in grains with a glowing edge, until nothing is left
    // Share of the mesh's height, from the top, that is not drawn: for a tank that fills up it goes from 1 to 0.
    float hiddenAbove = 0;
    float pull = 0;        // how far the mesh is sucked together into a point
    float pullHeight = 1;  // metres of that point above the origin of the mesh

    Material() = default;
    explicit Material(std::string name, Color color = Color::White) : name(std::move(name)), color(color) {}
};

using MaterialRef = std::shared_ptr<Material>;

}  // namespace engine
