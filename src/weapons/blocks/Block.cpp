#include "weapons/blocks/Block.h"

#include "catalogue/GameObjectManager.h"
#include "content/SaveManager.h"
#include "content/SaveObject.h"
#include "core/Layers.h"
#include "core/ModeRules.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/math/MathHelpers.h"
#include "engine/physics/PhysicsWorld.h"
#include "player/GamePlayStatsTracker.h"
#include "weapons/WeaponBuilder.h"
#include "weapons/blocks/BlocksPanel.h"
#include "world/BuildingBlock.h"

namespace game {

using Ombrevo::Kestrune::Weapon;

// All that blocks can stand on or touch. The invisible walls of a map aren't.
constexpr uint32_t solid = QueryLayers & ~Layer::Mask(Layer::Character);

void Block::Wake() {
    Weapon::Wake();
    if (handPivot) {
        defaultPosition = handPivot->LocalPosition();
        defaultRotation = handPivot->LocalRotation();
    }
    if (emptyBlock) {
        emptyBlock->SetParent(nullptr);
        emptyBlock->gameObject.SetLayerInTree(Layer::Default);  // drawn with the world, not with the arms
    }
    if (emptyBlockMesh) emptyBlockDefaultTexture = emptyBlockMesh->OwnMaterial().texture;
    const BlocksPanel* panel = BlocksPanel::Instance();
    if (panel && panel->config) defaultMaterial = std::make_shared<Material>(*panel->config->defaultMaterial);
    if (!defaultMaterial) defaultMaterial = std::make_shared<Material>("Block");
}

void Block::OnEnable() {
    const BlocksPanel* panel = BlocksPanel::Instance();
    if (panel && panel->crashBlockButton) panel->crashBlockButton->SetActive(true);
}

void Block::OnDisable() {
    const BlocksPanel* panel = BlocksPanel::Instance();
    if (panel && panel->crashBlockButton) panel->crashBlockButton->SetActive(false);
    Deactivate();
}

void Block::Deactivate() {
    if (emptyBlock) emptyBlock->gameObject.SetActive(false);
    blockSettingUp = true;  // blocks can be placed only while the transparent block is visible
}

// --- Shape, texture and colour ---

void Block::SetUpBlock(BlocksConfig::BlockRef block) {
    currentBlock = std::move(block);
    const bool cube = currentBlock->TypeOfBlock == GameObjectType::Cube;
    if (blockMesh) blockMesh->SetActive(cube);
    if (hummer) hummer->SetActive(!cube);
    if (!emptyBlock || !emptyBlockMesh) return;
    emptyBlockMesh->mesh = currentBlock->mesh;
    emptyBlockMesh->transform.SetLocalPosition({0, -currentBlock->sizeInGrid.y / 2, 0});
    emptyBlock->SetPosition(targetPoint);
    blockSettingUp = true;
}

void Block::SetUpBlockTexture(const BlocksConfig::BlockTexture& texture) {
    currentColorMode = ColorMode::Texture;
    currentTexture = texture;
    if (auto* held = blockMesh ? blockMesh->GetComponent<MeshRenderer>() : nullptr)
        held->materials = {texture.material};
    if (emptyBlockMesh) emptyBlockMesh->OwnMaterial().texture = texture.texture;
}

void Block::SetUpColor(Color color) {
    currentColorMode = ColorMode::Color;
    if (defaultMaterial) defaultMaterial->color = color;
    if (auto* held = blockMesh ? blockMesh->GetComponent<MeshRenderer>() : nullptr) held->materials = {defaultMaterial};
    if (emptyBlockMesh) emptyBlockMesh->OwnMaterial().texture = emptyBlockDefaultTexture;
}

// --- The place of the next block ---

void Block::Update() {
    Weapon::Update();
    if (currentBlock && playerCamera && emptyBlock && emptyBlockMesh) Aim();
}

RaycastHit Block::Raycast() const {
    if (!playerCamera) return {};
    return Physics().Raycast({playerCamera->Position(), playerCamera->Forward()}, 30, solid, Triggers::Ignore);
}

void Block::Aim() {
    emptyBlock->SetLocalScale(Vector3::One * currentBlockScale);
    const RaycastHit hit = Raycast();
    const Vector3 normal = hit.normal;
    // Ground that slopes by less than 8 degrees counts as level.
    const bool isGround = hit && hit.collider->Layer() == Layer::Default && normal.y > 0.99f;
    if (!isGround && std::abs(normal.x) != 1 && std::abs(normal.y) != 1 && std::abs(normal.z) != 1) return Deactivate();
    emptyBlock->gameObject.SetActive(true);
    Transform& struck = hit.Object().GetTransform();
    if (struck.Tag() != "Buildings") return SnapToGrid(hit);
    if (lastTransform != &struck) componentToSnap = Ref<BuildingBlock>(struck.GetComponent<BuildingBlock>());
    lastTransform = struck;
    if (componentToSnap && componentToSnap->Shape()) SnapToBlock(hit, *componentToSnap);
    CheckAndBlockSettingUp();
}

void Block::SnapToGrid(const RaycastHit& hit) {
    const Vector3 size = currentBlock->sizeInGrid;
    const float scale = currentBlockScale;
    emptyBlock->SetRotation(Quaternion::Identity);
    targetPoint = hit.point + Vector3::Up * (size.y * scale * 0.5f);
    const auto snap = [&](float place, float cells) {
        const float step = cells < 1 ? cells : scale;
        return step * float(Math::Round(place / step));
    };
    targetPoint.x = snap(targetPoint.x, size.x) - (size.x == 2 ? 0.5f : 0);
    targetPoint.z = snap(targetPoint.z, size.z) + (size.z == 2 ? 0.5f : 0);
    if (MoveEmptyBlock())
        CheckAndBlockSettingUp();
    else
        blockSettingUp = true;
}

void Block::SnapToBlock(const RaycastHit& hit, BuildingBlock& other) {
    const BlocksConfig::Block& theirs = *other.Shape();
    const Vector3 normal = hit.normal;
    targetPoint =
        other.MeshCenter() + normal * (theirs.GetScaleViaNormal(normal) * other.fixedScale * 0.5f + HalfAlong(normal));
    if (currentBlockScale != other.fixedScale) SnapToCorner(other);
    if (currentBlock->TypeOfBlock != theirs.TypeOfBlock &&
        currentBlock->GetFaceSize(normal) != theirs.GetFaceSize(normal))
        AlignEdges(hit, other);
    MoveEmptyBlock();
    emptyBlock->SetRotation(Quaternion::Identity);
}

// Moves a block of another size away from neighbours that it would reach into.
void Block::SnapToCorner(BuildingBlock& other) {
    for (const Vector3 way :
         {Vector3::Up, Vector3::Down, Vector3::Left, Vector3::Right, Vector3::Forward, Vector3::Back}) {
        const float reach = other.Shape()->GetScaleViaNormal(way) * other.fixedScale * 0.5f;
        const RaycastHit hit = Physics().Raycast({targetPoint, way}, reach, solid, Triggers::Ignore);
        if (hit && &hit.Object() != &other.gameObject) targetPoint = hit.point - way * HalfAlong(way);
    }
}

// Aligns the edges of blocks with different shapes, on the side that the player looks at.
void Block::AlignEdges(const RaycastHit& hit, BuildingBlock& other) {
    const Vector3 normal = hit.normal, own = currentBlock->sizeInGrid, theirs = other.sizeInGrid();
    const float inside = other.Shape()->GetFaceSize(normal) > currentBlock->GetFaceSize(normal) ? -1.0f : 1.0f;
    const Vector3 place = other.transform.InverseTransformPoint(hit.point);
    Vector3 tangent = Vector3::Cross(normal, Vector3::Up);
    if (tangent.SqrLength() < 1e-10f) tangent = Vector3::Cross(normal, Vector3::Forward);
    for (const Vector3 along : {tangent, Vector3::Cross(tangent, normal)})
        for (const int axis : {0, 2})
            if (std::abs(along[axis]) > 1e-6f && own[axis] != theirs[axis])
                targetPoint[axis] += (own[axis] - theirs[axis]) * 0.5f * (place[axis] >= 0 ? inside : -inside);
}

bool Block::MoveEmptyBlock() {
    const Vector3 from = emptyBlock->Position();
    const bool far = Vector3::Distance(from, targetPoint) >= 5;
    const Vector3 now = far ? targetPoint : Vector3::MoveTowards(from, targetPoint, 10 * Time().RealDelta());
    emptyBlock->SetPosition(now);
    return now == targetPoint;
}

// Whether a movable thing or another block is where the new one would be.
bool Block::PerformLinecastCheck() const {
    const uint32_t things = Layer::Mask(Layer::GravyGunObject);
    std::vector<Vector3> corners = currentBlock->corners;
    Vector3 middle;
    for (Vector3& corner : corners) {
        corner = emptyBlockMesh->transform.TransformPoint(corner);
        middle += corner / float(corners.size());
    }
    const auto isTaken = [&](Vector3 point) {
        return !Physics().OverlapSphere(point, 0.005f, things, Triggers::Ignore, 1).empty();
    };
    for (Vector3& corner : corners) {
        for (int axis = 0; axis < 3; ++axis) {
            const float way = middle[axis] - corner[axis];
            corner[axis] += std::copysign(std::min(offsetForLinecast, std::abs(way) / 2), way);
        }
        if (isTaken(corner)) return true;  // linecasts that begin inside a thing don't find it
    }
    for (size_t i = 0; i < corners.size(); ++i)
        for (size_t j = i + 1; j < corners.size(); ++j)
            if (Physics().Linecast(corners[i], corners[j], things, Triggers::Ignore)) return true;
    return !corners.empty() && isTaken(middle);
}

void Block::CheckAndBlockSettingUp() {
    const bool textured = currentColorMode == ColorMode::Texture;
    const float alpha = textured ? transparentColorForTexture.a : transparentColor.a;
    blockSettingUp = PerformLinecastCheck();
    emptyBlockMesh->OwnMaterial().color = blockSettingUp ? Color::Red.WithAlpha(alpha)
                                          : textured     ? transparentColorForTexture
                                                         : defaultMaterial->color.WithAlpha(alpha);
}

// --- Building ---

void Block::Fire(float) {
    if (!blockSettingUp && ModeRules::Current().TryToPlace(targetPoint)) SpawnBlock();
    if (!handPivot || animationPoints.size() < 2 || animationTimings.size() < 3) return;
    sequence.Kill();
    Transform& hand = *handPivot;
    hand.SetLocalPose(defaultPosition, defaultRotation);
    const auto to = [&](Vector3 place, Quaternion turn, float seconds) {
        return std::pair(Tweens::MoveLocal(hand, place, seconds), Tweens::RotateLocal(hand, turn, seconds));
    };
    auto [drawn, drawnTurn] =
        to(animationPoints[0]->LocalPosition(), animationPoints[0]->LocalRotation(), animationTimings[0]);
    auto [struck, struckTurn] =
        to(animationPoints[1]->LocalPosition(), animationPoints[1]->LocalRotation(), animationTimings[1]);
    auto [back, backTurn] = to(defaultPosition, defaultRotation, animationTimings[2]);
    sequence = Tweens::Sequence()
                   .Append(std::move(drawn))
                   .Join(std::move(drawnTurn))
                   .Append(std::move(struck))
                   .Join(std::move(struckTurn))
                   .Append(std::move(back))
                   .Join(std::move(backTurn));
}

Task<> Block::SpawnBlock() {
    const Ref<Block> self(this);
    GameObjectManager* registry = GameObjectManager::Instance();
    if (!registry || !currentBlock) co_return;
    const GameObject* original = co_await registry->ConvertEnumToPrefab(currentBlock->TypeOfBlock);
    if (!self || !original || !original->GetComponent<BuildingBlock>()) co_return;
    const Vector3 ground = targetPoint - Vector3::Up * (currentBlock->sizeInGrid.y * currentBlockScale / 2);
    GameObject& made = Instantiate(*original, ground, Quaternion::Identity);
    made.GetTransform().SetLocalScale(Vector3::One * currentBlockScale);
    auto& block = *made.GetComponent<BuildingBlock>();
    block.gameObjectType = currentBlock->TypeOfBlock;
    block.SetUpBlock(currentBlock, currentBlockScale,
                     currentColorMode == ColorMode::Texture ? *currentTexture.material : *defaultMaterial);
    if (auto* save = made.GetComponent<SaveObject>()) SaveManager::objectsToSave->emplace_back(save);
    if (auto* stats = GamePlayStatsTracker::Instance()) stats->AddSpawnedItem(1);
    blockSettingUp = true;  // Update checks the place again before the next block
    if (placeSound) placeSound->PlayOneShot(placeSound->clip);
}

void Block::CrashBlock() {
    const RaycastHit hit = Raycast();
    if (!hit || hit.Object().Tag() != "Buildings" || !hit.Object().GetComponent<BuildingBlock>()) return;
    if (crashSound) crashSound->PlayOneShot(crashSound->clip);
    Destroy(hit.Object());
}

namespace {

using Ombrevo::Kestrune::WeaponType;

const WeaponMaker blocks(WeaponType::Block, [](GameObject& object) -> WeaponMaker::Weapon& {
    const Transform& parts = object.GetTransform();
    const auto point = [&](const char* name, Vector3 position, Vector3 turn) {
        GameObject& place = object.AddChild(name, position, Quaternion::Euler(turn));
        return Ref<Transform>(place.GetTransform());
    };
    const auto sound = [&](const char* kind, unsigned seed) {
        return Ref<AudioSource>(object.AddComponent<AudioSource>([&](AudioSource& made) {
            made.playOnWake = false;
            made.clip = MakeSound(kind, seed);
        }));
    };
    return object.AddComponent<Block>([&](Block& tool) {
        tool.handPivot = Ref<Transform>(parts.FindChildByName("Swing"));
        if (Transform* hammer = parts.FindChildByName("Hammer")) tool.hummer = hammer->gameObject;
        if (Transform* cube = parts.FindChildByName("Cube")) {
            tool.blockMesh = cube->gameObject;
            cube->gameObject.SetActive(false);
        }
        tool.animationPoints = {point("Drawn", {0.03f, 0.05f, -0.03f}, {-40, 0, -8}),
                                point("Struck", {-0.06f, 0.02f, 0.1f}, {48, -12, 10})};
        tool.animationTimings = {0.08f, 0.08f, 0.18f};
        tool.placeSound = sound("thud.wood", 8);
        tool.crashSound = sound("break", 8);
        GameObject& ghost = object.AddChild("Ghost");
        ghost.SetActive(false);
        tool.emptyBlock = ghost.GetTransform();
        auto& shape = ghost.AddChild("Shape").AddComponent<MeshRenderer>();
        auto glass = std::make_shared<Material>("Ghost");
        glass->transparent = true;
        shape.materials = {glass};
        shape.castsShadows = false;
        tool.emptyBlockMesh = shape;
    });
});

}  // namespace

}  // namespace game
