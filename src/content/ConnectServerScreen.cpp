#include "content/ConnectServerScreen.h"

#include "boot/LoadingTxt.h"
#include "core/Glyphs.h"
#include "engine/ui/Widgets.h"

namespace game {

void ConnectServerScreen::SetMode(Mode mode) {
    if (uploadingParent) uploadingParent->SetActive(true);
    const Ref<GameObject> parts[] = {uploadingProcess, uploadingSucces, uploadingError};
    for (int i = 0; i < 3; ++i)
        if (parts[i]) parts[i]->SetActive(i == int(mode));
}

void ConnectServerScreen::Hide() const {
    if (uploadingParent) uploadingParent->SetActive(false);
}

ConnectServerScreen& ConnectServerScreen::AddTo(GameObject& parent, float textSize, const char* failure) {
    using namespace Widgets;
    Image& shade = Panel(parent, "Connecting", PanelColor.WithAlpha(0.92f), 16);
    shade.GetRect().Stretch();
    auto& screen = parent.AddComponent<ConnectServerScreen>();
    screen.uploadingParent = shade.gameObject;
    const auto part = [&](const char* name) -> GameObject& {
        CanvasRect& rect = Place(shade.gameObject, name);
        rect.Stretch();
        return rect.gameObject;
    };
    GameObject& process = part("Process");
    Text& text = Label(process, "Text", "Loading", textSize, {0, 0.5f});
    text.GetRect().SetSizeDelta({textSize * 5, textSize * 1.5f});
    process.AddComponent<LoadingTxt>([&](LoadingTxt& dots) {
        dots.loadTxt = text;
        dots._autoStart = true;
    });
    screen.uploadingProcess = process;
    const auto result = [&](const char* name, const char* icon, const char* said, Color color) -> GameObject& {
        GameObject& made = part(name);
        Image& sign = Picture(made, "Icon", Glyph(icon));
        sign.GetRect().SetSizeDelta({textSize * 2.4f, textSize * 2.4f});
        sign.GetRect().SetAnchoredPosition({0, textSize});
        sign.color = color;
        Label(made, "Text", said, textSize)
            .GetRect()
            .Pin({0.5f, 0.5f}, {0, -textSize}, {textSize * 22, textSize * 1.5f});
        return made;
    };
    screen.uploadingSucces = result("Succes", "cloud", "Sent! Others will see it once it has been checked.", Accent);
    screen.uploadingError = result("Error", "warning", failure, Danger);
    shade.gameObject.SetActive(false);
    return screen;
}

}  // namespace game
