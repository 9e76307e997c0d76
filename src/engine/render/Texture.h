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

// A picture as plain data, 8 bits a channel, the first row at the bottom. It is uploaded again when its version has
// changed.
class Texture {
public:
    std::string name;
    bool smooth = true;    // blended between its pixels, and in smaller versions when far away
    bool repeats = false;  // beyond its edges the picture begins again; false: the pixels at the edge go on

    // A transparent texture takes no memory for its pixels until they are asked for.
    Texture(int width, int height, Color fill = Color::Clear);
    // A texture that `draw` fills when its pixels are first needed, even if only for showing it.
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

    // How Pack stores the pixels. Most pictures are opaque greys or white shapes and letters, which need one byte a
    // pixel.
    enum class Form { Colors, Greys, WhiteShapes };
    struct Packed {
        Form form;
        const uint8_t* bytes;
    };
    // Returns the data to upload. From then on the picture takes no more memory than this, until its pixels are asked
    // for.
    Packed Pack() const;

    std::shared_ptr<Texture> Resized(int newWidth, int newHeight) const;
    std::vector<uint8_t> ToPng() const;
    // Reads the bytes of a PNG or JPEG file. Returns null for anything else, and for pictures with more than `largest`
    // pixels a side.
    static std::shared_ptr<Texture> FromBytes(std::span<const uint8_t> bytes, int largest = 8192);

private:
    int width, height;
    mutable std::vector<uint8_t> pixels;  // four bytes for each pixel, or one if packed
    mutable Form form = Form::Colors;
    mutable std::function<void(Texture&)> drawLater;
    std::vector<uint8_t>& Filled() const;
    uint32_t version = 1;
};

using TextureRef = std::shared_ptr<Texture>;

// A part of a picture, which can be shown on the canvas or in the world.
struct Sprite {
    TextureRef texture;
    Rect part{0, 0, 1, 1};  // in texture coordinates
    // Widths of the left, bottom, right and top edge that keep their size when the sprite is stretched; in pixels.
    Vector4 border;
    float pixelsPerUnit = 100;  // pixels for a metre when shown in the world
};

using SpriteRef = std::shared_ptr<Sprite>;

// Returns a sprite of the whole picture.
SpriteRef MakeSprite(TextureRef texture);

}  // namespace engine
