#include "weapons/SurfaceDrawing.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdio>

#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "player/SprayPaintColorPicker.h"

namespace game {

static constexpr float PointDensity = 0.1f;  // metres between two points
static constexpr float LineWidth = 0.15f;
static constexpr float Reach = 3;
static constexpr float Bend = 10, Straight = 3;  // degrees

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

SurfaceDrawing::SurfaceDrawing(Ref<Camera> camera, uint32_t drawableLayers, Ref<ParticleSystem> paintFx)
    : _camera(camera), _drawableLayers(drawableLayers ? drawableLayers : QueryLayers), _paintFx(paintFx) {}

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

void SurfaceDrawing::HandleDrawing() {
    if (!_camera) return;
    const RaycastHit hit =
        Physics().Raycast(_camera->ViewportPointToRay({0.5f, 0.5f}), Reach, _drawableLayers, Triggers::Ignore);
    if (!hit) return FinishLine();
    const Vector3 point = hit.point + hit.normal * (0.0005f + float(_currentUniqueLayer) * 0.00001f);
    const int layer = hit.collider->Layer();
    if (!_currentLine || layer != _lastSurfaceLayer) return StartNewLine(point, -hit.normal, layer);
    if (Vector3::Distance(hit.point, _lastPoint) < PointDensity) return;
    if (Vector3::Angle(_startDirection, -hit.normal) > Bend) StartNewLine(point, -hit.normal, layer);
    AddPoint(point);
}

void SurfaceDrawing::StartNewLine(Vector3 start, Vector3 facing, int layer) {
    const Color color = CurrentColor();
    CreateCap(start, facing, color);
    LineRenderer& end = CreateCap(start, facing, color);
    FinishLine();
    _endCap = end;
    UpdateFxColor();
    _startDirection = facing;
    _lastSurfaceLayer = layer;
    _currentLine = CreateLine(facing, color);
    _drawingsData.push_back({{}, facing, ToHtml(color)});
    AddPoint(start);
}

// Points on a straight way are left out.
void SurfaceDrawing::AddPoint(Vector3 point) {
    if (!_currentLine) return;
    _points.push_back(point);
    if (const size_t count = _points.size(); count >= 3) {
        const Vector3 a = _points[count - 3], b = _points[count - 2];
        if (Vector3::Angle(point - b, b - a) < Straight) _points.erase(_points.end() - 2);
    }
    const Quaternion turn = _currentLine->transform.Rotation().Inverse();
    _currentLine->points.clear();
    for (const Vector3& each : _points) _currentLine->points.push_back(turn * each);
    if (_endCap) _endCap->transform.SetPosition(point - _startDirection * 0.004f);
    _lastPoint = point;
    _drawingsData.back().Points = _points;
}

void SurfaceDrawing::FinishLine() {
    if (!_currentLine) return;
    if (_drawingsData.back().Points.size() > 1) DrawingFinished(_drawingsData.back());
    _currentLine = {};
    _points.clear();
}

// Drawn a little before the surface, or the two would flicker.
LineRenderer& SurfaceDrawing::MakeBand(const char* name, Vector3 facing, Color color) {
    GameObject& object = GameObject::Create(name);
    object.GetTransform().SetPose(facing * -0.004f, Quaternion::LookRotation(facing));
    _shown.emplace_back(object);
    return object.AddComponent<LineRenderer>([&](LineRenderer& line) {
        line.inWorld = line.facesViewer = false;
        line.startWidth = line.endWidth = LineWidth;
        line.startColor = line.endColor = color;
        line.castsShadows = false;
        line.sortingOrder = _currentUniqueLayer;
    });
}

LineRenderer& SurfaceDrawing::CreateLine(Vector3 facing, Color color) {
    LineRenderer& line = MakeBand("PaintDrawing", facing, color);
    ++_currentUniqueLayer;
    return line;
}

// A flat square.
LineRenderer& SurfaceDrawing::CreateCap(Vector3 place, Vector3 facing, Color color) {
    LineRenderer& cap = MakeBand("PaintCap", facing, color);
    cap.transform.SetPosition(place - facing * 0.004f);
    cap.points = {{0, -LineWidth / 2, 0}, {0, LineWidth / 2, 0}};
    return cap;
}

void SurfaceDrawing::LoadDrawings(std::vector<DrawingData> drawings) {
    _drawingsData = std::move(drawings);
    for (const DrawingData& stroke : _drawingsData) {
        if (stroke.Points.empty()) continue;
        const Color color = FromHtml(stroke.ColorHtml).value_or(Color::White);
        CreateCap(stroke.Points.front(), stroke.ViewDirection, color);
        CreateCap(stroke.Points.back(), stroke.ViewDirection, color);
        LineRenderer& line = CreateLine(stroke.ViewDirection, color);
        for (const Vector3& point : stroke.Points) line.points.push_back(line.transform.Rotation().Inverse() * point);
    }
}

void SurfaceDrawing::RemoveAllDrawings() {
    SetDrawing(false);
    for (const Ref<GameObject>& each : _shown) Destroy(each);
    _shown.clear();
    _drawingsData.clear();
    _currentUniqueLayer = 0;
}

}  // namespace game
