#include "engine/render/SceneDrawer.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <span>
#include <tuple>

#include "engine/base/World.h"
#include "engine/render/Light.h"
#include "engine/render/Renderer.h"
#include "engine/render/Shaders.h"
#include "engine/render/Shot.h"
#include "engine/render/ViewBlocker.h"

namespace engine {

static constexpr int MostLamps = 32;

// The uniform block "View" of the shaders.
struct SceneDrawer::View {
    Matrix4 worldToPicture, worldToShadow[2];
    Vector4 viewer, viewRight, viewUp, viewForward;
    Vector4 towardsSun, sunColor, ambientSky, ambientEquator, ambientGround;
    Vector4 skyHorizon, skyTop, fogColor, fog, shadowTexel, lampCount;
    Vector4 lampPlace[MostLamps], lampColor[MostLamps], lampDirection[MostLamps];
};

namespace {

// The limits of each quality level.
struct Effort {
    int shadowSize;                 // texels a side of each part of the shadow map; 0: no shadows
    float nearShadows, farShadows;  // metres from the viewer that the two parts of the shadow map reach
    int lamps;                      // in all directions; about two thirds are in view
    float smallest;                 // objects smaller than this many pixels are left out
};
constexpr Effort efforts[] = {{0, 0, 0, 3, 4},       {1024, 10, 40, 6, 3},          {1024, 14, 60, 12, 2},
                              {1536, 20, 90, 18, 2}, {2048, 20, 120, MostLamps, 1}, {4096, 28, 180, MostLamps, 1}};

Vector4 With(Color color, float strength, float w) {
    return {color.r * strength, color.g * strength, color.b * strength, w};
}
Vector4 With(Vector3 v, float w) { return {v.x, v.y, v.z, w}; }

void SetRows(float (&rows)[3][4], const Matrix4& matrix) {
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 4; ++column) rows[row][column] = matrix.m[column * 4 + row];
}

void Set(float (&to)[4], float x, float y, float z, float w) {
    const float from[] = {x, y, z, w};
    std::copy(from, from + 4, to);
}

// A mesh with more parts than the renderer has materials goes on with the last.
const Material& MaterialOf(std::span<const MaterialRef> materials, int part) {
    static const Material plain;
    const MaterialRef* given = materials.empty() ? nullptr : &materials[std::min(size_t(part), materials.size() - 1)];
    return given && *given ? **given : plain;
}

// Converts a part of an sRGB colour to linear light, which the lit shaders expect.
float Linear(float part) { return part <= 0 ? 0 : part == 1 ? 1 : std::pow(part, 2.2f); }

}  // namespace

SceneDrawer::SceneDrawer(GraphicsDevice& device) : device(device), occlusion(device), view(std::make_unique<View>()) {
    glGenBuffers(1, &viewBuffer);
    glGenTextures(1, &boneTexture);
    glGenVertexArrays(1, &emptyArray);
    glGenVertexArrays(1, &triangleArray);
    glBindVertexArray(triangleArray);
    triangleBuffer.Bind();
    PackedVertex::Describe();
    InstanceAttributes::Describe();
}

SceneDrawer::~SceneDrawer() {
    glDeleteBuffers(1, &viewBuffer);
    for (GLuint array : {emptyArray, triangleArray}) glDeleteVertexArrays(1, &array);
    for (GLuint texture : {boneTexture, shadowTexture}) glDeleteTextures(1, &texture);
    glDeleteFramebuffers(1, &shadowFramebuffer);
}

