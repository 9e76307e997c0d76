/*
 * Checks the panel in the main menu where players change the proportions of characters.
 * ProportionsWorld opens it through the menu's own button and offers helpers to show a character,
 * move a slider and save. One test walks through each character in each tab and checks picture and
 * sliders; the next follows saved files through saving, a restart and a reset. The last guards the
 * format of files that players already have.
 */
#include "content/CharacterEditor.h"

#include <set>

#include "../core/MenuWorld.h"
#include "catalogue/Catalogue.h"
#include "catalogue/GameObjectManager.h"
#include "content/DlcManager.h"
#include "core/RecordFile.h"
#include "engine/base/Scenes.h"
#include "engine/data/Preferences.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"

namespace game {
namespace {

// The main menu with its panel of proportions open.
class ProportionsWorld : public MenuWorld {
public:
    // The preference and the registry are set up before the menu scene is loaded. `editor` is
    // assigned inside the waiting condition, so when it succeeds the tests can use both the editor
    // and its character at once.
    explicit ProportionsWorld(const Files::Path& stored = {}) : MenuWorld(stored) {
        Preferences().SetInt("AgePopup_AgeSaved", 1);
        GameObject::Create("GameObjectManager").AddComponent<GameObjectManager>();
        GetScenes().LoadNow("MainMenu");
        RunRealSeconds(0.5);
        Tap("ProportionsButton");
        EXPECT_TRUE(RunUntil([&] { return (editor = CharacterEditor::Instance()) && editor->currentCharacter; }));
    }
    // Waits until the panel has all its buttons.
    void WaitForButtons() {
        size_t before = 0;
        const auto count = [&] {
            size_t all = 0;
            for (const auto& tab : editor->categories) all += tab.buttons.size();
            return all;
        };
        // Buttons appear over several frames. The loop ends after the first 60 frames in which no
        // tab gained one.
        do {
            before = count();
            RunFrames(60);
        } while (count() > before);
    }
    // The button is found by the type's name, such as "CameraManButton", and the character must
    // have changed as soon as it is tapped.
    void Show(GameObjectType type) {
        Tap(std::string(NameOf(type)) + "Button");
        EXPECT_EQ(editor->currentCharacter->GameObjectType, type);
    }
    // Skips inactive sliders, which the list keeps for characters with more bones. It throws when
    // the label is missing, so that a test fails with the name it looked for.
    CharEditor_Slider& SliderOf(std::string_view label) {
        for (const auto& slider : editor->sliders)
            if (slider->gameObject.ActiveSelf() && slider->nameTxt->GetText() == label) return *slider;
        throw std::runtime_error("there is no slider " + std::string(label));
    }
    // Joins the file names with a space after each one, so the expected texts end with a space
    // too.
    std::string Stored() const {
        std::string names;
        for (const Files::Path& file : Files::List(CharacterEditor::SavePath()))
            names += file.filename().string() + " ";
        return names;
    }
    void SaveSoon() {
        // The pause keeps two saves in a row more than two seconds apart, so a save that makes no
        // file did not just come too early.
        RunRealSeconds(2.1);
        editor->SaveButtonClick();
    }

