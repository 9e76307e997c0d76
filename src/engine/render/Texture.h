#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Geometry.h"

namespace engine {

// A picture as plain data, 8 bits a channel, the first row at the bottom. Drawing uploads it when its version changed.
class Texture {
public:
    std::string name;
    bool smooth = true;    // blended between pixels, with smaller versions for the distance
    bool repeats = false;  // beyond its edges: again from the start, or the edge pixel

    // A clear one takes no memory for its pixels until somebody asks for them.
    Texture(int width, int height, Color fill = Color::Clear);
    // One that is drawn when its pixels are first needed, be it to show them.
    Texture(int width, int height, std::function<void(Texture&)> draw);

    int Width() const { return width; }
    int Height() const { return height; }
    Color GetPixel(int x, int y) const;  // clamped to the edges
    void SetPixel(int x, int y, Color color);
    // Red, green, blue, alpha for each pixel. Call Changed after writing.
    std::vector<uint8_t>& Pixels() { return Filled(); }
    const std::vector<uint8_t>& Pixels() const { return Filled(); }
    void Changed() { ++version; }
    uint32_t Version() const { return version; }

    // Most pictures are patterns of opaque greys, or white shapes and letters: one byte a pixel says it all.
    enum class Form { Colors, Greys, WhiteShapes };
    struct Packed {
        Form form;
        const uint8_t* bytes;
    };
    // What drawing uploads. From then on the picture takes no more than this, until somebody asks for its pixels.
    Packed Pack() const;

    std::shared_ptr<Texture> Resized(int newWidth, int newHeight) const;
    std::vector<uint8_t> ToPng() const;
    // From the bytes of a PNG or JPEG file; null for anything else, and for pictures beyond `largest` pixels a side.
    static std::shared_ptr<Texture> FromBytes(std::span<const uint8_t> bytes, int largest = 8192);

private:
    int width, height;
    mutable std::vector<uint8_t> pixels;  // four bytes each, or one when they are packed
    mutable Form form = Form::Colors;
    mutable std::function<void(Texture&)> drawLater;
    std::vector<uint8_t>& Filled() const;
    uint32_t version = 1;
};

using TextureRef = std::shared_ptr<Texture>;

// A part of a picture, to be shown on the canvas or in the world.
struct Sprite {
    TextureRef texture;
    Rect part{0, 0, 1, 1};      // in texture coordinates
    Vector4 border;             // left, bottom, right, top, in pixels: what keeps its size when the sprite is stretched
    float pixelsPerUnit = 100;  // in the world
};

using SpriteRef = std::shared_ptr<Sprite>;

// A sprite of a whole picture.
SpriteRef MakeSprite(TextureRef texture);

}  // namespace engine
