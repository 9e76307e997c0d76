#include "modes/party/FireworkSky.h"

#include <algorithm>
#include <utility>

#include "engine/base/World.h"
#include "engine/math/MathHelpers.h"
#include "engine/render/Camera.h"

namespace game::Logic::Fireworks {

void FireworkSky::LateUpdate() {
    std::vector<Shell> now;
    for (const Particle& shell : shells->Particles()) {
        now.push_back({shell.seed, shell.position});
        LeaveTrail(shell);
    }
    if (flash) flash->intensity = Math::MoveTowards(flash->intensity, 0, 9 * Time().Delta());
    for (const Shell& shell : std::exchange(flying, now))
        if (!std::ranges::count(now, shell.seed, &Shell::seed)) Burst(shell);
}

void FireworkSky::LeaveTrail(const Particle& shell) {
    for (int i = 0; i < 3; ++i) {
        Particle spark;
        spark.position = shell.position - shell.velocity * (Random().Value() * Time().Delta());
        spark.velocity = Random().InUnitSphere() * 0.9f - shell.velocity * 0.05f;
        spark.color = Color::Lerp(ColorOf(shell.seed), Color::White, Random().Value());
        spark.size = Random().Range(0.07f, 0.2f);
        spark.lifetime = Random().Range(0.4f, 1.0f);
        trail->Emit(spark);
    }
}

// Draws the picture facing the player. Its stars fly out, come to rest in their places, and sink.
void FireworkSky::Burst(const Shell& shell) {
    const Camera* viewer = Camera::OnScreen();
    const Vector3 sight = viewer ? shell.place - viewer->transform.Position() : Vector3::Forward;
    const Quaternion facing = Quaternion::LookRotation(sight.Normalized());
    for (const Star& place : picture) {
        Particle star;
        star.position = shell.place;
        star.velocity = facing * Vector3(place.place) * stars->drag + Random().InUnitSphere() * 0.25f;
        star.lifetime = Random().Range(stars->startLifetime.low, stars->startLifetime.high);
        // Each star is a soft glow with a white core.
        const Color color = place.likeShell ? ColorOf(shell.seed) : place.color;
        star.color = color.WithAlpha(0.3f);
        star.size = stars->startSize.high;
        stars->Emit(star);
        star.color = Color::Lerp(color, Color::White, 0.15f);
        star.size = stars->startSize.low;
        stars->Emit(star);
    }
    Particle glare;
    glare.position = shell.place;
    glare.color = Color::White;
    glare.size = 9;
    glare.lifetime = 0.16f;
    stars->Emit(glare);
    if (!flash) return;
    flash->transform.SetPosition(shell.place);
    flash->color = Color::Lerp(ColorOf(shell.seed), Color::White, 0.4f);
    flash->intensity = 8;
}

}  // namespace game::Logic::Fireworks
