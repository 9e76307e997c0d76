#pragma once

#include <map>

#include "core/GameObjectType.h"
#include "engine/base/Component.h"
#include "engine/base/Static.h"
#include "engine/render/Texture.h"
#include "engine/ui/Image.h"

namespace game {

// The picture of an item of the panel: its object, photographed when the player first sees it. A frame takes only a few
// pictures, so that a full page appears bit by bit instead of holding up the game.
class ItemPicture : public Component {
public:
    GameObjectType type = GameObjectType::None;
    ChapterType chapter = ChapterType::None;
    std::string resource;  // the template of what has no type
    Ref<Image> image;

    // Takes it at once if nobody has done so yet. Null for what the catalogue lacks.
    static SpriteRef Of(GameObjectType type);
    static SpriteRef Of(const std::string& resource) { return Photograph(resource); }

    void Update() override;

private:
    bool IsInSight() const;
    void Take();
    static SpriteRef Photograph(ChapterType chapter, GameObjectType type);
    static SpriteRef Photograph(const std::string& resource);

    static inline Static<std::map<GameObjectType, SpriteRef>> pictures;
    static inline Static<double> frame;  // time of the frame that took the last pictures
    static inline Static<double> spent;  // seconds in that frame
};

}  // namespace game
