#pragma once

#include "engine/ui/Graphic.h"

namespace engine {

// Shows a sprite, or a plain colour if there is none.
class Image : public Graphic {
public:
    enum class Type {
        Simple,
        Sliced,  // the sprite's border keeps its size
        Filled,  // only a part is shown
    };
    enum class Fill { Horizontal, Vertical, Radial };  // from the left, the bottom, or clockwise from the top

    SpriteRef sprite;
    SpriteRef overrideSprite;  // while set, shown instead of `sprite`
    Type type = Type::Simple;
    bool preserveAspect = false;
    Fill fill = Fill::Horizontal;
    float fillAmount = 1;      // 0 to 1
    bool fillFromEnd = false;  // from the right, the top, or anticlockwise

    const SpriteRef& Shown() const { return overrideSprite ? overrideSprite : sprite; }

    void Paint(CanvasBrush& brush) override;
    Vector2 PreferredSize(float width) const override;
    static void PaintSliced(CanvasBrush& brush, Rect rect, const Sprite& shown, Color tint);

private:
    void PaintRadial(CanvasBrush& brush, Rect rect, const TextureRef& texture, Rect uv, Color tint) const;
};

// Shows a whole texture, such as a render texture, or a part of it.
class RawImage : public Graphic {
public:
    TextureRef texture;
    Rect part{0, 0, 1, 1};

    void Paint(CanvasBrush& brush) override;
};

}  // namespace engine
