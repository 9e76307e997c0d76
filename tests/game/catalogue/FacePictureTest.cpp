#include "catalogue/FacePicture.h"

#include <gtest/gtest.h>

#include <string>

using namespace game;

TEST(FacePicture, IsTheSameForItsSeedAndAnotherForTheNext) {
    const auto face = DrawFace(5, "angry cat", 64), again = DrawFace(5, "angry cat", 64);
    EXPECT_EQ(face[0]->Pixels(), again[0]->Pixels());
    // Mean difference of two pictures, 0 to 1.
    auto difference = [](const Texture& a, const Texture& b) {
        double sum = 0;
        for (size_t i = 0; i < a.Pixels().size(); ++i) sum += std::abs(a.Pixels()[i] - b.Pixels()[i]) / 255.0;
        return sum / double(a.Pixels().size());
    };
    std::vector<TextureRef> faces;
    for (uint32_t seed = 0; seed < 8; ++seed) faces.push_back(DrawFace(seed, "", 64)[0]);
    for (size_t a = 0; a < faces.size(); ++a)
        for (size_t b = 0; b < a; ++b) EXPECT_GT(difference(*faces[a], *faces[b]), 0.04) << a << " and " << b;
    for (const TextureRef& frame : face) EXPECT_LT(difference(*frame, *face[0]), 0.1);
}

TEST(FacePicture, PaintsThingsInTheColourNamedBeforeThem) {
    for (const std::string thing : {"beanie", "beard",   "bowler",  "bowtie",   "cap",   "crown",     "curlers",
                                    "fan",    "glasses", "goggles", "headband", "horns", "moustache", "nightcap",
                                    "patch",  "rotor",   "scarf",   "shades",   "straw", "suit",      "wreath"})
        EXPECT_TRUE(DrawFace(5, "red " + thing, 32)[0]->Pixels() != DrawFace(5, "blue " + thing, 32)[0]->Pixels())
            << thing;
}
