#include "engine/render/SmallPicture.h"

#include <gtest/gtest.h>
#include <jpeglib.h>

#include <cstdlib>
#include <string>
#include <string_view>

using namespace engine;

namespace {

Color ColorOf(char name) {
    switch (name) {
        case 'R': return Color::Red;
        case 'G': return Color::Green;
        case 'B': return Color::Blue;
        default: return Color::White;
    }
}

// Makes a JPEG file of two rows of coloured tiles. `notes` are the camera's notes (Exif), which say how it was held.
std::string MakePhoto(std::string_view upper, std::string_view lower, int width, int height, std::string_view notes) {
    jpeg_compress_struct jpeg{};
    jpeg_error_mgr error;
    jpeg.err = jpeg_std_error(&error);
    jpeg_create_compress(&jpeg);
    unsigned char* bytes = nullptr;
    unsigned long length = 0;
    jpeg_mem_dest(&jpeg, &bytes, &length);
    jpeg.image_width = unsigned(upper.size()) * unsigned(width);
    jpeg.image_height = 2 * unsigned(height);
    jpeg.input_components = 3;
    jpeg.in_color_space = JCS_RGB;
    jpeg_set_defaults(&jpeg);
    jpeg_start_compress(&jpeg, TRUE);
    jpeg_write_marker(&jpeg, JPEG_APP0 + 1, reinterpret_cast<const JOCTET*>(notes.data()), unsigned(notes.size()));
    while (jpeg.next_scanline < jpeg.image_height) {
        std::string row;
        for (const char name : jpeg.next_scanline < unsigned(height) ? upper : lower)
            for (int i = 0; i < width; ++i)
                for (const float part : {ColorOf(name).r, ColorOf(name).g, ColorOf(name).b}) row += char(part * 255);
        auto* line = reinterpret_cast<JSAMPROW>(row.data());
        jpeg_write_scanlines(&jpeg, &line, 1);
    }
    jpeg_finish_compress(&jpeg);
    jpeg_destroy_compress(&jpeg);
    std::string photo(reinterpret_cast<char*>(bytes), length);
    std::free(bytes);
    return photo;
}

// Names the colours of a picture of two by two tiles, row by row from above.
std::string Tiles(const Texture& picture) {
    std::string names;
    for (const int y : {3, 1})
        for (const int x : {1, 3}) {
            const Color seen = picture.GetPixel(picture.Width() * x / 4, picture.Height() * y / 4);
            for (const char name : {'R', 'G', 'B', 'W'}) {
                const Color color = ColorOf(name);
                if (std::abs(seen.r - color.r) + std::abs(seen.g - color.g) + std::abs(seen.b - color.b) < 0.5f)
                    names += name;
            }
        }
    return names;
}

SmallPicture Read(const std::string& file) {
    return SmallPicture::FromBytes({reinterpret_cast<const uint8_t*>(file.data()), file.size()}, 512);
}

TEST(SmallPicture, ShowsAPhotoUprightHoweverTheCameraWasHeld) {
    using namespace std::literals;
    const std::string_view rows[][2] = {{"RG", "BW"}, {"GR", "WB"}, {"WB", "GR"}, {"BW", "RG"},
                                        {"RB", "GW"}, {"GW", "RB"}, {"WG", "BR"}, {"BR", "WG"}};
    for (char held = 1; held <= 8; ++held) {
        SCOPED_TRACE(int(held));
        const auto& [upper, lower] = rows[held - 1];
        const bool lies = held > 4;
        for (const std::string& notes :
             {"Exif\0\0II*\0\x08\0\0\0\x01\0\x12\x01\x03\0\x01\0\0\0"s + held + "\0\0\0\0\0\0\0"s,
              "Exif\0\0MM\0*\0\0\0\x08\0\x01\x01\x12\0\x03\0\0\0\x01\0"s + held + "\0\0\0\0\0\0"s}) {
            const auto [picture, whole] = Read(MakePhoto(upper, lower, lies ? 32 : 16, lies ? 16 : 32, notes));
            ASSERT_TRUE(picture);
            EXPECT_EQ(Tiles(*picture), "RGBW");
            EXPECT_EQ(whole, Vector2(32, 64));
            EXPECT_EQ(picture->Width(), 32);
        }
    }
    const auto [picture, whole] = Read(MakePhoto("RG", "BW", 16, 32, "Exif\0\0II*\0\xff\xff\xff\xff"s));
    ASSERT_TRUE(picture);
    EXPECT_EQ(Tiles(*picture), "RGBW") << "the notes are damaged";
}

}  // namespace
