#include <cmath>

#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/base/Coroutine.h"
#include "engine/base/Routine.h"
#include "engine/base/Scenes.h"
#include "engine/base/World.h"
#include "engine/physics/Body.h"

namespace game {

namespace {

// The bell in the yard. It rings when a lesson begins, and whenever a player makes it swing.
class SchoolBell : public Component {
public:
    float lesson = 150;  // seconds
    float smallest = 7;  // degrees that it must swing to ring
    AudioClipRef sound = MakeSound("bell", 3);

    void Start() override {
        GameObject* bell = GameObject::Find("Map/Bell/Bell");
        body = bell ? bell->GetComponent<Body>() : nullptr;
        if (!body) return;
        voice = body->gameObject.AddComponent<AudioSource>([](AudioSource& source) {
            source.playOnWake = false;
            source.spatialBlend = 1;
            source.minDistance = 25;  // the whole yard hears it
            source.maxDistance = 250;
        });
        StartRoutine(Ring());
    }
    // The clapper strikes when the bell swings back.
    void PhysicsStep() override {
        if (!body) return;
        const float speed = Vector3::Dot(body->AngularVelocity(), body->transform.Forward());
        const float swing = Vector3::Angle(body->transform.Up(), Vector3::Up);
        if (speed * before < 0 && swing > smallest) voice->PlayOneShot(sound, std::min(swing / 40, 1.0f));
        if (speed != 0) before = speed;
    }

private:
    Routine Ring() {
        for (;;) {
            for (int i = 0; i < 3 && body; ++i) {
                body->AddTorque(body->transform.Forward() * 3, ForceMode::VelocityChange);
                co_await Seconds(2.2f);
            }
            co_await Seconds(lesson);
        }
    }

    Ref<Body> body;
    Ref<AudioSource> voice;
    float before = 0;  // speed at the last physics step, radians a second
};

const SceneBuilder school("School", 610, "Lessons",
                          [](Scene&) { GameObject::Create("Lessons").AddComponent<SchoolBell>(); });

}  // namespace

}  // namespace game
