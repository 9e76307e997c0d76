#include <gtest/gtest.h>

#include "content/ModEditor.h"
#include "core/GlobalSettings.h"
#include "engine/data/Preferences.h"
#include "engine/platform/Platform.h"
#include "engine/ui/Widgets.h"
#include "game/player/PlayScreen.h"
#include "menu/AddModButton.h"
#include "menu/Leaderboard.h"
#include "player/ButtonUI.h"
#include "player/ExternalLinkPopup.h"
#include "player/PanelWidgets.h"
#include "player/PositionSwitcher.h"
#include "player/TabsButtonsController.h"
#include "services/SecondNetworkInitializer.h"

using namespace engine;
using namespace game;

namespace {

class Screen : public TestWorld {
public:
    GameObject& canvas = CreateCanvas("Canvas", 0).gameObject;
};

class NotingEditor : public ModEditor {
public:
    std::string opened;

    void Activate(bool enemy, bool weapon) override { opened = weapon ? "weapon" : enemy ? "enemy" : "ally"; }
    void ActivateVorlims() override { opened = "vorlims"; }
    void SelectVariant(VariantButton&) override {}
};

}  // namespace

TEST(Widgets, APanelSlidesInAndOutAndSaysWhenItHasArrived) {
    Screen screen;
    auto& panel = Widgets::Place(screen.canvas, "Panel").gameObject.AddComponent<PositionSwitcher>();
    panel.openPos = {0, 100};
    panel.closedPos = {0, -100};
    const auto height = [&] { return panel.GetComponent<CanvasRect>()->AnchoredPosition().y; };
    panel.gameObject.SetActive(false);
    panel.HideWithAutoDisable();
    panel.ShowFor(5);
    screen.RunSeconds(0.1);
    EXPECT_FALSE(panel.IsOpened());
    screen.RunSeconds(0.3);
    EXPECT_TRUE(panel.IsOpened());
    EXPECT_EQ(height(), 100);
    screen.RunSeconds(5);
    EXPECT_FALSE(panel.IsOpened());
    EXPECT_EQ(height(), -100);
    EXPECT_TRUE(panel.gameObject.ActiveSelf());
    panel.Switch(true, {}, 0.1f);
    screen.RunSeconds(0.15);
    EXPECT_TRUE(panel.IsOpened());
    panel.HideWithAutoDisable();
    screen.RunSeconds(0.4);
    EXPECT_FALSE(panel.gameObject.ActiveSelf());

    panel.ShowFor(5);
    screen.RunSeconds(3);
    panel.ShowFor(5);  // with another text
    screen.RunSeconds(4.5);
    EXPECT_EQ(height(), 100);
    screen.RunSeconds(1);
    EXPECT_EQ(height(), -100);

    screen.Time().SetScale(0.1f);
    panel.Switch(true);
    screen.RunFrames(20);
    EXPECT_EQ(height(), 100) << "slow motion does not hold it up";
}

TEST(Widgets, ARowOfTabsFillsUpFromItsColumn) {
    Screen screen;
    auto& tabs = screen.canvas.AddComponent<TabsButtonsController>();
    const auto fill = [&](TabsButtonsController::ButtonsAndCapacity& group, int count) {
        group.parent = Widgets::Place(screen.canvas, "Group").transform;
        for (int i = 0; i < count; ++i) Widgets::Place(group.parent->gameObject, std::to_string(i));
    };
    fill(tabs.horizontalButtons, 1);
    fill(tabs.verticalButtons, 6);
    tabs.horizontalButtons.capacity = 4;
    tabs.verticalButtons.parent->Child(0).gameObject.SetActive(false);
    tabs.Align();
    EXPECT_EQ(tabs.horizontalButtons.parent->ChildCount(), 4);
    EXPECT_EQ(tabs.verticalButtons.parent->ChildCount(), 3);
    EXPECT_EQ(tabs.horizontalButtons.parent->Child(3).gameObject.name, "3");
}

TEST(Widgets, SlidersTicksAndLongTexts) {
    Screen screen;
    Slider& slider = Widgets::MakeSlider(screen.canvas, "Slider", 0, 2);
    Text &value = Widgets::Label(screen.canvas, "Value", ""), &most = Widgets::Label(screen.canvas, "Most", "");
    auto& numbers = slider.gameObject.AddComponent<SliderController>();
    numbers.slider = slider;
    numbers.handlerTxt = value;
    numbers.maxTxt = most;
    for (const auto& [at, text] : {std::pair(0.25f, "0.2%"), {0.75f, "0.8%"}, {1.0f, "1%"}}) {
        slider.SetSilently(at);
        screen.RunFrames(1);
        EXPECT_EQ(value.GetText(), text);
    }
    EXPECT_EQ(most.GetText(), "2");

    CheckBox* boxes[2];
    for (CheckBox*& box : boxes) {
        box = &Widgets::Place(screen.canvas, "Box").gameObject.AddComponent<CheckBox>();
        box->checkMark = Widgets::Place(box->gameObject, "Mark").gameObject;
    }
    boxes[0]->secondBox = *boxes[1];
    boxes[1]->secondBox = *boxes[0];
    boxes[1]->checkMark->SetActive(false);
    boxes[1]->OnClick(true);
    EXPECT_FALSE(boxes[0]->checkMark->ActiveSelf());
    EXPECT_TRUE(boxes[1]->checkMark->ActiveSelf());

    for (const float width : {90.0f, 160.0f}) {
        auto& window = Widgets::Place(screen.canvas, "Window");
        window.SetSize({100, 40});
        auto& text = Widgets::Place(window.gameObject, "Text");
        text.SetSize({width, 40});
        auto& scroller = window.gameObject.AddComponent<TextScroller>();
        scroller.maskRect = window;
        scroller.txtRect = text;
        screen.RunSeconds(1.5);
        EXPECT_FLOAT_EQ(text.transform.LocalPosition().x, width > 100 ? 30 : 0) << "its beginning is seen first";
        screen.RunSeconds(1.5);
        if (width > 100) {
            EXPECT_LT(text.transform.LocalPosition().x, 0);
        }
    }
}

