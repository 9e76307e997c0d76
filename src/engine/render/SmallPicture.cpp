#include "engine/render/SmallPicture.h"

#include <jpeglib.h>
#include <png.h>

#include <algorithm>
#include <csetjmp>
#include <cstring>
#include <string_view>

namespace engine {

namespace {

// Reduces a picture: the pixels of each square become one, their average.
class Shrinker {
public:
    explicit Shrinker(uint64_t mostPixels) : mostPixels(mostPixels) {}

    const uint64_t mostPixels;
    Vector2 whole;
    int held = 1;  // see Upright

    // Returns false when the picture is empty or too large.
    bool Begin(uint32_t width, uint32_t height, int side) {
        if (width == 0 || height == 0 || uint64_t(width) * height > mostPixels) return false;
        fullWidth = width, fullHeight = height;
        square = std::max(1u, std::max(width, height) / uint32_t(side));
        columns = (width + square - 1) / square, rows = (height + square - 1) / square;
        sums.assign(size_t(columns) * rows * 4, 0);
        return true;
    }
    // Adds `count` pixels of a row of the file, four bytes each, for every `step`th column from `first` on. Row 0 is at
    // the top.
    void AddRow(uint32_t y, const uint8_t* rgba, uint32_t count, uint32_t first = 0, uint32_t step = 1) {
        uint32_t* line = &sums[size_t(rows - 1 - y / square) * columns * 4];
        uint32_t *sum = line + size_t(first / square) * 4, inSquare = first % square;
        for (uint32_t i = 0; i < count; ++i, rgba += 4) {
            for (int part = 0; part < 4; ++part) sum[part] += rgba[part];
            for (inSquare += step; inSquare >= square; inSquare -= square) sum += 4;
        }
    }
    TextureRef Finish(int side) const {
        const auto texture = std::make_shared<Texture>(int(columns), int(rows));
        uint8_t* to = texture->Pixels().data();
        for (uint32_t row = 0, at = 0; row < rows; ++row) {
            const uint32_t high = std::min(square, fullHeight - (rows - 1 - row) * square);
            for (uint32_t column = 0; column < columns; ++column) {
                const uint32_t pixels = high * std::min(square, fullWidth - column * square);
                for (int part = 0; part < 4; ++part, ++at) to[at] = uint8_t((sums[at] + pixels / 2) / pixels);
            }
        }
        const int longest = int(std::max(columns, rows));
        if (longest <= side) return texture;
        return texture->Resized(std::max(1, int(columns) * side / longest), std::max(1, int(rows) * side / longest));
    }

private:
    uint32_t fullWidth = 0, fullHeight = 0, square = 1, columns = 0, rows = 0;
    std::vector<uint32_t> sums;
};

// --- PNG ---

struct PngSource {
    std::span<const uint8_t> left;
};

void ReadSome(png_structp png, png_bytep into, size_t count) {
    auto& left = static_cast<PngSource*>(png_get_io_ptr(png))->left;
    if (count > left.size()) png_error(png, "it ends too early");
    std::memcpy(into, left.data(), count);
    left = left.subspan(count);
}

// An error jumps out of this function, so no object in it may have a destructor.
bool ReadPng(png_structp png, png_infop info, int side, Shrinker& out, std::vector<uint8_t>& row) {
    if (setjmp(png_jmpbuf(png))) return false;
    png_read_info(png, info);
    const uint32_t width = png_get_image_width(png, info), height = png_get_image_height(png, info);
    out.whole = {float(width), float(height)};
    if (!out.Begin(width, height, side)) return false;
    png_set_expand(png);
    png_set_scale_16(png);
    png_set_gray_to_rgb(png);
    png_set_add_alpha(png, 255, PNG_FILLER_AFTER);
    png_set_alpha_mode(png, PNG_ALPHA_PNG, PNG_DEFAULT_sRGB);
    // Whether the file holds a coarse picture first, then the pixels in between.
    const bool woven = png_get_interlace_type(png, info) == PNG_INTERLACE_ADAM7;
    png_read_update_info(png, info);
    row.resize(size_t(width) * 4);
    for (int pass = 0; pass < (woven ? PNG_INTERLACE_ADAM7_PASSES : 1); ++pass) {
        const uint32_t count = woven ? PNG_PASS_COLS(width, pass) : width;
        const uint32_t lines = woven ? PNG_PASS_ROWS(height, pass) : height;
        if (count == 0) continue;
        for (uint32_t y = 0; y < lines; ++y) {
            png_read_row(png, row.data(), nullptr);
            if (woven)
                out.AddRow(PNG_ROW_FROM_PASS_ROW(y, pass), row.data(), count, PNG_PASS_START_COL(pass),
                           1u << PNG_PASS_COL_SHIFT(pass));
            else
                out.AddRow(y, row.data(), count);
        }
    }
    return true;
}

bool FromPng(std::span<const uint8_t> bytes, int side, Shrinker& out) {
    PngSource source{bytes};
    png_structp png = png_create_read_struct(
        PNG_LIBPNG_VER_STRING, nullptr, [](png_structp failed, png_const_charp) { png_longjmp(failed, 1); },
        [](png_structp, png_const_charp) {});
    png_infop info = png ? png_create_info_struct(png) : nullptr;
    std::vector<uint8_t> row;
    bool read = false;
    if (info) {
        png_set_read_fn(png, &source, ReadSome);
        read = ReadPng(png, info, side, out, row);
    }
    png_destroy_read_struct(&png, &info, nullptr);
    return read;
}

// --- JPEG ---

struct JpegError : jpeg_error_mgr {
    std::jmp_buf jump;
};

// The notes that a camera stores in its photos (EXIF): lists of numbers, in the byte order of the camera.
struct CameraNotes {
    std::span<const uint8_t> bytes;

