#include <gtest/gtest.h>

#include <algorithm>
#include <random>
#include <set>

#include "actors/kinds/CompositeCharacter.h"
#include "content/EditorKit.h"
#include "content/SaveManager.h"
#include "core/RecordFile.h"
#include "engine/base/Coroutine.h"
#include "engine/platform/Platform.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/SpriteRenderer.h"
#include "online/editor/ModEditorModules.h"
#include "online/editor/OwnFighters.h"
#include "online/play/OnlineCombatActorBase.h"
#include "support/TestWorld.h"

namespace game::TarnwickOnline {
namespace {

using Tab = ModEditor::TabType;
using ToiletPart = ToiletCharacterPartType;
using AgentPart = AgentCharacterPartType;

class OnlineEditorWorld : public TestWorld {
public:
    explicit OnlineEditorWorld(const Files::Path& stored = {}) : TestWorld(stored), editor(ModEditor::Make()) {
        RunFrames(1);
        Open(Tab::Enemies);
    }
    void Open(Tab tab) {
        editor.Show(tab);
        RunFrames(2);
    }
    ModEditorModule_EnemiesAllies& Characters() { return *editor.Modules.EnemiesAllies; }
    ModEditorModule_Vorlims& Vorlims() { return *editor.Modules.Vorlims; }
    void Choose(int part) {
        Characters()._itemsRoot->Child(part).GetComponent<MEditor_PartItem>()->_myToogle->SetIsOn(true);
        RunFrames(1);
    }
    void NameIt(const std::string& name) {
        editor.Popups.Save->_saveNameField->SetText(name);
        editor.Popups.Save->Save();
        RunFrames(2);
    }
    int LibraryCount() {
        Characters().ShowLibrary();
        RunFrames(2);
        return Characters()._libraryItemsRoot->ChildCount();
    }
    static std::string Stored(const char* file) { return Files::Read(Files::Root() / file).value_or(""); }
    static std::string WithoutIcon(std::string text) {
        const size_t start = text.find("\"Icon\":\"") + 8;
        return start < text.size() ? text.erase(start, text.find('"', start) - start) : text;
    }
    // Index of the object that shows in a group; -1 when none does.
    static int Shown(const std::vector<Ref<GameObject>>& group) {
        int shown = -1;
        for (int i = 0; i < int(group.size()); ++i)
            if (group[i]->ActiveSelf()) shown = i;
        return shown;
    }

