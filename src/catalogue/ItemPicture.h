#pragma once

#include <array>
#include <functional>
#include <map>

#include "core/GameObjectType.h"
#include "engine/base/Component.h"
#include "engine/base/Static.h"
#include "engine/base/Task.h"
#include "engine/render/Texture.h"
#include "engine/ui/Image.h"

namespace game {

struct ImageData;

// Shows an item of the panel as a picture of its object, which is taken when the player first sees the item. Only a few
// pictures are taken in each frame, so that a full page fills bit by bit instead of stopping the game.
class ItemPicture : public Component {
public:
    GameObjectType type = GameObjectType::None;
    ChapterType chapter = ChapterType::None;
    std::string resource;  // path of the template, for things without a type
    Ref<Image> image;

    // Returns the picture, and takes it now if there is none yet. Null if the catalogue has no such type.
    static SpriteRef Of(GameObjectType type);
    static SpriteRef Of(const std::string& resource) { return Photograph(resource); }
    // Shows the picture of something that the player has made, of the given type. `stored` returns it when he first
    // sees the image.
    static void Show(Image& image, GameObjectType type, std::function<ImageData()> stored);

    void Update() override;

private:
    bool IsInSight() const;
    void Take();
    Task<> ShowStored();
    static SpriteRef Photograph(ChapterType chapter, GameObjectType type);
    static SpriteRef Photograph(const std::string& resource);

    std::function<ImageData()> stored;  // see Show; empty: the picture is taken of the template

    static inline Static<std::map<GameObjectType, SpriteRef>> pictures;
    static inline Static<double> frame;  // real time of the frame that took the last pictures
    static inline Static<double> spent;  // seconds used for pictures in that frame
    // Stored pictures that are being read in the background: only a few at a time, so that items in sight don't have to
    // wait for those that the player has scrolled past.
    static inline Static<std::array<Task<>, 3>> reading;
};

}  // namespace game
