#pragma once

#include <cmath>

#include "engine/math/Vector.h"

// Helpers for single numbers. Angles are in degrees; t runs from 0 to 1.
namespace engine::Math {

constexpr float Clamp(float value, float low, float high) { return value < low ? low : value > high ? high : value; }
constexpr float Clamp01(float value) { return Clamp(value, 0, 1); }

constexpr float LerpUnclamped(float a, float b, float t) { return a + (b - a) * t; }
constexpr float Lerp(float a, float b, float t) { return LerpUnclamped(a, b, Clamp01(t)); }
float LerpAngle(float a, float b, float t);  // the short way round
// The part of the way from a to b at which `value` lies, clamped to 0..1; 0 when a and b are the same.
float InverseLerp(float a, float b, float value);
float SmoothStep(float a, float b, float t);

// Wraps a value into 0 to below `length`, also a negative one.
float Repeat(float value, float length);
// Goes up to `length` and back to 0 as `value` grows.
float PingPong(float value, float length);
// The shortest turn between two angles, -180 to 180.
float DeltaAngle(float from, float to);

float MoveTowards(float from, float to, float step);
float MoveTowardsAngle(float from, float to, float step);
// Like Vector3::SmoothDamp.
float SmoothDamp(float from, float to, float& velocity, float time, float step, float topSpeed = INFINITY);
float SmoothDampAngle(float from, float to, float& velocity, float time, float step, float topSpeed = INFINITY);

// Smooth noise, 0 to 1, the same for the same point; 0.5 at whole coordinates.
float PerlinNoise(float x, float y);

// Halves go to the even neighbour. Values beyond the range of an int give its ends, and NaN gives 0.
int RoundToInt(double value);
double Round(double value, int decimals = 0);

}  // namespace engine::Math
