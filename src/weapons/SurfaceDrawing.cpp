#include "weapons/SurfaceDrawing.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdio>
#include <limits>
#include <ranges>

#include "actors/CombatActorBase.h"
#include "catalogue/ragdoll/QelRagdoll.h"
#include "content/SaveObject.h"
#include "core/Layers.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/MeshRenderer.h"
#include "player/LocalPlayer.h"
#include "player/SprayPaintColorPicker.h"
#include "world/LooseThing.h"
#include "world/MapBuilder.h"

namespace game {

static constexpr float PointDensity = 0.1f;  // metres between two points
static constexpr float LineWidth = 0.15f;
static constexpr float Reach = 3;
// Degrees: a stroke ends at a larger bend, and points with a smaller turn are left out.
static constexpr float Bend = 10, Straight = 3;
static constexpr float Before = 0.004f;  // metres in front of the surface, so that the two don't flicker
static constexpr uint32_t DrawableLayers =
    Layer::Mask(Layer::Default, Layer::Obstacle, Layer::Wall, Layer::Ship) | Layer::Bodies;

std::string ToHtml(Color color) {
    const auto part = [](float value) { return unsigned(std::lround(std::clamp(value, 0.0f, 1.0f) * 255)); };
    char text[7];
    std::snprintf(text, sizeof text, "%02X%02X%02X", part(color.r), part(color.g), part(color.b));
    return text;
}

std::optional<Color> FromHtml(const std::string& text) {
    uint32_t rgb = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), rgb, 16);
    if (text.size() != 6 || error != std::errc() || end != text.data() + text.size()) return {};
    return Color::Hex(rgb);
}

Color SurfaceDrawing::CurrentColor() {
    const auto* picker = SprayPaintColorPicker::Instance();
    return picker ? picker->CurrentColor() : Color::White;
}

void SurfaceDrawing::SetDrawing(bool on) {
    _isDrawing = on;
    if (!on) FinishLine();
}

void SurfaceDrawing::Tick() {
    if (_isDrawing) HandleDrawing();
}

void SurfaceDrawing::UpdateFxColor() {
    if (_paintFx) _paintFx->startColor = _paintFx->startColorTo = CurrentColor();
}

// Returns the visible parts of a creature that has only a box round it to hit. Empty for anything else.
static std::vector<MeshRenderer*> PartsIn(const Collider& box) {
    const auto* creature = box.GetComponent<CombatActorBase>();
    if (!creature || creature->Ragdoll() || !creature->visual) return {};
    return creature->visual->GetComponentsInChildren<MeshRenderer>();
}

// Returns where the ray meets a surface. The box round a creature lets it through to the skin.
static RaycastHit FindSeen(const Ray& ray) {
    RaycastHit hit = Physics().Raycast(ray, Reach, DrawableLayers, Triggers::Ignore);
    const auto parts = hit ? PartsIn(*hit.collider) : std::vector<MeshRenderer*>();
    if (parts.empty()) return hit;
    hit.distance = Reach;
    for (const MeshRenderer* part : parts) {
        if (!part->mesh) continue;
        const Vector3 from = part->transform.InverseTransformPoint(ray.origin);
        const Vector3 way = part->transform.InverseTransformVector(ray.direction);
        const auto corner = [&](size_t i) { return part->mesh->vertices[part->mesh->triangles[i]] - from; };
        for (size_t i = 0; i + 2 < part->mesh->triangles.size(); i += 3) {
            const Vector3 a = corner(i), b = corner(i + 1), c = corner(i + 2), out = Vector3::Cross(b - a, c - a);
            const float distance = Vector3::Dot(a, out) / Vector3::Dot(way, out);
            const auto passes = [&](Vector3 d, Vector3 e) { return Vector3::Dot(way, Vector3::Cross(d, e)) <= 0; };
            if (!(distance > 0 && distance < hit.distance) || !passes(a, b) || !passes(b, c) || !passes(c, a)) continue;
            hit.distance = distance;
            hit.normal = part->transform.TransformDirection(out).Normalized();
        }
    }
    hit.point = ray.At(hit.distance);
    return hit.distance < Reach ? hit : RaycastHit();
}

void SurfaceDrawing::HandleDrawing() {
    const LocalPlayer* player = LocalPlayer::Instance();
    const Camera* eyes = player ? player->Eyes() : nullptr;
    if (!eyes) return;
    const RaycastHit hit = FindSeen(eyes->ViewportPointToRay({0.5f, 0.5f}));
    if (!hit) return FinishLine();
    const Vector3 point = hit.point + hit.normal * (0.0005f + float(_currentUniqueLayer) * 0.00001f);
    if (!_currentLine || _surface != &hit.collider->transform) return StartNewLine(point, -hit.normal, *hit.collider);
    const DrawingData& stroke = Follow(_strokes.size() - 1);
    if (Vector3::Distance(hit.point, stroke.Points.back()) < PointDensity) return;
    if (Vector3::Angle(stroke.ViewDirection, -hit.normal) > Bend) StartNewLine(point, -hit.normal, *hit.collider);
    AddPoint(point);
}

