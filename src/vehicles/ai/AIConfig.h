#pragma once

#include <cstdint>
#include <memory>

#include "core/Layers.h"

namespace game::Trundor {

// Tuning of computer drivers. Speeds are metres a second, angles degrees, times seconds.
struct BaseAIConfig {
    float MaxSpeed = 80, MinSpeed = 6;
    float SetSteerAngleMultiplayer = 2;
    // How far ahead on the path a driver aims, and how far ahead he looks for bends: metres, and more by speed.
    float OffsetToTargetPoint = 5, SpeedFactorToTargetPoint = 0.5f;
    float OffsetTurnPrediction = 11, SpeedFactorToTurnPrediction = 0.6f;
    float LookAngleSppedFactor = 30;       // angle of a bend that a driver takes as slowly as he can
    float ReverceWaitTime = 2;             // seconds for which a car is stuck before it backs up
    float ReverceTime = 2;                 // seconds for which the car backs up
    float BetweenReverceTimeForReset = 6;  // if a car is stuck again this soon, it is put back on the road
};

// Layers that drivers steer round: walls and everything that can be grabbed, other cars included.
inline constexpr uint32_t AIObstacles = game::Layer::Mask(game::Layer::Obstacle, game::Layer::GravyGunObject);

struct RaceAIConfig {
    float Aggressiveness = 0.5f;     // 0 to 1: how closely the driver follows the car ahead
    float ObstacleHitDistance = 15;  // metres
    float HitPointHeight = 0.5f;     // metres
    uint32_t ObstacleHitMask = AIObstacles;
    float ChangeHorizontalOffsetSpeed = 3;  // metres a second to the side
    float OffsetForMainHitPoints = 0.7f, OffsetForMainHitDirections = 0.8f, OffsetForAdditionalHitPoints = 1.2f;
    float MainHitDellayTime = 0.4f, AdditionalHitDellayTime = 0.6f;
};

struct DriftAIConfig {
    float ObstacleHitDistance = 15, HitPointHeight = 0.5f;  // metres
    uint32_t ObstacleHitMask = AIObstacles;
    float HitDellayTime = 0.5f;
};

struct PursuitAIConfig {
    // Layers that can hide the target.
    uint32_t ObstacleHitMask = 179457 | game::Layer::Mask(game::Layer::GravyGunObject);
    float HitPointHeight = 0.5f;
    // Metres; within the second one the driver notices the target without seeing it.
    float VisibilityArea = 150, VisibilityAreaIgnoreObstacle = 30;
    float HitDellayTime = 5;
};

namespace GameBalance {

// The tuning of a path's drivers, or of one driver. Each kind of driver reads its own part.
struct BaseAIConfigAsset {
    BaseAIConfig AIConfig;

    virtual ~BaseAIConfigAsset() = default;
};
struct RaceAIConfigAsset : BaseAIConfigAsset {
    game::Trundor::RaceAIConfig RaceAIConfig;
};
struct DriftAIConfigAsset : BaseAIConfigAsset {
    game::Trundor::DriftAIConfig DriftAIConfig;
};
struct PursuitAIConfigAsset : BaseAIConfigAsset {
    game::Trundor::PursuitAIConfig PursuitAIConfig;
};

}  // namespace GameBalance

using AIConfigRef = std::shared_ptr<const GameBalance::BaseAIConfigAsset>;

}  // namespace game::Trundor
