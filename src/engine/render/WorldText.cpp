#include "engine/render/WorldText.h"

#include <algorithm>

#include "engine/base/Transform.h"
#include "engine/render/Frustum.h"
#include "engine/render/LineBand.h"
#include "engine/ui/Font.h"
#include "engine/ui/LetterOrder.h"

namespace engine {

namespace {

constexpr int pixels = 64;  // size at which letters are drawn into their texture

}  // namespace

WorldText::WorldText() {
    materials = {PlainMaterial()};
    castsShadows = false;
}

std::vector<WorldText::Letter> WorldText::Letters() const {
    Font& font = Font::Default();
    const float scale = lineHeight / font.LineHeight(pixels);
    std::vector<Letter> letters;
    std::vector<char32_t> all = engine::Letters(text);
    const LetterOrder order(all);
    const auto lines = std::ranges::count(all, U'\n') + 1;
    float base = lines * lineHeight / 2 - font.Ascent(pixels) * scale;
    for (size_t first = 0, end; first <= all.size(); first = end + 1) {
        end = size_t(std::find(all.begin() + ptrdiff_t(first), all.end(), U'\n') - all.begin());
        const size_t lineStart = letters.size();
        float pen = 0;
        for (const size_t i : order.OfRow(first, end)) {
            const Font::Glyph& glyph = font.Get(all[i], pixels, bold);
            if (glyph.texture)
                letters.push_back({glyph.texture,
                                   glyph.part,
                                   {pen + glyph.box.x * scale, base + glyph.box.y * scale, glyph.box.width * scale,
                                    glyph.box.height * scale}});
            pen += glyph.advance * scale;
        }
        const float shift = align == Align::Left ? 0 : align == Align::Center ? -pen / 2 : -pen;
        for (size_t i = lineStart; i < letters.size(); ++i) letters[i].box.x += shift;
        base -= lineHeight;
    }
    return letters;
}

float WorldText::Width() const {
    float left = 0, right = 0;
    for (const Letter& letter : Letters()) {
        left = std::min(left, letter.box.x);
        right = std::max(right, letter.box.x + letter.box.width);
    }
    return right - left;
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
    // From behind, the letters would be mirrored, so nothing is drawn.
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