bool SceneDrawer::Draw(const Shot& wantedShot, const GraphicsDevice::Canvas& canvas, bool keepsAlpha,
                       const Settings& wanted) {
    shot = &wantedShot;
    const Rect part = shot->viewport;
    auto pixel = [](float share, int size) { return int(std::lround(std::clamp(share, 0.0f, 1.0f) * size)); };
    const int left = pixel(part.x, canvas.width), low = pixel(part.y, canvas.height);
    const int width = pixel(part.x + part.width, canvas.width) - left;
    const int height = pixel(part.y + part.height, canvas.height) - low;
    if (width <= 0 || height <= 0) return false;

    settings = wanted;
    keepAlpha = keepsAlpha;
    const float reach = std::tan(shot->fieldOfView * DegreesToRadians / 2), aspect = float(width) / height;
    SetView(reach, aspect);
    const Frustum frustum(view->worldToPicture);
    SetLight(frustum);
    SetShadows(reach, aspect);
    knowsDepth = settings.occlusion && shot->clear == Camera::Clear::Sky;
    Collect(frustum, height / reach / 2);

    calls.clear();
    instances.clear();
    vertices.clear();
    if (hasShadows) PlanShadows(0);
    const size_t endOfNear = calls.size();
    if (hasShadows) PlanShadows(1);
    const size_t endOfFar = calls.size();
    PlanSolid();
    const size_t endOfSolid = calls.size();
    PlanBlended(true);
    const size_t endOfPaint = calls.size();
    PlanBlended(false);
    Upload();
    glEnable(GL_DEPTH_TEST);
    glDepthFunc(GL_LEQUAL);
    glDepthMask(GL_TRUE);
    if (hasShadows) DrawShadows(endOfNear, endOfFar);

    glBindFramebuffer(GL_FRAMEBUFFER, canvas.framebuffer);
    glViewport(left, low, width, height);
    glEnable(GL_SCISSOR_TEST);
    glScissor(left, low, width, height);
    if (shot->clear == Camera::Clear::Color) {
        const Color color = shot->background;
        glClearColor(color.r, color.g, color.b, keepAlpha ? color.a : 0);
        glClear(GL_COLOR_BUFFER_BIT);
    }
    if (shot->clear != Camera::Clear::Nothing) glClear(GL_DEPTH_BUFFER_BIT);
    Run(endOfFar, endOfSolid);
    if (knowsDepth) occlusion.Draw(canvas, {left, low, width, height}, shot->nearDistance, shot->farDistance);
    if (shot->clear == Camera::Clear::Sky) {
        std::string defines;
        if (keepAlpha) defines += "#define COVERS\n";
        if (view->skyHorizon.w > 0) defines += "#define STARS\n";
        if (view->skyTop.w > 0) defines += "#define CLOUDS\n";
        glActiveTexture(GL_TEXTURE0 + GraphicsDevice::Clouds);
        glBindTexture(GL_TEXTURE_2D, device.CloudPicture());
        glUseProgram(device.GetProgram(shaders::wholeVertex, shaders::skyFragment, defines));
        glDisable(GL_CULL_FACE);
        glDepthMask(GL_FALSE);
        glBindVertexArray(emptyArray);
        glDrawArrays(GL_TRIANGLES, 0, 3);
    }
    if (endOfPaint > endOfSolid) {
        Run(endOfSolid, endOfPaint);
        // Paint hides what is behind it, but not what was painted before it. So its depth comes last.
        glColorMask(GL_FALSE, GL_FALSE, GL_FALSE, GL_FALSE);
        Run(endOfSolid, endOfPaint, Pass::Depth);
        glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    }
    const auto fades = [](const Call& call) { return (call.state.features & Fading) != 0; };
    if (std::any_of(calls.begin() + std::ptrdiff_t(endOfPaint), calls.end(), fades)) occlusion.BindDepth(canvas);
    Run(endOfPaint, calls.size());
    glDisable(GL_SCISSOR_TEST);
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glDisable(GL_BLEND);
    list.Clear();
    return glows;
}

// --- What the shaders know of the whole view ---

void SceneDrawer::SetView(float reach, float aspect) {
    const Quaternion turn = shot->pose.rotation;
    view->worldToPicture = Matrix4::Perspective(shot->fieldOfView, aspect, shot->nearDistance, shot->farDistance) *
                           Matrix4::View(shot->pose.position, turn);
    constexpr double cloudsTurn = 10000;  // seconds until the clouds have gone once round
    view->viewer = With(shot->pose.position, float(std::fmod(Time().Now(), cloudsTurn) / cloudsTurn));
    view->viewRight = With(turn * Vector3::Right * reach * aspect, shot->nearDistance);
    view->viewUp = With(turn * Vector3::Up * reach, shot->farDistance);
    view->viewForward = With(turn * Vector3::Forward, 0);
}

