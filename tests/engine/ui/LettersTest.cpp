#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "engine/base/Utf8.h"
#include "engine/ui/Font.h"
#include "engine/ui/LetterOrder.h"
#include "engine/ui/Text.h"
#include "support/TestWorld.h"

// Letters of all scripts, in the order and shape in which they are drawn.
namespace engine {
namespace {

// The letters of a text as they are drawn from left to right. "|" separates rows.
std::string Seen(std::string_view text) {
    std::vector<char32_t> letters = Letters(text);
    const LetterOrder order(letters);
    std::string seen;
    for (size_t first = 0, end; first <= letters.size(); first = end + 1) {
        end = size_t(std::find(letters.begin() + ptrdiff_t(first), letters.end(), U'\n') - letters.begin());
        for (const size_t i : order.OfRow(first, end))
            if (!HasNoShape(letters[i])) AppendLetter(seen, letters[i]);
        if (end < letters.size()) seen += '|';
    }
    return seen;
}

// Number of letters that are drawn in each row of a text.
std::vector<int> Rows(std::string_view text, const TextStyle& style, float width) {
    std::vector<int> rows;
    float low = 0;
    for (const auto& batch : LayOutText(text, style, width, 1).batches)
        for (size_t i = 0; i < batch.vertices.size(); i += 6) {
            const float top = batch.vertices[i + 1].position.y;
            if (rows.empty() || top < low - style.size * 0.7f) {
                low = top;
                rows.push_back(0);
            }
            ++rows.back();
        }
    return rows;
}

TEST(LettersOfAllScripts, StandInTheirOrderAndTurnNothingElseRound) {
    const struct {
        std::string text, seen;
    } cases[] = {
        {"plain [Eve]:ok", "plain [Eve]:ok"},
        {"שלום", "םולש"},
        {"say שלום twice", "say םולש twice"},
        {"אב\nגד", "בא|דג"},
        {"محمد", "ﺪﻤﺤﻣ"},  // the letters take their joined shapes
        {"لا", "ﻻ"},
        {"[" + AsTyped("שרה") + "]:" + AsTyped("כן, 12!"), "[הרש]:!12 ,ןכ"},
        {"[" +
             AsTyped("\u202e"
                     "Eve") +
             "]:ok",
         "[Eve]:ok"},
        {"[" +
             AsTyped("\u2067"
                     "Eve\u2066") +
             "]:" + AsTyped("שלום\u202e") + " end",
         "[Eve]:םולש end"},
    };
    for (const auto& [text, seen] : cases) EXPECT_EQ(Seen(text), seen) << text;
}

TEST(LettersOfAllScripts, KeepTheirColorAndTheirRow) {
    TestWorld world;
    const TextStyle style;
    const auto set = LayOutText("<color=red>א</color>ב", style, 0, 1);
    ASSERT_EQ(set.batches.size(), 1u);
    const auto& vertices = set.batches[0].vertices;
    EXPECT_EQ(vertices.at(0).color.g, 1) << "the second letter stands on the left";
    EXPECT_LT(vertices.at(6).color.g, 0.5f);

    const std::string first = "שלום", second = "כולם";
    const float width = LayOutText(first, style, 0, 1).size.x * 1.2f;
    const auto wrapped = LayOutText(first + " " + second, style, width, 1).batches.at(0).vertices;
    const auto written = LayOutText(first + "\n" + second, style, width, 1).batches.at(0).vertices;
    ASSERT_EQ(wrapped.size(), written.size());
    for (size_t i = 0; i < wrapped.size(); ++i) EXPECT_EQ(wrapped[i].position, written[i].position) << i;
}

TEST(LettersOfAllScripts, FillTheirRows) {
    TestWorld world;
    TextStyle style;
    const float wide = LayOutText("中", style, 0, 1).size.x;
    std::string chinese;
    for (int i = 0; i < 12; ++i) chinese += "中";
    EXPECT_EQ(Rows("ab " + chinese, style, wide * 8.1f).size(), 2u) << "the first word isn't left alone";
    style.rowIndent = wide * 3;
    EXPECT_EQ(Rows(chinese, style, wide * 8.1f), (std::vector{8, 4}));
    EXPECT_EQ(Rows(chinese + chinese, style, wide * 8.1f), (std::vector{8, 5, 5, 5, 1}))
        << "all but the first stand in";

    // Neither an accent nor a vowel sign begins a row.
    for (const std::string sign : {"ก\u0e33", "e\u0301", "👍\U0001f3fd", "か\u3099"}) {
        std::string text;
        for (int i = 0; i < 9; ++i) text += sign;
        for (float width = wide; width < wide * 6; width += wide / 7) {
            const TextStyle plain;
            const float one = LayOutText(sign, plain, 0, 1).size.x;
            const float rows = std::ceil(9 / std::floor(std::max(1.0f, width / one + 0.001f)));
            EXPECT_EQ(LayOutText(text, plain, width, 1).size.y, LayOutText("x", plain, 0, 1).size.y * rows)
                << sign << " " << width;
        }
    }
}

TEST(LettersOfAllScripts, HaveAShapeAndTakeLittleMemory) {
    Font& font = Font::Default();
    const Rect box = font.Get(0x10fff0, 20).part;
    for (const char32_t letter : U"日本한국ไทยשلЖΩ😀👍♥")
        if (letter) {
            const Font::Glyph glyph = font.Get(letter, 20);
            EXPECT_TRUE(glyph.texture && glyph.part.x != box.x) << std::hex << uint32_t(letter);
        }
    EXPECT_EQ(font.Get(0x10fff1, 20).part.x, box.x) << "what no font has shares one picture";
    EXPECT_FALSE(CanBeSeen(" \u00a0\u2003\u200b\u2800\u3164\u3000\ufe0f"));
    EXPECT_TRUE(CanBeSeen("\u3164."));

    std::vector<std::weak_ptr<Texture>> sheets;
    const TextureRef held = font.Get(0x4e00, 256).texture;
    for (char32_t letter = 0x4e00; letter < 0x4e00 + 400; ++letter) {
        const TextureRef& sheet = font.Get(letter, 256).texture;
        if (sheets.empty() || sheets.back().lock() != sheet) sheets.push_back(sheet);
    }
    EXPECT_GT(sheets.size(), 20u);
    EXPECT_LE(std::ranges::count_if(sheets, [](auto& sheet) { return !sheet.expired(); }), 17);
}

}  // namespace
}  // namespace engine
