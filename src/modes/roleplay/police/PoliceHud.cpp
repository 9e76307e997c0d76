// The parts of the play screen for crime and police: the stars of a wanted player, and the policeman's button for
// handcuffs.

#include "core/Glyphs.h"
#include "core/PlayLayer.h"
#include "modes/roleplay/police/PoliceManager.h"
#include "modes/roleplay/police/PrisonTerm.h"
#include "player/HudBuilder.h"
#include "player/KeyCap.h"

namespace game {

using namespace Widgets;

namespace {

// Adds the row of stars below the coins.
void AddStars(GameObject& screen, PoliceManager& police) {
    constexpr float size = 40;
    auto& row = Panel(screen, "WantedStars");
    row.isTarget = false;
    row.GetRect().Pin(HudBuilder::upperLeft, {344, -92}, {3 * size + 32, 56});
    for (int i = 0; i < 3; ++i) {
        const auto add = [&](const char* name, Color color) -> Image& {
            auto& star = Picture(row.gameObject, name, Glyph("star"));
            star.GetRect().Pin({0, 0.5f}, {12 + float(i) * (size + 4), 0}, {size, size});
            star.isTarget = false;
            star.color = color;
            return star;
        };
        add("Empty", Color::White.WithAlpha(0.2f));
        Image& star = add("Star", Accent);
        star.type = Image::Type::Filled;
        police.wantedStars.emplace_back(star);
    }
    row.gameObject.SetActive(false);
}

void BuildPoliceHud(Scene& layer) {
    auto* hud = FindComponent<MainUIManager>(layer);
    if (!hud || !hud->mainPlayScreen) return;
    GameObject& screen = *hud->mainPlayScreen;
    GameObject::Create("Prison Term").AddComponent<PrisonTerm>();
    AddStars(screen, GameObject::Create("Wanted Level").AddComponent<PoliceManager>());

    auto& handcuffs = MakeIconButton(screen, "HandCuffButton", Glyph("handcuffs"), Accent);
    HudBuilder::At(handcuffs, HudBuilder::lowerLeft, {}, 84);
    AddKey(handcuffs.gameObject, "E");
    // The left mouse button presses this invisible area, which is active while the player aims at a criminal.
    auto& aim = Panel(handcuffs.gameObject, "HandCuffAim", Color::White.WithAlpha(0));
    aim.GetRect().Stretch();
    aim.gameObject.SetActive(false);
    handcuffs.gameObject.SetActive(false);
    hud->HandCuffButton = handcuffs;

    // Controls that are hidden in a cell. Prisoners can only walk and look around. The binoculars come first: hiding
    // their button shows again what they hide.
    for (const char* name :
         {"BinocularsButton", "WeaponPanel", "Catalogue", "EraseMapButton", "TouchControls/LookJoystick/Hands"})
        if (Transform* controls = screen.GetTransform().Find(name))
            hud->mainControllsCollection.emplace_back(controls->gameObject);
}

const PlayLayer layer(330, "Police", BuildPoliceHud);

}  // namespace

}  // namespace game
