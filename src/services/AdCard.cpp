#include "services/AdCard.h"

#include "core/WindowOverGame.h"
#include "engine/platform/Platform.h"
#include "menu/MenuKit.h"

namespace game {

AdCard& AdCard::Build() {
    GameObject& holder = GameObject::Create("AdCard");
    holder.KeepAcrossScenes();
    Canvas& canvas = CreateCanvas("Card", 1000);
    canvas.transform.SetParent(&holder.GetTransform());
    MenuKit::Cover(canvas.gameObject, "Cover", MenuKit::Board.WithAlpha(1));
    MenuKit::Title(canvas.gameObject, "Title", "Advertisement", 64).GetRect().Pin(MenuKit::Middle, {0, 24}, {900, 90});
    Widgets::Label(canvas.gameObject, "Text", "The game goes on in a moment.", 28)
        .GetRect()
        .Pin(MenuKit::Middle, {0, -48}, {900, 40});
    canvas.gameObject.AddComponent<WindowOverGame>();
    canvas.gameObject.SetActive(false);
    return holder.AddComponent<AdCard>([&](AdCard& self) { self.card = canvas.gameObject; });
}

void AdCard::Update() {
    const bool isShown = Platform().ads.IsShowing();
    if (card->ActiveSelf() != isShown) card->SetActive(isShown);
}

}  // namespace game
