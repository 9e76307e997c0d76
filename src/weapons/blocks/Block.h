#pragma once

#include "engine/anim/Tween.h"
#include "engine/base/Task.h"
#include "engine/render/MeshRenderer.h"
#include "weapons/Weapon.h"
#include "weapons/blocks/BlocksConfig.h"

namespace game {

class BuildingBlock;

// The tool that builds with solid blocks. A transparent block shows where the next one will be: on a grid, or against
// the block that the player looks at. It is red if something is in the way.
class Block : public Ombrevo::Kestrune::Weapon {
public:
    enum class ColorMode { Color, Texture };

    Ref<GameObject> blockMesh, hummer;            // held in the hand for cubes, and for all other shapes
    Ref<Transform> emptyBlock;                    // the transparent block; it stays in the world, not on the tool
    Ref<MeshRenderer> emptyBlockMesh;             // a child of emptyBlock
    std::vector<Ref<Transform>> animationPoints;  // poses of the hand: drawn back, and at the end of the stroke
    std::vector<float> animationTimings;          // seconds to each of these poses, and back to rest
    float offsetForLinecast = 0.06f;              // metres that the new block's corners may reach into other blocks
    Ref<AudioSource> placeSound, crashSound;
    Ref<Transform> handPivot;  // moves with the stroke
    Color transparentColor{1, 1, 1, 0.5f}, transparentColorForTexture{1, 1, 1, 0.6f};
    float currentBlockScale = 1;

    Vector3 TargetPoint() const { return targetPoint; }

    void SetUpBlock(BlocksConfig::BlockRef block);
    void SetUpBlockTexture(const BlocksConfig::BlockTexture& texture);
    void SetUpColor(Color color);

    void Fire(float spreadMultiplier = 1) override;
    Task<> SpawnBlock();
    void CrashBlock();  // removes the block that the player looks at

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
    bool MoveEmptyBlock();  // returns whether it has reached targetPoint
    bool PerformLinecastCheck() const;
    void CheckAndBlockSettingUp();
    void Deactivate();
    float HalfAlong(Vector3 direction) const {
        return currentBlock->GetScaleViaNormal(direction) * currentBlockScale / 2;
    }

    BlocksConfig::BlockRef currentBlock;
    Vector3 targetPoint;  // centre of the next block
    Ref<Transform> lastTransform;
    Ref<BuildingBlock> componentToSnap;
    Vector3 defaultPosition;
    Quaternion defaultRotation;
    bool blockSettingUp = true;  // true: no block can be placed now
    ColorMode currentColorMode = ColorMode::Color;
    BlocksConfig::BlockTexture currentTexture;
    MaterialRef defaultMaterial;
    TextureRef emptyBlockDefaultTexture;
    Tween sequence;
};

}  // namespace game
