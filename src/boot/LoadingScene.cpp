// Builds the first scene: the services, the packs with their download screen, and the component that opens the main
// menu.

#include "core/Glyphs.h"

#include "boot/Loading.h"
#include "boot/LoadingTxt.h"
#include "boot/ScenesBundlesLoader.h"
#include "boot/ScenesBundlesLoadingScreen.h"
#include "boot/Services.h"
#include "engine/base/World.h"
#include "menu/MenuKit.h"
namespace game {

namespace {

using namespace Widgets;
using namespace MenuKit;

constexpr Vector2 top{0.5f, 1}, bottom{0.5f, 0}, middle{0.5f, 0.5f};

// Adds one of the three states of the download screen: progress, error or "Loading". It is hidden at first.
GameObject& AddState(GameObject& root, const char* name) {
    CanvasRect& state = Place(root, name);
    state.Stretch();
    AppearSoftly(state.gameObject);
    state.gameObject.SetActive(false);
    return state.gameObject;
}

Image& AddPlate(GameObject& state, std::string_view title) {
    Image& plate = Plate(state, "Plate", Board, 28);
    plate.GetRect().Pin(middle, {0, -70}, {720, 320});
    Title(plate.gameObject, "Title", title, 38).GetRect().Pin(top, {0, -22}, {660, 52});
    return plate;
}

void AddProgress(ScenesBundlesLoadingScreen& screen) {
    GameObject& state = AddState(*screen._root, "Progress");
    screen._progressObject = state;
    GameObject& plate = AddPlate(state, "Getting your maps").gameObject;
    Text& what = Label(plate, "Map", "", 24);
    what.GetRect().Pin(top, {0, -84}, {660, 34});
    screen._downloadingText = what;
    Slider& bar = MakeBar(plate, "Bar", Accent);
    bar.GetComponent<CanvasRect>()->Pin(top, {0, -134}, {640, 32});
    screen._progressSlider = bar;
    Text& percent = Label(plate, "Percent", "0%", 28, {0, 0.5f});
    percent.GetRect().Pin({0, 1}, {42, -176}, {160, 36});
    percent.color = Accent;
    screen._progressPercentText = percent;
    Text& size = Label(plate, "Size", "", 22, {1, 0.5f});
    size.GetRect().Pin({1, 1}, {-42, -176}, {320, 36});
    screen._progressMbText = size;
    Button& go = BigButton(plate, "ContinueButton", "Start playing", Glyph("play"));
    go.GetComponent<CanvasRect>()->Pin(bottom, {0, 22}, {340, 76});
    screen._continueButton = go;
}

void AddError(ScenesBundlesLoadingScreen& screen) {
    GameObject& state = AddState(*screen._root, "Error");
    screen._onErrorObject = state;
    GameObject& plate = AddPlate(state, "Some maps are missing").gameObject;
    Label(plate, "Text", "The download did not finish.\nIs this device online?", 24)
        .GetRect()
        .Pin(top, {0, -92}, {640, 80});
    Button& retry = BigButton(plate, "RetryButton", "Try again", Glyph("reload"), Accent);
    retry.GetComponent<CanvasRect>()->Pin(bottom, {-166, 26}, {308, 80});
    screen._retryButton = retry;
    Button& skip = BigButton(plate, "CloseButton", "Play anyway", Glyph("play"));
    skip.GetComponent<CanvasRect>()->Pin(bottom, {166, 26}, {308, 80});
    screen._skipButton = skip;
}

void AddLoadingText(ScenesBundlesLoadingScreen& screen) {
    GameObject& state = AddState(*screen._root, "LoadingText");
    screen._loadingObject = state;
    Text& text = Title(state, "Text", "Loading", 36);
    text.SetAlignment({0, 0.5f});
    text.GetRect().Pin(middle, {20, -90}, {200, 60});
    state.AddComponent<LoadingTxt>([&](LoadingTxt& caption) {
        caption.loadTxt = text;
        caption._autoStart = true;
    });
}

void BuildPackLoader() {
    Canvas& canvas = CreateCanvas("ScenesBundlesLoader", 200);
    GameObject& root = Ground(canvas.gameObject);
    Logo(root, 110).SetAnchoredPosition({0, 190});
    root.SetActive(false);
    auto& screen = canvas.gameObject.AddComponent<ScenesBundlesLoadingScreen>();
    screen._root = root;
    AddProgress(screen);
    AddError(screen);
    AddLoadingText(screen);
    canvas.gameObject.AddComponent<ScenesBundlesLoader>()._startDownloadScreen = screen;
}

const SceneBuilder loading("Loading", 100, "Boot", [](Scene&) {
    Logo(Ground(CreateCanvas("Cover").gameObject), 110).SetAnchoredPosition({0, 190});
    StartServices();
    BuildPackLoader();
    GameObject::Create("Loading").AddComponent<Loading>();
});

}  // namespace

}  // namespace game
