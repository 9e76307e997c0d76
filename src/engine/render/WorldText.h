#pragma once

#include <string>
#include <vector>

#include "engine/render/Renderer.h"

namespace engine {

// Text that stands in the world: signs, numbers, names. It is read along the object's forward direction. Its middle is
// at the object; with another alignment its left or right edge.
class WorldText : public Renderer {
public:
    enum class Align { Left, Center, Right };

    std::string text;  // "\n" begins a line
    Color color;
    float lineHeight = 0.3f;  // in metres
    bool bold = false;
    Align align = Align::Center;

    WorldText();

    float Width() const;  // width of the longest line in metres, without the object's scale

    Bounds GetBounds() const override;
    void Collect(DrawList& list) override;

private:
    struct Letter {
        TextureRef texture;
        Rect part, box;  // `part` in the texture; `box` relative to the object, in metres
    };
    std::vector<Letter> Letters() const;
};

}  // namespace engine
