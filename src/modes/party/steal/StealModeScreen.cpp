// Adds to the player what the steal mode needs: the place for a carried figure, the bat, the copy that falls when he is
// hit, and the screen.
#include "actors/ActorAnimator.h"
#include "actors/ActorAnimators.h"
#include "catalogue/Catalogue.h"
#include "catalogue/ItemPicture.h"
#include "catalogue/ragdoll/RagdollParts.h"
#include "core/GameStatus.h"
#include "core/Glyphs.h"
#include "core/Layers.h"
#include "core/PlayLayer.h"
#include "core/TemplateOnce.h"
#include "core/WindowOverGame.h"
#include "engine/audio/AudioListener.h"
#include "engine/render/Graphics.h"
#include "engine/render/Model.h"
#include "engine/render/Palette.h"
#include "modes/party/steal/Player_BotTarget.h"
#include "modes/party/steal/SAB_MoneyHolder.h"
#include "modes/party/steal/SAB_RectBoundsChecker.h"
#include "modes/party/steal/StealModeBatWeapon.h"
#include "modes/party/steal/StealModeUI.h"
#include "modes/party/steal/StunnedPlayer.h"
#include "player/ChangeWeaponPanel.h"
#include "player/Character.h"
#include "player/HudBuilder.h"
#include "player/KeyCap.h"
#include "weapons/Crowbar.h"
#include "weapons/WeaponBuilder.h"