void SceneDrawer::SetLight(const Frustum& frustum) {
    const Atmosphere& environment = *shot->atmosphere;
    Vector3 towardsSun = environment.towardsSun.Normalized();
    Vector4 sun = With(environment.sunColor, environment.sunIntensity, 0);
    hasShadows = environment.sunIntensity > 0;

    std::vector<const Light*> lamps;
    const Light* brightest = nullptr;
    for (const Light* light : Light::AllOn()) {
        if (!shot->ofWorld) break;
        if (light->IsDestroying()) continue;
        if (light->kind == Light::Kind::Sun) {
            if (!brightest || light->intensity > brightest->intensity) brightest = light;
        } else if (light->intensity > 0 && light->range > 0) {
            lamps.push_back(light);
        }
    }
    if (brightest) {
        towardsSun = -brightest->transform.Forward();
        sun = With(brightest->color.ToLinear(), brightest->intensity, 0);
        hasShadows = brightest->shadows && brightest->intensity > 0;
    }
    view->towardsSun = With(towardsSun, 0);
    view->sunColor = sun;

    // If there are more lamps than the quality allows, keeps those that light up most around the viewer, whatever the
    // camera looks at: otherwise houses would brighten and darken as it turns. The last ones fade as he walks away.
    const Vector3 viewer{view->viewer.x, view->viewer.y, view->viewer.z};
    const size_t most = efforts[settings.quality].lamps;
    auto weight = [&](const Light* light) {
        return light->range * std::sqrt(light->intensity) /
               (light->range + Vector3::Distance(light->transform.Position(), viewer));
    };
    float dark = 0;  // the weight of a lamp that has faded away
    if (lamps.size() > most) {
        std::partial_sort(lamps.begin(), lamps.begin() + most + 1, lamps.end(),
                          [&](auto* a, auto* b) { return weight(a) > weight(b); });
        dark = weight(lamps[most]);
        lamps.resize(most);
    }
    std::erase_if(lamps, [&](const Light* light) {
        return !frustum.Sees({light->transform.Position(), Vector3::One * light->range});
    });
    view->lampCount = {float(lamps.size()), 2, environment.skyBelow ? -1.0f : 0.0f, 0};
    for (size_t i = 0; i < lamps.size(); ++i) {
        const Light& lamp = *lamps[i];
        float scale = 0, offset = 1;
        if (lamp.kind == Light::Kind::Spot) {
            const float outer = std::cos(lamp.spotAngle * DegreesToRadians / 2);
            const float inner = std::cos(std::min(lamp.innerSpotAngle, lamp.spotAngle) * DegreesToRadians / 2);
            scale = 1 / std::max(inner - outer, 0.001f);
            offset = -outer * scale;
        }
        view->lampPlace[i] = With(lamp.transform.Position(), 1 / lamp.range);
        const float shown = std::min((weight(&lamp) - dark) * 8 / weight(&lamp), 1.0f);
        view->lampColor[i] = With(lamp.color.ToLinear(), lamp.intensity * shown, offset);
        view->lampDirection[i] = With(-lamp.transform.Forward(), scale);
    }

    const float ambient = environment.ambientIntensity;
    view->ambientSky = With(environment.ambientSky, ambient, 0);
    view->ambientEquator = With(environment.ambientEquator, ambient, 0);
    view->ambientGround = With(environment.ambientGround, ambient, 0);
    view->skyHorizon = With(environment.skyHorizon, 1, environment.stars);
    view->skyTop = With(environment.skyTop, 1, environment.clouds);
    view->fogColor = With(environment.fogColor, 1, 0);
    view->fog = {};
    const float density = environment.fogDensity;
    switch (environment.fogMode) {
        case Atmosphere::FogMode::None: break;
        case Atmosphere::FogMode::Linear:
            view->fog.x = 1 / std::max(environment.fogEnd - environment.fogStart, 0.01f);
            view->fog.y = -environment.fogStart * view->fog.x;
            break;
        case Atmosphere::FogMode::Exponential: view->fog.z = density; break;
        case Atmosphere::FogMode::ExponentialSquared: view->fog.w = density * density; break;
    }
    if (shot->water) Submerge(shot->water->ToLinear());
}

// Changes the light to that under water: everything takes the colour of the water, and little is seen far away.
void SceneDrawer::Submerge(Color color) {
    constexpr float murk = 0.11f;  // share of the light that is lost in a metre
    const float brightest = std::max({color.r, color.g, color.b, 0.01f});
    const Vector4 tint{color.r / brightest, color.g / brightest, color.b / brightest, 0};
    for (Vector4* light : {&view->sunColor, &view->ambientSky, &view->ambientEquator, &view->ambientGround,
                           &view->skyHorizon, &view->skyTop}) {
        light->x *= tint.x;
        light->y *= tint.y;
        light->z *= tint.z;
    }
    view->skyHorizon.w = view->skyTop.w = 0;
    view->fogColor = {0.7f, 0.7f, 0.7f, 0};
    view->fog = {0, 0, murk, 0};
}

