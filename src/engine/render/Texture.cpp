#include "engine/render/Texture.h"

#include <jpeglib.h>
#include <png.h>

#include <algorithm>
#include <cmath>
#include <csetjmp>
#include <cstring>
#include <utility>

#include "engine/math/ByteColor.h"

namespace engine {

namespace {

TextureRef FromPng(std::span<const uint8_t> bytes, int largest) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&image, bytes.data(), bytes.size())) return nullptr;
    if (image.width > unsigned(largest) || image.height > unsigned(largest)) {
        png_image_free(&image);
        return nullptr;
    }
    image.format = PNG_FORMAT_RGBA;
    auto texture = std::make_shared<Texture>(int(image.width), int(image.height));
    // A negative stride turns the picture over, as the file begins at the top.
    const bool read = png_image_finish_read(&image, nullptr, texture->Pixels().data(), -int(image.width) * 4, nullptr);
    return read ? texture : nullptr;
}

struct JpegError : jpeg_error_mgr {
    std::jmp_buf jump;
};

// An error jumps out of this function, so no object in it may have a destructor.
bool ReadJpeg(jpeg_decompress_struct& jpeg, JpegError& error, std::span<const uint8_t> bytes, int largest,
              std::vector<uint8_t>& rgb) {
    if (setjmp(error.jump)) return false;
    jpeg_create_decompress(&jpeg);
    jpeg_mem_src(&jpeg, bytes.data(), bytes.size());
    jpeg_read_header(&jpeg, TRUE);
    if (jpeg.image_width > unsigned(largest) || jpeg.image_height > unsigned(largest)) return false;
    jpeg.out_color_space = JCS_RGB;
    jpeg_start_decompress(&jpeg);
    const size_t row = size_t(jpeg.output_width) * 3;
    rgb.resize(row * jpeg.output_height);
    while (jpeg.output_scanline < jpeg.output_height) {
        uint8_t* line = rgb.data() + row * jpeg.output_scanline;
        jpeg_read_scanlines(&jpeg, &line, 1);
    }
    jpeg_finish_decompress(&jpeg);
    return true;
}

TextureRef FromJpeg(std::span<const uint8_t> bytes, int largest) {
    jpeg_decompress_struct jpeg{};
    JpegError error;
    jpeg.err = jpeg_std_error(&error);
    error.error_exit = [](j_common_ptr info) { std::longjmp(static_cast<JpegError*>(info->err)->jump, 1); };
    error.output_message = [](j_common_ptr) {};
    std::vector<uint8_t> rgb;
    TextureRef texture;
    if (ReadJpeg(jpeg, error, bytes, largest, rgb)) {
        const int width = int(jpeg.output_width), height = int(jpeg.output_height);
        texture = std::make_shared<Texture>(width, height);
        for (int y = 0; y < height; ++y) {
            const uint8_t* from = rgb.data() + size_t(height - 1 - y) * width * 3;
            uint8_t* to = texture->Pixels().data() + size_t(y) * width * 4;
            for (int x = 0; x < width; ++x, from += 3, to += 4) {
                std::memcpy(to, from, 3);
                to[3] = 255;
            }
        }
    }
    jpeg_destroy_decompress(&jpeg);
    return texture;
}

}  // namespace

Texture::Texture(int width, int height, Color fill) : width(width), height(height) {
    if (fill == Color::Clear) return;
    pixels.resize(size_t(width) * height * 4);
    const ByteColor color(fill);
    for (size_t i = 0; i < pixels.size(); i += 4) std::memcpy(&pixels[i], &color, 4);
}

Texture::Texture(int width, int height, std::function<void(Texture&)> draw)
    : width(width), height(height), drawLater(std::move(draw)) {}

std::vector<uint8_t>& Texture::Filled() const {
    if (form != Form::Colors) {
        std::vector<uint8_t> all(pixels.size() * 4, 255);
        const int from = form == Form::Greys ? 0 : 3, to = form == Form::Greys ? 3 : 4;
        for (size_t i = 0; i < pixels.size(); ++i) std::fill(&all[i * 4] + from, &all[i * 4] + to, pixels[i]);
        pixels = std::move(all);
        form = Form::Colors;
    }
    if (pixels.empty()) pixels.resize(size_t(width) * height * 4);
    if (drawLater) std::exchange(drawLater, nullptr)(const_cast<Texture&>(*this));
    return pixels;
}

