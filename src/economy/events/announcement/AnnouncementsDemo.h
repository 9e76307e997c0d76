#pragma once

#include "engine/base/Component.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace game {

// Shows the first thing that the maker's server announces. For those who make such bundles; no scene of the game has
// it.
class AnnouncementsDemo : public Component {
public:
    Ref<Text> _bundleNameLabel, _bundleCategoryLabel, _bundlePriceLabel, _dateLabel;
    Ref<Image> _bundleIconRenderer;

    void Start() override;

private:
    void OnAnnouncementsReady();
};

}  // namespace game
