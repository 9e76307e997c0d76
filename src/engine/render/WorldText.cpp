#include "engine/render/WorldText.h"

#include <algorithm>

#include "engine/base/Transform.h"
#include "engine/render/Frustum.h"
#include "engine/render/LineBand.h"
#include "engine/ui/Font.h"

namespace engine {

namespace {

constexpr int pixels = 64;  // that letters are drawn with

}  // namespace

WorldText::WorldText() {
    materials = {PlainMaterial()};
    castsShadows = false;
}

std::vector<WorldText::Letter> WorldText::Letters() const {
    Font& font = Font::Default();
    const float scale = lineHeight / font.LineHeight(pixels);
    std::vector<Letter> letters;
    const auto all = engine::Letters(text);
    const auto lines = std::ranges::count(all, U'\n') + 1;
    float pen = 0, base = lines * lineHeight / 2 - font.Ascent(pixels) * scale;
    size_t lineStart = 0;
    auto endLine = [&] {
        const float shift = align == Align::Left ? 0 : align == Align::Center ? -pen / 2 : -pen;
        for (; lineStart < letters.size(); ++lineStart) letters[lineStart].box.x += shift;
        pen = 0;
        base -= lineHeight;
    };
    for (char32_t letter : all) {
        if (letter == U'\n') {
            endLine();
            continue;
        }
        const Font::Glyph& glyph = font.Get(letter, pixels, bold);
        if (glyph.texture)
            letters.push_back({glyph.texture,
                               glyph.part,
                               {pen + glyph.box.x * scale, base + glyph.box.y * scale, glyph.box.width * scale,
                                glyph.box.height * scale}});
        pen += glyph.advance * scale;
    }
    endLine();
    return letters;
}

Bounds WorldText::GetBounds() const {
    Bounds bounds;
    bool first = true;
    for (const Letter& letter : Letters()) {
        const Vector3 low{letter.box.x, letter.box.y}, high = low + Vector3(letter.box.Size());
        if (first) bounds.center = low;
        bounds.Encapsulate(Bounds::FromMinMax(low, high));
        first = false;
    }
    return Transformed(bounds, transform.LocalToWorld());
}

void WorldText::Collect(DrawList& list) {
    if (materials.empty() || !materials[0]) return;
    // From behind they would be mirrored.
    if (Vector3::Dot(transform.Forward(), transform.Position() - list.viewer.position) <= 0) return;
    std::vector<Letter> letters = Letters();
    // Letters that share a texture are drawn together.
    std::ranges::stable_sort(letters, {}, &Letter::texture);
    const Matrix4& place = transform.LocalToWorld();
    const Vector3 normal = -transform.Forward();
    std::vector<DrawVertex>* triangles = nullptr;
    for (size_t i = 0; i < letters.size(); ++i) {
        if (i == 0 || letters[i].texture != letters[i - 1].texture) {
            const auto shown = std::make_shared<Material>(*materials[0]);
            shown->texture = letters[i].texture;
            triangles = &list.Triangles(shown);
        }
        const Rect& box = letters[i].box;
        AddQuad(*triangles,
                {place.Point({box.x, box.y}), place.Point({box.x, box.y + box.height}),
                 place.Point({box.x + box.width, box.y + box.height}), place.Point({box.x + box.width, box.y})},
                letters[i].part, color, normal);
    }
}

}  // namespace engine
