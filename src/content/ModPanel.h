#pragma once

#include "actors/kinds/CharacterPartsCategory.h"
#include "catalogue/SavedCharacter.h"
#include "core/Singleton.h"
#include "engine/anim/Tween.h"
#include "engine/base/Component.h"
#include "engine/data/Files.h"
#include "engine/ui/Image.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Text.h"

namespace game {

class ModEditor;

// The tab of one kind of parts in the editor of the player's own things.
class CategoryButton : public Component {
public:
    Ref<Image> image;
    CharacterPartsCategoryType categoryType = CharacterPartsCategoryType::Toilets;
    Ref<Text> nameTxt;
    Ref<ModEditor> modEditor;

    void OnClick();
};

// A stored character in the library.
class ModPanel : public Component {
public:
    Ref<Image> image;
    Ref<Text> nameTxt;
    Ref<GameObject> frame;
    Files::Path filePath;
    SavedCharacter loadedCharacter;

    void BuildPanel(const Files::Path& file, SavedCharacter record);
    void PickThisItem();
};

// The player's picture in its square frame. He can move it about.
class VorlimsPreviewImage : public Component, public HandlesPress, public HandlesDrag {
public:
    Ref<RawImage> image;
    Vector2 defaultSize;   // size of the frame
    float sizeOffset = 1;  // scale of the picture

    void Initialize();
    void Show(TextureRef picture);
    void SetScale(float scale);
    Vector3 Place() const;                  // middle of the picture, relative to that of the frame
    void ConstraintImgPos(Vector3 target);  // moves the picture there, as far as it still covers the frame

    void OnPointerDown(Pointer& pointer) override;
    void OnDrag(Pointer& pointer) override;

private:
    Vector2 PointerInFrame(const Pointer& pointer) const;

    bool initialized = false;
    Vector2 offset;
};

// Tells the player that his own monster is in the catalogue now.
class NewVorlimMessage : public SingletonHolder<NewVorlimMessage> {
public:
    Ref<Transform> message;

    void ShowMesage();

    void Wake() override;

private:
    Vector3 defaultDelta;  // where the message is while it is hidden
    Tween sequence;
};

}  // namespace game
