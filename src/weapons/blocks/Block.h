#pragma once

#include "engine/anim/Tween.h"
#include "engine/base/Task.h"
#include "engine/render/MeshRenderer.h"
#include "weapons/Weapon.h"
#include "weapons/blocks/BlocksConfig.h"

namespace game {

class BuildingBlock;

// Builds with solid blocks. A ghost shows where the next one goes: on a grid, or against the block that the player
// looks at. It is red where something is in the way.
class Block : public Ombrevo::Kestrune::Weapon {
public:
    enum class ColorMode { Color, Texture };

    Ref<GameObject> blockMesh, hummer;            // what the hand holds for a cube, and for all else
    Ref<Transform> emptyBlock;                    // the ghost, in the world
    Ref<MeshRenderer> emptyBlockMesh;             // below it
    std::vector<Ref<Transform>> animationPoints;  // drawn back, and struck
    std::vector<float> animationTimings;          // seconds to both and back to rest
    float offsetForLinecast = 0.06f;              // metres that its corners may reach into others
    Ref<AudioSource> placeSound, crashSound;
    Ref<Transform> handPivot;  // what the swing moves
    Color transparentColor{1, 1, 1, 0.5f}, transparentColorForTexture{1, 1, 1, 0.6f};
    float currentBlockScale = 1;

    Vector3 TargetPoint() const { return targetPoint; }

    void SetUpBlock(BlocksConfig::BlockRef block);
    void SetUpBlockTexture(const BlocksConfig::BlockTexture& texture);
    void SetUpColor(Color color);

    void Fire(float spreadMultiplier = 1) override;
    Task<> SpawnBlock();
    void CrashBlock();  // removes the one that the player looks at

    void Wake() override;
    void OnEnable() override;
    void OnDisable() override;
    void Update() override;

private:
    RaycastHit Raycast() const;
    void Aim();
    void SnapToGrid(const RaycastHit& hit);
    void SnapToBlock(const RaycastHit& hit, BuildingBlock& other);
    void SnapToCorner(BuildingBlock& other);
    void AlignEdges(const RaycastHit& hit, BuildingBlock& other);
    bool MoveEmptyBlock();  // answers whether it has arrived
    bool PerformLinecastCheck() const;
    void CheckAndBlockSettingUp();
    void Deactivate();
    float HalfAlong(Vector3 direction) const {
        return currentBlock->GetScaleViaNormal(direction) * currentBlockScale / 2;
    }

    BlocksConfig::BlockRef currentBlock;
    Vector3 targetPoint;  // its middle
    Ref<Transform> lastTransform;
    Ref<BuildingBlock> componentToSnap;
    Vector3 defaultPosition;
    Quaternion defaultRotation;
    bool blockSettingUp = true;  // nothing can be placed
    ColorMode currentColorMode = ColorMode::Color;
    BlocksConfig::BlockTexture currentTexture;
    MaterialRef defaultMaterial;
    TextureRef emptyBlockDefaultTexture;
    Tween sequence;
};

}  // namespace game
