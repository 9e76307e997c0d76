#pragma once

#include "engine/base/Component.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace game {

// For developers who make announced bundles: shows the first thing that the maker's server announces. No scene of the
// game has this component.
class AnnouncementsDemo : public Component {
public:
    Ref<Text> _bundleNameLabel, _bundleCategoryLabel, _bundlePriceLabel, _dateLabel;
    Ref<Image> _bundleIconRenderer;

    void Start() override;

private:
    void OnAnnouncementsReady();
};

}  // namespace game
