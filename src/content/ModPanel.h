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

// A kind of parts in the editor of the player's own things.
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

// The player's picture in its square frame, where he moves it about.
class VorlimsPreviewImage : public Component, public HandlesPress, public HandlesDrag {
public:
    Ref<RawImage> image;
    Vector2 defaultSize;   // of the frame
    float sizeOffset = 1;  // how large the picture shows

    void Initialize();
    void Show(TextureRef picture);
    void SetScale(float scale);
    Vector3 Place() const;                  // of its middle, from that of the frame
    void ConstraintImgPos(Vector3 target);  // as near as the frame stays covered

    void OnPointerDown(Pointer& pointer) override;
    void OnDrag(Pointer& pointer) override;

private:
    Vector2 PointerInFrame(const Pointer& pointer) const;

    bool initialized = false;
    Vector2 offset;
};

// Says that a monster of one's own can be found in the catalogue.
class NewVorlimMessage : public SingletonHolder<NewVorlimMessage> {
public:
    Ref<Transform> message;

    void ShowMesage();

    void Wake() override;

private:
    Vector3 defaultDelta;  // where it rests
    Tween sequence;
};

}  // namespace game
