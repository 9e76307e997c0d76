#include "catalogue/Catalogue.h"

#include <algorithm>
#include <set>

#include "core/Format.h"
#include "core/LoggerHelper.h"
#include "engine/base/Static.h"
#include "engine/data/Resources.h"
#include "engine/render/Model.h"

namespace game {

namespace {

struct PartEntry {
    std::string archetype;
    int order;
    ArchetypePart::Build build;
};

std::vector<PartEntry>& Parts() {
    static std::vector<PartEntry> parts;
    return parts;
}

bool IsArchetype(const std::string& name) {
    return std::ranges::any_of(Parts(), [&](const PartEntry& part) { return part.archetype == name; });
}

const Static<std::vector<CatalogueChapter>> catalogue;

void ReadCatalogue() {
    std::set<GameObjectType> numbered;  // types that only a line names: the first such line counts
    for (int number = int(ChapterType::Vorlims); number <= int(ChapterType::Magic); ++number) {
        CatalogueChapter chapter{ChapterType(number), {}};
        const auto rows =
            Resources().Load<std::vector<CatalogueRow>>("catalogue/" + std::string(NameOf(chapter.chapter)));
        if (!rows) continue;
        for (const CatalogueRow& row : *rows) {
            const auto type = EnumFromName<GameObjectType>(row.type);
            if (!IsArchetype(row.archetype))
                LoggerHelper::LogError("Catalogue", row.type + ": there is no archetype " + row.archetype);
            if (row.number != 0 && (!type || int(*type) != row.number || !numbered.insert(*type).second))
                LoggerHelper::LogError("Catalogue",
                                       Format("{0} is left out: its name or its number {1} is taken, or the "
                                              "number isn't above 10000",
                                              row.type, row.number));
            else if (type)
                chapter.rows.emplace_back(*type, row);
            else
                LoggerHelper::LogError("Catalogue", "there is no type " + row.type + ": a new one says its number");
        }
        catalogue->push_back(std::move(chapter));
    }
}

void Build(GameObjectType type, const CatalogueRow& row, GameObject& root) {
    for (const PartEntry& part : Parts())
        if (part.archetype == "*" || part.archetype == row.archetype) part.build(type, row, root);
}

// Makes a template by its path: "Vehicles/WhiteCar", or "Vehicles/WhiteCar red" with another main colour.
GameObject* MakeTemplate(const std::string& path) {
    const size_t slash = path.find('/'), space = path.find(' ');
    const auto chapter = EnumFromName<ChapterType>(path.substr(0, slash));
    const auto type = EnumFromName<GameObjectType>(path.substr(slash + 1, space - slash - 1));
    for (const CatalogueChapter& each : LoadCatalogue()) {
        if (each.chapter != chapter) continue;
        for (auto& [rowType, row] : each.rows) {
            if (rowType != type) continue;
            CatalogueRow looks = row;
            if (space != path.npos) looks.colors["main"] = path.substr(space + 1);
            GameObject& root = GameObject::CreateTemplate(row.type);
            Build(*type, looks, root);
            return &root;
        }
    }
    return nullptr;
}

std::vector<std::string> TemplateNames() {
    std::vector<std::string> names;
    for (const CatalogueChapter& chapter : LoadCatalogue())
        for (auto& [type, row] : chapter.rows) names.push_back(std::string(NameOf(chapter.chapter)) + "/" + row.type);
    return names;
}

const ResourceMaker<GameObject> templates("PrefabsForLoad/", MakeTemplate, TemplateNames);
// The iOS edition loads its picture monsters from a folder of their own.
const ResourceMaker<GameObject> iosVorlims(
    "iOS/Content/Prefabs/Vorlims/", [](const std::string& name) { return MakeTemplate("Vorlims/" + name); },
    [] { return std::vector<std::string>(); });

// --- Packs ---

// An object in a pack: {"kind": "object", "row": {"archetype": "humanoid", …}}. If the game knows the type, the object
// replaces its template. Without a type the name of the file is used.
struct ObjectTemplate {
    CatalogueRow row;

    RECORD_FIELDS(row)
};

// Returns what is wrong with a row of a pack, or an empty text. Packs come from outside, so they are checked before
// anything is built.
std::string ProblemOf(const CatalogueRow& row) {
    const auto isWithin = [](float number, float most) { return number >= 0 && number <= most; };
    if (!IsArchetype(row.archetype)) return "there is no archetype " + row.archetype;
    if (!isWithin(row.scale, 50) || row.scale == 0 || !isWithin(row.height, 50) || !isWithin(row.mass, 1e6f) ||
        !isWithin(row.health, 1e6f))
        return "a strange number";
    if (row.wears.size() > 50 || row.moves.size() > 50 || row.colors.size() > 50 || row.face.size() > 1000)
        return "a long list";
    std::vector<std::string> models;
    if (!row.model.empty()) models.push_back(row.model);
    if (!row.body.empty()) models.push_back("people/" + row.body);
    if (!row.head.empty()) models.push_back("people/" + row.head);
    for (const std::string& worn : row.wears) models.push_back("people/" + worn);
    for (const std::string& model : models)
        if (Model::Load(model)->parts.size() == 1 && Model::Load(model)->parts[0].solids.empty())
            return "there is no model " + model;
    return "";
}

const TemplateBuilder objects("object", [](GameObject& root, const std::string& json, ResourceFolder&) {
    std::string problem;
    const auto file = GeneralJson::Read<ObjectTemplate>(json, &problem);
    if (file && problem.empty()) problem = ProblemOf(file->row);
    if (!problem.empty()) throw std::runtime_error(root.name + ".template: " + problem);
    CatalogueRow row = file->row;
    if (row.type.empty()) row.type = root.name;
    Build(EnumFromName<GameObjectType>(row.type).value_or(GameObjectType::LoadedBundle), row, root);
});

}  // namespace

const std::vector<CatalogueChapter>& LoadCatalogue() {
    if (catalogue->empty()) ReadCatalogue();
    return *catalogue;
}

const CatalogueRow* FindCatalogueRow(GameObjectType type) {
    for (const CatalogueChapter& chapter : LoadCatalogue())
        for (auto& [rowType, row] : chapter.rows)
            if (rowType == type) return &row;
    return nullptr;
}

ArchetypePart::ArchetypePart(std::string archetype, int order, Build build) {
    auto& parts = Parts();
    auto place = std::find_if(parts.begin(), parts.end(), [=](const PartEntry& part) { return part.order > order; });
    parts.insert(place, {std::move(archetype), order, std::move(build)});
}

std::string TemplatePath(ChapterType chapter, GameObjectType type) {
    return "PrefabsForLoad/" + std::string(NameOf(chapter)) + "/" + std::string(NameOf(type));
}

}  // namespace game