void SceneDrawer::SetShadows(float reach, float aspect) {
    const Effort& effort = efforts[settings.quality];
    hasShadows = hasShadows && effort.shadowSize > 0;
    if (!hasShadows) return;
    if (shadowSize != effort.shadowSize) {
        shadowSize = effort.shadowSize;
        if (!shadowTexture) {
            glGenTextures(1, &shadowTexture);
            glGenFramebuffers(1, &shadowFramebuffer);
        }
        glActiveTexture(GL_TEXTURE0 + GraphicsDevice::ShadowMap);
        glBindTexture(GL_TEXTURE_2D, shadowTexture);
        glTexImage2D(GL_TEXTURE_2D, 0, GL_DEPTH_COMPONENT16, shadowSize * 2, shadowSize, 0, GL_DEPTH_COMPONENT,
                     GL_UNSIGNED_SHORT, nullptr);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
        glBindFramebuffer(GL_FRAMEBUFFER, shadowFramebuffer);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, shadowTexture, 0);
        glDrawBuffer(GL_NONE);
        glReadBuffer(GL_NONE);
    }

    const Vector3 towardsSun{view->towardsSun.x, view->towardsSun.y, view->towardsSun.z};
    const Quaternion turn = Quaternion::LookRotation(-towardsSun);
    // A portrait is covered by the near part alone.
    const float distances[] = {shot->ofWorld ? effort.nearShadows : shot->farDistance,
                               shot->ofWorld ? effort.farShadows : shot->farDistance * 1.3f};
    float texels[2];
    for (int part = 0; part < 2; ++part) {
        // The smallest ball round everything that the camera sees up to the distance. Its size never changes, so the
        // shadows keep still when the camera turns.
        const float distance = distances[part];
        const float cosine = 1 / std::sqrt(1 + reach * reach * (1 + aspect * aspect));
        const float ahead = cosine > 0.7071f ? distance / (2 * cosine) : distance * cosine;
        float radius = cosine > 0.7071f ? ahead : distance * std::sqrt(1 - cosine * cosine);
        radius *= 1 + 8.0f / shadowSize;  // the shader also reads texels round a point
        const float texel = 2 * radius / shadowSize;
        texels[part] = texel;
        // The ball moves in whole texels, so that the edges of shadows do not crawl when the camera moves.
        Vector3 center = turn.Inverse() * (shot->pose.position + shot->pose.rotation * Vector3::Forward * ahead);
        center.x = std::floor(center.x / texel) * texel;
        center.y = std::floor(center.y / texel) * texel;
        const Matrix4 toSun = Matrix4::View(turn * center, turn);
        view->worldToShadow[part] = Matrix4::Orthographic(-radius, radius, -radius, radius, -radius, radius) * toSun;
        // Only the rectangle of the shadow map that this picture reads is filled: the one round what is seen between
        // the distances.
        const Bounds seen = SeenBetween(part == 0 ? 0 : distances[0], distance, toSun);
        const Vector3 edge = Vector3::One * (distance * 0.03f + texel * 6), corner = Vector3::One * radius;
        const Vector3 low = Vector3::Max(seen.Min() - edge, -corner), high = Vector3::Min(seen.Max() + edge, corner);
        shadowArea[part] = {(low.x + radius) / texel, (low.y + radius) / texel, (high.x - low.x) / texel,
                            (high.y - low.y) / texel};
        // Everything between that rectangle and the sun can throw a shadow into it.
        casters[part] = std::make_unique<Frustum>(
            Matrix4::Orthographic(low.x, high.x, low.y, high.y, -radius - 300, radius) * toSun);
    }
    view->towardsSun.w = distances[0];
    view->sunColor.w = distances[1];
    view->shadowTexel = {0.5f / shadowSize, 1.0f / shadowSize, texels[0], texels[1]};
}

Bounds SceneDrawer::SeenBetween(float near, float far, const Matrix4& fromWorld) const {
    auto vector = [](const Vector4& v) { return Vector3(v.x, v.y, v.z); };
    const Vector3 viewer = vector(view->viewer);
    Bounds seen{fromWorld.Point(viewer + vector(view->viewForward) * far), {}};
    for (float x = -1; x <= 1; x += 0.25f)
        for (float y = -1; y <= 1; y += 0.25f) {
            const Vector3 way = vector(view->viewForward) + vector(view->viewRight) * x + vector(view->viewUp) * y;
            for (float metres : {near, far}) seen.Encapsulate(fromWorld.Point(viewer + way.Normalized() * metres));
        }
    return seen;
}

// --- Collecting the things to draw ---

void SceneDrawer::BlockView(const Frustum& frustum) {
    struct Box {
        Bounds bounds;
        const Bounds* box;
        const Matrix4* place;
        float distance;
    };
    const Vector3 viewer = shot->pose.position;
    std::vector<Box> inView;
    for (const ViewBlocker* blocker : shot->blockers) {
        // In a house or close to it, the viewer looks through its windows and doors, past its other rooms.
        constexpr float close = 6;  // metres
        const Vector3 here = blocker->transform.InverseTransformPoint(viewer);
        const auto isClose = [&](const Bounds& box) { return Vector3::Distance(box.ClosestPoint(here), here) < close; };
        if (std::ranges::any_of(blocker->boxes, isClose)) continue;
        for (const Bounds& box : blocker->boxes) {
            const Matrix4& place = blocker->transform.LocalToWorld();
            const Bounds bounds = Transformed(box, place);
            if (frustum.Sees(bounds))
                inView.push_back({bounds, &box, &place, Vector3::Distance(bounds.center, viewer)});
        }
    }
    // Near houses come first, as many others are wholly behind them.
    std::ranges::sort(inView, {}, &Box::distance);
    blocked.Clear(view->worldToPicture);
    for (const Box& each : inView)
        if (!blocked.Hides(each.bounds)) blocked.Block(*each.box, *each.place);
}