TEST(Widgets, AButtonThatIsHiddenWhileItStillAppearsStaysHidden) {
    Screen screen;
    Button& button = Widgets::MakeButton(screen.canvas, "Button", "Play");
    auto& fading = button.gameObject.AddComponent<ButtonUI>();
    fading._button = button;
    fading._canvasGroup = button.gameObject.AddComponent<CanvasGroup>();
    int played = 0;
    fading.Initialize([&] { ++played; });
    button.OnClick();
    EXPECT_EQ(played, 1);
    fading.ShowButton();
    screen.RunSeconds(0.1);
    fading.HideButton();
    screen.RunSeconds(0.5);
    EXPECT_FALSE(button.gameObject.ActiveSelf());
    fading.ShowButton();
    screen.RunSeconds(0.5);
    EXPECT_EQ(fading._canvasGroup->alpha, 1);
}

TEST(Widgets, TheVolumeIsStillThereAfterARestart) {
    const TemporaryFolder stored;
    const auto slider = [] {
        Slider& made = Widgets::MakeSlider(CreateCanvas("Canvas", 0).gameObject, "Volume", 0, 1);
        made.gameObject.AddComponent<VolumeManager>();
        World::Current().Step(0.02);
        return Ref<Slider>(made);
    };
    {
        TestWorld world(stored.path);
        slider()->SetValue(0.3f);
        EXPECT_FLOAT_EQ(Preferences().GetFloat("Volume"), 0.3f);
    }
    TestWorld world(stored.path);
    EXPECT_FLOAT_EQ(slider()->Value(), 0.3f);
    EXPECT_FLOAT_EQ(GlobalSettings::MainVolume(), 0.3f);
}

TEST(ExternalLinkPopup, OpensWebPagesOnceThePlayerAgreed) {
    PlayScreen screen(DeviceKind::Phone);
    ExternalLinkPopup& popup = *ExternalLinkPopup::Instance();
    std::string heard;
    const auto open = [&](const char* link) {
        heard.clear();
        popup.Open(
            link, [&] { heard += "yes"; }, [&] { heard += "no"; });
        screen.RunRealSeconds(0.5);
    };
    open("https://example.org/players");
    screen.Tap("LinkCloseButton");
    EXPECT_EQ(heard, "no");
    for (const char* link : {" ", "file:///etc/passwd", "javascript:alert(1)", "https://example.org/$(reboot) --x"}) {
        open(link);
        screen.Tap("LinkOpenButton");
        EXPECT_EQ(heard, "") << link;
        EXPECT_TRUE(popup._root->ActiveSelf()) << link;
    }
    EXPECT_TRUE(Platform().OpenedLinks().empty());
    open("https://example.org/players");
    screen.Tap("LinkOpenButton");
    EXPECT_EQ(heard, "yes");
    EXPECT_EQ(Platform().OpenedLinks(), std::vector<std::string>{"https://example.org/players"});
    EXPECT_FALSE(popup._root->ActiveSelf());
}

TEST(AddModButton, LeadsToTheEditorWhereThereIsOne) {
    Screen screen;
    const auto add = [&](const char* type) {
        Button& button = Widgets::MakeButton(screen.canvas, type, type);
        button.gameObject.AddComponent<AddModButton>().typeOfMod = type;
        screen.RunFrames(1);
        return Ref<Button>(button);
    };
    EXPECT_FALSE(add("weapon")->gameObject.ActiveSelf());
    auto& editor = GameObject::Create("Editor").AddComponent<NotingEditor>();
    editor.gameObject.SetActive(false);
    for (const auto& [type, opened] :
         {std::pair("weapon", "weapon"), {"enemies", "enemy"}, {"allies", "ally"}, {"vorlims", "vorlims"}}) {
        add(type)->OnClick();
        EXPECT_EQ(editor.opened, opened);
    }
}

TEST(Leaderboard, AnEntryTellsPlaceNameAndScore) {
    Screen screen;
    auto& item = Widgets::Place(screen.canvas, "Entry").gameObject.AddComponent<LeaderboardUIItem>();
    for (Ref<Text>* label : {&item._number, &item._value}) *label = Widgets::Label(screen.canvas, "Label", "");
    item.Set(2, "Bob", 1'500'000'000'000, Color::Green);
    EXPECT_EQ(item._number->GetText(), "#2");
    EXPECT_EQ(item._value->GetText(), "$1.5T");
    EXPECT_EQ(item._value->color, Color::Green);
}

TEST(SecondAdNetwork, ItsKeyIsNeverLogged) {
    for (const std::string& key : {std::string(64, 'a'), std::string("secret"), std::string()}) {
        TestWorld world;
        Platform().settings["secondAdNetworkKey"] = key;
        GameObject::Create("Network").AddComponent<SecondNetworkInitializer>();
        world.RunFrames(1);
        EXPECT_EQ(world.Logged(LogKind::Info, "second ad network"), key.size() == 64);
        EXPECT_EQ(world.Logged(LogKind::Warning, "secondAdNetworkKey"), key == "secret");
        for (const LogKind kind : {LogKind::Info, LogKind::Warning, LogKind::Error})
            if (!key.empty()) {
                EXPECT_FALSE(world.Logged(kind, key));
            }
    }
}