    ModEditor& editor;
};

TEST(OnlineModEditor, CharactersOfPartsAreStoredAndListedAgainLater) {
    TemporaryFolder folder;
    {
        OnlineEditorWorld world(folder.path);
        auto& characters = world.Characters();
        EXPECT_EQ(characters.SelectedCharacterType, ModEditorModule_EnemiesAllies::CharacterType::Toilet);
        world.Choose(1);
        characters.SetPartType(int(ToiletPart::Arms));
        world.RunFrames(1);
        world.Choose(2);
        EXPECT_EQ(world.Shown(characters._toiletPreview->_parts.Toilets), 1);
        EXPECT_EQ(world.Shown(characters._toiletPreview->_parts.Arms), 1) << "the first choice is no arms";
        characters.AddToGame();
        world.NameIt("  ");
        EXPECT_TRUE(world.editor.Popups.Save->gameObject.ActiveSelf()) << "without a name it waits";
        world.NameIt("Big Boss");
        EXPECT_EQ(world.WithoutIcon(world.Stored("Toilets/Big_Boss.json")),
                  R"({"Name":"Big Boss","Icon":"","IsAllies":false,"RendererData":{"ToiletsId":1,"ColorsId":0,)"
                  R"("HeadsId":0,"AccessoriesId":-1,"PlatformsId":-1,"ArmsId":1,"SystemsId":-1},"Version":"1.0.0"})");

        world.Open(Tab::Allies);
        EXPECT_EQ(characters.SelectedCharacterType, ModEditorModule_EnemiesAllies::CharacterType::Agent);
        world.Choose(3);
        characters.SetCharacterType(0);
        EXPECT_EQ(characters.AgentConfiguration.BodiesId, 0) << "another type begins anew";
        world.RunFrames(1);
        characters.AddToGame();
        world.NameIt("../..//up");
        EXPECT_NE(world.Stored("Toilets/_._..__up.json").find("\"IsAllies\":true"), std::string::npos);
        EXPECT_FALSE(Files::Exists(folder.path.parent_path() / "up.json"));
    }
    Files::Write(folder.path / "Toilets/Broken.json", "{\"Name\":");
    Files::Write(folder.path / "Agents/Huge.json", R"({"RendererData":{"BodiesId":99999999999999}})");
    OnlineEditorWorld later(folder.path);
    EXPECT_EQ(later.LibraryCount(), 2) << "damaged files hide no others";
    later.Characters()._libraryItemsRoot->Child(0).GetComponent<EnemiesAlliesLibraryItem>()->Delete();
    later.RunFrames(2);
    EXPECT_EQ(later.Characters()._libraryItemsRoot->ChildCount(), 1);
    EXPECT_EQ(later.LibraryCount(), 1);
}

std::vector<SavedCharacter> OwnFighters() {
    std::vector<SavedCharacter> fighters;
    for (const Files::Path& file : FighterFiles())
        if (auto fighter = RecordFile::Load<SavedCharacter>(file, &ReadOwnCharacter)) fighters.push_back(*fighter);
    return fighters;
}

// The spawn panel for playing alone lists the characters, with the same parts.
TEST(OnlineModEditor, ItsCharactersCanBePlacedByWhoPlaysAlone) {
    OnlineEditorWorld world;
    auto& characters = world.Characters();
    world.Choose(1);
    for (const auto& [type, part] :
         {std::pair(ToiletPart::Heads, 2), {ToiletPart::Arms, 2}, {ToiletPart::Platforms, 1}}) {
        characters.SetPartType(int(type));
        world.RunFrames(1);
        world.Choose(part);
    }
    characters.AddToGame();
    const std::string before = SaveManager::Now();
    world.NameIt("Boss");
    const auto fighters = OwnFighters();
    ASSERT_EQ(fighters.size(), 1u);
    EXPECT_EQ(fighters[0].characterName, "Boss");
    EXPECT_TRUE(fighters[0].date >= before && fighters[0].date <= SaveManager::Now()) << "the newest is listed first";
    GameObject* figure = EditorKit::CopyLooks(GameObjectType::CompositeToilet, GameObject::Create("Place"));
    auto& built = *figure->GetComponentInChildren<CompositeCharacter>(true);
    built.BuildCharacter(fighters[0]);
    const auto& parts = characters._toiletPreview->_parts;
    for (const auto& [type, group] : {std::pair(CharacterPartsCategoryType::Toilets, &parts.Toilets),
                                      {CharacterPartsCategoryType::Heads, &parts.Heads},
                                      {CharacterPartsCategoryType::Arms, &parts.Arms},
                                      {CharacterPartsCategoryType::Platforms, &parts.Platforms}}) {
        const auto category = std::ranges::find(built.categories, type, &CharacterPartsCategory::categoryType);
        std::string shown;
        for (const Transform* variant : category->categoryParent->GetTransform().Children())
            if (variant->gameObject.ActiveSelf()) shown = variant->Name();
        const int chosen = world.Shown(*group);
        EXPECT_EQ(shown, chosen < 0 ? "" : (*group)[size_t(chosen)]->name);
    }
}

TEST(OnlineModEditor, AColourPaintsEachToiletOnMapsToo) {
    OnlineEditorWorld world;
    auto& characters = world.Characters();
    const auto colors = ModEditorConfiguration::Data().GetToiletsParts(ToiletPart::Colors);
    for (const auto& toilet : ModEditorConfiguration::Data().GetToiletsParts(ToiletPart::Toilets)) {
        characters.SetToiletPart(toilet);
        characters.SetToiletPart(colors[6]);
        const auto fighter = RecordFile::Load<SavedCharacter>(characters.SaveToilet("Boss"), &ReadOwnCharacter);
        ASSERT_TRUE(fighter);
        GameObject* figure = EditorKit::CopyLooks(GameObjectType::CompositeToilet, GameObject::Create("Place"));
        auto& built = *figure->GetComponentInChildren<CompositeCharacter>(true);
        built.BuildCharacter(*fighter);
        const Transform& model = built.categories[0].categoryParent->GetTransform().Child(toilet.Id);
        EXPECT_TRUE(model.gameObject.ActiveSelf());
        EXPECT_EQ(model.gameObject.GetComponentInChildren<Renderer>(true)->materials[0]->color, colors[6].Color)
            << toilet.Name;
    }
}

// All monsters share one small copy of the photo, however detailed it is and however many monsters there are.
TEST(OnlineModEditor, APhotoBecomesTheFaceOfItsMonstersForWhoPlaysAlone) {
    OnlineEditorWorld world;
    Texture photo(4096, 3072);
    std::minstd_rand random(3);
    auto& pixels = photo.Pixels();
    for (size_t i = 0; i < pixels.size(); i += 4) {
        const bool left = i / 4 % 4096 < 2048;
        pixels[i + (left ? 0 : 2)] = uint8_t(random() >> 8) | 128;
        pixels[i + 1] = uint8_t(random() >> 8) & 63;
        pixels[i + 3] = 255;
    }
    const auto png = photo.ToPng();
    Files::Write(Files::Root() / "Vorlims/Sea.png", {reinterpret_cast<const char*>(png.data()), png.size()});
    Files::Write(Files::Root() / "Vorlims/Sea.svorlim", R"({"Name":"Sea","Scale":0.5})");
    const auto fighters = OwnFighters();
    ASSERT_EQ(fighters.size(), 1u);
    EXPECT_LT(fighters[0].imageData.size(), 2u << 20);
    std::set<TextureRef> shown;
    for (int i = 0; i < 40; ++i) {
        GameObject* monster = EditorKit::CopyLooks(GameObjectType::CompositeVorlim, GameObject::Create("Place"));
        auto& parts = *monster->GetComponentInChildren<CompositeCharacter>(true);
        parts.BuildCharacter(fighters[0]);
        const Sprite& face = *parts.vorlimImage->sprite;
        shown.insert(face.texture);
        EXPECT_NEAR(face.part.width, 0.75f, 0.01f) << "the middle of it, as high as it is";
        EXPECT_GT(face.texture->GetPixel(200, 200).r, 0.6f);
        EXPECT_GT(face.texture->GetPixel(300, 200).b, 0.6f);
    }
    EXPECT_EQ(shown.size(), 1u);
    EXPECT_LE((*shown.begin())->Width(), 512);
}

TEST(OnlineModEditor, AFaceIsAsLargeOnMapsAsInTheEditor) {
    OnlineEditorWorld world;
    world.Open(Tab::Vorlims);
    auto& vorlims = world.Vorlims();
    for (const float size : {0.2f, 0.5f, 0.9f}) {
        vorlims.SetPreview(vorlims.ConvertToSprite(std::make_shared<Texture>(60, 40, Color::Red)));
        vorlims._scaleSlider->SetValue(size);
        world.RunFrames(2);
        const std::string name = "Tom" + std::to_string(size);
        vorlims.SaveVorlim(name);
        const auto monster =
            RecordFile::Load<SavedCharacter>(vorlims.VORLIMS_SAVE_PATH() / (name + ".svorlim"), &ReadOwnCharacter);
        ASSERT_TRUE(monster);
        GameObject* figure = EditorKit::CopyLooks(GameObjectType::CompositeVorlim, GameObject::Create("Place"));
        auto& built = *figure->GetComponentInChildren<CompositeCharacter>(true);
        for (int build = 0; build < 2; ++build) {
            built.BuildCharacter(*monster);
            const Vector2 shown = vorlims._previewHolder->Size() * vorlims._previewHolder->transform.LocalScale().x;
            EXPECT_NEAR(built.vorlimImage->Size().x, shown.x, 0.01f) << size;
            EXPECT_NEAR(built.vorlimImage->Size().y, shown.y, 0.01f) << size;
            EXPECT_NEAR(built.vorlimImage->sprite->part.width, vorlims._previewHolder->sprite->part.width, 0.01f);
        }
    }
}

// Players have such files. If this fails, mend the records: the files stay as they are.
TEST(OnlineModEditor, FilesOfTheFirstVersionLoadForEver) {
    const Files::Path folder = Files::Asset().parent_path() / "tests/game/content/files";
    OnlineEditorWorld world;
    for (const char* name : {"Big_Boss.json", "Tin_friend.json", "my_cat.svorlim", "my_cat.png"}) {
        const Files::Path file = name;
        const char* place = file.stem() == "my_cat" ? "Vorlims" : file.stem() == "Tin_friend" ? "Agents" : "Toilets";
        const auto text = Files::Read(folder / file);
        ASSERT_TRUE(text) << name;
        Files::Write(Files::Root() / place / file, *text);
        const std::string again =
            file.extension() == ".png" ? *text
            : file.extension() == ".svorlim"
                ? GeneralJson::Write(GeneralJson::Read<ModEditorModule_Vorlims::VorlimData>(*text).value())
            : std::string_view(place) == "Agents"
                ? GeneralJson::Write(GeneralJson::Read<CompositeAgent::DataPreset>(*text).value())
                : GeneralJson::Write(GeneralJson::Read<CompositeToilet::DataPreset>(*text).value());
        EXPECT_EQ(again, *text) << "nothing is lost or written otherwise";
    }
    const auto fighters = OwnFighters();
    ASSERT_EQ(fighters.size(), 3u) << "all of them can be placed in a sandbox";
    EXPECT_GT(std::ranges::count_if(fighters, [](auto& one) { return one.defaultImageSize > 0; }), 0);
    EXPECT_EQ(world.LibraryCount(), 2);
    for (Transform* item : world.Characters()._libraryItemsRoot->Children())
        EXPECT_TRUE(item->GetComponent<EnemiesAlliesLibraryItem>()->_iconHolder->sprite);
    world.Open(Tab::Vorlims);
    auto& vorlims = world.Vorlims();
    ASSERT_EQ(vorlims._libraryItemsRoot->ChildCount(), 1);
    auto* item = vorlims._libraryItemsRoot->Child(0).Child(0).GetComponent<MEditor_VorlimItem>();
    EXPECT_TRUE(world.RunUntil([&] { return item->_previewHolder->sprite != nullptr; }));
    item->_myToggle->SetIsOn(true);
    EXPECT_FLOAT_EQ(vorlims._scaleSlider->Value(), 0.5f);
}

TEST(OnlineModEditor, ImportsAndExportsLeaveTheLibraryWhole) {
    OnlineEditorWorld world;
    auto& characters = world.Characters();
    const Files::Path out = Files::Root() / "out.json", in = Files::Root() / "in.json";
    world.Open(Tab::Allies);
    characters.SaveAgent("Bob");
    const std::string bob = world.Stored("Agents/Bob.json");
    world.Choose(2);
    Platform().pickers.answer = out.string();
    characters.Export();
    EXPECT_TRUE(world.editor.Popups.Save->_saveNameField->GetText().starts_with("Character_"));
    world.NameIt("Bob");
    EXPECT_EQ(world.Stored("Agents/Bob.json"), bob);
    EXPECT_NE(world.Stored("out.json").find("\"BodiesId\":2"), std::string::npos);
    EXPECT_TRUE(Files::List(Files::Root() / "Cache/Export").empty());

    const struct {
        const char *text, *file;
    } cases[] = {{R"({"Name":"No record"})", nullptr},
                 {R"({"Name":"Damaged","RendererData":{"ArmsId":)", nullptr},
                 {R"({"Name":"A b","RendererData":{"ArmsId":1}})", "Toilets/A_b.json"},
                 {R"({"Name":null,"RendererData":null,"Icon":null})", "Agents/in.json"},
                 {R"({"Name":"Guest","RendererData":{"BodiesId":3}})", "Agents/Guest.json"},
                 {R"({"Name":"Bob","RendererData":{"BodiesId":3}})", "Agents/Bob(1).json"}};
    size_t count = 1;
    for (const auto& [text, file] : cases) {
        Files::Write(in, text);
        characters.ImportFile(in.string());
        if (file) {
            EXPECT_TRUE(Files::Exists(Files::Root() / file)) << text;
        }
        count += file != nullptr;
        EXPECT_EQ(
            Files::List(characters.TOILETS_SAVE_PATH()).size() + Files::List(characters.AGENTS_SAVE_PATH()).size(),
            count)
            << text;
    }
    EXPECT_EQ(world.Stored("Agents/Bob.json"), bob) << "a friend's Bob doesn't replace it";
    EXPECT_TRUE(world.Logged(LogKind::Info, "told the player: in.json is damaged, or not a character"));
    Files::Write(in, R"({"configurations":[],"characterName":"Guest"})");
    characters.ImportFile(in.string());
    EXPECT_TRUE(world.Logged(LogKind::Info, "told the player: in.json was made in the catalogue"));
    EXPECT_EQ(characters.AgentConfiguration.BodiesId, 3) << "the next agent has the parts of the imported one";
}

TEST(OnlineModEditor, ASecondOneOfTheSameNameLeavesTheFirst) {
    OnlineEditorWorld world;
    auto& characters = world.Characters();
    world.Open(Tab::Enemies);
    characters.SaveToilet("Boss");
    const std::string first = world.Stored("Toilets/Boss.json");
    characters.ToiletConfiguration.HeadsId = 2;
    characters.SaveToilet("Boss");
    EXPECT_EQ(world.Stored("Toilets/Boss.json"), first);
    EXPECT_NE(world.Stored("Toilets/Boss(1).json").find("\"HeadsId\":2"), std::string::npos);

    auto& pictures = *world.editor.Modules.Vorlims;
    world.Open(Tab::Vorlims);
    const auto show = [&](std::optional<ModEditorModule_Vorlims::VorlimData> stored) {
        pictures.SetPreview(pictures.ConvertToSprite(std::make_shared<Texture>(30, 20, Color::Red)), stored);
        pictures.SaveVorlim("Tom");
        return Files::List(pictures.VORLIMS_SAVE_PATH(), ".svorlim").size();
    };
    EXPECT_EQ(show({}), 1u);
    EXPECT_EQ(show({}), 2u) << "another photo";
    pictures.SaveVorlim("Tom(1)");
    EXPECT_EQ(Files::List(pictures.VORLIMS_SAVE_PATH(), ".svorlim").size(), 2u) << "the same one, in another size";
    EXPECT_EQ(show({{"Tom", 0.7f}}), 2u) << "the one from the library is changed";
}

TEST(OnlineModEditor, ThePlayerReadsThatSomethingCouldNotBeSaved) {
    for (const char* folder : {"Toilets", "Vorlims"}) {
        OnlineEditorWorld world;
        Files::Write(Files::Root() / folder, "A file is where the folder should be");
        if (folder == std::string("Toilets")) {
            EXPECT_TRUE(world.Characters().SaveToilet("Boss").empty());
        } else {
            world.Open(Tab::Vorlims);
            world.Vorlims().SetPreview(
                ModEditorModule_Vorlims::ConvertToSprite(std::make_shared<Texture>(30, 20, Color::Red)));
            world.Vorlims().SaveVorlim("Tom");
        }
        EXPECT_TRUE(world.Logged(LogKind::Info, "told the player: It could not be saved")) << folder;
    }
}

TEST(OnlineModEditor, PictureMonstersStandInRowsOfFour) {
    OnlineEditorWorld world;
    world.Open(Tab::Vorlims);
    EXPECT_FALSE(world.Characters().gameObject.ActiveSelf()) << "one page shows at a time";
    auto& vorlims = world.Vorlims();
    vorlims.OpenSavePopup();
    EXPECT_FALSE(world.editor.Popups.Save->gameObject.ActiveSelf()) << "there is nothing to save yet";
    Files::Write(Files::Root() / "face.png", "no picture");
    Platform().pickers.answer = (Files::Root() / "face.png").string();
    vorlims.LoadImage();
    world.RunRealSeconds(1);
    EXPECT_TRUE(world.Logged(LogKind::Info, "told the player: face.png is damaged, or no PNG or JPEG picture"));
    const auto photo = Texture(2048, 30, Color::Red).ToPng();
    Files::Write(Files::Root() / "face.png", {reinterpret_cast<const char*>(photo.data()), photo.size()});
    vorlims.LoadImage();
    EXPECT_EQ(vorlims._previewHolder->sprite->texture->Width(), 512) << "whole photos take seconds to store and list";
    vorlims.ResetView();

    const auto picture = std::make_shared<Texture>(30, 20, Color::Red);
    const auto rows = [&] {
        std::string counts;
        for (Transform* row : vorlims._libraryItemsRoot->Children())
            counts += std::to_string(row->GetComponentsInChildren<MEditor_VorlimItem>().size()) + "/" +
                      std::to_string(row->ChildCount()) + " ";
        return counts;
    };
    for (const char* name : {"my cat", "<color=red>b", "c", "d", "e", "f"}) {
        if (std::string_view(name) == "e") {
            EXPECT_EQ(rows(), "4/4 ");
        }
        vorlims.SetPreview(ModEditorModule_Vorlims::ConvertToSprite(picture));
        vorlims.OpenSavePopup();
        world.NameIt(name);
    }
    EXPECT_EQ(rows(), "4/4 2/4 ");
    EXPECT_EQ(world.Stored("Vorlims/my_cat.svorlim"), R"({"Name":"my cat","Scale":0.5,"Version":0.1})");

    const auto& first = vorlims._libraryItemsRoot->Child(0).Child(0);
    EXPECT_EQ(first.GetComponent<MEditor_VorlimItem>()->_nameLabel->GetText(), AsTyped("<color=red>b"));
    const auto& row = vorlims._libraryItemsRoot->Child(1);
    ASSERT_EQ(row.Child(1).GetComponent<MEditor_VorlimItem>()->_nameLabel->GetText(), "my cat");
    row.Child(0).GetComponent<MEditor_VorlimItem>()->_myToggle->SetIsOn(true);
    row.Child(1).GetComponent<MEditor_VorlimItem>()->_myToggle->SetIsOn(true);
    EXPECT_TRUE(vorlims._removeButton->ActiveSelf());
    vorlims.RemoveVorlim();
    world.RunFrames(2);
    EXPECT_EQ(rows(), "4/4 1/4 ");
    EXPECT_FALSE(Files::Exists(Files::Root() / "Vorlims/my_cat.png"));
    EXPECT_FALSE(vorlims._saveButton->ActiveInHierarchy());
}

TEST(CompositeCharacters, RecordsNameTheOneBodyThatStays) {
    TestWorld world;
    GameObject& workshop = GameObject::Create("Workshop");
    workshop.SetActive(false);
    const struct {
        CompositeAgent::RendererDataPreset ids;
        int body, head, hat;
    } cases[] = {{{2, 1, 3, -1, 0}, 2, 1, 3},
                 {{0, -1, -1, -1, -1}, 0, -1, -1},
                 {{99, 99, -7, 2147483647, -2147483647}, 0, -1, -1},
                 {{-5, 2, 99, 99, 99}, 0, 2, -1}};
    for (const auto& [ids, body, head, hat] : cases) {
        CompositeAgent* agent = MakeCompositeAgent(workshop);
        ASSERT_TRUE(agent);
        for (auto& each : agent->_bodies) each.Body->gameObject.AddComponent<CombatActorBase>();
        const auto bodies = agent->_bodies;
        CompositeAgent::DataPreset record;
        record.RendererData = ids;
        CombatActorBase* actor = agent->PrepareOneBody(record);
        ASSERT_TRUE(actor);
        EXPECT_EQ(&actor->gameObject, &bodies[body].Body->gameObject);
        world.RunFrames(1);
        for (int i = 0; i < int(bodies.size()); ++i) EXPECT_EQ(bool(bodies[i].Body), i == body);
        EXPECT_EQ(OnlineEditorWorld::Shown(agent->_parts.Heads), head);
        Transform* head0 = agent->_parts.Heads[0]->GetTransform().Parent()->Parent();
        EXPECT_EQ(head0, bodies[body].Points.Heads.Get()) << "the head sits on the body that stays";
        if (hat >= 0) {
            EXPECT_EQ(OnlineEditorWorld::Shown(agent->_parts.Accessories), hat);
        }
    }

    CompositeToilet* toilet = MakeCompositeToilet(workshop);
    ASSERT_TRUE(toilet);
    toilet->SetParts({.ToiletsId = 1, .ColorsId = 99, .HeadsId = -3, .PlatformsId = 0, .ArmsId = 99});
    EXPECT_EQ(OnlineEditorWorld::Shown(toilet->_parts.Toilets), 1);
    EXPECT_EQ(OnlineEditorWorld::Shown(toilet->_parts.Arms), -1);
    EXPECT_GT(toilet->transform.LocalPosition().y, 0.2f) << "it stands on the platform";
    EXPECT_TRUE(workshop.GetComponentsInChildren<ParticleSystem>(true).empty()) << "nobody is hurt in the editor";
}

TEST(CompositeCharacters, ArmsStrikeInAFight) {
    TestWorld world;
    CompositeToilet& toilet = *MakeCompositeToilet(GameObject::Create("Place"));
    toilet.SetParts({.ArmsId = 2});
    world.RunFrames(2);
    const Transform& arm = *toilet._parts.Arms[2]->GetTransform().Find("LeftTool");
    const float rest = arm.LocalPosition().z;
    toilet.PlayFightAnimation();
    float furthest = rest;
    for (int i = 0; i < 60; ++i) {
        world.RunFrames(1);
        furthest = std::max(furthest, arm.LocalPosition().z);
    }
    EXPECT_GT(furthest, rest + 0.3f);
    EXPECT_NEAR(arm.LocalPosition().z, rest, 0.01f);
}

// Files name a part by its place in the list.
TEST(CompositeCharacters, EveryListBeginsWithWhatANewCharacterHas) {
    TestWorld world;
    for (const ToiletPart type : {ToiletPart::Toilets, ToiletPart::Colors, ToiletPart::Heads, ToiletPart::Accessories,
                                  ToiletPart::Platforms, ToiletPart::Arms, ToiletPart::Systems}) {
        const auto parts = ModEditorConfiguration::Data().GetToiletsParts(type);
        ASSERT_GT(parts.size(), 1u);
        for (int i = 0, first = CompositeToilet::RendererDataPreset().IdOf(type); i < int(parts.size()); ++i)
            EXPECT_EQ(parts[i].Id, first + i);
    }
    for (const AgentPart type :
         {AgentPart::Bodies, AgentPart::Heads, AgentPart::Accessories, AgentPart::Systems, AgentPart::Weapons}) {
        const auto parts = ModEditorConfiguration::Data().GetAgentParts(type);
        ASSERT_GT(parts.size(), 1u);
        EXPECT_EQ(parts.front().Id, CompositeAgent::RendererDataPreset().IdOf(type));
    }
}

}  // namespace
}  // namespace game::TarnwickOnline
