#include "engine/render/ParticleSystem.h"

#include <algorithm>
#include <cmath>

#include "engine/base/World.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/LineBand.h"
#include "engine/render/PictureMaker.h"

namespace engine {

namespace {

float Draw(ParticleRange range) { return range.low == range.high ? range.low : Random().Range(range.low, range.high); }

// A round spot with a soft edge.
MaterialRef SpotMaterial() {
    static const MaterialRef material = [] {
        auto spot = std::make_shared<Material>(*PlainMaterial());
        spot->name = "Spot";
        PictureMaker picture(64, 64, Color::White.WithAlpha(0));
        picture.Paint(PictureShape::Circle({}, 0.8f), Color::White, 0.35f);
        spot->texture = picture.Picture();
        return spot;
    }();
    return material;
}

// Returns over how many metres particles fade before a solid surface, where fog and smoke would otherwise end in a
// straight line. In steps of 0.1 m, so that particles of several systems can be drawn in one call. 0 for small
// particles, which would fade away altogether.
float SoftEdge(float largest) { return std::clamp(std::floor(largest * 5 - 2.5f) / 10, 0.0f, 0.5f); }

}  // namespace

ParticleSystem::ParticleSystem() {
    materials = {SpotMaterial()};
    castsShadows = false;
}

void ParticleSystem::OnShow() {
    OnHide();  // a copy starts without the particles of the original
    if (playOnEnable) Begin();
}

void ParticleSystem::OnHide() {
    playing = alive = false;
    particles.clear();
}

void ParticleSystem::Begin() {
    if (playing) return;
    playing = alive = true;
    time = debt = 0;
    lastPosition = transform.Position();
}

void ParticleSystem::Play() {
    for (ParticleSystem* system : GetComponentsInChildren<ParticleSystem>()) system->Begin();
}

void ParticleSystem::Stop(bool clear) {
    for (ParticleSystem* system : GetComponentsInChildren<ParticleSystem>()) {
        system->playing = false;
        if (clear) system->particles.clear();
    }
}

void ParticleSystem::Emit(Particle particle) {
    if (int(particles.size()) >= mostAlive) return;
    if (particle.seed == 0) particle.seed = ++lastSeed;
    particles.push_back(particle);
    alive = true;
}

void ParticleSystem::Emit(int count) { EmitFrom(transform.Position(), count); }

void ParticleSystem::EmitFrom(Vector3 origin, int count) {
    RandomSource& random = Random();
    const float scale = local ? 1 : transform.LossyScale().x;
    const Quaternion rotation = local ? Quaternion::Identity : transform.Rotation();
    if (local) origin = Vector3::Zero;
    for (int i = 0; i < count && int(particles.size()) < mostAlive; ++i) {
        Vector3 place, way = Vector3::Forward;
        switch (shape) {
            case Shape::Ball:
                place = random.InUnitSphere();
                way = random.OnUnitSphere();
                break;
            case Shape::BallSurface: place = way = random.OnUnitSphere(); break;
            case Shape::Cone: {
                const Vector2 disc = random.InUnitCircle();
                place = Vector3(disc);
                way = Quaternion::AngleAxis(angle * disc.Length(), {-disc.y, disc.x, 0}) * Vector3::Forward;
                break;
            }
            case Shape::Box:
                place = {random.Range(-1.0f, 1.0f), random.Range(-1.0f, 1.0f), random.Range(-1.0f, 1.0f)};
                break;
        }
        Particle particle;
        const Vector3 start = shapePlace.position + shapePlace.rotation * (Vector3::Scale(place, shapeSize) * 0.5f);
        particle.position = origin + rotation * start * scale;
        particle.velocity = rotation * (shapePlace.rotation * way) * (Draw(startSpeed) * scale);
        particle.size = Draw(startSize) * scale;
        particle.turn = Draw(startTurn);
        particle.spin = Draw(startSpin);
        particle.color = Color::Lerp(startColor, startColorTo, random.Value());
        particle.lifetime = Draw(startLifetime);
        Emit(particle);
    }
}

void ParticleSystem::EmitAlong(float seconds) {
    const float before = time;
    time += seconds;
    for (const Burst& burst : bursts) {
        // A burst at time 0 belongs to the first frame.
        const bool due = (burst.time >= before && burst.time < time) || (loops && burst.time < time - duration);
        if (due) Emit(Random().Range(burst.least, burst.most + 1));
    }
    if (time >= duration) {
        if (loops)
            time = std::fmod(time, std::max(duration, 0.01f));
        else
            playing = false;
        if (!loops) seconds = std::max(0.0f, duration - before);
    }
    // Spreads the new particles along the way since the last frame, so that a fast object leaves an even trail instead
    // of heaps.
    debt += rate * seconds;
    const int count = int(debt);
    debt -= float(count);
    for (int i = 0; i < count; ++i) EmitFrom(Vector3::Lerp(lastPosition, transform.Position(), (i + 1.0f) / count), 1);
}

bool ParticleSystem::Move(Particle& particle, float seconds) {
    particle.age += seconds;
    if (particle.age >= particle.lifetime) return false;
    particle.velocity += Physics().Gravity() * (gravity * seconds);
    particle.velocity *= std::max(0.0f, 1 - drag * seconds);
    particle.turn += particle.spin * seconds;
    const Vector3 way = particle.velocity * seconds;
    const float length = way.Length();
    // Particles whose contacts are not reported look for obstacles only every second frame, two frames ahead, which
    // costs half.
    const bool counts = reportsContacts || particle.age <= seconds;
    if (collidesWith != 0 && length > 1e-5f && (counts || (Time().Frame() + particle.seed) % 2 == 0)) {
        const Vector3 from = local ? transform.TransformPoint(particle.position) : particle.position;
        const Vector3 direction = (local ? transform.TransformVector(way) : way);
        const RaycastHit hit = Physics().Raycast({from, direction.Normalized()},
                                                 direction.Length() * (counts ? 1 : 2) + (counts ? 0 : 0.01f),
                                                 collidesWith, Triggers::Ignore);
        if (hit) {
            if (reportsContacts)
                contacts.push_back({hit.collider, hit.point, hit.normal, direction / seconds, particle.seed});
            const Vector3 normal = local ? transform.InverseTransformDirection(hit.normal) : hit.normal;
            const Vector3 place = hit.point + hit.normal * 0.01f;
            particle.position = local ? transform.InverseTransformPoint(place) : place;
            particle.velocity = Vector3::Reflect(particle.velocity, normal) * bounce;
            particle.age += particle.lifetime * lossPerContact;
            return particle.age < particle.lifetime;
        }
    }
    particle.position += way;
    if (surrounds) {
        const Vector3 off = (particle.position - transform.Position()) / shapeSize.x;
        particle.position -= Vector3(std::round(off.x), 0, std::round(off.z)) * shapeSize.x;
    }
    return true;
}

void ParticleSystem::LateUpdate() {
    if (!alive) return;
    const float seconds = Time().Delta() * speed;
    if (seconds > 0) {
        std::erase_if(particles, [&](Particle& particle) { return !Move(particle, seconds); });
        if (playing) EmitAlong(seconds);
    }
    lastPosition = transform.Position();
    if (!contacts.empty()) ReportContacts();
    if (alive && !IsAlive()) {
        alive = false;
        OnStopped();
    }
}

void ParticleSystem::ReportContacts() {
    // Moved out first, as the components that are told may emit, clear or destroy.
    std::vector<ParticleContact> all = std::move(contacts);
    contacts.clear();
    while (!all.empty()) {
        const Ref<Collider> collider = all.front().collider;
        const auto rest =
            std::stable_partition(all.begin(), all.end(), [&](auto& contact) { return contact.collider == collider; });
        const std::vector<ParticleContact> together(all.begin(), rest);
        all.erase(all.begin(), rest);
        if (!collider) continue;
        GameObject& other = collider->gameObject;
        gameObject.Notify(Hook::OnParticleCollision, [&](Component& component) {
            component.OnParticleCollision({*this, other, together});
        });
        other.Notify(Hook::OnParticleCollision, [&](Component& component) {
            component.OnParticleCollision({*this, gameObject, together});
        });
    }
}

Color ParticleSystem::ColorNow(const Particle& particle) const {
    return particle.color * colorOverLife.Evaluate(particle.age / particle.lifetime);
}

float ParticleSystem::SizeNow(const Particle& particle) const {
    return particle.size * (sizeOverLife.Keys().empty() ? 1 : sizeOverLife(particle.age / particle.lifetime));
}

Bounds ParticleSystem::GetBounds() const {
    Bounds bounds{transform.Position(), Vector3::Zero};
    float largest = 0;
    for (size_t i = 0; i < particles.size(); ++i) {
        const Vector3 place = local ? transform.TransformPoint(particles[i].position) : particles[i].position;
        if (i == 0) bounds.center = place;
        bounds.Encapsulate(place);
        largest = std::max(largest, particles[i].size + particles[i].velocity.Length() * stretch);
    }
    bounds.extents += Vector3::One * (largest * (local ? transform.LossyScale().x : 1));
    return bounds;
}

void ParticleSystem::Collect(DrawList& list) {
    if (particles.empty() || materials.empty()) return;
    if (mesh) return CollectMeshes(list);
    const Vector3 right = list.viewer.rotation * Vector3::Right, up = list.viewer.rotation * Vector3::Up,
                  forward = list.viewer.rotation * Vector3::Forward;
    struct Spot {
        Vector3 place;
        const Particle* particle;
        float depth;
    };
    std::vector<Spot> spots;
    for (const Particle& particle : particles) {
        const Vector3 place = local ? transform.TransformPoint(particle.position) : particle.position;
        spots.push_back({place, &particle, Vector3::Dot(place, forward)});
    }
    // Blended triangles must be drawn from the farthest to the nearest.
    std::ranges::stable_sort(spots, std::greater(), &Spot::depth);

    const float scale = local ? transform.LossyScale().x : 1;
    // Lit particles take their light from above as well as from the viewer's side.
    const Vector3 normal =
        materials[0] && !materials[0]->unlit ? (Vector3::Up - forward * 0.9f).Normalized() : -forward;
    float largest = 0;
    for (const Particle& particle : particles) largest = std::max(largest, SizeNow(particle) * scale);
    std::vector<DrawVertex>& triangles = list.Triangles(materials[0], SoftEdge(largest));
    for (const Spot& spot : spots) {
        const float half = SizeNow(*spot.particle) * scale / 2;
        Vector3 x = right * half, y = up * half;
        if (stretch > 0) {
            const Vector3 velocity =
                local ? transform.TransformVector(spot.particle->velocity) : spot.particle->velocity;
            // Only the speed across the line of sight stretches the spot.
            const Vector3 away = spot.place - list.viewer.position;
            const Vector3 look = away == Vector3::Zero ? forward : away.Normalized();
            const Vector3 seen = velocity - look * Vector3::Dot(velocity, look);
            const Vector3 along = seen == Vector3::Zero ? up : seen.Normalized();
            x = Vector3::Cross(along, look) * half;
            y = along * half + seen * (stretch / 2);
        } else if (spot.particle->turn != 0) {
            const float angle = spot.particle->turn * DegreesToRadians;
            x = (right * std::cos(angle) + up * std::sin(angle)) * half;
            y = (up * std::cos(angle) - right * std::sin(angle)) * half;
        }
        const Vector3 p = spot.place;
        AddQuad(triangles, {p - x - y, p - x + y, p + x + y, p + x - y}, {0, 0, 1, 1}, ColorNow(*spot.particle),
                normal);
    }
}

void ParticleSystem::CollectMeshes(DrawList& list) const {
    // The default material shows the picture of a round spot, which does not fit meshes.
    const float scale = local ? transform.LossyScale().x : 1;
    float largest = 0;
    for (const Particle& particle : particles) largest = std::max(largest, SizeNow(particle) * scale);
    std::vector<DrawVertex>& triangles =
        list.Triangles(materials[0] == SpotMaterial() ? nullptr : materials[0], SoftEdge(largest));
    const Quaternion attitude = local ? transform.Rotation() : Quaternion::Identity;
    for (const Particle& particle : particles) {
        const Vector3 place = local ? transform.TransformPoint(particle.position) : particle.position;
        // Each particle tumbles about an axis of its own.
        const float seed = float(particle.seed % 97);
        const Quaternion turn =
            attitude *
            Quaternion::AngleAxis(particle.turn, Vector3(std::sin(seed), std::cos(seed * 3), std::sin(seed * 7)));
        const float size = SizeNow(particle) * scale;
        const Color color = ColorNow(particle);
        for (uint32_t corner : mesh->triangles)
            triangles.push_back({place + turn * mesh->vertices[corner] * size,
                                 mesh->normals.empty() ? Vector3::Up : turn * mesh->normals[corner],
                                 mesh->uv.empty() ? Vector2() : mesh->uv[corner],
                                 mesh->colors.empty() ? color : mesh->colors[corner] * color});
    }
}

}  // namespace engine