Texture::Packed Texture::Pack() const {
    if (form == Form::Colors) {
        const std::vector<uint8_t>& all = Filled();
        bool greys = true, white = true;
        for (size_t i = 0; i < all.size() && (greys || white); i += 4) {
            greys &= all[i] == all[i + 1] && all[i] == all[i + 2] && all[i + 3] == 255;
            white &= (all[i] & all[i + 1] & all[i + 2]) == 255;
        }
        if (greys || white) {
            std::vector<uint8_t> one(all.size() / 4);
            for (size_t i = 0; i < one.size(); ++i) one[i] = all[i * 4 + (greys ? 0 : 3)];
            pixels = std::move(one);
            form = greys ? Form::Greys : Form::WhiteShapes;
        }
    }
    return {form, pixels.data()};
}

Color Texture::GetPixel(int x, int y) const {
    const uint8_t* p = &Pixels()[(size_t(std::clamp(y, 0, height - 1)) * width + std::clamp(x, 0, width - 1)) * 4];
    return {p[0] / 255.0f, p[1] / 255.0f, p[2] / 255.0f, p[3] / 255.0f};
}

void Texture::SetPixel(int x, int y, Color color) {
    if (x < 0 || y < 0 || x >= width || y >= height) return;
    const ByteColor bytes(color);
    std::memcpy(&Pixels()[(size_t(y) * width + x) * 4], &bytes, 4);
}

TextureRef Texture::Resized(int newWidth, int newHeight) const {
    auto result = std::make_shared<Texture>(newWidth, newHeight);
    result->name = name;
    const float stepX = float(width) / newWidth, stepY = float(height) / newHeight;
    // Each new pixel is the average of what it covers. A sample blends two pixels in each direction.
    const int samplesX = std::max(1, int(std::ceil(stepX / 2))), samplesY = std::max(1, int(std::ceil(stepY / 2)));
    for (int y = 0; y < newHeight; ++y) {
        for (int x = 0; x < newWidth; ++x) {
            Color sum = Color::Clear;
            for (int sy = 0; sy < samplesY; ++sy) {
                for (int sx = 0; sx < samplesX; ++sx) {
                    const float fromX = (x + (sx + 0.5f) / samplesX) * stepX - 0.5f;
                    const float fromY = (y + (sy + 0.5f) / samplesY) * stepY - 0.5f;
                    const int left = int(std::floor(fromX)), low = int(std::floor(fromY));
                    const float tx = fromX - left, ty = fromY - low;
                    sum = sum + Color::Lerp(Color::Lerp(GetPixel(left, low), GetPixel(left + 1, low), tx),
                                            Color::Lerp(GetPixel(left, low + 1), GetPixel(left + 1, low + 1), tx), ty);
                }
            }
            result->SetPixel(x, y, sum * (1.0f / (samplesX * samplesY)));
        }
    }
    return result;
}

std::vector<uint8_t> Texture::ToPng() const {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = unsigned(width);
    image.height = unsigned(height);
    image.format = PNG_FORMAT_RGBA;
    image.flags = PNG_IMAGE_FLAG_FAST;  // the file is a third larger, but made in a fifth of the time
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
    std::vector<uint8_t> bytes(size);
    const int written = png_image_write_to_memory(&image, bytes.data(), &size, 0, Pixels().data(), -width * 4, nullptr);
    bytes.resize(written ? size : 0);
    return bytes;
}

TextureRef Texture::FromBytes(std::span<const uint8_t> bytes, int largest) {
    static constexpr uint8_t pngStart[] = {0x89, 'P', 'N', 'G'};
    if (bytes.size() > 8 && std::equal(pngStart, pngStart + 4, bytes.begin())) return FromPng(bytes, largest);
    if (bytes.size() > 8 && bytes[0] == 0xff && bytes[1] == 0xd8) return FromJpeg(bytes, largest);
    return nullptr;
}

SpriteRef MakeSprite(TextureRef texture) {
    auto sprite = std::make_shared<Sprite>();
    sprite->texture = std::move(texture);
    return sprite;
}

}  // namespace engine
