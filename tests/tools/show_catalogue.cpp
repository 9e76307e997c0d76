// Draws all objects of the catalogue, or of some chapters or types, with their names into one picture:
//     show_catalogue sheet.png [--size 256] [Vehicles | WhiteCar]...
#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <iostream>

#include "SavePicture.h"
#include "catalogue/Catalogue.h"
#include "engine/base/World.h"
#include "engine/data/Resources.h"
#include "engine/render/Graphics.h"
#include "engine/render/Palette.h"
#include "engine/render/Window.h"
#include "engine/ui/Text.h"

namespace game {
namespace {

constexpr int line = 18;
int side = 128;  // pixels a side of each picture

class Sheet : public Component {
public:
    std::vector<std::pair<std::string, TextureRef>> pictures;
    int columns = 1;

    void LateUpdate() override {
        Painter& painter = ScreenPainter();
        const float height = painter.size.y;
        painter.Quad(nullptr, {{0, 0}, {0, height}, {painter.size.x, height}, {painter.size.x, 0}}, {},
                     *PaletteColor("cream"));
        for (size_t i = 0; i < pictures.size(); ++i) {
            const float x = float(i % columns) * side, y = height - float(i / columns + 1) * (side + line);
            painter.Quad(pictures[i].second,
                         {{x, y + line}, {x, y + line + side}, {x + side, y + line + side}, {x + side, y + line}},
                         {0, 0, 1, 1}, Color::White);
            PaintText(painter, pictures[i].first, {x + 3, y + line}, {.size = 12, .color = *PaletteColor("dark")});
        }
    }
};

int Run(const std::string& file, const std::vector<std::string>& wanted) {
    std::vector<std::pair<std::string, std::string>> shown;  // path and title
    World world;
    const World::Scope scope(world);
    for (const CatalogueChapter& chapter : LoadCatalogue())
        for (auto& [type, row] : chapter.rows)
            if (wanted.empty() || std::ranges::count(wanted, NameOf(chapter.chapter)) ||
                std::ranges::count(wanted, row.type))
                shown.emplace_back(TemplatePath(chapter.chapter, type), row.title.empty() ? row.type : row.title);
    if (shown.empty()) {
        std::cerr << "nothing in the catalogue has such a name\n";
        return 1;
    }
    const int columns = std::min(int(shown.size()), std::max(4, int(std::sqrt(shown.size() * 1.8))));
    const int rows = (int(shown.size()) + columns - 1) / columns;
    Window window({.title = "Catalogue", .width = columns * side, .height = rows * (side + line), .offscreen = true});
    Graphics().Attach(&window);
    world.Step(0);

    Sheet& sheet = GameObject::Create("Sheet").AddComponent<Sheet>();
    sheet.columns = columns;
    for (auto& [path, title] : shown) {
        GameObject* object = Resources().Load<GameObject>(path);
        if (!object) continue;
        sheet.pictures.emplace_back(title, Graphics().Portrait(*object, side));
    }
    for (int frame = 0; frame < 2; ++frame) world.Step(1.0 / 60);
    SavePicture(*Graphics().Capture(), file);
    Graphics().Attach(nullptr);
    return 0;
}

}  // namespace
}  // namespace game

int main(int count, char** arguments) {
    std::vector<std::string> words(arguments + 1, arguments + count);
    if (const auto size = std::ranges::find(words, "--size"); words.end() - size > 1) {
        game::side = std::clamp(std::atoi(size[1].c_str()), 16, 1024);
        words.erase(size, size + 2);
    }
    if (words.empty()) {
        std::cerr << "show_catalogue sheet.png [--size pixels] [CHAPTER or TYPE]...\n";
        return 2;
    }
    return game::Run(words[0], {words.begin() + 1, words.end()});
}
