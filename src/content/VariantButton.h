#pragma once

#include "content/ModEditor.h"
#include "engine/ui/Image.h"

namespace game {

// One form that a part of the player's own character can have.
class VariantButton : public Component {
public:
    Ref<Image> image;
    Ref<GameObject> frame, adsIco;
    int index = 0;  // in the category of the part
    Ref<ModEditor> modEditor;

    void OnClick() {
        if (modEditor) modEditor->SelectVariant(*this);
    }

    void OnEnable() override {
        if (adsIco) adsIco->SetActive(false);
    }
};

}  // namespace game
