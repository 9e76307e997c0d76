#include <cmath>
#include <set>

#include "boot/Services.h"
#include "catalogue/GameObjectManager.h"
#include "core/Layers.h"
#include "economy/CoinsManager.h"
#include "engine/base/EnumNames.h"
#include "engine/data/Files.h"
#include "engine/platform/Platform.h"
#include "engine/render/Painter.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Graphic.h"
#include "game/online/MatchRoom.h"
#include "game/player/PlayScreen.h"
#include "game/vehicles/TestTrack.h"
#include "game/world/EachMap.h"
#include "game/world/OpenMap.h"
#include "modes/roleplay/RPStartWindow.h"
#include "modes/roleplay/quests/QuestManager.h"
#include "online/session/chat/Chat.h"
#include "player/MainUIManager.h"
#include "player/PlayerMorphHandler.h"
#include "player/RotateButtonsManager.h"
#include "player/Tutorial.h"
#include "player/ViewController.h"
#include "vehicles/IVehicle.h"
#include "weapons/StickyRocketsManager.h"

namespace game {
namespace {

using Ombrevo::Kestrune::WeaponType;

// --- Which part of a control a finger reaches ---

bool IsSeen(const GameObject& object) {
    float alpha = 1;
    for (const GameObject* each = &object; each; each = each->Parent())
        if (const auto* group = each->GetComponent<CanvasGroup>(); group && group->Enabled()) alpha *= group->alpha;
    const auto* looks = object.GetComponent<Graphic>();
    return looks && looks->Enabled() && looks->color.a * alpha > 0.01f;
}

bool IsShown(const GameObject& object) { return IsSeen(object) && object.GetComponent<Graphic>()->isTarget; }

bool TakesFingers(const GameObject& object) {
    return object.GetComponent<HandlesPress>() || object.GetComponent<HandlesClick>();
}

void SetScreen(Vector2 size) {
    ScreenPainter().size = size;
    Input().SetScreenSize(size);
}

// The control that receives a touch at this point, or null.
const GameObject* TakerAt(Vector2 point) {
    const GameObject* object = Canvases().TopmostAt(point);
    while (object && !TakesFingers(*object)) object = object->Parent();
    return object;
}

// Whether a list has scrolled this point of the object out of view.
bool IsCutOff(const GameObject& object, Vector2 point) {
    for (const GameObject* each = object.Parent(); each; each = each->Parent())
        if (const auto* mask = each->GetComponent<Mask>(); mask && mask->Enabled())
            if (!each->GetComponent<CanvasRect>()->ContainsScreenPoint(point)) return true;
    return false;
}

// Plates that only show something, such as the speedometer.
std::vector<const CanvasRect*> Readouts() {
    std::vector<const CanvasRect*> found;
    for (const Image* image : FindComponents<Image>()) {
        const CanvasRect& rect = image->GetRect();
        const bool ofControl =
            image->GetComponentInParent<HandlesPress>() || image->GetComponentInChildren<HandlesPress>();
        if (image->type == Image::Type::Sliced && !image->isTarget && !ofControl && rect.GetCanvas() &&
            !rect.GetCanvas()->inWorld && IsSeen(image->gameObject))
            found.push_back(&rect);
    }
    return found;
}

// Returns the readout that lies over or under this point of a control, or null.
const CanvasRect* ReadoutAt(const CanvasRect& control, Vector2 point, const std::vector<const CanvasRect*>& readouts) {
    for (const CanvasRect* readout : readouts)
        if (readout->ContainsScreenPoint(point) && !readout->transform.IsChildOf(control.transform) &&
            !control.transform.IsChildOf(readout->transform))
            return readout;
    return nullptr;
}

// The part of a control that a finger reaches and no readout shares, from 0 to 1. Sets `taker` to what has the rest.
float ReachOf(const CanvasRect& control, std::string& taker, const std::vector<const CanvasRect*>& readouts) {
    constexpr int steps = 12;
    Vector3 corners[4];
    control.GetWorldCorners(corners);
    int all = 0, reached = 0;
    for (int row = 0; row < steps; ++row)
        for (int column = 0; column < steps; ++column) {
            const float x = (float(column) + 0.5f) / steps, y = (float(row) + 0.5f) / steps;
            // Leaves out the round corners.
            if (std::pow(std::abs(2 * x - 1), 4) + std::pow(std::abs(2 * y - 1), 4) > 1) continue;
            const Vector2 point(corners[0] + (corners[3] - corners[0]) * x + (corners[1] - corners[0]) * y);
            if (IsCutOff(control.gameObject, point)) continue;
            ++all;
            const GameObject* there = TakerAt(point);
            const CanvasRect* readout = ReadoutAt(control, point, readouts);
            if (there == &control.gameObject && !readout)
                ++reached;
            else
                taker = readout ? readout->Name() : there ? there->name : "nobody";
        }
    return all == 0 ? 1 : float(reached) / float(all);
}

// Lists the controls of which a finger reaches less than nine tenths, on screens of three shapes.
std::string OutOfReach(const std::function<void()>& arrange) {
    std::set<std::string> found;
    for (const Vector2 size : {Vector2(960, 720), {1280, 720}, {1600, 720}}) {
        SetScreen(size);
        arrange();
        const auto readouts = Readouts();
        for (const CanvasRect* control : FindComponents<CanvasRect>()) {
            const Canvas* canvas = control->GetCanvas();
            if (!canvas || canvas->inWorld || !TakesFingers(control->gameObject) || !IsShown(control->gameObject))
                continue;
            std::string taker;
            if (const float reach = ReachOf(*control, taker, readouts); reach < 0.9f)
                found.insert(control->Name() + " " + std::to_string(int(reach * 100)) + " % at " +
                             std::to_string(int(size.x)) + ", the rest has " + taker);
        }
    }
    SetScreen({1280, 720});
    arrange();
    std::string all;
    for (const std::string& each : found) all += each + "\n";
    return all;
}
std::string OutOfReach(TestWorld& world) {
    return OutOfReach([&] { world.RunFrames(3); });
}

// A whole map with the services and events of the real game.
struct ServedMap : TestWorld {
    ServedMap(const std::string& map, DeviceKind device) {
        Platform().device.kind = device;
        Platform().Configure(*Files::Read(Files::Asset("platform/settings.json")));
        Platform().remoteSettings.Request();
        SetUpCollisionLayers();
        StartServices();
        OpenMap(map);
        RunRealSeconds(3);
    }
};

// --- What hangs in the view ---

// Lists controls and lines of text in the middle of the picture, where the player looks at the game.
std::string InTheView(Vector2 size) {
    const Rect view{0.4f * size.x, 0.2f * size.y, 0.3f * size.x, 0.65f * size.y};
    std::string found;
    for (Canvas* canvas : FindComponents<Canvas>()) canvas->Rebuild();  // layout, otherwise done for drawing
    for (const CanvasRect* part : FindComponents<CanvasRect>()) {
        const Canvas* canvas = part->GetCanvas();
        const auto* text = part->GetComponent<Text>();
        const bool reads = text && !text->GetText().empty() && IsSeen(part->gameObject);
        const bool isControl = TakesFingers(part->gameObject) && IsShown(part->gameObject);
        if (!canvas || canvas->inWorld || !(reads || isControl)) continue;
        Vector3 corners[4];
        part->GetWorldCorners(corners);
        const bool beside = corners[2].x <= view.x || corners[0].x >= view.x + view.width;
        const bool aboveOrBelow = corners[2].y <= view.y || corners[0].y >= view.y + view.height;
        if (!beside && !aboveOrBelow) found += part->Name() + (reads ? ": " + text->GetText() : "") + "\n";
    }
    return found;
}

// Shows the buttons of all events, whatever their dates are. Returns how many there are.
int ShowAllEvents() {
    const Transform* events = MainUIManager::Instance()->mainPlayScreen->GetTransform().Find("Events");
    const auto doors = events->GetComponentsInChildren<Button>(true);
    for (Button* door : doors) door->gameObject.SetActive(true);
    return int(doors.size());
}

TEST(PlayScreen, LeavesTheMiddleOfThePictureToTheGame) {
    const struct {
        DeviceKind device;
        Vector2 size;
    } screens[] = {
        {DeviceKind::Computer, {1280, 720}}, {DeviceKind::Computer, {1024, 768}}, {DeviceKind::Phone, {2340, 1080}}};
    for (const auto& [device, size] : screens) {
        SCOPED_TRACE(size.x);
        {
            ServedMap alone("Flatgrass", device);
            SetScreen(size);
            EXPECT_EQ(ShowAllEvents(), 6);
            alone.RunFrames(3);
            EXPECT_TRUE(FindTapPoint("GuideSkipButton"));
            EXPECT_TRUE(FindTapPoint("HamsterButton"));
            EXPECT_EQ(InTheView(size), "");
            // A newcomer sees one pointing hand at a time: the guide's first, and then that of the catalogue.
            const GameObject& hand = MainUIManager::Instance()->transform.FindChildByName("CatalogueHand")->gameObject;
            EXPECT_FALSE(hand.ActiveInHierarchy());
            Tutorial::Instance()->Leave();
            alone.RunFrames(3);
            EXPECT_TRUE(hand.ActiveInHierarchy());
        }
        MatchRoom room(1);
        const int player = room.ComeLate([&] { Platform().device.kind = device; });
        {
            auto as = room.As(player);
            SetScreen(size);
            EXPECT_EQ(ShowAllEvents(), 4);
        }
        room.RunSeconds(10);  // waits until the name of the place has faded
        auto as = room.As(player);
        EXPECT_TRUE(FindTapPoint("ShopButton"));
        EXPECT_EQ(InTheView(size), "");
    }
}

TEST(PlayScreen, NothingLiesOverTheTimeLeftAsAMonster) {
    for (const char* map : {"Flatgrass", "SoccerPlay"}) {
        SCOPED_TRACE(map);
        ServedMap world(map, DeviceKind::Phone);
        PlayerMorphHandler::Instance()->TransformIntoType(MorphType::Omni);
        world.RunRealSeconds(1);
        Vector3 ring[4], text[4];
        const Transform* time = MainUIManager::Instance()->mainPlayScreen->GetTransform().Find("MorphTimer");
        time->GetComponent<CanvasRect>()->GetWorldCorners(ring);
        for (const Text* each : FindComponents<Text>()) {
            if (each->GetText().empty() || !IsSeen(each->gameObject)) continue;
            each->GetRect().GetWorldCorners(text);
            const bool beside = text[2].x <= ring[0].x || text[0].x >= ring[2].x;
            EXPECT_TRUE(beside || text[2].y <= ring[0].y || text[0].y >= ring[2].y) << each->GetText();
        }
    }
}

// --- On foot ---

class Phone : public PlayScreen {
public:
    explicit Phone(DeviceKind device = DeviceKind::Phone) : PlayScreen(device) {
        StartServices();  // with the events that run
        Platform().Configure(*Files::Read(Files::Asset("platform/settings.json")));
        Platform().remoteSettings.Request();
        RunRealSeconds(2);
    }
    // Shows the button that starts rockets, which drivers have, too.
    void ShowRocketStart() {
        auto& rockets = *StickyRocketsManager::Instance();
        rockets.SetEnabled(false);
        rockets.StartRocketsButton->SetActive(true);
    }
    // Shows the controls for rockets, and the arrows that turn what the gravity gun holds.
    void ShowRocketsAndArrows() {
        ShowRocketStart();
        StickyRocketsManager::Instance()->settingsButton->SetActive(true);
        auto& arrows = *FindComponent<RotateButtonsManager>(true);
        arrows.SetEnabled(false);
        for (const auto& arrow : arrows.buttons) arrow->gameObject.SetActive(true);
    }
};

TEST(Reach, AThumbHasEveryControlOnFootWithEachTool) {
    Phone screen;
    for (const WeaponType tool : EnumValues<WeaponType>()) {
        if (tool == WeaponType::None || tool == WeaponType::CompositeWeapon) continue;
        SCOPED_TRACE(NameOf(tool));
        screen.player.OnTryInventoryNext(tool, true);
        screen.RunRealSeconds(1.5);
        EXPECT_EQ(OutOfReach(screen), "");
    }
    screen.player.OnTryInventoryNext(WeaponType::GravyGun, true);
    screen.RunRealSeconds(1.5);
    screen.ShowRocketsAndArrows();
    EXPECT_EQ(OutOfReach(screen), "") << "with rockets, and something in the air";
}

TEST(Reach, AThumbHasTheAttacksOfAMonsterAndThePowerOfASkin) {
    Phone screen;
    MainUIManager::Instance()->superPowerButton->gameObject.SetActive(true);
    EXPECT_EQ(OutOfReach(screen), "");
    for (const MorphType monster : {MorphType::Omni, MorphType::Godzilla, MorphType::TheRam, MorphType::HuggyWuggy}) {
        SCOPED_TRACE(NameOf(monster));
        PlayerMorphHandler::Instance()->TransformIntoType(monster);
        screen.RunRealSeconds(1.2);
        EXPECT_EQ(OutOfReach(screen), "");
    }
}

// --- At the wheel ---

std::string ShownControls() {
    std::set<std::string> names;
    for (const CanvasRect* control : FindComponents<CanvasRect>())
        if (TakesFingers(control->gameObject) && IsShown(control->gameObject)) names.insert(control->Name());
    std::string all;
    for (const std::string& name : names) all += name + " ";
    return all;
}

TEST(Reach, EveryControlOfEachVehicleIsFreeHoweverItIsSteered) {
    std::set<std::string> tried;
    const auto sit = [&](DeviceKind device, GameObjectType type) {
        SCOPED_TRACE(std::string(NameOf(type)) + (device == DeviceKind::Phone ? "" : " on a computer"));
        Phone screen(device);
        GameObject& object = TestTrack::Spawn(type, screen.player.transform.Position() + Vector3(0, 0.2f, 20));
        screen.RunRealSeconds(0.3);
        ViewController::Instance()->ActivateCar(*object.GetComponentInChildren<IVehicle>(true));
        MainUIManager::Instance()->superPowerButton->gameObject.SetActive(true);
        screen.ShowRocketStart();
        screen.RunRealSeconds(1);
        for (int way = 0; way < 3; ++way) {
            if (tried.insert(ShownControls()).second) {
                EXPECT_EQ(OutOfReach(screen), "") << "steered in way " << way;
            }
            if (!FindTapPoint("SteeringButton")) break;
            screen.Tap("SteeringButton");
            screen.RunRealSeconds(0.3);
        }
    };
    for (const char* archetype : {"vehicle", "craft"})
        for (const auto& [type, handling] : TestTrack::FindAll(archetype))
            for (const DeviceKind device : {DeviceKind::Phone, DeviceKind::Computer}) sit(device, type);
}

// --- On the maps ---

TEST_P(EachMap, LeavesEveryControlToTheThumbs) {
    ServedMap map(GetParam(), DeviceKind::Phone);
    EXPECT_EQ(OutOfReach(map), "") << ShownControls();
}

TEST(Reach, AThumbAnswersAnOfferOfTheCityWhileTheChatIsOpen) {
    MatchRoom room(1, {.name = "room", .properties = {{"GameMode", "RolePlay"}}});
    const int player = room.ComeLate([] { Platform().device.kind = DeviceKind::Phone; });
    const auto on = [&](const auto& action) {
        {
            auto as = room.As(player);
            action();
        }
        room.RunSeconds(2);
    };
    on([] {
        CoinsManager::ChangeCoins(1000);
        RPStartWindow::Instance()->SelectProfession(*RolesConfig::Instance().GetRoleByType(RolesConfig::Courier));
        RPStartWindow::Instance()->OnContinueButtonClick();
    });
    on([] { TarnwickOnline::Chat::Instance()->SwapQuickChatVisibility(true); });
    on([] {
        for (const auto& quest : QuestsConfig::Instance().quests)
            if (quest.questForRole == RolesConfig::Courier)
                return QuestManager::Instance()->SuggestQuestById(quest.questID);
    });
    auto as = room.As(player);
    EXPECT_TRUE(FindTapPoint("QuickChatField"));
    EXPECT_TRUE(FindTapPoint("OfferYesButton"));
    EXPECT_EQ(OutOfReach([] { World::Current().Step(1.0 / 60); }), "");
}

}  // namespace
}  // namespace game
