#include <fstream>
#include <iostream>
#include <iterator>
#include <set>

#include "engine/render/Texture.h"

// Fails when a picture cannot be read or shows next to nothing: fewer than 50 different colours.
int main(int count, char** files) {
    int result = 0;
    for (int i = 1; i < count; ++i) {
        std::ifstream file(files[i], std::ios::binary);
        const std::vector<uint8_t> bytes{std::istreambuf_iterator<char>(file), {}};
        const auto picture = engine::Texture::FromBytes(bytes);
        std::set<uint32_t> colors;
        if (picture) {
            const auto& pixels = picture->Pixels();
            for (size_t p = 0; p < pixels.size(); p += 4)
                colors.insert(pixels[p] << 16 | pixels[p + 1] << 8 | pixels[p + 2]);
        }
        if (colors.size() >= 50) continue;
        std::cerr << files[i] << (picture ? " is blank\n" : " is not a picture\n");
        result = 1;
    }
    return result;
}
