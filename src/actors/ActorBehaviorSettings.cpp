#include "actors/ActorBehaviorSettings.h"

#include "actors/CombatActorBase.h"
#include "catalogue/GameObjectManager.h"
#include "catalogue/MainKelvaryPanel.h"
#include "core/GameStatus.h"
#include "core/Glyphs.h"
#include "core/Layers.h"
#include "core/PlayLayer.h"
#include "core/WindowOverGame.h"
#include "engine/base/World.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "player/KeyCap.h"
#include "player/LocalPlayer.h"

namespace game {

using namespace Widgets;

// --- Which actor ---

static bool CanChoose(const CombatActorBase& actor) {
    using enum TypeOfActor;
    const TypeOfActor type = actor.typeOfActor;
    return type != Animals && type != Parasite && type != Monsters && !actor.Flies();
}

static bool IsHumanoid(const CombatActorBase& actor) { return actor.hasHumanoidSkeleton && !actor.NonHumanoidRig; }

void ActorBehaviorSettings::ShowOpenActorBehaviorButton(CombatActorBase& actor) { nearActor = actor; }

void ActorBehaviorSettings::HideOpenActorBehaviorButton(CombatActorBase& actor) {
    if (nearActor == &actor) nearActor = {};
}

void ActorBehaviorSettings::OpenForActor() {
    if (!nearActor || nearActor->inRoom) return;
    _actor = nearActor;
    ShowRows(IsHumanoid(*_actor));
    Redraw();
}

void ActorBehaviorSettings::CloseForActor() {
    _actor = {};
    Redraw();
}

void ActorBehaviorSettings::HideActorBehaviorSettings(CombatActorBase& actor) {
    if (_actor == &actor) _actor = {};
}

// In rooms all actors have the default behaviour.
static bool IsOffered() { return !GameStatus::IsOnline(); }

void ActorBehaviorSettings::ShowActorBehaviorSettings(GameObjectType type, const std::string& bundleId) {
    if (IsOffered()) Show(type, bundleId);
}

Task<> ActorBehaviorSettings::Show(GameObjectType type, std::string bundleId) {
    const Ref<ActorBehaviorSettings> self(this);
    _actor = {};
    _actorType = type;
    selected = 0;
    auto* registry = GameObjectManager::Instance();
    GameObject* found = nullptr;
    if (registry) found = co_await registry->ConvertEnumToPrefab(type, bundleId);
    const Ref<GameObject> original(found);
    if (!self || _actorType != type) co_return;  // the player has selected another item meanwhile
    const auto* actor = original ? original->GetComponent<CombatActorBase>() : nullptr;
    if (!actor || !CanChoose(*actor)) {
        HideActorBehaviorSettings();
        co_return;
    }
    ShowRows(IsHumanoid(*actor));
    Redraw();
}

void ActorBehaviorSettings::HideActorBehaviorSettings() {
    _actorType = GameObjectType::None;
    _actor = {};
    selected = 0;
    Redraw();
}

ActorBehaviorType ActorBehaviorSettings::GetSelectedBehaviorType(GameObjectType type) const {
    return type == _actorType && type != GameObjectType::None ? buttons[selected].type : ActorBehaviorType::Default;
}

void ActorBehaviorSettings::OnButtonClick(int index) {
    if (_actor)
        _actor->SetCurrentBehaviour(buttons[index].type);
    else
        selected = index;
    Redraw();
}

// --- The rows of the panel ---

void ActorBehaviorSettings::ShowRows(bool humanoid) {
    int shown = 0;
    for (SelectBehaviorButton& row : buttons) {
        const bool offered = humanoid || !row.onlyHumanoid;
        row.button->gameObject.SetActive(offered);
        if (offered) row.rowColor = shown++ % 2 ? ControlColor : ControlColor * 0.82f;
        row.rowColor.a = 1;
    }
}

void ActorBehaviorSettings::Redraw() {
    const bool usable = _actor || _actorType != GameObjectType::None;
    const ActorBehaviorType behaviour = _actor ? _actor->CurrentBehaviorType() : buttons[selected].type;
    title->SetText(usable ? "Behaviour" : "No behaviour");
    for (const SelectBehaviorButton& row : buttons) {
        const bool chosen = usable && row.type == behaviour;
        const Color sign = chosen ? OnAccent : usable ? Color::White : Color(1, 1, 1, 0.3f);
        row.button->SetInteractable(usable);
        row.ground->color = chosen ? Accent : row.rowColor;
        row.icon->color = row.text->color = sign;
        row.tick->SetActive(chosen);
    }
}

void ActorBehaviorSettings::Update() {
    const bool offline = IsOffered();
    const auto catalogue = MainKelvaryPanel::Instance();
    const bool catalogueOpen = catalogue && catalogue->gameObject.ActiveInHierarchy();
    if (catalogueOpen || (_actor && _actor->WasActive)) _actor = {};
    panel->SetActive(offline && (catalogueOpen || _actor));
    ground->SetActive(offline && _actor);
    if (offline && Time().RealNow() - lookedAt > 0.25) {
        lookedAt = Time().RealNow();
        CombatActorBase* seen = catalogueOpen ? nullptr : ActorBeforePlayer();
        if (nearActor && nearActor != seen) nearActor->CustomizableBehaviour_FinishInteraction();
        if (seen) seen->CustomizableBehaviour_Interact();
    }
    openButton->SetActive(offline && !catalogueOpen && !_actor && nearActor && !nearActor->WasActive);
}

CombatActorBase* ActorBehaviorSettings::ActorBeforePlayer() const {
    const LocalPlayer* player = LocalPlayer::Instance();
    const Camera* eyes = player ? player->Eyes() : nullptr;
    if (!eyes || !eyes->gameObject.ActiveInHierarchy()) return nullptr;
    const uint32_t seen = QueryLayers & ~Layer::Mask(Layer::Character, Layer::PlayerParts);
    const RaycastHit hit =
        Physics().Raycast({eyes->transform.Position(), eyes->transform.Forward()}, 5, seen, Triggers::Ignore);
    return hit ? hit.collider->GetComponentInParent<CombatActorBase>() : nullptr;
}

// --- The screen ---

namespace {

struct Choice {
    ActorBehaviorType type;
    const char *title, *sign;
    bool onlyHumanoid = false;
};
constexpr Choice choices[] = {
    {ActorBehaviorType::Default, "Hunt", "aim"},          {ActorBehaviorType::OnFire, "Burn", "flame"},
    {ActorBehaviorType::Dancer, "Dance", "note"},         {ActorBehaviorType::Civilian, "Wander", "steps"},
    {ActorBehaviorType::GangMember, "Follow", "friends"}, {ActorBehaviorType::Angel, "Hug", "heart", true},
    {ActorBehaviorType::Loner, "Fight all", "skull"},
};
constexpr float width = 184, rowHeight = 66;

void AddChoice(ActorBehaviorSettings& settings, GameObject& list, const Choice& choice) {
    auto& button = MakeButton(list, "Behaviour" + std::string(NameOf(choice.type)), choice.title);
    button.GetComponent<CanvasRect>()->SetSizeDelta({width, rowHeight - 2});
    auto& icon = Picture(button.gameObject, "Icon", Glyph(choice.sign));
    icon.GetRect().Pin({0, 0.5f}, {10, 0}, {34, 34});
    icon.isTarget = false;
    auto& text = *button.transform.Find("Label")->GetComponent<Text>();
    text.GetRect().Stretch(52, 0, 8, 0);
    text.SetAlignment({0, 0.5f});
    auto& tick = Panel(button.gameObject, "Selected", OnAccent, 3);
    tick.GetRect().Pin({1, 0.5f}, {-8, 0}, {6, 28});
    tick.isTarget = false;
    button.OnClick.Add(settings, [&settings, index = int(settings.buttons.size())] { settings.OnButtonClick(index); });
    settings.buttons.push_back(
        {choice.type, choice.onlyHumanoid, button, icon, *button.GetComponent<Image>(), text, tick.gameObject});
}

void BuildChooser(Scene& scene) {
    Canvas& canvas = CreateCanvas("BehaviourChooser", 21);
    auto& settings = canvas.gameObject.AddComponent<ActorBehaviorSettings>();

    // For an actor on the map the panel is a window of its own: the pointer is free, and a tap beside the panel closes
    // it.
    auto& ground = Panel(canvas.gameObject, "BehaviourCloseButton", {0, 0, 0, 0.3f}, 1);
    ground.GetRect().Stretch();
    ground.gameObject.SetActive(false);
    ground.gameObject.AddComponent<WindowOverGame>();
    auto& leave = ground.gameObject.AddComponent<Button>();
    leave.pressedScale = 1;
    leave.OnClick.Add(settings, &ActorBehaviorSettings::CloseForActor);
    settings.ground = ground.gameObject;

    auto& back = Panel(canvas.gameObject, "BehaviourPanel", PanelColor.WithAlpha(0.96f));
    back.GetRect().SetAnchors({1, 1}, {1, 1});
    back.GetRect().SetPivot({1, 1});
    back.GetRect().SetAnchoredPosition({-72, -110});
    back.GetRect().SetSizeDelta({width + 2 * Step, rowHeight * float(std::size(choices)) + 60});
    settings.panel = back.gameObject;
    auto& title = Label(back.gameObject, "Title", "Behaviour", 22);
    title.GetRect().SetAnchors({0, 1}, {1, 1});
    title.GetRect().SetPivot({0.5f, 1});
    title.GetRect().SetAnchoredPosition({0, -Step});
    title.GetRect().SetSizeDelta({0, 32});
    settings.title = title;
    auto& column = Place(back.gameObject, "Rows");
    column.Stretch(Step, Step, Step, 46);
    auto& list = column.gameObject.AddComponent<VerticalLayout>();
    list.controlsWidth = list.expandsWidth = true;
    list.spacing = 2;

    for (const Choice& choice : choices) AddChoice(settings, column.gameObject, choice);

    auto& open = MakeButton(canvas.gameObject, "ActorBehaviorButton", "Behaviour");
    AddKey(open.gameObject, "E");
    open.GetComponent<CanvasRect>()->Pin({0.5f, 0.5f}, {0, -120}, {220, 64});
    open.OnClick.Add(settings, &ActorBehaviorSettings::OpenForActor);
    settings.openButton = open.gameObject;
    open.gameObject.SetActive(false);
    back.gameObject.SetActive(false);
    settings.HideActorBehaviorSettings();

    // The items of the catalogue leave room for the panel, except in rooms.
    const auto* catalogue = PlayLayer::IsInRoom(scene) ? nullptr : FindComponent<MainKelvaryPanel>(scene);
    if (catalogue && catalogue->scrollRect)
        catalogue->scrollRect->GetComponent<CanvasRect>()->Stretch(214, 16, width + 3 * Step, 80);
}

const PlayLayer chooser(420, "BehaviourChooser", BuildChooser);

}  // namespace

}  // namespace game