SceneDrawer::Collected SceneDrawer::Judge(Renderer& renderer, const Bounds& bounds, const Frustum& frustum) const {
    Collected entry{&renderer, bounds, bounds.extents.Length()};
    // The bounds are at hand, while the renderer may have to be fetched from memory.
    for (int part = 0; part < 2 && hasShadows; ++part)
        entry.casts[part] = casters[part]->Sees(bounds) && renderer.castsShadows;
    entry.seen = frustum.Sees(bounds) && !blocked.Hides(bounds);
    if (!entry.seen) return entry;
    const Vector3 viewer = shot->pose.position;
    entry.distance = Vector3::Distance(bounds.center, viewer);
    entry.nearest = Vector3::Distance(bounds.ClosestPoint(viewer), viewer);
    for (int lamp = 0; lamp < int(view->lampCount.x); ++lamp) {
        const Vector4& place = view->lampPlace[lamp];
        const Vector3 center{place.x, place.y, place.z};
        if ((bounds.ClosestPoint(center) - center).SqrLength() * place.w * place.w < 1) entry.lamps |= 1u << lamp;
    }
    return entry;
}

void SceneDrawer::DropUnseenShadows(Collected& entry, const Frustum& frustum) const {
    // The shadow of a thing that is seen begins in view.
    if (entry.seen || (!entry.casts[0] && !entry.casts[1])) return;
    const Vector3 fromSun = -Vector3(view->towardsSun.x, view->towardsSun.y, view->towardsSun.z);
    // Includes the soft edge of the shadow.
    const Bounds shade{entry.bounds.center, entry.bounds.extents + Vector3::One * (view->shadowTexel.w * 5)};
    // The shadow ends on the lowest thing that is seen.
    constexpr float farthest = 1000;  // metres, for a sun at the horizon
    const Vector3 way =
        fromSun * std::min(std::max(shade.Max().y - lowest, 0.0f) / std::max(-fromSun.y, 1e-3f), farthest);
    Bounds onTheWay = shade;
    onTheWay.Encapsulate({shade.center + way, shade.extents});
    if (!frustum.SeesOnTheWay(shade, way) || blocked.Hides(onTheWay)) entry.casts[0] = entry.casts[1] = false;
}

void SceneDrawer::Collect(const Frustum& frustum, float pixelsPerMetre) {
    const Vector3 viewer = shot->pose.position;
    const float smallest = efforts[settings.quality].smallest;
    glows = false;
    list.viewer = shot->pose;
    collected.clear();
    items.clear();
    for (auto& part : shadows) part.clear();
    BlockView(frustum);
    lowest = INFINITY;
    for (const auto& [renderer, bounds, layer] : shot->things) {
        if (!(shot->layerMask >> layer & 1) ||
            bounds.extents.Length() * 2 * pixelsPerMetre < smallest * Vector3::Distance(bounds.center, viewer))
            continue;
        const Collected entry = Judge(*renderer, bounds, frustum);
        if (entry.Matters()) collected.push_back(entry);
        if (entry.seen) lowest = std::min(lowest, bounds.Min().y);
    }
    for (Collected& entry : collected) {
        DropUnseenShadows(entry, frustum);
        if (!entry.Matters()) continue;
        list.renderer = int(&entry - collected.data());
        try {
            entry.renderer->Collect(list);
        } catch (...) {
            Log::Exception(entry.renderer->Type().name, std::current_exception());
        }
    }

    // Looked up in a loop of their own, so that the processor fetches many of them from memory at once.
    std::vector<GraphicsDevice::MeshEntry*> entries;
    entries.reserve(list.meshes.size());
    for (const DrawList::MeshItem& mesh : list.meshes) entries.push_back(&device.Find(*mesh.mesh));
    for (size_t i = 0; i < entries.size(); ++i) AddMesh(list.meshes[i], *entries[i], frustum, pixelsPerMetre);
    for (const DrawList::TriangleItem& batch : list.triangles) {
        const Collected& from = collected[batch.renderer];
        if (batch.vertices.size() < 3 || !from.seen) continue;
        Item item;
        item.triangles = &batch.vertices;
        SetRows(item.instance.rows, Matrix4());
        const Material& material = MaterialOf({&batch.material, 1}, 0);
        if (material.dissolve > 0) {
            item.state.features = Shaped;
            Set(item.instance.shape, material.dissolve, 1e9f, 0, 0);
        }
        AddItem(item, from, material, batch.fadesWithin);
    }
}