// Returns the object that carries the paint: the surface, or the nearest limb if the surface is the hull round a
// character. The hull stays behind when he falls.
static Transform& CarrierOf(const Collider& surface, Vector3 point) {
    const auto parts = PartsIn(surface);
    const auto gap = [&](const MeshRenderer* part) {
        return Vector3::Distance(part->GetBounds().ClosestPoint(point), point);
    };
    if (!parts.empty()) return (*std::ranges::min_element(parts | std::views::reverse, {}, gap))->transform;
    const auto* ragdoll = surface.GetComponent<QelRagdoll>();
    const auto limbs = ragdoll ? ragdoll->GetColliders() : std::vector<Collider*>();
    const auto distance = [&](const Collider* limb) { return Vector3::Distance(limb->ClosestPoint(point), point); };
    return limbs.empty() ? surface.transform : (*std::ranges::min_element(limbs, {}, distance))->transform;
}

// Returns the thickness in metres of boards, plaster or ribs that lie on a surface without being solid. Paint is seen
// on them. On floors it must not be more than there is, or the paint would be seen through the feet of passers-by.
static float CoverOf(const Transform& surface, Vector3 facing) {
    if (surface.GetComponentInParent<CombatActorBase>()) return 0;
    return facing.y > -0.7f ? 0.07f : 0.02f + MapBuilder::BoardsOn(surface);
}

void SurfaceDrawing::StartNewLine(Vector3 start, Vector3 facing, const Collider& surface) {
    const Color color = CurrentColor();
    Transform& carrier = CarrierOf(surface, start);
    StickTo(&carrier, CreateCap(start, facing, color));
    LineRenderer& end = CreateCap(start, facing, color);
    StickTo(&carrier, end);
    FinishLine();
    _endCap = end;
    UpdateFxColor();
    _surface = surface.transform;
    _currentLine = CreateLine(start, facing, color);
    StickTo(&carrier, *_currentLine);
    _strokes.push_back({_currentLine, _currentLine->transform.GetPose()});
    _drawingsData.push_back({{}, facing, ToHtml(color)});
    AddPoint(start);
}

// Adds a point to the current stroke. Earlier points on a straight line are left out.
void SurfaceDrawing::AddPoint(Vector3 point) {
    if (!_currentLine) return;
    std::vector<Vector3>& points = _drawingsData.back().Points;
    points.push_back(point);
    const Vector3 shown = point - _drawingsData.back().ViewDirection * Before;
    _currentLine->points.push_back(_currentLine->transform.InverseTransformPoint(shown));
    if (const size_t count = points.size(); count >= 3) {
        const Vector3 a = points[count - 3], b = points[count - 2];
        if (Vector3::Angle(point - b, b - a) < Straight) {
            points.erase(points.end() - 2);
            _currentLine->points.erase(_currentLine->points.end() - 2);
        }
    }
    if (_endCap) _endCap->transform.SetPosition(shown);
}

void SurfaceDrawing::FinishLine() {
    if (!_currentLine) return;
    const DrawingData& stroke = Follow(_strokes.size() - 1);
    if (stroke.Points.size() > 1) DrawingFinished(stroke);
    _currentLine = {};
}

std::vector<DrawingData>& SurfaceDrawing::GetDrawingsData() {
    for (size_t i = _strokes.size(); i-- > 0;) {
        Stroke& stroke = _strokes[i];
        if (!stroke.line) {
            _strokes.erase(_strokes.begin() + i);
            _drawingsData.erase(_drawingsData.begin() + i);
            continue;
        }
        DrawingData& data = _drawingsData[i];
        if (const Transform* limb = stroke.line->transform.Parent();
            limb && limb->gameObject.Layer() == Layer::Ragdoll) {
            const auto* character = limb->GetComponentInParent<SaveObject>();
            data.On = character ? character->Id() : 0;
            data.Limb = limb->Name();
            data.LimbPosition = limb->Position();
            data.LimbRotation = limb->Rotation();
        }
        Follow(i);
    }
    return _drawingsData;
}

std::vector<DrawingData> SurfaceDrawing::DrawingsToSave() {
    std::vector<DrawingData> drawings = GetDrawingsData();
    for (size_t i = 0; i < drawings.size(); ++i)
        if (const Transform* surface = _strokes[i].line->transform.Parent())
            LooseThing::TakeHome(drawings[i], *surface);
    return drawings;
}

DrawingData& SurfaceDrawing::Follow(size_t stroke) {
    DrawingData& data = _drawingsData[stroke];
    const Pose now = _strokes[stroke].line->transform.GetPose(), before = _strokes[stroke].pose;
    if (Vector3::Distance(now.position, before.position) < 0.001f &&
        Quaternion::Angle(now.rotation, before.rotation) < 0.1f)
        return data;
    _strokes[stroke].pose = now;
    data.Move(before, now);
    return data;
}