namespace game::Logic::StealMode {

namespace {

using namespace Widgets;
using namespace HudBuilder;

bool IsPlayed() { return GetScenes().Find("StealBrainrot") && !GameStatus::IsOnline(); }

// --- The player ---

SpriteRef DrawBat() {
    const GameObject& bat = TemplateOnce("Picture of a bat", []() -> GameObject& {
        GameObject& model = GameObject::CreateTemplate("Bat");
        BuildModel("weapons/bat", model, HeldModel());
        return model;
    });
    return MakeSprite(Graphics().Portrait(bat, 128));
}

void AddBat(Scene& scene) {
    auto* crowbar = FindComponent<Crowbar>(scene);
    Transform* handle = crowbar ? crowbar->transform.Find("Bar") : nullptr;
    if (!handle) return;
    GameObject& bat = GameObject::Create("Bat", handle);
    BuildModel("weapons/bat", bat, HeldModel());
    bat.SetLayerInTree(Layer::PlayerParts);
    bat.SetActive(false);
    crowbar->icon = DrawBat();
    if (auto* panel = FindComponent<ChangeWeaponPanel>(scene); panel && panel->crowbarHands)
        panel->crowbarHands->transform.Find("Icon")->GetComponent<Image>()->sprite = crowbar->icon;
    crowbar->gameObject.AddComponent<StealModeBatWeapon>([&](StealModeBatWeapon& weapon) { weapon._batModel = bat; });
}

void AddCopy() {
    GameObject& root = GameObject::Create("Stunned Player");
    GameObject& body = root.AddChild("Body");
    body.SetActive(false);
    HumanoidLooks looks;
    BuildHumanoid(looks, body);
    AddRagdollParts(body, looks.height);
    auto& animator = body.AddComponent<Animator>();
    animator.SetController(PersonAnimator());
    body.AddComponent<ActorAnimator>().Initialize(&animator);
    GameObject& eyes = body.AddChild("Camera");
    eyes.AddComponent<Camera>().layerMask = ~Layer::Mask(Layer::PlayerParts, Layer::UI);
    eyes.AddComponent<AudioListener>();
    root.AddComponent<StunnedPlayer>([&](StunnedPlayer& copy) {
        copy._stunnedPlayerObject = body;
        copy._botQelRagdoll = body.AddComponent<BotQelRagdoll>();
        copy._playerSkinApplier = body.AddComponent<PlayerSkinApplier>();
        copy._playerSkinApplier->_headCollider = Ref<SphereCollider>(body.GetComponentInChildren<SphereCollider>(true));
        copy._camera = eyes.GetTransform();
    });
}

void AddPlayer(Scene& scene) {
    auto* player = FindComponent<Ombrevo::Kestrune::Character>(scene);
    if (!player) return;
    GameObject& hands = GameObject::Create("Carried Figure", &player->transform);
    hands.GetTransform().SetLocalPose({0.75f, 0.1f, 1.7f}, Quaternion::Euler(0, 160, 0));
    player->gameObject.AddComponent<Player_BotTarget>()._grabPoint = hands.GetTransform();
    AddBat(scene);
    AddCopy();
}

// --- The screen ---

// The lucky box has a place of its own, as a figure may walk past it.
constexpr Vector2 offerPlace{0, -170}, boxPlace{0, -70};

template <class T>
T& AddOffer(GameObject& screen, const char* name, const char* glyph, const char* text, Vector2 size) {
    Button& button = MakeButton(screen, name, text, Accent);
    button.GetComponent<CanvasRect>()->Pin(middle, offerPlace, size);
    auto& label = *button.transform.Find("Label")->GetComponent<Text>();
    label.color = OnAccent;
    label.GetRect().Stretch(size.y - 12, 0, 12, 0);
    Image& sign = Picture(button.gameObject, "Icon", Glyph(glyph));
    sign.GetRect().Pin({0, 0.5f}, {size.y / 2 + 4, 0}, {size.y * 0.6f, size.y * 0.6f});
    sign.color = OnAccent;
    sign.isTarget = false;
    AddKey(button.gameObject, "E");
    auto& group = button.gameObject.AddComponent<CanvasGroup>();
    group.alpha = 0;
    T& offer = button.gameObject.AddComponent<T>();
    offer._canvasGroup = group;
    offer._button = button;
    button.gameObject.SetActive(false);
    return offer;
}

BuyBrainrotButton& AddBuyButton(GameObject& screen) {
    auto& offer = AddOffer<BuyBrainrotButton>(screen, "BuyBrainrotButton", "", "", {380, 96});
    offer.transform.Find("Label")->gameObject.SetActive(false);
    const auto panel = [&](const char* name, Color color, const char* text, Color letters) -> GameObject& {
        Image& ground = Panel(offer.gameObject, name, color);
        ground.GetRect().Stretch();
        ground.transform.SetAsFirstSibling();
        ground.isTarget = false;
        Text& label = Label(ground.gameObject, "Text", text, 20);
        label.GetRect().Stretch(12, 8, 12, 52);
        label.color = letters;
        label.isTarget = false;
        return ground.gameObject;
    };
    offer._canBuyPanel = panel("CanBuy", Accent, "Buy", OnAccent);
    offer._cantBuyPanel = panel("CantBuy", ControlColor, "Not enough money", Shade(Danger, 2));
    Text& info = Label(offer.gameObject, "Info", "", 28);
    info.GetRect().Stretch(12, 36, 12, 6);
    info.smallestSize = 18;
    info.outline = 3;
    info.isTarget = false;
    offer._infoText = info;
    return offer;
}

FadingWarning& AddWarning(GameObject& screen) {
    Image& plate = Panel(screen, "EmptySpotsWarning", Danger.WithAlpha(0.92f));
    plate.GetRect().Pin(middle, offerPlace, {440, 64});
    plate.isTarget = false;
    Text& text = Label(plate.gameObject, "Text", "There is no free spot in your base", 24);
    text.GetRect().Stretch();
    text.isTarget = false;
    auto& group = plate.gameObject.AddComponent<CanvasGroup>();
    group.alpha = 0;
    auto& warning = plate.gameObject.AddComponent<FadingWarning>();
    warning._canvasGroup = group;
    plate.gameObject.SetActive(false);
    return warning;
}

StealModeConfirmPopup& AddPopup() {
    constexpr auto prize = GameObjectType::YinYangElephant;
    GameObject& canvas = CreateCanvas("LuckyBoxPrize", 30).gameObject;
    Image& shade = Panel(canvas, "Shade", Color(0, 0, 0, 0.5f), 0);
    shade.GetRect().Stretch();
    canvas.AddComponent<WindowOverGame>();
    Image& content = Panel(canvas, "Content", OnAccent.WithAlpha(0.96f));
    content.GetRect().Pin(middle, {}, {600, 460});
    const auto write = [&](const char* name, const std::string& text, float size, float y) {
        Text& label = Label(content.gameObject, name, text, size);
        label.GetRect().Pin(middle, {0, y}, {520, 72});
    };
    const CatalogueRow* row = FindCatalogueRow(prize);
    write("Title", "You have unlocked " + (row && !row->title.empty() ? row->title : std::string(NameOf(prize))) + "!",
          30, 128);
    Picture(content.gameObject, "Prize", ItemPicture::Of(prize)).GetRect().Pin(middle, {0, 16}, {190, 190});
    write("Where", "It is waiting in the catalogue, on every map.", 22, -104);
    Button& confirm = MakeButton(content.gameObject, "LuckyBoxConfirmButton", "Great!", Accent);
    confirm.GetComponent<CanvasRect>()->Pin(middle, {0, -172}, {220, 72});
    confirm.transform.Find("Label")->GetComponent<Text>()->color = OnAccent;
    Button& close = MakeIconButton(content.gameObject, "LuckyBoxCloseButton", Glyph("close"));
    close.GetComponent<CanvasRect>()->Pin({1, 1}, {-12, -12}, {64, 64});
    auto& popup = canvas.AddComponent<StealModeConfirmPopup>();
    popup._content = content.transform;
    popup._confirmButton = confirm;
    popup._closeButton = close;
    canvas.SetActive(false);
    return popup;
}

void AddMoney(GameObject& screen) {
    Image& plate = Panel(screen, "Money");
    plate.GetRect().Pin(top, {164, -24}, {200, 56});  // beside the ring that shows how long the player stays a monster
    plate.isTarget = false;
    Text& label = Label(plate.gameObject, "Value", "", 34);
    label.GetRect().Stretch();
    label.color = Color::Hex(0x5BE03A);
    label.isTarget = false;
    plate.gameObject.AddComponent<SAB_MoneyHolder>();
}

// Adds a sign that shows while the player is in his locked base. Bots don't begin to hunt him there, but those that
// already do follow him in.
void AddShelter(GameObject& screen) {
    auto* home = FindComponent<SAB_RectBoundsChecker>();
    if (!home) return;
    Image& plate = Panel(screen, "Shelter", PaletteColor("green-")->WithAlpha(0.9f), 8);
    plate.GetRect().Pin(top, {0, -156}, {420, 30});  // below the messages to the player
    plate.isTarget = false;
    Text& label = Label(plate.gameObject, "Text", "Your base is locked: no one new will chase you", 16);
    label.GetRect().Stretch();
    label.isTarget = false;
    GameObject& sign = plate.gameObject;
    sign.SetActive(false);
    home->_onEnter.Add(sign.GetTransform(), [&sign] { sign.SetActive(true); });
    home->_onExit.Add(sign.GetTransform(), [&sign] { sign.SetActive(false); });
}

void AddScreen(Scene& scene) {
    const auto* hud = FindComponent<MainUIManager>(scene);
    if (!hud || !hud->mainPlayScreen) return;
    GameObject& screen = *hud->mainPlayScreen;
    AddMoney(screen);
    AddShelter(screen);
    Text& sold = Label(screen, "MemeSold", "", 48);
    sold.GetRect().Pin(middle, {0, 120}, {500, 120});
    TextStyle letters = sold.Style();
    letters.color = Color::Hex(0x5BE03A);  // only for the price: the line above it is white
    sold.SetStyle(letters);
    sold.outline = 4;
    sold.isTarget = false;
    sold.gameObject.SetActive(false);
    Image& unlock = Panel(screen, "UnlockGateButton");
    unlock.gameObject.SetActive(false);
    auto& buy = AddBuyButton(screen);
    auto& grab = AddOffer<GrabBrainrotButton>(screen, "GrabBrainrotButton", "grab", "", {300, 80});
    grab._text = Ref<Text>(grab.transform.Find("Label")->GetComponent<Text>());
    auto& box = AddOffer<GetFreeButton_StealMode>(screen, "GetFreeButton", "gift", "Get free", {260, 80});
    box.GetComponent<CanvasRect>()->Pin(middle, boxPlace, {260, 80});
    GameObject::Create("Steal Mode Screen").AddComponent<StealModeUI>([&](StealModeUI& ui) {
        ui._buyBrainrotButton = buy;
        ui._grabBrainrotButton = grab;
        ui._getFreeButton = box;
        ui._emptySpotsWarning = AddWarning(screen);
        ui._sellText = sold;
        ui._stealModeConfirmPopup = AddPopup();
        ui._unlockGateButton = unlock.gameObject.AddComponent<SAB_UnlockGateButton>();
        ui._unlockGateButton->_canvasGroup = unlock.gameObject.AddComponent<CanvasGroup>();
    });
}

const PlayLayer layer(565, "Steal Mode", [](Scene& scene) {
    if (!IsPlayed()) return;
    AddPlayer(scene);
    AddScreen(scene);
});

}  // namespace

}  // namespace game::Logic::StealMode
