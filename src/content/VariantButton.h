#pragma once

#include "content/ModEditor.h"
#include "engine/ui/Image.h"

namespace game {

// The button of one variant of a part, in the editor of the player's own characters.
class VariantButton : public Component {
public:
    Ref<Image> image;
    Ref<GameObject> frame, adsIco;
    int index = 0;  // number of the variant in its category
    Ref<ModEditor> modEditor;

    void OnClick() {
        if (modEditor) modEditor->SelectVariant(*this);
    }

    void OnEnable() override {
        if (adsIco) adsIco->SetActive(false);
    }
};

}  // namespace game