// Makes the line a child of its carrier, so that both are hidden, moved and destroyed together. The line keeps its
// place whatever the carrier's scale.
void SurfaceDrawing::StickTo(Transform* carrier, LineRenderer& line) {
    if (!carrier) return;
    std::vector<Vector3> places;
    for (const Vector3& point : line.points) places.push_back(line.transform.TransformPoint(point));
    line.transform.SetParent(carrier);
    line.lift = CoverOf(*carrier, line.transform.Forward());
    line.points.clear();
    for (const Vector3& place : places) line.points.push_back(line.transform.InverseTransformPoint(place));
}

LineRenderer& SurfaceDrawing::MakeBand(const char* name, Vector3 place, Vector3 facing, Color color) {
    GameObject& object = GameObject::Create(name);
    object.GetTransform().SetPose(place - facing * Before, Quaternion::LookRotation(facing));
    _shown.emplace_back(object);
    return object.AddComponent<LineRenderer>([&](LineRenderer& line) {
        line.inWorld = line.facesViewer = false;
        line.startWidth = line.endWidth = LineWidth;
        line.startColor = line.endColor = color;
        line.castsShadows = false;
        line.sortingOrder = std::numeric_limits<int>::min() + (*drawn)++;
    });
}

LineRenderer& SurfaceDrawing::CreateLine(Vector3 start, Vector3 facing, Color color) {
    LineRenderer& line = MakeBand("PaintDrawing", start, facing, color);
    ++_currentUniqueLayer;
    return line;
}

// Makes a flat square for the end of a stroke.
LineRenderer& SurfaceDrawing::CreateCap(Vector3 place, Vector3 facing, Color color) {
    LineRenderer& cap = MakeBand("PaintCap", place, facing, color);
    cap.points = {{0, -LineWidth / 2, 0}, {0, LineWidth / 2, 0}};
    return cap;
}

void SurfaceDrawing::LoadDrawings(const std::vector<DrawingData>& drawings,
                                  const std::function<Transform*(const DrawingData&)>& findLimb) {
    _currentLine = {};
    _drawingsData.clear();
    _strokes.clear();
    for (const DrawingData& stroke : drawings) AddDrawing(stroke, findLimb ? findLimb(stroke) : nullptr);
}

RaycastHit SurfaceDrawing::FindSurface(const DrawingData& stroke) {
    const Vector3 start = stroke.Points.front();
    RaycastHit hit = Physics().Raycast({start - stroke.ViewDirection * 0.1f, stroke.ViewDirection}, 0.2f,
                                       DrawableLayers, Triggers::Ignore);
    if (hit) return hit;
    // A ray that begins in the box round a creature doesn't find it.
    for (Collider* box : Physics().OverlapSphere(start, 0.01f, DrawableLayers, Triggers::Ignore, 1)) {
        hit.collider = *box;
        hit.body = box->GetBody();
    }
    return hit;
}

void SurfaceDrawing::AddDrawing(DrawingData stroke, Transform* limb) {
    if (stroke.Points.empty()) return;
    if (limb) stroke.Move({stroke.LimbPosition, stroke.LimbRotation.Normalized()}, limb->GetPose());
    stroke.On = 0;  // another character may have this number in the next save
    _drawingsData.push_back(stroke);
    const Color color = FromHtml(stroke.ColorHtml).value_or(Color::White);
    const Vector3 start = stroke.Points.front(), facing = stroke.ViewDirection;
    const RaycastHit hit = FindSurface(stroke);
    Transform* carrier = limb ? limb : hit ? &CarrierOf(*hit.collider, start) : nullptr;
    StickTo(carrier, CreateCap(start, facing, color));
    StickTo(carrier, CreateCap(stroke.Points.back(), facing, color));
    LineRenderer& line = CreateLine(start, facing, color);
    for (const Vector3& point : stroke.Points)
        line.points.push_back(line.transform.InverseTransformPoint(point - facing * Before));
    StickTo(carrier, line);
    _strokes.push_back({Ref<LineRenderer>(line), line.transform.GetPose()});
}

void SurfaceDrawing::RemoveOldest() {
    constexpr size_t parts = 3;                                               // two caps and a line
    while (!_shown.empty() && !_shown.front()) _shown.erase(_shown.begin());  // these were destroyed with their surface
    if (_strokes.empty() || _shown.size() < parts) return;
    for (size_t i = 0; i < parts; ++i) Destroy(_shown[i]);
    _shown.erase(_shown.begin(), _shown.begin() + parts);
    _strokes.erase(_strokes.begin());
    _drawingsData.erase(_drawingsData.begin());
}

void SurfaceDrawing::RemoveAllDrawings() {
    _currentLine = {};  // a can that still sprays begins a new stroke
    for (const Ref<GameObject>& each : _shown) Destroy(each);
    _shown.clear();
    _strokes.clear();
    _drawingsData.clear();
    _currentUniqueLayer = 0;
}

}  // namespace game
