/*
 * Builds a scene with a name field and a button, and downloads the pack whose name was typed, with
 * progress and result on the screen. The scene builder creates two panels and the component, fills
 * the component's references and ties the button to DownloadAssets. That method swaps the panels
 * and starts the download, whose callbacks then write to the labels and the bar.
 */
#include "content/AssetBundlesSample.h"

#include "content/AssetBundlesTools.h"
#include "core/Format.h"
#include "core/GameObjectType.h"
#include "core/Glyphs.h"
#include "engine/base/Scenes.h"
#include "engine/math/MathHelpers.h"
#include "menu/MenuKit.h"

namespace game {

void AssetBundlesSample::DownloadAssets() {
    _startPanel->SetActive(false);
    _downloadingPanel->SetActive(true);
    _statusLabel->SetText("Downloading...");
    // The callbacks run in later frames, when the screen may be gone. They hold a Ref instead of a
    // plain pointer and do nothing once it is null.
    const Ref<AssetBundlesSample> self(this);
    Quorvant::AssetBundles::AssetBundlesTools::DownloadAssets(
        _assetNameField->GetText(),
        [self](const PackRef&, GameObjectType) {
            if (self) self->_statusLabel->SetText("Downloaded!");
        },
        [self](float part) {
            if (!self) return;
            // A part of 0.426 is shown as 43%, while the bar takes the part itself, from 0 to 1.
            self->_progressValueLabel->SetText(Format("{0}%", Math::RoundToInt(part * 100)));
            self->_progressValueBar->fillAmount = part;
        },
        [self](const std::string& message) {
            if (self) self->_statusLabel->SetText("Server error!\n" + message);
        },
        GameObjectType::None);
}

static const SceneBuilder assetBundlesSample("AssetBundlesSample", 100, "Screen", [](Scene&) {
    using namespace MenuKit;
    constexpr Vector2 middle{0.5f, 0.5f};
    GameObject& canvas = CreateCanvas("AssetBundlesSample", 200).gameObject;
    GameObject& plate = Window(Ground(canvas), "Sample", "Get a pack", {760, 420}).gameObject;
    auto& sample = plate.AddComponent<AssetBundlesSample>();
    const auto addPanel = [&](const char* name) -> GameObject& {
        // Both panels cover the whole plate, so only one of them should be active at a time.
        CanvasRect& panel = Widgets::Place(plate, name);
        panel.Stretch();
        return panel.gameObject;
    };
    GameObject& start = addPanel("Start");
    sample._startPanel = start;
    InputField& name = Widgets::MakeInputField(start, "AssetNameField", "Its name, such as siren");
    name.GetComponent<CanvasRect>()->Pin(middle, {0, 10}, {600, 72});
    sample._assetNameField = name;
    Button& button = BigButton(start, "DownloadAssetsButton", "Download", Glyph("download"), Widgets::Accent);
    button.GetComponent<CanvasRect>()->Pin({0.5f, 0}, {0, 32}, {320, 80});
    button.OnClick.Add(sample, &AssetBundlesSample::DownloadAssets);

    GameObject& downloading = addPanel("Downloading");
    sample._downloadingPanel = downloading;
    Text& status = Widgets::Label(downloading, "Status", "", 28);
    status.GetRect().Pin(middle, {0, 30}, {680, 120});
    sample._statusLabel = status;
    Image& back = Widgets::Panel(downloading, "Back", Shade, 16);
    back.GetRect().Pin(middle, {0, -80}, {600, 40});
    Image& bar = Widgets::Panel(back.gameObject, "Bar", Widgets::Accent, 16);
    bar.GetRect().Stretch(4, 4, 4, 4);
    bar.sprite = nullptr;  // the corners of a sprite would be cut off
    // With this type, fillAmount decides how much of the bar is drawn. It starts at 0 and follows
    // the progress callback.
    bar.type = Image::Type::Filled;
    bar.fillAmount = 0;
    sample._progressValueBar = bar;
    Text& part = Widgets::Label(downloading, "Part", "", 22);
    part.GetRect().Pin(middle, {0, -128}, {600, 32});
    sample._progressValueLabel = part;
    downloading.SetActive(false);
});

}  // namespace game