void SceneDrawer::AddMesh(const DrawList::MeshItem& mesh, GraphicsDevice::MeshEntry& entry, const Frustum& frustum,
                          float pixelsPerMetre) {
    const Collected& whole = collected[mesh.renderer];
    const Vector3 scale = mesh.place.Scale();
    const float unit = 1 / std::max({scale.x, scale.y, scale.z, 1e-6f});
    const float shadowDetail[] = {3.5f * view->shadowTexel.z, 5 * view->shadowTexel.w};
    const size_t firstShadow[] = {shadows[0].size(), shadows[1].size()};
    Item item;
    SetRows(item.instance.rows, mesh.place);
    const float* m = mesh.place.m;
    item.state.mirrored = Vector3::Dot(Vector3::Cross({m[0], m[1], m[2]}, {m[4], m[5], m[6]}), {m[8], m[9], m[10]}) < 0;
    const bool skinned = mesh.firstBone >= 0 && (*mesh.mesh)->weights.size() >= (*mesh.mesh)->vertices.size();
    item.instance.firstBone = skinned ? uint32_t(mesh.firstBone) : 0;

    Collected from = whole;
    // The ground and other wide things are drawn in parts: only those that can be seen or throw a shadow.
    std::span<const Bounds> wideParts;
    if (whole.size > 30 && mesh.firstBone < 0) wideParts = entry.parts;
    for (int part = 0; part <= int((*mesh.mesh)->partStarts.size()); ++part) {
        if (!wideParts.empty()) {
            from = Judge(*whole.renderer, Transformed(wideParts[part], mesh.place), frustum);
            from.size = whole.size;
            DropUnseenShadows(from, frustum);
        }
        const Material& material = MaterialOf(mesh.materials, part);
        item.state.firstPart = part;
        item.state.endPart = part + 1;
        item.state.twoSided = material.twoSided;
        const auto take = [&](float detail) {
            item.mesh = &device.Get(*mesh.mesh, entry, detail * unit);
            item.state.shape = item.mesh->shape;
            item.state.features = skinned ? unsigned(Skinned) : 0;
            item.instance.steps[0] = item.mesh->step;
            item.instance.steps[1] = item.mesh->patternStep;
            Set(item.instance.shape, 0, 0, 0, 0);
            if (material.dissolve > 0 || material.hiddenAbove > 0 || material.pull > 0) {
                item.state.features |= Shaped;
                const Bounds& bounds = item.mesh->bounds;
                const float top =
                    material.hiddenAbove > 0 ? bounds.Max().y - bounds.Size().y * material.hiddenAbove : 1e9f;
                Set(item.instance.shape, material.dissolve, top, material.pull, material.pullHeight);
            }
            return item.mesh->parts[part].count > 0;
        };
        if (from.seen && take(1.5f * from.nearest / pixelsPerMetre)) AddItem(item, from, material);
        if (material.transparent || material.additive) continue;
        for (int map = 0; map < 2; ++map) {
            if (!from.casts[map] || !take(shadowDetail[map])) continue;
            item.instance.lamps = uint32_t(map);
            // A shadow has no colours, so that neighbouring parts of a mesh are drawn as one.
            State* last = shadows[map].size() > firstShadow[map] ? &shadows[map].back().state : nullptr;
            if (last && last->endPart == part && last->twoSided == item.state.twoSided &&
                !((last->features | item.state.features) & Shaped))
                last->endPart = part + 1;
            else
                shadows[map].push_back(item);
        }
    }
}

void SceneDrawer::AddItem(Item item, const Collected& from, const Material& material, float fadesWithin) {
    State& state = item.state;
    Instance& instance = item.instance;
    auto feature = [&](Feature which, bool on) {
        if (on) state.features |= which;
    };
    const bool blended = material.transparent || material.additive;
    const bool lit = !material.unlit && !material.additive;
    feature(Textured, material.texture != nullptr);
    feature(Unlit, !lit);
    feature(Blended, blended);
    feature(Additive, material.additive);
    feature(Fading, blended && fadesWithin > 0 && knowsDepth && !material.onTop);
    state.receivesShadows = lit && hasShadows && from.renderer->receivesShadows;
    // A graphics card hardly notices light that is worked out for nothing, but compiling another program stops the
    // picture.
    const bool always = !device.IsSoftware();
    if (state.receivesShadows && (always || from.nearest < view->sunColor.w)) item.light |= Shadowed;
    if (lit && (always || from.lamps != 0)) item.light |= Lamps;
    state.twoSided = material.twoSided;
    state.onTop = material.onTop;
    state.texture = material.texture.get();
    state.colors = item.mesh && item.mesh->colors ? item.mesh->colors->id : 0;
    item.texture = &material.texture;
    item.sortingOrder = from.renderer->sortingOrder;
    item.distance = from.distance;
    item.size = from.size;

    const Color color = material.color, glow = material.glow;
    const float shine = std::min(1.0f, std::max({glow.r, glow.g, glow.b}));
    glows |= shine > 0;
    if (blended) state.shine = keepAlpha ? 255 : uint8_t(shine * 255);
    const float alpha = blended ? -1 : keepAlpha ? 1 : shine;
    if (lit) {
        Set(instance.tint, Linear(color.r), Linear(color.g), Linear(color.b), color.a);
        Set(instance.glow, Linear(glow.r), Linear(glow.g), Linear(glow.b), alpha);
    } else {
        Set(instance.tint, color.r, color.g, color.b, color.a);
        Set(instance.glow, glow.r, glow.g, glow.b, alpha);
    }
    Set(instance.texturePlace, material.textureOffset.x, material.textureOffset.y, material.textureScale.x,
        material.textureScale.y);
    if (state.features & Fading) instance.shape[0] = fadesWithin;
    instance.lamps = from.lamps;
    items.push_back(item);
}

