#include "engine/data/Json.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>
#include <map>
#include <random>

#include "engine/base/Value.h"
#include "engine/data/Base64.h"

using namespace engine;

namespace {

enum class Side { Player, Enemies = 3 };

struct Part {
    std::string name;
    float size = 1;
    RECORD_FIELDS(name, size)
};

struct Creature {
    Side side = Side::Enemies;
    std::string title = "none";
    Vector3 scale{1, 1, 1};
    std::vector<Part> parts;
    bool alive = true;
    int64_t id = 0;
    std::optional<Part> hat;
    std::optional<std::string> owner;
    static constexpr float Version = 0.1f;
    RECORD_FIELDS(side, title, scale, parts, alive, id, hat, owner, Version)
};

struct Answer {
    std::map<std::string, int> prices;
    ValueTable mixed;
    Bytes picture;
    uint8_t small = 7;
    RECORD_FIELDS(prices, mixed, picture, small)
};

}  // namespace

TEST(Json, TheDialectsDifferInWhatIsAbsent) {
    Creature creature;
    creature.parts = {{"leg \"left\"\n", 0.3f}};
    EXPECT_EQ(PlainJson::Write(creature),
              R"({"side":3,"title":"none","scale":{"x":1,"y":1,"z":1},"parts":[{"name":"leg \"left\"\n","size":0.3}],)"
              R"("alive":true,"id":0,"hat":{"name":"","size":1},"owner":"","Version":0.1})");
    EXPECT_EQ(GeneralJson::Write(creature),
              R"({"side":3,"title":"none","scale":{"x":1,"y":1,"z":1},"parts":[{"name":"leg \"left\"\n","size":0.3}],)"
              R"("alive":true,"id":0,"hat":null,"owner":null,"Version":0.1})");
    EXPECT_THROW(PlainJson::Write(Answer()), std::logic_error);
}

TEST(Json, TextsMayBeRecordsThemselves) {
    EXPECT_EQ(PlainJson::Write(Part{"\\\"a\\", 2}), R"({"name":"\\\"a\\","size":2})");
    std::string text = "C:\\\"maps\"\\";
    for (int depth = 0; depth < 3; ++depth) text = PlainJson::Write(Part{text});
    for (int depth = 0; depth < 3; ++depth) {
        const auto part = PlainJson::Read<Part>(text);
        ASSERT_TRUE(part) << text;
        text = part->name;
    }
    EXPECT_EQ(text, "C:\\\"maps\"\\");
}

TEST(Json, IndentsByTwo) {
    EXPECT_EQ(
        GeneralJson::Write(std::vector<Part>{{"a", 2}, {"b", 3}}, JsonStyle::Indented),
        "[\n  {\n    \"name\": \"a\",\n    \"size\": 2\n  },\n  {\n    \"name\": \"b\",\n    \"size\": 3\n  }\n]");
    EXPECT_EQ(GeneralJson::Write(std::vector<Part>(), JsonStyle::Indented), "[]");
}

TEST(Json, ReadsWhatFitsAndKeepsDefaults) {
    // Members in another order, one that the record lacks, and some of the wrong kind.
    const auto creature = PlainJson::Read<Creature>(
        R"({"id":9007199254740993,"colour":[{}],"title":null,"scale":{"y":2},"parts":[{"size":"big"},5],"alive":1})");
    ASSERT_TRUE(creature);
    EXPECT_EQ(creature->id, 9007199254740993);
    EXPECT_EQ(creature->title, "none");
    EXPECT_EQ(creature->scale, Vector3(1, 2, 1));
    EXPECT_EQ(creature->parts.size(), 2u);
    EXPECT_EQ(creature->parts[0].size, 1);
    EXPECT_TRUE(creature->alive);
    EXPECT_FALSE(creature->hat);
    EXPECT_EQ(creature->side, Side::Enemies);
}

// Long texts without escapes, such as pictures, are not read letter by letter.
TEST(Json, ReadsLongTextsAmongOthers) {
    const std::string picture(5000, 'x');
    const std::map<std::string, std::string> texts = {
        {"a", picture + "1"},  {"b\"\\", picture + "\\"}, {"c", picture + "\"" + picture}, {"d", ""},
        {"e", picture + "\n"}, {picture, "short"},        {picture + "ä", picture}};
    EXPECT_EQ((GeneralJson::Read<std::map<std::string, std::string>>(GeneralJson::Write(texts))), texts);
    EXPECT_FALSE(GeneralJson::Read<std::string>("\"" + picture)) << "cut off";
}