    uint32_t Number(size_t at, size_t size) const {  // 0 beyond the end
        uint32_t number = 0;
        for (size_t i = 0; i < size && at + size <= bytes.size(); ++i)
            number |= uint32_t(bytes[at + i]) << 8 * (bytes[0] == 'I' ? i : size - 1 - i);
        return number;
    }
};

// Returns how the camera was held, as a number from 1 (upright) to 8.
int HowHeld(const jpeg_marker_struct* marker) {
    constexpr std::string_view start("Exif\0\0", 6);
    constexpr uint32_t howHeld = 0x112;
    while (marker && !std::string_view(reinterpret_cast<char*>(marker->data), marker->data_length).starts_with(start))
        marker = marker->next;
    if (!marker) return 1;
    const CameraNotes notes{{marker->data + start.size(), marker->data_length - start.size()}};
    const size_t list = notes.Number(4, 4), count = notes.Number(list, 2);
    for (size_t entry = list + 2; entry < list + 2 + count * 12; entry += 12) {
        const uint32_t held = notes.Number(entry + 8, 2);
        if (notes.Number(entry, 2) == howHeld && held >= 1 && held <= 8) return int(held);
    }
    return 1;
}

// Turns a photo upright. Its first row belongs at the top if `held` is 1 or 2, at the bottom for 3 and 4, on the left
// for 5 and 8, and on the right for 6 and 7.
TextureRef Upright(TextureRef photo, int held) {
    if (held == 1) return photo;
    const bool lies = held > 4, fromRight = held & 2, fromBelow = (held - 1) & 2;
    const int width = photo->Width(), height = photo->Height();
    auto upright = std::make_shared<Texture>(lies ? height : width, lies ? width : height);
    const uint8_t* from = photo->Pixels().data();
    uint8_t* to = upright->Pixels().data();
    for (int row = height - 1; row >= 0; --row) {  // counted from above
        for (int column = 0; column < width; ++column, from += 4) {
            int x = lies ? row : column, y = lies ? column : row;
            if (fromRight) x = upright->Width() - 1 - x;
            if (!fromBelow) y = upright->Height() - 1 - y;  // counted from below from here on
            std::memcpy(to + (size_t(y) * size_t(upright->Width()) + size_t(x)) * 4, from, 4);
        }
    }
    return upright;
}

// An error jumps out of this function, too: no object in it may have a destructor.
bool ReadJpeg(jpeg_decompress_struct& jpeg, JpegError& error, std::span<const uint8_t> bytes, int side, Shrinker& out,
              std::vector<uint8_t>& row) {
    if (setjmp(error.jump)) return false;
    jpeg_create_decompress(&jpeg);
    jpeg_mem_src(&jpeg, bytes.data(), bytes.size());
    jpeg_save_markers(&jpeg, JPEG_APP0 + 1, 0xffff);
    jpeg_read_header(&jpeg, TRUE);
    out.whole = {float(jpeg.image_width), float(jpeg.image_height)};
    out.held = HowHeld(jpeg.marker_list);
    if (out.held > 4) std::swap(out.whole.x, out.whole.y);
    // Files with several scans have to be unpacked as a whole before the first row is known.
    const uint64_t pixels = uint64_t(jpeg.image_width) * jpeg.image_height;
    if (pixels > (jpeg_has_multiple_scans(&jpeg) ? out.mostPixels / 2 : out.mostPixels)) return false;
    const unsigned longest = std::max(jpeg.image_width, jpeg.image_height);
    jpeg.scale_denom = 8;  // reading is faster the smaller the picture gets
    jpeg.scale_num = std::clamp((8 * unsigned(side) + longest - 1) / longest, 1u, 8u);
    jpeg.out_color_space = JCS_EXT_RGBA;
    jpeg_start_decompress(&jpeg);
    if (!out.Begin(jpeg.output_width, jpeg.output_height, side)) return false;
    row.resize(size_t(jpeg.output_width) * 4);
    while (jpeg.output_scanline < jpeg.output_height) {
        uint8_t* line = row.data();
        const uint32_t y = jpeg.output_scanline;
        jpeg_read_scanlines(&jpeg, &line, 1);
        out.AddRow(y, line, jpeg.output_width);
    }
    jpeg_finish_decompress(&jpeg);
    return true;
}

bool FromJpeg(std::span<const uint8_t> bytes, int side, Shrinker& out) {
    jpeg_decompress_struct jpeg{};
    JpegError error;
    jpeg.err = jpeg_std_error(&error);
    error.error_exit = [](j_common_ptr info) { std::longjmp(static_cast<JpegError*>(info->err)->jump, 1); };
    error.output_message = [](j_common_ptr) {};
    std::vector<uint8_t> row;
    const bool read = ReadJpeg(jpeg, error, bytes, side, out, row);
    jpeg_destroy_decompress(&jpeg);
    return read;
}

}  // namespace

SmallPicture SmallPicture::FromBytes(std::span<const uint8_t> bytes, int side, uint64_t mostPixels) {
    Shrinker out(mostPixels);
    const bool isPng = bytes.size() > 8 && bytes[0] == 0x89, isJpeg = bytes.size() > 8 && bytes[0] == 0xff;
    const bool read = isPng ? FromPng(bytes, side, out) : isJpeg && FromJpeg(bytes, side, out);
    if (!read) return {};
    return {Upright(out.Finish(side), out.held), out.whole};
}

}  // namespace engine