// --- In which order, and in how few calls ---

void SceneDrawer::AddCall(const Item& item, size_t firstOfPlan) {
    const State& state = item.state;
    const auto band = [&] { return int(1.5f * std::log2(1 + item.distance + item.size)); };
    Call* last = calls.size() > firstOfPlan ? &calls.back() : nullptr;
    if (last && last->state != state) last = nullptr;
    if (item.triangles) {
        // Triangles of several renderers are drawn together when all their values are the same.
        if (!last || std::memcmp(&instances[last->firstInstance], &item.instance, sizeof(Instance)) != 0) {
            calls.push_back(
                {state, 0, item.mesh, item.texture, band(), int(instances.size()), 1, int(vertices.size()), 0});
            instances.push_back(item.instance);
        }
        const size_t count = item.triangles->size() / 3 * 3;
        for (size_t i = 0; i < count; ++i) {
            const DrawVertex& vertex = (*item.triangles)[i];
            vertices.emplace_back(vertex.position, vertex.normal, vertex.uv, vertex.color);
        }
        calls.back().vertices += int(count);
        calls.back().light |= item.light;
        return;
    }
    if (last)
        ++last->instances;
    else
        calls.push_back({state, 0, item.mesh, item.texture, band(), int(instances.size()), 1, 0, 0});
    calls.back().light |= item.light;
    instances.push_back(item.instance);
}

void SceneDrawer::PlanShadows(int part) {
    const size_t first = calls.size();
    sorted.clear();
    for (const Item& item : shadows[part]) sorted.push_back(&item);
    std::sort(sorted.begin(), sorted.end(), [](auto* a, auto* b) { return a->state < b->state; });
    for (const Item* item : sorted) AddCall(*item, first);
}

void SceneDrawer::PlanSolid() {
    // Everything that can share a call does, the nearest thing first. Near things hide what comes later: calls are
    // sorted by the range of distances in which they begin, and only within a range by what they have in common. Large
    // things such as the ground count as far, because much stands in front of them.
    const size_t first = calls.size();
    sorted.clear();
    for (const Item& item : items)
        if (!item.state.onTop && !(item.state.features & Blended)) sorted.push_back(&item);
    std::sort(sorted.begin(), sorted.end(), [](auto* a, auto* b) {
        const auto order = a->state <=> b->state;
        return order != 0 ? order < 0 : a->distance + a->size < b->distance + b->size;
    });
    for (const Item* item : sorted) AddCall(*item, first);
    std::stable_sort(calls.begin() + std::ptrdiff_t(first), calls.end(),
                     [](const Call& a, const Call& b) { return a.band < b.band; });
}

void SceneDrawer::PlanBlended(bool paint) {
    const size_t first = calls.size();
    sorted.clear();
    for (const Item& item : items)
        if ((item.state.onTop || item.state.features & Blended) && paint == (item.sortingOrder < 0))
            sorted.push_back(&item);
    // Blended things must be drawn from the farthest to the nearest.
    std::stable_sort(sorted.begin(), sorted.end(), [](auto* a, auto* b) {
        if (a->state.onTop != b->state.onTop) return b->state.onTop;
        if (a->sortingOrder != b->sortingOrder) return a->sortingOrder < b->sortingOrder;
        return a->distance > b->distance;
    });
    for (const Item* item : sorted) AddCall(*item, first);
}

// --- Drawing ---

void SceneDrawer::Upload() {
    glBindBuffer(GL_UNIFORM_BUFFER, viewBuffer);
    glBufferData(GL_UNIFORM_BUFFER, sizeof(View), view.get(), GL_STREAM_DRAW);
    glBindBufferBase(GL_UNIFORM_BUFFER, 0, viewBuffer);
    device.instances.Fill(instances);
    triangleBuffer.Fill(vertices);
    if (!list.bones.empty()) {
        struct Rows {
            float rows[3][4];
        };
        std::vector<Rows> rows(list.bones.size());
        for (size_t i = 0; i < rows.size(); ++i) SetRows(rows[i].rows, list.bones[i]);
        boneBuffer.Fill(rows);
        glActiveTexture(GL_TEXTURE0 + GraphicsDevice::BoneMatrices);
        glBindTexture(GL_TEXTURE_BUFFER, boneTexture);
        glTexBuffer(GL_TEXTURE_BUFFER, GL_RGBA32F, boneBuffer.Id());
    }
}