TEST(Json, GeneralTextsNameTheirProblem) {
    std::string problem;
    const auto answer = GeneralJson::Read<Answer>(
        R"({"prices":{"HELLO":"250","bye":3.0},"mixed":{"b":1,"a":[0.5,null,"x"]},"picture":"AAH/"})", &problem);
    ASSERT_TRUE(answer) << problem;
    EXPECT_EQ(answer->prices, (std::map<std::string, int>{{"HELLO", 250}, {"bye", 3}}));
    EXPECT_EQ(answer->picture, (Bytes{0, 1, 255}));
    EXPECT_EQ(GeneralJson::Write(*answer),
              R"({"prices":{"HELLO":250,"bye":3},"mixed":{"b":1,"a":[0.5,null,"x"]},"picture":"AAH/","small":7})");

    const std::pair<const char*, const char*> damaged[] = {
        {R"({"prices":{"HELLO":"a lot"}})", "\"HELLO\" is not a whole number"},
        {R"({"small":256})", "\"small\" is not a number of this size"},
        {R"({"prices":[]})", "\"prices\" is not a record"},
        {"[]", "the text is not a record"},
        {R"({"prices":)", "line 1"},
        {"{} {}", "line 1"},
    };
    for (auto& [text, expected] : damaged) {
        EXPECT_FALSE(GeneralJson::Read<Answer>(text, &problem)) << text;
        EXPECT_NE(problem.find(expected), std::string::npos) << problem;
    }
    for (const char* nothing : {"", " \n", "null"}) {
        EXPECT_FALSE(GeneralJson::Read<Answer>(nothing, &problem));
        EXPECT_EQ(problem, "");
    }
}

TEST(Json, FractionsReadBackExactly) {
    std::mt19937 random(1);
    std::vector<float> numbers = {0.1f, -0.0f, 1e-45f, 16777217.0f, std::numeric_limits<float>::max()};
    while (numbers.size() < 20000) {
        const float number = std::bit_cast<float>(uint32_t(random()));
        if (std::isfinite(number)) numbers.push_back(number);
    }
    const auto read = PlainJson::Read<std::vector<float>>(PlainJson::Write(numbers));
    ASSERT_EQ(read->size(), numbers.size());
    for (size_t i = 0; i < numbers.size(); ++i)
        ASSERT_EQ(std::bit_cast<uint32_t>((*read)[i]), std::bit_cast<uint32_t>(numbers[i])) << numbers[i];
    EXPECT_EQ(PlainJson::Write(Vector2(NAN, INFINITY)), R"({"x":0,"y":0})");
}

TEST(Json, SurvivesDamagedTexts) {
    Creature creature;
    creature.title = "a\x01 \xF0\x9F\x98\x80 \xFF";  // the last byte is not valid UTF-8
    creature.hat = Part{"top", 2};
    creature.parts.resize(3);
    const std::string text = GeneralJson::Write(creature);
    EXPECT_EQ(GeneralJson::Read<Creature>(text)->title, "a\x01 \xF0\x9F\x98\x80 \xEF\xBF\xBD");

    std::mt19937 random(1);
    const std::string_view letters = "{}[]\",:0-.eEntf\\u\xFF ";
    for (int i = 0; i < 20000; ++i) {
        std::string damaged = text;
        for (int k = 0; k < 3; ++k) damaged[random() % damaged.size()] = letters[random() % letters.size()];
        if (i % 4 == 0) damaged.resize(random() % damaged.size());
        PlainJson::Read<Creature>(damaged);
        GeneralJson::Read<Creature>(damaged);
        GeneralJson::Read<Value>(damaged);
    }
    std::string problem;
    EXPECT_FALSE(GeneralJson::Read<Value>(std::string(1000000, '['), &problem));
    EXPECT_EQ(problem, "nested too deeply");
}

TEST(Base64, TurnsBytesIntoTextAndBack) {
    const std::pair<std::string_view, std::string_view> cases[] = {
        {"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {"foobar", "Zm9vYmFy"}, {"\xFB\xFF", "+/8="}};
    for (auto& [plain, text] : cases) {
        const Bytes bytes(plain.begin(), plain.end());
        EXPECT_EQ(ToBase64(bytes), text);
        EXPECT_EQ(FromBase64(text), bytes);
    }
    for (const char* wrong : {"Zg=", "Zm9", "Z===", "Zg==Zg==", "Zm 9v", "Zm9\xFF"})
        EXPECT_FALSE(FromBase64(wrong)) << wrong;
}
