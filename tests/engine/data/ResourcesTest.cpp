#include "engine/data/Resources.h"

#include <gtest/gtest.h>

#include "engine/data/Files.h"
#include "engine/render/Model.h"
#include "engine/render/Texture.h"
#include "support/TestWorld.h"

using namespace engine;

namespace {

struct Price {
    std::string name;
    int coins = 1;
    RECORD_FIELDS(name, coins)
};

class Wheel : public Component {
public:
    float radius = 0;
};

struct WheelFile {
    std::string model;
    RECORD_FIELDS(model)
};

const TemplateBuilder wheels("Test wheel", [](GameObject& root, const std::string& json, ResourceFolder& folder) {
    const auto file = GeneralJson::Read<WheelFile>(json);
    root.AddComponent<Wheel>().radius = folder.Load<Model>(file->model)->GetBounds().extents.x;
});

int made = 0;
const ResourceMaker<GameObject> cars(
    "Test/Cars/",
    [](const std::string& name) -> GameObject* {
        ++made;
        if (name == "Broken") throw std::runtime_error("no wheels");
        if (name == "Endless") return Resources().Load<GameObject>("Test/Cars/Endless");
        return name == "Bus" || name == "Taxi" ? &GameObject::CreateTemplate(name) : nullptr;
    },
    [] {
        return std::vector<std::string>{"Taxi", "Broken", "Bus"};
    });
const ResourceMaker<GameObject> van("Test/Cars/Van", [] { return &GameObject::CreateTemplate("White van"); });
const ResourceMaker<Texture> icon("Test/Icon", [] { return std::make_shared<Texture>(4, 4); });

}  // namespace

TEST(Resources, ComeFromMakers) {
    TestWorld world;
    made = 0;
    GameObject* bus = Resources().Load<GameObject>("Test/Cars/Bus");
    ASSERT_TRUE(bus);
    EXPECT_TRUE(bus->IsTemplate());
    EXPECT_EQ(Resources().Load<GameObject>("Test/Cars/Bus"), bus);
    EXPECT_EQ(made, 1);
    EXPECT_EQ(Resources().Load<GameObject>("Test/Cars/Van")->name, "White van");
    EXPECT_FALSE(Resources().Load<GameObject>("Test/Cars/Boat"));
    EXPECT_FALSE(Resources().Load<GameObject>("Test/Cars/Endless"));
    EXPECT_FALSE(Resources().Load<Texture>("Test/Cars/Bus"));

    // A template that was destroyed is made again.
    DestroyNow(*bus);
    EXPECT_TRUE(Resources().Load<GameObject>("Test/Cars/Bus"));

    std::vector<std::string> names;
    for (GameObject* car : Resources().LoadAll<GameObject>("Test/Cars")) names.push_back(car->name);
    EXPECT_EQ(names, (std::vector<std::string>{"Bus", "Taxi", "White van"}));
    EXPECT_TRUE(world.Logged(LogKind::Exception, "no wheels"));
    world.ExpectExceptions(1);

    const auto sprite = Resources().Load<Sprite>("Test/Icon");
    EXPECT_EQ(sprite->texture, Resources().Load<Texture>("Test/Icon"));
    EXPECT_EQ(Resources().Load<Sprite>("Test/Icon"), sprite);
}

TEST(Resources, ComeFromFiles) {
    TestWorld world;
    TemporaryFolder disk;
    const auto root = disk.path / "assets";
    const auto png = Texture(3, 2).ToPng();
    const std::pair<const char*, std::string> files[] = {
        {"assets/Shop/Prices.json", R"([{"name":"hat","coins":"5"},{"name":"cap"}])"},
        {"assets/Shop/Hat.json", R"({"name":"hat"})"},
        {"assets/Shop/Old/Cap.json", R"({"name":"cap"})"},
        {"assets/Shop/Torn.json", R"({"name":"ha)"},
        {"assets/Shop/Picture.png", std::string(png.begin(), png.end())},
        {"assets/Shop/NoPicture.png", "hello"},
        {"assets/Wheel.template", R"({"kind":"Test wheel","model":"Models/Wheel"})"},
        {"assets/Models/Wheel.json", R"({"solids":[{"ball":[4,4,4]}]})"},
        {"assets/Odd.template", R"({"kind":"Test odd"})"},
        {"secret.txt", "secret"},
    };
    for (auto& [name, content] : files) ASSERT_TRUE(Files::Write(disk.path / name, content));

    ResourceFolder folder(root);
    const auto prices = folder.Load<std::vector<Price>>("Shop/Prices");
    ASSERT_TRUE(prices);
    EXPECT_EQ(prices->at(0).coins, 5);
    EXPECT_EQ(folder.Load<Texture>("Shop/Picture")->Width(), 3);
    EXPECT_EQ(*folder.Load<std::string>("Shop/Hat"), R"({"name":"hat"})");
    EXPECT_NEAR(folder.Load<GameObject>("Wheel")->GetComponent<Wheel>()->radius, 2, 0.01f);

    EXPECT_FALSE(folder.Load<Price>("Shop/None"));
    EXPECT_FALSE(folder.Load<std::string>("../secret"));
    EXPECT_FALSE(folder.Load<std::string>((disk.path / "secret").string()));
    EXPECT_TRUE(folder.LoadAll<std::string>("..").empty());
    EXPECT_FALSE(folder.Load<Texture>("Shop/NoPicture"));
    EXPECT_FALSE(folder.Load<GameObject>("Odd"));
    for (const char* damaged : {"Shop/NoPicture.png", "Odd.template"})
        EXPECT_TRUE(world.Logged(LogKind::Error, damaged));

    std::vector<std::string> names;
    for (auto& price : folder.LoadAll<Price>("Shop")) names.push_back(price->name);
    EXPECT_EQ(names, (std::vector<std::string>{"hat", "cap"}));  // neither the file with a list nor the torn one
    EXPECT_TRUE(world.Logged(LogKind::Error, "Shop/Torn.json: "));

    auto later = folder.LoadLater<GameObject>("Wheel");
    EXPECT_FALSE(later.IsDone());
    world.RunFrames(1);
    EXPECT_EQ(later.Result(), folder.Load<GameObject>("Wheel"));
}
