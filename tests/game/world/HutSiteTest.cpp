#include "content/SaveManager.h"
#include "game/player/PlayedMap.h"
#include "online/building/addons/BuildableObject.h"
#include "player/LocalPlayer.h"
#include "world/HutSite.h"

namespace game::BrevaltCOnline {
namespace {

TEST(HutSite, TheHutIsBuiltWithFingersOfWhatLiesAbout) {
    PlayedMap site("BearsConstruct");
    LocalPlayer& player = *LocalPlayer::Instance();
    auto* hut = FindComponent<BuildableObject>();
    ASSERT_TRUE(hut);
    const Ref<BuildingPart> part(hut->GetComponent<BuildingPart>());
    EXPECT_EQ(part->State(), BuildingPart::StateType::QUEUE);
    const auto useBefore = [&](const Vector3& place, Vector3 from) {
        player.MoveTo((place + from).WithY(0.1f));
        site.RunFrames(3);
        player.LookAlong(Quaternion::LookRotation(place - player.Eyes()->transform.Position()));
        site.RunSeconds(0.3);
        site.Tap("ResourceUseButton");
    };
    int brought = 0;
    SaveData half;
    for (const auto& needed : std::vector(hut->m_RequiredResources)) {
        const auto all = FindComponents<CarriableObject>();
        const auto next = std::ranges::find_if(all, [&](const CarriableObject* lying) {
            return lying->m_CarriableType == needed.m_ResourceType && lying->transform.Position().y > -0.2f;
        });
        ASSERT_NE(next, all.end()) << "too few lie about for the " << brought + 1 << "th";
        useBefore((*next)->transform.Position(), {0, 0, -1});
        EXPECT_TRUE((*next)->IsCarried);
        useBefore(part->transform.Position() + Vector3(0, 1, 0), part->transform.Forward() * 2.6f);
        if (++brought == 2) half = SaveManager::Instance()->TakeRecord();
    }
    site.RunFrames(3);
    EXPECT_EQ(part->State(), BuildingPart::StateType::PLACED);
    EXPECT_EQ(CarriableController::Instance()->CarriableCount(), 0);

    // As it was in each saved map.
    SaveData whole = SaveManager::Instance()->TakeRecord();
    for (SaveData* saved : {&half, &whole}) {
        site.Enter("BearsConstruct");
        const auto file = PlainJson::Read<SaveData>(PlainJson::Write(*saved));
        ASSERT_TRUE(file);
        FindComponent<HutSite>()->Restore(file->HutResources);
        site.RunFrames(3);
        const auto* begun = FindComponent<BuildableObject>();
        ASSERT_EQ(begun != nullptr, saved == &half);
        const auto added = [](const auto& resource) { return resource.IsAdded; };
        if (begun) {
            EXPECT_EQ(std::ranges::count_if(begun->m_RequiredResources, added), 2);
        }
    }
}

}  // namespace
}  // namespace game::BrevaltCOnline
