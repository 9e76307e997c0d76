/*
 * Checks a statue that loses its stones one by one over 24 hours of game date and then frees the
 * mob inside it. A StatueRun stands for one session: it sets the date to a number of hours after a
 * fixed start, makes the event and puts the statue's place into the world. Runs that share a
 * folder continue each other, so a later run with a larger hour shows what happened while the game
 * was closed.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "engine/data/Preferences.h"
#include "engine/data/Resources.h"
#include "engine/physics/Body.h"
#include "engine/ui/CanvasSystem.h"
#include "engine/ui/Widgets.h"
#include "modes/party/StatueMobEvent_BoxTimer.h"
#include "modes/party/StatueMobEvent_MapHandler.h"
#include "services/GameMapEventsSender.h"
#include "support/TestWorld.h"

namespace game {
namespace {

const char* const mob = "PianoDino";
const DateTime begin = DateTime::FromParts(2026, 6, 1);

// One run of the game with the same player's files, and with the statue on its map.
class StatueRun : public TestWorld {
public:
    StatueMobEventHandler& event;
    Ref<StatueMobEvent_MapHandler> place;

    // The base world comes up first, then Start sets the date and makes the event, and the place
    // follows a frame later. The five frames run here count towards the game's time.
    StatueRun(const std::filesystem::path& stored, double hours) : TestWorld(stored), event(Start(hours)) {
        RunFrames(1);
        place = Instantiate(*Resources().Load<GameObject>("Prefabs/StatueMobEvent/Place"))
                    .GetComponent<StatueMobEvent_MapHandler>();
        RunFrames(4);
    }
    // A stone that has come loose carries a Body, so the children without one are those still in
    // place.
    std::vector<Transform*> Standing() const {
        std::vector<Transform*> stones = FindComponent<StatueMobEvent_ShatteringModel>(true)->_targetObject->Children();
        std::erase_if(stones, [](const Transform* stone) { return stone->GetComponent<Body>(); });
        return stones;
    }
    bool IsAlive() const { return FindComponent<StatueMobEvent_MapStatue>(true)->Animator->Enabled(); }

private:
    // Static because it runs while the members are still being initialized. Date and mob type are
    // set before the first frame.
    static StatueMobEventHandler& Start(double hours) {
        engine::Time().SetDate(begin.AddSeconds(hours * 3600));
        auto& made = GameObject::Create("Event").AddComponent<StatueMobEventHandler>();
        made._currentMobType = mob;
        return made;
    }
};

float Top(const std::vector<Transform*>& stones) {
    float top = 0;
    for (const Transform* stone : stones) top = std::max(top, stone->Position().y);
    return top;
}

TEST(StatueMobEvent, CrumblesFromTheTopAlsoWhileTheGameIsClosedAndComesToLifeOnce) {
    const TemporaryFolder player;
    size_t all = 0;
    float top = 0;
    {
        StatueRun first(player.path, 0);
        all = first.Standing().size();
        top = Top(first.Standing());
        EXPECT_GE(all, 80u);
        // With 80 stones each takes 1080 seconds: 17 frames of 60 seconds stop at 1020, three more
        // reach 1200, which is past the first fall and well before the second at 2160.
        const double each = 86400.0 / double(all);
        first.RunFrames(int(each / 60) - 1, 60);
        EXPECT_EQ(first.Standing().size(), all);
        first.RunFrames(3, 60);
        EXPECT_EQ(first.Standing().size(), all - 1);
        EXPECT_FALSE(StatueMobEvent_BoxTimer::IsMobUnlocked());
    }
    {
        StatueRun later(player.path, 12);
        // Integer division rounds the fallen half down: of 81 stones 40 have fallen and 41 stand.
        EXPECT_EQ(later.Standing().size(), all - all / 2);
        EXPECT_LT(Top(later.Standing()), top - 1);
        EXPECT_FALSE(later.IsAlive());
    }
    {
        StatueRun after(player.path, 25);
        EXPECT_TRUE(after.Standing().empty());
        EXPECT_TRUE(StatueMobEvent_BoxTimer::IsMobUnlocked());
        after.RunSeconds(2);
        EXPECT_FALSE(after.IsAlive()) << "nobody sees it before the map is there";
        GameObject::Create("Map").AddComponent<GameMapEventsSender>().IsMapLoaded = true;
        after.RunSeconds(2);
        EXPECT_TRUE(after.IsAlive());
        EXPECT_TRUE(StatueMobEvent_MapHandler::IsMobUnlocked(mob));
    }
    // The mob already came to life in the run before, so the place is gone again after the
    // constructor's frames.
    StatueRun never(player.path, 26);
    EXPECT_FALSE(never.place);
}

TEST(StatueMobEvent, EndsBeforeThePlayersEyes) {
    const TemporaryFolder player;
    { const StatueRun first(player.path, 0); }
    // The run before began the event at hour 0, which leaves five seconds here. The few frames up
    // to the first look at the clock take a fraction of a second, and the rest is shown rounded
    // down as 4.
    StatueRun last(player.path, 24 - 5 / 3600.0);
    Widgets::Label(CreateCanvas("Canvas", 0).gameObject, "Time", "");
    GameObject& item = GameObject::Create("Item");
    auto& box = item.AddComponent<StatueMobEvent_BoxTimer>();
    box._time = FindComponent<Text>();
    last.RunFrames(1);
    EXPECT_EQ(box._time->GetText(), "00:00:04");
    ASSERT_FALSE(last.Standing().empty());
    last.RunSeconds(4);
    EXPECT_TRUE(item.ActiveSelf());
    last.RunSeconds(3);
    EXPECT_FALSE(item.ActiveSelf()) << "the monster is still locked";
    EXPECT_TRUE(last.Standing().empty());
    EXPECT_TRUE(last.IsAlive());
    EXPECT_TRUE(last.place) << "it stays until the player leaves";
}

}  // namespace
}  // namespace game
