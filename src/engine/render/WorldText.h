#pragma once

#include <string>
#include <vector>

#include "engine/render/Renderer.h"

namespace engine {

// Letters that stand in the world: signs, numbers, names. The right way round by who looks along the object's forward
// direction. The middle of the text is at the object; with another alignment its left or right edge.
class WorldText : public Renderer {
public:
    enum class Align { Left, Center, Right };

    std::string text;  // "\n" begins a line
    Color color;
    float lineHeight = 0.3f;  // in metres
    bool bold = false;
    Align align = Align::Center;

    WorldText();

    float Width() const;  // of the longest line, in metres before the object's scale

    Bounds GetBounds() const override;
    void Collect(DrawList& list) override;

private:
    struct Letter {
        TextureRef texture;
        Rect part, box;  // in the texture, and below the object in metres
    };
    std::vector<Letter> Letters() const;
};

}  // namespace engine
