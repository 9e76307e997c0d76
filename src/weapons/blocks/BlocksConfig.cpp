#include "weapons/blocks/BlocksConfig.h"

#include <algorithm>

#include "catalogue/Catalogue.h"
#include "core/LoggerHelper.h"
#include "core/PictureCache.h"
#include "engine/data/Resources.h"
#include "engine/render/Graphics.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Model.h"
#include "engine/render/ModelMesher.h"
#include "engine/render/Palette.h"
#include "engine/render/PicturePatterns.h"

namespace game {

float BlocksConfig::Block::GetScaleViaNormal(Vector3 normal) const {
    normal = normal.Normalized();
    for (int axis = 0; axis < 3; ++axis) {
        Vector3 along;
        along[axis] = 1;
        if ((normal - along).SqrLength() < 1e-10f || (normal + along).SqrLength() < 1e-10f) return sizeInGrid[axis];
    }
    return 0;
}

float BlocksConfig::Block::GetFaceSize(Vector3 normal) const {
    const float x = std::abs(normal.x), y = std::abs(normal.y), z = std::abs(normal.z);
    return (x > z && x > y) || (y > x && y > z) ? sizeInGrid.z : sizeInGrid.x;
}

SpriteRef BlocksConfig::Block::DefaultPreview() const {
    constexpr int side = 128;
    const auto draw = [mesh = mesh] {
        GameObject& model = GameObject::CreateTemplate("Block");
        auto& looks = model.AddComponent<MeshRenderer>();
        looks.mesh = mesh;
        looks.materials = {std::make_shared<Material>("Block", *PaletteColor("cream"))};
        TextureRef picture = Graphics().Portrait(model, side, Quaternion::Euler(24, 215, 0));
        Destroy(model);
        return picture;
    };
    return MakeSprite(PictureCache::GetSoon("Block" + std::string(NameOf(TypeOfBlock)), side, draw));
}

BlocksConfig::BlockRef BlocksConfig::GetBlockByType(GameObjectType type) const {
    const auto found = std::ranges::find(blocks, type, [](const BlockRef& block) { return block->TypeOfBlock; });
    return found == blocks.end() ? nullptr : *found;
}

MaterialRef BlocksConfig::GetMaterialByName(const std::string& name) const {
    const std::string original = OriginalName(name);
    for (const BlockTexture& variant : textureVariants)
        if (variant.material->name == original) return variant.material;
    return defaultMaterial;
}

std::string BlocksConfig::OriginalName(std::string name) {
    constexpr std::string_view copy = " (Instance)";
    for (size_t at; (at = name.find(copy)) != name.npos;) name.erase(at, copy.size());
    return name;
}

namespace {

struct ShapeRow {
    std::string type;
    std::vector<float> size;  // cells along x, y and z

    RECORD_FIELDS(type, size)
};

struct TextureRow {
    std::string name;
    PatternName pattern;
    ColorName color;

    RECORD_FIELDS(name, pattern, color)
};

struct BlocksTable {
    std::vector<ShapeRow> shapes;
    std::vector<TextureRow> textures;

    RECORD_FIELDS(shapes, textures)
};

// Makes the mesh of a block in white, so that it takes any paint. What is dark on the model stays darker.
MeshRef Unpainted(const Model& model) {
    auto mesh = std::make_shared<Mesh>();
    for (const Model::Part& part : model.parts)
        for (const Model::Solid& solid : part.solids) {
            Mesh one = WrapInMetres(solid.MakeMesh());
            const Color color = model.ColorOf(solid.color);
            const float light = 0.3f * color.r + 0.59f * color.g + 0.11f * color.b;
            const float shade = std::min(1.0f, 0.4f + light * 0.9f);
            one.colors.assign(one.vertices.size(), Color(shade, shade, shade));
            mesh->Append(one);
        }
    return mesh;
}

// Corners of the model's main shape. Details on its faces are left out.
std::vector<Vector3> CornersOf(const Model& model, Vector3 size) {
    std::vector<Vector3> corners;
    const auto add = [&](Vector3 corner) {
        const bool known =
            std::ranges::any_of(corners, [&](Vector3 other) { return Vector3::Distance(corner, other) < 0.01f; });
        if (!known) corners.push_back(corner);
    };
    if (model.parts.front().collider) {
        for (const float x : {-0.5f, 0.5f})
            for (const float y : {0.0f, 1.0f})
                for (const float z : {-0.5f, 0.5f}) add({x * size.x, y * size.y, z * size.z});
        return corners;
    }
    for (const Model::Solid& solid : model.parts.front().solids)
        if (solid.shape == Model::Shape::Box && !solid.collider)
            for (const Vector3 corner : solid.MakeMesh(false).vertices) add(corner);
    return corners;
}

std::shared_ptr<BlocksConfig> MakeBlocksConfig() {
    auto config = std::make_shared<BlocksConfig>();
    config->defaultMaterial = std::make_shared<Material>("Block", *PaletteColor("yellow"));
    const auto table = Resources().Load<BlocksTable>("Configs/BlocksConfig");
    if (!table) return config;
    for (const ShapeRow& row : table->shapes) {
        const auto type = EnumFromName<GameObjectType>(row.type);
        const CatalogueRow* thing = type ? FindCatalogueRow(*type) : nullptr;
        const ModelRef model = thing ? Model::Load(thing->model) : nullptr;
        if (!model || row.size.size() != 3) {
            LoggerHelper::LogError("Blocks", "there is no " + row.type);
            continue;
        }
        const Vector3 size(row.size[0], row.size[1], row.size[2]);
        config->blocks.push_back(std::make_shared<BlocksConfig::Block>(
            BlocksConfig::Block{*type, Unpainted(*model), size, CornersOf(*model, size)}));
    }
    for (const TextureRow& row : table->textures) {
        auto material = std::make_shared<Material>(row.name, PaletteColor(row.color).value_or(Color::White));
        material->texture = DrawPattern(row.pattern);
        config->textureVariants.push_back({material->texture, material});
    }
    return config;
}

const ResourceMaker<BlocksConfig> blocksConfig("Configs/BlocksConfig", MakeBlocksConfig);

}  // namespace

}  // namespace game
