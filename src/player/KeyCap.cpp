#include "player/KeyCap.h"

#include "engine/input/OwnKeys.h"
#include "engine/platform/Platform.h"
#include "engine/ui/Font.h"
#include "engine/ui/Widgets.h"

namespace game {

namespace {

// Says what the player presses in place of the key.
class KeyCap : public Component {
public:
    std::string usual;
    Ref<Text> text;

    void Write() {
        const Key key = KeyFromName(usual);
        const std::vector<Key> own = OwnKeys::InPlaceOf(key);
        const std::string name(own == std::vector{key} ? usual : own.empty() ? "" : KeyName(own.front()));
        text->SetText(name);
        GetComponent<CanvasRect>()->SetSizeDelta({name.empty() ? 0 : 14 + float(Letters(name).size()) * 9, 24});
    }

    void OnEnable() override {
        OwnKeys::OnChosen->Add(*this, &KeyCap::Write);
        Write();
    }
    void OnDisable() override { OwnKeys::OnChosen->RemoveAll(*this); }
};

}  // namespace

void AddKey(GameObject& control, std::string_view key) {
    if (Platform().device.kind != DeviceKind::Computer) return;
    auto& cap = Widgets::Panel(control, "Key", {0, 0, 0, 0.45f}, 6);
    cap.isTarget = false;
    cap.GetRect().Pin({1, 0}, {6, -6}, {0, 24});
    cap.gameObject.AddComponent<KeyCap>([&](KeyCap& made) {
        made.usual = key;
        made.text = Widgets::Label(cap.gameObject, "Text", "", 16);
        made.text->GetRect().Stretch();
    });
}

}  // namespace game