    // Belongs to the menu scene, not to this class.
    CharacterEditor* editor = nullptr;
};

TEST(CharacterEditor, EveryoneStandsInThePictureAndHasLimbsOrTheNotice) {
    TemporaryFolder folder;
    {
        // Another world writes the list of downloaded characters into the player's folder first,
        // so that it is there when the menu starts and those characters are covered too.
        TestWorld before(folder.path);
        LoadedShopObjects downloaded;
        for (const CatalogueChapter& chapter : LoadCatalogue())
            if (chapter.chapter == ChapterType::Downloadable)
                for (const auto& [type, row] : chapter.rows) downloaded.loadedObjects.push_back(type);
        Files::Write(DlcManager::filePath(), PlainJson::Write(downloaded));
    }
    ProportionsWorld world(folder.path);
    world.WaitForButtons();
    size_t people = 0, creatures = 0, stiff = 0;
    for (auto& tab : world.editor->categories) {
        world.editor->SwitchTab(std::string(NameOf(tab.categoryType)));
        EXPECT_FALSE(tab.buttons.empty()) << NameOf(tab.categoryType);
        for (const auto& button : tab.buttons) {
            const std::string name(NameOf(button->typeOfActor));
            button->OnClick();
            const CharEditor_Character& shown = *world.editor->currentCharacter;
            ASSERT_EQ(shown.GameObjectType, button->typeOfActor);
            EXPECT_TRUE(button->frame->ActiveSelf()) << name;
            // A model that is only looked at must not carry the parts that would let it act,
            // collide or fall.
            EXPECT_EQ(shown.gameObject.Components().size(), 3u) << name << ": a still model";
            EXPECT_TRUE(shown.GetComponentsInChildren<Collider>(true).empty()) << name;
            EXPECT_TRUE(shown.GetComponentsInChildren<Body>(true).empty()) << name;

            const Camera& camera = *world.editor->characterCamera;
            // The bounds are stored unscaled, so they are multiplied by the scale of the shown
            // model. Its x stands for all axes.
            const Bounds box{shown.transform.Position(), shown.Bounds.extents * shown.transform.LocalScale().x};
            EXPECT_TRUE(camera.Sees(box)) << name;
            // In viewport coordinates the middle of the picture is 0.5, so the centre point must
            // lie between 0.4 and 0.6 both ways.
            const Vector3 middle = camera.WorldToViewportPoint(shown.centerPoint->Position());
            EXPECT_NEAR(middle.x, 0.5f, 0.1f) << name;
            EXPECT_NEAR(middle.y, 0.5f, 0.1f) << name;

            std::set<std::string> names, labels;
            // insert() reports false for a name that is already there. Bones are stored by name,
            // so two with the same name could not be told apart.
            for (const auto& bone : shown.bones) EXPECT_TRUE(names.insert(bone->Name()).second) << name;
            size_t sliders = 0;
            for (const auto& slider : world.editor->sliders)
                if (slider->gameObject.ActiveSelf()) {
                    ++sliders;
                    labels.insert(slider->nameTxt->GetText());
                }
            EXPECT_EQ(sliders, shown.bones.size()) << name;
            EXPECT_EQ(world.editor->nothingToAdjust->ActiveSelf(), shown.bones.empty()) << name;
            // Whoever has arm bones counts as a person and must have 15 sliders with different
            // labels. The rest are creatures, or stiff when they have no bones and show the notice
            // instead.
            if (!shown.armBones.empty()) {
                ++people;
                EXPECT_EQ(labels.size(), 15u) << name;
            } else {
                shown.bones.empty() ? ++stiff : ++creatures;
            }
        }
    }
    // These limits notice when whole groups vanish from the tabs or lose their bones, which the
    // checks above would let pass.
    EXPECT_GT(people, 150u);
    EXPECT_GT(creatures, 100u);
    EXPECT_LT(stiff, 20u);
}

TEST(CharacterEditor, ProportionsAreStoredOnceAChangeAndGoWithAReset) {
    TemporaryFolder folder;
    {
        ProportionsWorld world(folder.path);
        world.WaitForButtons();
        world.SliderOf("Head").slider->SetValue(1);
        const Vector3 eye = world.editor->characterCamera->transform.LocalPosition();
        EXPECT_FLOAT_EQ(eye.z, -10) << "the camera goes back";
        world.SaveSoon();
        world.SaveSoon();
        // The second save finds the same proportions and must not add a file.
        EXPECT_EQ(world.Stored(), "SuperMan ") << "nothing has changed since";
        world.SliderOf("Left Hand").slider->SetValue(0);
        // The hand has changed, so this save makes a new file with a number, SuperMan(1), instead
        // of replacing the first one.
        world.SaveSoon();
        world.Show(GameObjectType::CameraMan);
        world.SaveSoon();
        EXPECT_EQ(world.Stored(), "CameraMan SuperMan SuperMan(1) ");
        // Going to another character and back must bring back the sliders and the camera's
        // distance.
        world.Show(GameObjectType::SuperMan);
        EXPECT_FLOAT_EQ(world.SliderOf("Head").slider->Value(), 1) << "it is as it was left";
        EXPECT_EQ(world.editor->characterCamera->transform.LocalPosition(), eye);
    }
    // A second world on the same folder shows that the files outlast a restart.
    ProportionsWorld world(folder.path);
    world.WaitForButtons();
    const auto set = RecordFile::Load<BonesAdjustmentSet>(CharacterEditor::SavePath() / "SuperMan(1)");
    ASSERT_TRUE(set);
    EXPECT_EQ(set->fileName, "SuperMan(1)");
    EXPECT_FALSE(set->firstCharacter);
    EXPECT_EQ(set->Bones.size(), 15u);
    EXPECT_EQ(set->Bones[2].Name, "LeftHand");
    // The slider was at its lower end, 0, which stands for a scale of 0.5.
    EXPECT_EQ(set->Bones[2].Scale, Vector3::One * 0.5f);
    EXPECT_TRUE(RecordFile::Load<BonesAdjustmentSet>(CharacterEditor::SavePath() / "SuperMan")->firstCharacter);

    // These two names only resemble SuperMan's files. A reset may delete SuperMan and SuperMan
    // with a number in brackets, but neither of these, nor the files of other characters.
    Files::Write(CharacterEditor::SavePath() / "SuperMan2", "{}");
    Files::Write(CharacterEditor::SavePath() / "SuperMan(x)", "{}");
    world.SliderOf("Head").slider->SetValue(0.9f);
    world.editor->ResetButtonClick();
    EXPECT_EQ(world.Stored(), "CameraMan SuperMan(x) SuperMan2 ");
    // The reset also puts the model back, including the head that was moved to 0.9 just before
    // without being saved.
    for (const auto& bone : world.editor->currentCharacter->bones)
        EXPECT_NEAR(bone->LocalScale().x, 1, 1e-5f) << bone->Name();
}

// Players have such files. If this fails, mend the records: the files stay as they are.
TEST(CharacterEditor, AFileOfTheFirstVersionLoadsForEver) {
    TestWorld world;
    const std::string text =
        Files::Read(Files::Asset().parent_path() / "tests/game/content/files/SuperMan").value_or("");
    const auto set = PlainJson::Read<BonesAdjustmentSet>(text);
    ASSERT_TRUE(set);
    // Reading and writing must give the same text again, so a field that is renamed, dropped or
    // put in another order is noticed here.
    EXPECT_EQ(PlainJson::Write(*set), text) << "nothing is lost or written otherwise";
    EXPECT_EQ(set->GameObjectType, GameObjectType::SuperMan);
    ASSERT_EQ(set->Bones.size(), 15u);
    EXPECT_EQ(set->Bones[14].Scale, Vector3::One * 2);
}

}  // namespace
}  // namespace game
