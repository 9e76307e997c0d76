#pragma once

#include <fstream>
#include <string>

#include "engine/render/Texture.h"

// Copies a picture onto a sheet with this number of columns. Index 0 is at the upper left.
inline void PutOnSheet(engine::Texture& sheet, const engine::Texture& picture, int index, int columns) {
    const int left = index % columns * picture.Width();
    const int bottom = sheet.Height() - (index / columns + 1) * picture.Height();
    for (int y = 0; y < picture.Height(); ++y)
        for (int x = 0; x < picture.Width(); ++x) sheet.SetPixel(left + x, bottom + y, picture.GetPixel(x, y));
}

inline void SavePicture(const engine::Texture& picture, const std::string& file) {
    const auto png = picture.ToPng();
    std::ofstream(file, std::ios::binary).write(reinterpret_cast<const char*>(png.data()), std::streamsize(png.size()));
}