void SceneDrawer::DrawShadows(size_t endOfNear, size_t endOfFar) {
    glBindFramebuffer(GL_FRAMEBUFFER, shadowFramebuffer);
    glClear(GL_DEPTH_BUFFER_BIT);
    glEnable(GL_DEPTH_CLAMP);  // things nearer to the sun than the map reaches still throw a shadow
    glEnable(GL_POLYGON_OFFSET_FILL);
    glPolygonOffset(1.5f, 2);
    glEnable(GL_SCISSOR_TEST);
    for (int part = 0; part < 2; ++part) {
        const Rect& area = shadowArea[part];
        glViewport(part * shadowSize, 0, shadowSize, shadowSize);
        glScissor(part * shadowSize + int(area.x), int(area.y), int(area.width) + 2, int(area.height) + 2);
        part == 0 ? Run(0, endOfNear, Pass::Shadow) : Run(endOfNear, endOfFar, Pass::Shadow);
    }
    glDisable(GL_SCISSOR_TEST);
    glDisable(GL_POLYGON_OFFSET_FILL);
    glDisable(GL_DEPTH_CLAMP);
    glActiveTexture(GL_TEXTURE0 + GraphicsDevice::ShadowMap);
    glBindTexture(GL_TEXTURE_2D, shadowTexture);
}

GLuint SceneDrawer::GetProgram(unsigned features, bool ofShadow) {
    // Blended things use the same program as solid ones, as each program takes a megabyte of the driver's memory.
    features &= ~Blended;
    if (programsResetCount != device.ResetCount()) {
        std::fill_n(programs[0], std::size(programs) * std::size(programs[0]), 0);
        programsResetCount = device.ResetCount();
    }
    GLuint& program = programs[ofShadow][features];
    if (program) return program;
    static constexpr const char* names[] = {"TEXTURED", "SKINNED", "UNLIT",    "SHADOWED", "LAMPS",
                                            "SHAPED",   "",        "ADDITIVE", "FADING"};
    std::string defines;
    for (int bit = 0; bit < 9; ++bit)
        if (features >> bit & 1) defines += std::string("#define ") + names[bit] + "\n";
    if (ofShadow) defines += "#define SHADOW\n";
    return program = device.GetProgram(shaders::surfaceVertex, shaders::surfaceFragment, defines);
}

void SceneDrawer::Run(size_t from, size_t to, Pass pass) {
    const bool ofShadow = pass == Pass::Shadow;
    const auto set = [](GLenum what, bool on) { on ? glEnable(what) : glDisable(what); };
    auto ways = [](const Call& call) {
        const State& state = call.state;
        return std::tuple(state.features | call.light, state.twoSided, state.mirrored, state.onTop, state.shine);
    };
    for (size_t i = from; i < to; ++i) {
        const Call& call = calls[i];
        const State& state = call.state;
        if (i == from || ways(call) != ways(calls[i - 1])) {
            glUseProgram(GetProgram(state.features | call.light, ofShadow));
            set(GL_CULL_FACE, !state.twoSided);
            glFrontFace(state.mirrored ? GL_CCW : GL_CW);
            if (!ofShadow) {
                const bool blended = state.features & Blended;
                glDepthFunc(state.onTop ? GL_ALWAYS : GL_LEQUAL);
                glDepthMask(pass == Pass::Depth || (!blended && !state.onTop));
                set(GL_BLEND, blended);
                const GLenum remains = state.features & Additive ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA;
                glBlendFuncSeparate(GL_SRC_ALPHA, remains, GL_CONSTANT_ALPHA, remains);
                glBlendColor(0, 0, 0, state.shine / 255.0f);
            }
        }
        if (!ofShadow && state.features & Textured)
            device.Bind(GraphicsDevice::MainTexture, *call.texture, settings.anisotropic);

        glBindVertexArray(call.mesh ? call.mesh->array : triangleArray);
        glBindVertexBuffer(InstanceAttributes::buffer, device.instances.Id(),
                           GLintptr(size_t(call.firstInstance) * sizeof(Instance)), sizeof(Instance));
        ++cost.calls;
        const size_t before = cost.triangles;
        if (call.mesh) {
            const auto part = call.mesh->Parts(state.firstPart, state.endPart);
            cost.triangles += size_t(part.count) / 3 * size_t(call.instances);
            glDrawElementsInstanced(GL_TRIANGLES, part.count, call.mesh->indexType,
                                    reinterpret_cast<void*>(part.offset), call.instances);
        } else {
            cost.triangles += size_t(call.vertices) / 3;
            glDrawArraysInstanced(GL_TRIANGLES, call.firstVertex, call.vertices, 1);
        }
        device.Pace(cost.triangles - before);
    }
    glDepthFunc(GL_LEQUAL);
    glFrontFace(GL_CW);
}

}  // namespace engine
