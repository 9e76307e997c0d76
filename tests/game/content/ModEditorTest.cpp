#include "content/ModEditor.h"

#include <gtest/gtest.h>

#include "content/ModPanel.h"
#include "content/SaveManager.h"
#include "content/VariantButton.h"
#include "core/RecordFile.h"
#include "engine/audio/AudioListener.h"
#include "engine/base/Scenes.h"
#include "engine/data/Preferences.h"
#include "engine/input/Input.h"
#include "engine/platform/Platform.h"
#include "engine/ui/CanvasSystem.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Slider.h"
#include "game/world/OpenMap.h"
#include "support/TestWorld.h"

namespace game {
namespace {

using Part = CharacterPartsCategoryType;

// The editor as the main menu has it. Several of these worlds can share one player's files.
class EditorWorld : public TestWorld {
public:
    explicit EditorWorld(const Files::Path& stored = {}) : TestWorld(stored) {
        GetScenes().LoadNow("MainMenu");
        RunFrames(2);
        editor = FindComponent<ModEditor>(true);
        editor->Activate(true, false);
        RunFrames(2);
    }
    void Open(Part part) {
        for (const auto& tab : editor->categoryButtons)
            if (tab->gameObject.ActiveSelf() && tab->categoryType == part) return editor->OpenCategory(*tab);
        FAIL() << "there is no tab " << NameOf(part);
    }
    bool HasTab(Part part) const {
        return std::ranges::any_of(editor->categoryButtons, [&](const auto& tab) {
            return tab->gameObject.ActiveSelf() && tab->categoryType == part;
        });
    }
    void Choose(int variant) { editor->SelectVariant(*editor->variantButtons.at(variant)); }
    void SaveAs(const std::string& name) {
        editor->SaveCharacter();
        editor->inputNameTxt->SetText(name);
        editor->SaveName();
    }
    int Chosen(Part part) const {
        for (const auto& each : editor->currentType->savedCharacter.configurations)
            if (each.categoryType == int(part)) return each.selectedVariant;
        return -2;
    }
    static std::optional<SavedCharacter> Stored(const std::string& file) {
        return RecordFile::Load<SavedCharacter>(Files::Root() / file);
    }
    static std::string Names(const char* folder) {
        std::string names;
        for (const Files::Path& file : Files::List(Files::Root() / folder)) names += file.stem().string() + "|";
        return names;
    }

