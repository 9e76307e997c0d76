#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <optional>

#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "catalogue/MainKelvaryPanel.h"
#include "game/online/BuildersRoom.h"
#include "online/play/OnlineCombatActorBase.h"
#include "online/play/OnlineInteractableGravyObject.h"
#include "weapons/StickyRocketsManager.h"
#include "world/Flammable.h"

namespace game {
namespace {

using enum GameObjectType;

// The state of a thing or player on which friends play tricks, as one device knows it.
struct State {
    Vector3 place;
    float size = 1, hitPoints = 0;
    size_t balloons = 0;
    bool burns = false, isDead = false;
};

// A guest plays tricks on the host and on what he has placed. Another guest watches.
class TrickRoom : public BuildersRoom {
public:
    TrickRoom() : BuildersRoom(3) {
        views = {{"fridge", Place(0, Fridge, {-1, 0, 4})},
                 {"car", Place(0, WhiteCar, {9, 0, 6.5f})},
                 {"cameraman", Place(0, CameraMan, {1.5f, 0, 5.5f})},
                 {"toilet", SpawnSimple("Prefabs/Items/Enemies/GToilet", {4.5f, 0, 5.5f})},
                 {"agent", SpawnSimple("Prefabs/Items/Allies/Agent", {-2.5f, 0, 2})},
                 {"friend", Own(0).ViewId()}};
        RunSeconds(1);
    }

    static constexpr int Trickster = 1;

    std::vector<std::string> ItemsOfTab() {
        auto as = As(Trickster);
        std::vector<std::string> names;
        for (const auto* item : OpenTab()) names.push_back(item->Name());
        return names;
    }
    void Tap(const std::string& name) {
        {
            auto as = As(Trickster);
            for (auto* item : OpenTab())
                if (item->Name() == name) item->OnClick();
            MainKelvaryPanel::Instance()->Hide();
        }
        RunSeconds(0.8);
    }
    // Fires at the thing. With a gravity gun that can throw, or a push gun, throws it.
    void PlayTrickOn(int view) {
        const auto seen = StateOf(Trickster, view);
        if (!seen || !IsUp()) return;
        LookAt(Trickster, seen->place + Vector3::Up * 0.6f);
        const HandTool tool = Own(Trickster).InHand();
        if (const bool throws = (tool == HandTool::GravityGun && Gun(Trickster).red) || tool == HandTool::PushGun;
            throws) {
            Hold(Trickster, true);
            LookAt(Trickster, {-10, 3, 10});
            RunSeconds(0.4);
            Hold(Trickster, false);
        } else {
            Press(Trickster, true);
            RunSeconds(0.5);
            Press(Trickster, false);
        }
        RunSeconds(0.5);
    }
    bool IsUp() {  // false once a trick has killed the player himself
        auto as = As(Trickster);
        return NetPlayer::Instance() && NetPlayer::Instance()->IsAlive();
    }
    void SetOnFire(int view) {
        auto as = As(Trickster);
        auto* burning = Realtime().FindView(view)->GetComponentInChildren<Collider>();
        if (Flammable* thing = burning ? Flammable::Above(*burning) : nullptr) thing->Burn(Flammable::Touches);
    }
    void StartRockets() {
        auto as = As(Trickster);
        if (auto* rockets = FindComponent<StickyRocketsManager>(true)) rockets->StartRockets();
    }
    std::optional<State> StateOf(int player, int view) {
        auto as = As(player);
        NetworkView* found = Realtime().FindView(view);
        if (!found) return {};
        State state;
        state.place = found->transform.Position();
        state.size = found->transform.LossyScale().x;
        if (const auto* avatar = found->GetComponent<NetPlayer>()) {
            state.hitPoints = avatar->HitPoints();
            return avatar->IsAlive() ? std::optional(state) : std::nullopt;
        }
        if (const auto* thing = found->GetComponentInChildren<InteractableGravyObject>(true)) {
            state.place = PlaceOf(player, view);
            state.size = thing->transform.LossyScale().x;
            state.balloons = thing->baloons.size();
        }
        if (const auto* body = found->GetComponentInChildren<TarnwickOnline::InteractableGravyObject>(true)) {
            if (body->IsRagdolled() && body->rootBone) state.place = body->rootBone->Position();
            state.balloons = body->ConnectedBallons.size();
        }
        if (const auto* health = found->GetComponentInChildren<CombatActorHealth>(true))
            state.hitPoints = health->currentHp;
        if (const auto* actor = found->GetComponentInChildren<CombatActorBase>(true)) {
            state.isDead = actor->dead;
            state.burns = actor->fire.burned;
        } else if (const auto* burning = found->GetComponentInChildren<Flammable>(true)) {
            state.burns = burning->burned;
        }
        if (const auto* simple = found->GetComponentInChildren<TarnwickOnline::CombatActorBase>(true))
            state.isDead = simple->dead;
        return state;
    }
    const std::map<std::string, int>& Victims() const { return views; }

private:
    static std::vector<ChooseButton*> OpenTab() {
        auto* panel = FindComponent<MainKelvaryPanel>(true);
        panel->Show();
        panel->OpenChapter(ChapterType::Modes);
        return panel->FindChapter(ChapterType::Modes)->content->GetComponentsInChildren<ChooseButton>();
    }
    int SpawnSimple(const char* name, Vector3 place) {
        auto as = As(0);
        return ViewOf(*Realtime().InstantiateForRoom(name, place, Quaternion::Identity))->Id();
    }

    std::map<std::string, int> views;
};

// Friends use the tab on things and on each other. Afterwards all devices agree on the result.
TEST(ModesTab, DoesTheSameToEverythingOnAllDevices) {
    const std::vector<std::string> items = TrickRoom().ItemsOfTab();
    EXPECT_GE(items.size(), 19u);
    for (const std::string& item : items) {
        SCOPED_TRACE(item);
        TrickRoom room;
        room.Tap(item);
        for (const auto& [name, view] : room.Victims()) {
            if (item == "WaterGun") room.SetOnFire(view);
            room.PlayTrickOn(view);
        }
        room.StartRockets();
        for (const float seconds : {0.5f, 5.0f}) {
            room.RunSeconds(seconds);
            std::map<std::string, Vector3> before;
            for (const auto& [name, view] : room.Victims())
                if (const auto state = room.StateOf(TrickRoom::Trickster, view)) before[name] = state->place;
            room.RunSeconds(0.1);
            for (const auto& [name, view] : room.Victims()) {
                SCOPED_TRACE(name);
                const auto own = room.StateOf(TrickRoom::Trickster, view);
                // Flying things reach the other devices a moment later.
                const float late = own ? (own->place - before[name]).Length() * 5 : 0;
                for (const int player : {0, 2}) {
                    const auto seen = room.StateOf(player, view);
                    EXPECT_EQ(bool(own), bool(seen)) << player;
                    if (!own || !seen) continue;
                    EXPECT_LT((own->place - seen->place).Length(), 1 + late) << player;
                    EXPECT_NEAR(own->size, seen->size, 0.05f) << player;
                    EXPECT_EQ(own->isDead, seen->isDead) << player;
                    EXPECT_EQ(own->burns, seen->burns) << player;
                    EXPECT_EQ(own->balloons, seen->balloons) << player;
                    EXPECT_NEAR(own->hitPoints, seen->hitPoints, 1) << player;
                    EXPECT_FALSE(item == "WaterGun" && (seen->burns || seen->isDead)) << player;
                }
            }
        }
    }
}

}  // namespace
}  // namespace game
