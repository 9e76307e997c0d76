#include <set>

#include "engine/audio/Audio.h"
#include "engine/audio/AudioListener.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/base/EnumNames.h"
#include "engine/render/Camera.h"
#include "game/online/MatchRoom.h"
#include "game/online/vehicles/TankRoom.h"
#include "game/player/PlayScreen.h"
#include "game/vehicles/TestTrack.h"
#include "online/lobby/TeamSelector.h"
#include "online/session/bl_PlayerHealthManager.h"
#include "online/vehicles/RoomVehicles.h"
#include "online/vehicles/Turret_Vehicle.h"
#include "player/ViewController.h"
#include "support/Earphones.h"
#include "vehicles/train/TheTrain_Train.h"
#include "vehicles/train/TrainTurret.h"
#include "weapons/StickyRocket.h"
#include "world/GuidedMissile.h"

namespace game {
namespace {

// Plays a loud horn one metre in front of the player's eyes.
void Honk() {
    const Camera* eyes = Camera::Main();
    for (const Camera* camera : Camera::All())
        if (camera->IsActiveAndEnabled() && !camera->target && camera->clear == Camera::Clear::Sky) eyes = camera;
    ASSERT_TRUE(eyes);
    AudioSource::PlayAt(MakeSound("horn.long"), eyes->transform.TransformPoint({0, 0, 1}));
}

TEST(Hearing, IsWithThePlayerWhateverHeLooksOutOf) {
    PlayScreen screen;
    Earphones phones;
    const auto expect = [&](const std::string& where) {
        Audio().SetVolume(1);
        phones.Listen(0.8);  // waits until the sounds of getting in are over
        Honk();
        phones.Listen(0.4);
        EXPECT_GT(phones.Peak(), 0.03f) << where;
        phones.Listen(2.2);
    };
    expect("on foot");
    std::set<std::string> seen;  // kinds of vehicles that were tried; one of each is enough
    Vector3 place(0, 0, 300);
    for (const char* archetype : {"vehicle", "craft"})
        for (const auto& [type, handling] : TestTrack::FindAll(archetype)) {
            if (std::string(archetype) == "vehicle" && !seen.insert(handling.kind).second) continue;
            place.x += 150;
            GameObject& ground = GameObject::Create("Ground");
            ground.GetTransform().SetPosition(place + Vector3(0, -0.5f, 0));
            ground.AddComponent<BoxCollider>().SetSize({140, 1, 400});
            GameObject& object = TestTrack::Spawn(type, place + Vector3::Up * 0.1f);
            screen.RunRealSeconds(0.3);
            Bounds bounds(place, {});
            for (const Collider* solid : object.GetComponentsInChildren<Collider>())
                if (!solid->IsTrigger()) bounds.Encapsulate(solid->GetBounds());
            screen.player.MoveTo({place.x, 0.1f, bounds.Min().z - 0.7f});
            screen.RunRealSeconds(0.3);
            screen.Tap("InCarButton");
            screen.RunRealSeconds(1.2);
            expect("in " + std::string(NameOf(type)));
            screen.Tap("VehicleExitButton");
            screen.RunRealSeconds(1);
            Destroy(object);
            screen.RunFrames(2);
        }

    GameObject& missile = Instantiate(*Resources().Load<GameObject>("Prefabs/Weapons/GuidedMissile"),
                                      screen.player.transform.Position() + Vector3(0, 200, 0), {});
    missile.SetActive(true);
    missile.GetComponent<GuidedMissile>()->ActivateMissile();
    expect("on a guided missile");
    if (FindTapPoint("MissileExplosiveButton")) screen.Tap("MissileExplosiveButton");

    GetScenes().LoadNow("TheTrain", SceneMode::Added);
    screen.RunRealSeconds(0.5);
    const auto* seat = FindComponent<TrainTurret>();
    screen.player.MoveTo(seat->transform.TransformPoint({0, 0.3f, -1}));
    screen.RunRealSeconds(0.5);
    screen.Tap("TrainGunButton");
    expect("at a gun of the train");
}

// The loudest moment of half a second in which a horn sounds in front of the player's eyes.
float HonkInRoom(TestRoom& room, int player) {
    {
        auto as = room.As(player);
        Audio().OpenRecorder();
        Honk();
    }
    float loudest = 0;
    for (int i = 0; i < 30; ++i) {
        room.Step();
        auto as = room.As(player);
        for (const float moment : Audio().Record(1.0 / 60)) loudest = std::max(loudest, std::abs(moment));
    }
    return loudest;
}

TEST(Hearing, IsWithDriversAndPassengersOfRooms) {
    for (const char* vehicle : {"OnlineTank", "SpaceShip_1"})
        for (const bool drives : {true, false}) {
            SCOPED_TRACE(std::string(vehicle) + (drives ? ", at the wheel" : ", as a passenger"));
            TankRoom room(2);
            const int view = room.Put(0, RoomVehicle::Find(vehicle)->Template(), {-20, 0.2f, -20});
            if (!drives) room.GetIn(1, view);
            room.GetIn(0, view);
            if (!drives && !room.Sits(0)) continue;  // a vehicle with one seat has no passenger
            ASSERT_TRUE(room.Sits(0));
            EXPECT_GT(HonkInRoom(room, 0), 0.3f);
        }
}

TEST(Hearing, IsWithWhoMansAGunOfTheMapOrChoosesHisTeam) {
    {
        TankRoom room(1);
        auto as = room.As(0);
        GameObject& gun = Instantiate(*Resources().Load<GameObject>("Vehicles/MapTurret"), Vector3(-20, 0, -20), {});
        room.RunSeconds(0.5);
        ViewController::Instance()->ActivateCar(*gun.GetComponent<TarnwickOnline::Turret_Vehicle>());
        room.RunSeconds(0.5);
        ASSERT_TRUE(room.Sits(0));
        EXPECT_GT(HonkInRoom(room, 0), 0.3f);
    }
    MatchRoom room(1, {.name = "room", .properties = {{"GameMode", "Shooter5x5"}}});
    auto as = room.As(0);
    ASSERT_TRUE(TarnwickOnline::TeamSelector::Instance()->IsOpen());
    EXPECT_GT(HonkInRoom(room, 0), 0.3f);
}

TEST(Hearing, GoesOnInARoomWhileThePlayerIsDead) {
    MatchRoom room(2);
    room.RunSeconds(3.5);  // players can't be hurt before
    auto as = room.As(0);
    TarnwickOnline::DamageData fall;
    fall.Damage = 1000;
    fall.Cause = TarnwickOnline::DamageCause::FallDamage;
    room.Own(0).GetComponent<TarnwickOnline::bl_PlayerHealthManager>()->DoDamage(fall, nullptr);
    room.RunSeconds(0.5);
    EXPECT_FALSE(FindComponent<AudioListener>());
    EXPECT_GT(HonkInRoom(room, 0), 0.3f);
}

// Tries all objects of the catalogue that sound without being touched, and the rockets that the tool gun starts.
TEST(Hearing, ThingsAreLoudOnlyNearByAndTenOfThemNotTooLoud) {
    TestTrack track;
    Transform& head = GameObject::Create("Head").GetTransform();
    head.gameObject.AddComponent<AudioListener>();
    Earphones phones;
    const auto isSounding = [](GameObject& object) {
        for (const AudioSource* source : object.GetComponentsInChildren<AudioSource>())
            if (source->loop && source->IsPlaying() && source->volume > 0 && !source->mute) return true;
        return false;
    };
    int sounding = 0;
    for (const CatalogueChapter& chapter : LoadCatalogue())
        for (const auto& row : chapter.rows) {
            const GameObjectType type = row.first;
            const auto* original = Resources().Load<GameObject>(TemplatePath(chapter.chapter, type));
            if (!original) continue;
            std::vector<GameObject*> things;
            const auto add = [&](Vector3 at) {
                GameObject& thing = Instantiate(*original, at, {});
                things.push_back(&thing);
                if (auto* rocket = thing.GetComponent<StickyRocket>()) {
                    rocket->StartDelay = 0;
                    rocket->fireFx->SetActive(true);
                }
            };
            add({0, 0.1f, 3});
            track.RunFrames(6);
            if (isSounding(*things[0])) {
                ++sounding;
                SCOPED_TRACE(NameOf(type));
                head.SetPosition({0, 1, 0});
                phones.Listen(0.5);
                const float near = phones.Peak();
                head.SetPosition({0, 1, -300});
                phones.Listen(0.2);
                phones.Listen(0.5);
                EXPECT_LT(phones.Peak(), near) << "from 300 m";
                head.SetPosition({0, 1, 0});
                for (int i = 1; i < 10; ++i) add(Quaternion::Euler(0, float(i) * 36, 0) * Vector3(0, 0.1f, 2));
                phones.Listen(0.6);
                EXPECT_LT(phones.Peak(), 1) << "ten at 2 m";
            }
            for (GameObject* thing : things) Destroy(*thing);
            track.RunFrames(2);
        }
    EXPECT_GT(sounding, 3);
}

}  // namespace
}  // namespace game
