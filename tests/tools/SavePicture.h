#pragma once

#include <fstream>
#include <string>

#include "engine/render/Texture.h"

inline void SavePicture(const engine::Texture& picture, const std::string& file) {
    const auto png = picture.ToPng();
    std::ofstream(file, std::ios::binary).write(reinterpret_cast<const char*>(png.data()), std::streamsize(png.size()));
}