    ModEditor* editor;
};

TEST(ModEditor, AMonsterOfPartsIsThereAfterARestartAndADamagedFileHidesNoOther) {
    TemporaryFolder folder;
    {
        EditorWorld world(folder.path);
        EXPECT_EQ(world.Chosen(Part::Toilets), 0) << "the first one is chosen";
        EXPECT_FALSE(world.HasTab(Part::Colors)) << "that one takes no colour";
        world.Choose(1);
        world.Open(Part::Colors);
        world.Choose(3);
        world.Open(Part::Heads);
        EXPECT_EQ(world.Chosen(Part::Heads), -1) << "the first button stands for none";
        world.Choose(2);
        world.SaveAs(" Bob/../x: ");
        world.SaveAs("Bob");
        world.SaveAs("Bob");
        EXPECT_EQ(world.Names("Characters"), "Bob(1)|Bob..x|Bob|");
        EXPECT_TRUE(Files::Write(Files::Root() / "Characters/Aaa.json", "{\"configurations\": 7"));
    }
    EditorWorld later(folder.path);
    ASSERT_EQ(later.editor->modPanels.size(), 3u);
    const SavedCharacter& bob = later.editor->modPanels[2]->loadedCharacter;
    EXPECT_EQ(bob.modType, GameObjectType::CompositeToilet);
    EXPECT_EQ(bob.typeOfActor, int(TypeOfActor::Enemies));
    EXPECT_FALSE(bob.imageData.empty());
    std::string parts;
    for (const auto& each : bob.configurations)
        parts += std::string(NameOf(Part(each.categoryType))) + std::to_string(each.selectedVariant) + " ";
    EXPECT_EQ(parts, "Toilets1 Colors3 Heads1 ");

    later.editor->modPanels[2]->PickThisItem();
    later.editor->DeleteButtonClick();
    EXPECT_EQ(later.Names("Characters"), "Aaa|Bob(1)|Bob..x|");
    EXPECT_EQ(later.editor->modPanels.size(), 2u);
}

TEST(ModEditor, ADoublePressStoresOneCharacter) {
    EditorWorld world;
    world.editor->SaveCharacter();
    world.RunRealSeconds(0.6);
    world.editor->inputNameTxt->SetText("Bob");
    const auto button = FindTapPoint("ModNameConfirm");
    ASSERT_TRUE(button);
    for (int press = 0; press < 2; ++press) {
        Input().TouchDown(CanvasSystem::FirstByName, *button);
        world.RunFrames(4);
        Input().TouchUp(CanvasSystem::FirstByName);
        world.RunFrames(4);
    }
    EXPECT_EQ(world.Names("Characters"), "Bob|");
}

TEST(ModEditor, AsksForTheNameAgainIfTheCharacterCouldNotBeSaved) {
    EditorWorld world;
    Files::Delete(Files::Root() / "Characters");
    Files::Write(Files::Root() / "Characters", "A file is where the folder should be");
    world.SaveAs("Bob");
    EXPECT_TRUE(world.Logged(LogKind::Info, "told the player: It could not be saved"));
    world.RunRealSeconds(1);
    world.editor->SaveCharacter();
    EXPECT_TRUE(world.editor->inputName->interactable);
}

TEST(ModEditor, SilencesTheMapWhileItIsOpen) {
    TestWorld world;
    OpenMap("Flatgrass");
    world.RunRealSeconds(1);
    auto& editor = *FindComponent<ModEditor>(true);
    const auto heard = [] {
        std::vector<AudioListener*> ears = FindComponents<AudioListener>();
        std::erase_if(ears, [](const AudioListener* each) { return !each->Enabled(); });
        return ears;
    };
    const std::vector<AudioListener*> player = heard();
    for (int opening = 0; opening < 2; ++opening) {
        editor.Activate(true, false);
        world.RunRealSeconds(1);
        EXPECT_EQ(heard(), std::vector{editor.localAudioListener.Get()});
        editor.Close();
        world.RunRealSeconds(1);
        EXPECT_EQ(heard(), player);
    }
}

TEST(ModEditor, TheLibraryShowsEachCharacterAsItIsStoredNow) {
    EditorWorld world;
    const auto store = [](const char* file, const char* name) {
        SavedCharacter character;
        character.characterName = name;
        RecordFile::Save(Files::Root() / "Characters" / file, character);
    };
    const auto shown = [&] {
        std::string names;
        for (const auto& panel : world.editor->modPanels) names += panel->loadedCharacter.characterName + " ";
        std::string inOrder;
        for (const Transform* panel : world.editor->modPanelsParent->Children())
            inOrder += panel->gameObject.GetComponent<ModPanel>()->loadedCharacter.characterName + " ";
        EXPECT_EQ(names, inOrder);
        return names;
    };
    for (const char* name : {"Ann", "Bob", "Cid"}) store(name, name);
    world.editor->UpdateLibrary();
    EXPECT_EQ(shown(), "Ann Bob Cid ");
    const Ref<ModPanel> cid = world.editor->modPanels[2];
    Files::Delete(Files::Root() / "Characters/Ann");
    store("Bob", "Robert");
    store("Ben", "Ben");
    world.editor->UpdateLibrary();
    world.RunFrames(1);
    EXPECT_EQ(shown(), "Ben Robert Cid ");
    EXPECT_EQ(world.editor->modPanels[2], cid);
}

TEST(ModEditor, APartBehindAnAdIsUnlockedOnceAndRemembered) {
    EditorWorld world;
    world.editor->SwitchCharacterType("agents");
    world.Open(Part::Accessories);
    const auto& accessories = world.editor->currentType->compositeCharacter->categories[1];
    ASSERT_EQ(accessories.categoryType, Part::Accessories);
    ASSERT_TRUE(accessories.objects.back().isAds);
    world.Choose(int(accessories.objects.size()) - 1);
    EXPECT_TRUE(accessories.objects.back().isUnlock);
    EXPECT_EQ(world.Chosen(Part::Accessories), int(accessories.objects.size()) - 2);
    EXPECT_EQ(Preferences().GetInt("AccessoriescapUnlocked"), 1);
    const auto rewards = RecordFile::Load<SaveManager::UnlockedRewards>(Files::Root() / "Rewards");
    ASSERT_TRUE(rewards);
    EXPECT_EQ(rewards->names, std::vector<std::string>{"Accessoriescap"});
}

TEST(ModEditor, NamesBecomePlainFileNames) {
    for (const auto& [typed, clean] :
         {std::pair("a/b:c", "abc"), {"  Mr. Bob (2)! ", "Mr. Bob (2)!"}, {"\u200b\u2605", ""}, {"Жук-1 é", "Жук-1 é"}})
        EXPECT_EQ(ModEditor::CleanString(typed), clean);
    EditorWorld world;
    world.editor->SwitchCharacterType("weapon");
    world.SaveAs("\u200b");
    world.SaveAs("");
    EXPECT_EQ(world.Names("Weapons"), "Blaster(1)|Blaster|");
    const auto gun = world.Stored("Weapons/Blaster.json");
    ASSERT_TRUE(gun);
    EXPECT_TRUE(gun->isWeapon);
    EXPECT_EQ(gun->modType, GameObjectType::None);
    EXPECT_EQ(gun->damage, 30);
    EXPECT_EQ(gun->roundsPerMinute, 600);
}

TEST(ModEditor, WhatIsReplacedGoesOnlyForSomethingGood) {
    EditorWorld world;
    ModEditor& editor = *world.editor;
    int overwritten = 0;
    editor.OnOverwrite.Add([&] { ++overwritten; });
    world.SaveAs("Mr. Bob");
    editor.SwitchCharacterType("agents");
    world.SaveAs("Mr. Bob");
    ASSERT_TRUE(editor.saveOverwrite) << "a name with a full stop gets no number";
    const auto kind = [&] { return world.Stored("Characters/Mr. Bob.json").value_or(SavedCharacter()).modType; };
    editor.AlreadyExistsDiscard();
    EXPECT_EQ(kind(), GameObjectType::CompositeToilet);

    // A file of the same name is imported, and damaged before the player agrees to overwrite.
    const Files::Path picked = Files::Root() / "Picked/1/Mr. Bob.json";
    SavedCharacter other;
    other.characterName = "Other";
    ASSERT_TRUE(RecordFile::Save(picked, other));
    editor.ImportFile(picked);
    ASSERT_TRUE(editor.importOverwrite);
    Files::Write(picked, "{}");
    editor.OverWrite();
    EXPECT_EQ(kind(), GameObjectType::CompositeToilet) << "nothing that was discarded is done later";
    EXPECT_TRUE(RecordFile::Save(picked, other));
    editor.ImportFile(picked);
    editor.OverWrite();
    EXPECT_EQ(world.Stored("Characters/Mr. Bob.json")->characterName, "Other");
    EXPECT_EQ(overwritten, 2);

    // A file that is no character is refused.
    Files::Write(Files::Root() / "Picked/2/Map.json", "{\"mapName\": \"Flatgrass\"}");
    editor.ImportFile(Files::Root() / "Picked/2/Map.json");
    EXPECT_EQ(world.Names("Characters"), "Mr. Bob|");
    Files::Write(Files::Root() / "Picked/3/Boss.json", R"({"Name":"Boss","RendererData":{"BodiesId":1}})");
    editor.ImportFile(Files::Root() / "Picked/3/Boss.json");
    EXPECT_TRUE(world.Logged(LogKind::Info, "told the player: Boss.json was made under Fighters in the menu"));
}

TEST(ModEditor, APictureCoversItsFrameAndWithoutOneNothingIsStored) {
    EditorWorld world;
    ModEditor& editor = *world.editor;
    editor.ActivateVorlims();
    world.SaveAs("Face");
    EXPECT_EQ(world.Names("Characters"), "");

    Files::Write(Files::Root() / "face.png", "no picture");
    Platform().pickers.answer = (Files::Root() / "face.png").string();
    editor.PickImageFromGallery(512);
    EXPECT_TRUE(world.Logged(LogKind::Info, "told the player: face.png is damaged, or no PNG or JPEG picture"));

    VorlimsPreviewImage& preview = *editor.vorlimsPreview;
    const float frame = preview.defaultSize.x;
    editor.SetVorlimPreviewTxture(std::make_shared<Texture>(100, 200, Color::Red));
    EXPECT_FLOAT_EQ(preview.sizeOffset, frame / 100);
    EXPECT_FLOAT_EQ(editor.vorlimsSliderScaler->Max(), 3 * frame / 100);
    preview.ConstraintImgPos({1000, 1000, 0});
    EXPECT_NEAR(preview.Place().x, 0, 0.01f);
    EXPECT_NEAR(preview.Place().y, frame / 2, 0.01f);
    world.SaveAs("Face");
    const auto face = world.Stored("Characters/Face.json");
    ASSERT_TRUE(face);
    EXPECT_EQ(face->modType, GameObjectType::CompositeVorlim);
    EXPECT_EQ(face->typeOfActor, int(TypeOfActor::Vorlims));
    EXPECT_NEAR(face->imageOffset.y, frame / 2, 0.01f);
    EXPECT_FLOAT_EQ(face->defaultImageSize, frame);
}

// Players have such files. If this fails, mend the records: the files stay as they are.
TEST(ModEditor, FilesOfTheFirstVersionLoadForEver) {
    TestWorld world;
    const Files::Path folder = Files::Asset().parent_path() / "tests/game/content/files";
    for (const auto& [file, name, type] : {std::tuple("character.json", "Oddity", GameObjectType::CompositeAgent),
                                           {"monster.json", "Sun", GameObjectType::CompositeVorlim},
                                           {"gun.json", "Blaster", GameObjectType::None}}) {
        const std::string text = Files::Read(folder / file).value_or("");
        const auto record = PlainJson::Read<SavedCharacter>(text);
        ASSERT_TRUE(record) << file;
        EXPECT_EQ(PlainJson::Write(*record), text) << "nothing is lost or written otherwise";
        EXPECT_EQ(record->characterName, name);
        EXPECT_EQ(record->modType, type);
        EXPECT_TRUE(SaveManager::StringToTexture(record->imageData));
    }
}

}  // namespace
}  // namespace game
