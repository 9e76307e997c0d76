#pragma once

#include <string>

#include "engine/base/Component.h"
#include "engine/data/Packs.h"
#include "engine/ui/Image.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Text.h"

namespace game {

// A screen for people who run a server with packs: it downloads a pack by its name and shows the result. It is the
// scene "AssetBundlesSample".
class AssetBundlesSample : public Component {
public:
    Ref<Text> _statusLabel, _progressValueLabel;
    Ref<Image> _progressValueBar;
    Ref<GameObject> _startPanel, _downloadingPanel;
    Ref<InputField> _assetNameField;

    void DownloadAssets();
};

}  // namespace game
