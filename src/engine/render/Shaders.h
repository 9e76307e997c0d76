#pragma once

// The programs that run on the graphics processor. Each source is preceded by its version line, the #define lines of
// this variant, and `common`.
namespace engine::shaders {

// Values that all programs of one camera's picture share. The order is that of SceneDrawer::View.
inline constexpr const char* common = R"(
layout(std140) uniform View {
    mat4 worldToPicture;
    mat4 worldToShadow[2];     // near part and far part of the shadow map
    vec4 viewer;               // position; w: how far the clouds have gone round, 0 to 1
    vec4 viewRight, viewUp, viewForward;  // axes whose lengths span the picture; w: the nearest and the
                                          // farthest distance that is drawn
    vec4 towardsSun;           // w: where the near part of the shadows ends
    vec4 sunColor;             // w: where shadows end
    vec4 ambientSky, ambientEquator, ambientGround;
    vec4 skyHorizon;           // w: stars
    vec4 skyTop;               // w: clouds
    vec4 fogColor;
    vec4 fog;                  // share per metre, offset, exponent per metre, exponent per square metre
    vec4 shadowTexel;          // size of a texel; zw: metres of a texel, near and far
    vec4 lampCount;            // z: -1 where the sky goes on below the horizon
    vec4 lampPlace[32];        // w: 1 / range
    vec4 lampColor[32];        // w: offset of the cone
    vec4 lampDirection[32];    // w: scale of the cone
};

vec3 Sky(vec3 direction) {
    return mix(skyHorizon.rgb, skyTop.rgb, sqrt(max(direction.y, direction.y * lampCount.z)));
}

float FogAt(float metres) {
    return clamp(max(metres * fog.x + fog.y, 1.0 - exp(-metres * (fog.z + metres * fog.w))), 0.0, 1.0);
}

// From linear light to what the screen shows.
vec3 Tone(vec3 light) {
    vec3 shown = pow(light / (light + 1.1) * 1.75, vec3(1.0 / 2.2));
    return mix(vec3(dot(shown, vec3(0.299, 0.587, 0.114))), shown, 1.15);
}

#ifdef FRAGMENT
// A little noise, so that soft gradients show no steps.
float Grain() { return (fract(52.9829189 * fract(dot(gl_FragCoord.xy, vec2(0.06711056, 0.00583715)))) - 0.5) / 255.0; }
#endif
)";

// Draws meshes and triangles in the world, and fills the shadow map (SHADOW).
inline constexpr const char* surfaceVertex = R"(
layout(location = 0) in vec3 positionSteps;
layout(location = 1) in vec4 normal;
layout(location = 2) in vec4 color;
layout(location = 3) in vec2 textureSteps;
#ifdef SKINNED
layout(location = 4) in uvec4 bones;
layout(location = 5) in vec4 boneWeights;
uniform samplerBuffer boneMatrices;
#endif
layout(location = 6) in vec4 row0;
layout(location = 7) in vec4 row1;
layout(location = 8) in vec4 row2;
layout(location = 9) in vec4 tint;
layout(location = 10) in vec4 glow;
layout(location = 11) in vec4 texturePlace;
layout(location = 12) in vec4 shape;    // dissolve, height that is cut off, pull, height of the point pulled to
layout(location = 13) in uvec2 extras;  // lamps, or the part of the shadow map (0: near, 1: far); first bone
layout(location = 14) in vec2 stepSize; // of the mesh's positions and texture coordinates

#ifndef SHADOW
out vec3 place;
out vec3 facing;
out vec4 tone;
flat out vec4 shine;  // a: what an opaque surface leaves in the picture's alpha; below 0 for one that is blended
#ifdef TEXTURED
out vec2 point;
#endif
#ifdef LAMPS
flat out uint lamps;
#endif
#ifdef FADING
flat out float fadesWithin;
#endif
#endif
#ifdef SHAPED
out vec3 inMesh;
flat out vec2 cut;
#endif

void main() {
    vec3 position = positionSteps * stepSize.x;
    vec4 local = vec4(position, 1.0);
#ifdef SHAPED
    inMesh = position;
    cut = shape.xy;
    float along = clamp(shape.z * 2.0 - distance(position, vec3(0.0, shape.w, 0.0)) * 0.25, 0.0, 1.0);
    local.xyz = mix(local.xyz, vec3(0.0, shape.w, 0.0), max(along * along, shape.z * shape.z));
#endif
    vec4 x = row0, y = row1, z = row2;
#ifdef SKINNED
    x = y = z = vec4(0.0);
    for (int i = 0; i < 4; ++i) {
        int at = (int(extras.y) + int(bones[i])) * 3;
        x += texelFetch(boneMatrices, at) * boneWeights[i];
        y += texelFetch(boneMatrices, at + 1) * boneWeights[i];
        z += texelFetch(boneMatrices, at + 2) * boneWeights[i];
    }
#endif
    vec3 world = vec3(dot(x, local), dot(y, local), dot(z, local));
#ifdef SHADOW
    gl_Position = worldToShadow[extras.x] * vec4(world, 1.0);
#else
    gl_Position = worldToPicture * vec4(world, 1.0);
    place = world;
    // Right for stretched objects too: each axis counts by the inverse square of its length.
    vec3 sizes = vec3(dot(vec3(x.x, y.x, z.x), vec3(x.x, y.x, z.x)), dot(vec3(x.y, y.y, z.y), vec3(x.y, y.y, z.y)),
                      dot(vec3(x.z, y.z, z.z), vec3(x.z, y.z, z.z)));
    vec3 n = normal.xyz / max(sizes, 1e-12);
    facing = normalize(vec3(dot(x.xyz, n), dot(y.xyz, n), dot(z.xyz, n)));
#ifdef UNLIT
    tone = color * tint;
#else
    tone = vec4(pow(color.rgb, vec3(2.2)), color.a) * tint;
#endif
    shine = glow;
#ifdef TEXTURED
    point = textureSteps * stepSize.y * texturePlace.zw + texturePlace.xy;
#endif
#ifdef LAMPS
    lamps = extras.x;
#endif
#ifdef FADING
    fadesWithin = shape.x;
#endif
#endif
}
)";

inline constexpr const char* surfaceFragment = R"(
#ifdef SHAPED
in vec3 inMesh;
flat in vec2 cut;

float Hash(vec3 p) {
    p = fract(p * 0.1031);
    p += dot(p, p.zyx + 31.32);
    return fract((p.x + p.y) * p.z);
}

// Smooth noise over the surface, 0 to 1.
float Grains(vec3 p) {
    vec3 cell = floor(p), f = fract(p);
    f = f * f * (3.0 - 2.0 * f);
    vec4 low = vec4(Hash(cell), Hash(cell + vec3(1, 0, 0)), Hash(cell + vec3(0, 1, 0)), Hash(cell + vec3(1, 1, 0)));
    cell.z += 1.0;
    vec4 high = vec4(Hash(cell), Hash(cell + vec3(1, 0, 0)), Hash(cell + vec3(0, 1, 0)), Hash(cell + vec3(1, 1, 0)));
    vec4 layer = mix(low, high, f.z);
    vec2 row = mix(layer.xz, layer.yw, f.x);
    return mix(row.x, row.y, f.y);
}

// How far the surface is from being eaten away here; gone below 0.
float Left() {
    if (inMesh.y > cut.y) return -1.0;
    float grains = Grains(inMesh * 7.0) * 0.7 + Grains(inMesh * 19.0) * 0.3;
    return cut.x <= 0.0 ? 1.0 : grains * 0.98 + 0.01 - cut.x;
}
#endif

#ifdef SHADOW
void main() {
#ifdef SHAPED
    if (Left() < 0.0) discard;
#endif
}
#else
in vec3 place;
in vec3 facing;
in vec4 tone;
flat in vec4 shine;
out vec4 result;

#ifdef TEXTURED
in vec2 point;
uniform sampler2D mainTexture;
#endif

#ifdef SHADOWED
uniform sampler2DShadow shadowMap;

// The share of the sun that arrives: 25 texels, weighted towards the middle, in 9 blended reads. Most places lie
// wholly in the light or in the shade, which the first five tell.
float Sunlight(vec3 normal, float metres) {
    float far = step(towardsSun.w, metres);
    // A point a little off the surface is compared, so that the surface does not shade itself.
    float texel = mix(shadowTexel.z, shadowTexel.w, far);
    vec4 from = vec4(place + normal * texel * 1.8, 1.0);
    vec3 p = (far > 0.5 ? worldToShadow[1] * from : worldToShadow[0] * from).xyz * 0.5 + 0.5;
    p.x = (p.x + far) * 0.5;
    vec2 at = p.xy / shadowTexel.xy + 0.5;
    vec2 base = floor(at), f = at - base;
    base = (base - 0.5) * shadowTexel.xy;
    vec2 w0 = 4.0 - 3.0 * f, w2 = 1.0 + 3.0 * f;  // the weights of the outer rows; the middle has 7
    vec2 low = base + ((3.0 - 2.0 * f) / w0 - 2.0) * shadowTexel.xy;
    vec2 middle = base + ((3.0 + f) / 7.0) * shadowTexel.xy;
    vec2 high = base + (f / w2 + 2.0) * shadowTexel.xy;
#define READ(x, y) textureLod(shadowMap, vec3(x, y, p.z), 0.0)
    float center = READ(middle.x, middle.y), sum = center * 49.0;
    vec4 x = vec4(low.x, high.x, low.x, high.x), y = vec4(low.y, low.y, high.y, high.y);
    vec4 weights = vec4(w0.x * w0.y, w2.x * w0.y, w0.x * w2.y, w2.x * w2.y);
    for (int turn = 0; turn < int(lampCount.y); ++turn) {
        vec4 light = vec4(READ(x.x, y.x), READ(x.y, y.y), READ(x.z, y.z), READ(x.w, y.w));
        sum += dot(light, weights);
        float all = dot(light, vec4(1.0)) + center;
        if (turn == 0 && (all == 0.0 || all == 5.0)) {
            sum = center * 144.0;
            break;
        }
        x = vec4(middle.x, low.x, high.x, middle.x);
        y = vec4(low.y, middle.y, middle.y, high.y);
        weights = vec4(w0.y, w0.x, w2.x, w2.y) * 7.0;
    }
    return mix(sum / 144.0, 1.0, smoothstep(0.85, 1.0, metres / sunColor.w));
}
#endif

#ifdef LAMPS
flat in uint lamps;

vec3 Lamplight(vec3 normal) {
    vec3 sum = vec3(0.0);
    for (int i = 0; i < int(lampCount.x); ++i) {
        if ((lamps >> uint(i) & 1u) == 0u) continue;
        vec3 way = lampPlace[i].xyz - place;
        float metres = length(way);
        way /= metres;
        float share = metres * metres * lampPlace[i].w * lampPlace[i].w, reach = clamp(1.0 - share, 0.0, 1.0);
        float cone = clamp(dot(lampDirection[i].xyz, way) * lampDirection[i].w + lampColor[i].w, 0.0, 1.0);
        sum += lampColor[i].rgb * (reach * reach / (1.0 + 5.0 * share) * cone * cone * smoothstep(-0.2, 1.0, dot(normal, way)));
    }
    return sum;
}
#endif

#ifdef FADING
flat in float fadesWithin;  // metres
uniform sampler2D depth;

// From 0, where the surface behind is reached, to 1. The shortest way there counts: over the ground it is the height.
float Apart() {
    float near = viewRight.w, far = viewUp.w, shown = texelFetch(depth, ivec2(gl_FragCoord.xy), 0).r * 2.0 - 1.0;
    float behind = 2.0 * near * far / (far + near - shown * (far - near));
    vec3 sight = place - viewer.xyz, way = sight * (behind / dot(sight, viewForward.xyz) - 1.0);
    vec3 normal = cross(dFdx(place + way), dFdy(place + way));
    // Not less than a part of the way, or the outlines of far things would show in the smoke.
    float steep = abs(dot(normal, normalize(sight))) / max(length(normal), 1e-9);
    return clamp(length(way) * max(steep, 0.08) / fadesWithin, 0.0, 1.0);
}
#endif

void main() {
    vec4 surface = tone;
    vec3 light = shine.rgb;
#ifdef SHAPED
    float left = Left();
    if (left < 0.0) discard;
    // The edge that is being eaten away glows.
    if (cut.x > 0.0) light += vec3(2.0, 0.7, 0.1) * smoothstep(0.06, 0.0, left);
#endif
#ifdef TEXTURED
    vec4 texel = texture(mainTexture, point);
#ifndef UNLIT
    texel.rgb = pow(texel.rgb, vec3(2.2));
#endif
    surface *= texel;
    light *= texel.rgb;
#endif
    vec3 sight = place - viewer.xyz;
    float metres = length(sight);
    sight /= metres;
    float hidden = FogAt(metres);
#ifdef UNLIT
    surface.rgb += light;
#ifdef ADDITIVE  // glowing things fade in the fog instead of taking the fog's colour
    surface.rgb *= 1.0 - hidden;
#else
    surface.rgb = mix(surface.rgb, Tone(Sky(sight) * fogColor.rgb), hidden);
#endif
#else
    vec3 normal = normalize(facing);
    if (!gl_FrontFacing) normal = -normal;
    float sun = smoothstep(0.0, 1.0, dot(normal, towardsSun.xyz));
#ifdef SHADOWED
    sun *= Sunlight(normal, metres);
#endif
    vec3 ambient = mix(ambientEquator.rgb, normal.y > 0.0 ? ambientSky.rgb : ambientGround.rgb, abs(normal.y));
    float edge = 1.0 + dot(normal, sight);
    float glint = max(dot(normal, normalize(towardsSun.xyz - sight)), 0.0);
    glint *= glint;
    glint *= glint;
    glint *= glint;
    glint *= glint;
    light += surface.rgb * (sunColor.rgb * sun + ambient);
#ifdef LAMPS
    light += surface.rgb * Lamplight(normal);
#endif
    light += ambientSky.rgb * (edge * edge * edge * 0.22) + sunColor.rgb * (glint * sun * 0.05);
    surface.rgb = Tone(mix(light, Sky(sight) * fogColor.rgb, hidden)) + Grain();
#endif
#ifdef FADING
    surface.a *= Apart();
#endif
    result = vec4(surface.rgb, shine.a < 0.0 ? surface.a : shine.a);
}
#endif
)";

// Draws one triangle that covers the whole picture.
inline constexpr const char* wholeVertex = R"(
out vec2 point;  // 0 to 1
void main() {
    point = vec2(gl_VertexID == 1 ? 2.0 : 0.0, gl_VertexID == 2 ? 2.0 : 0.0);
    gl_Position = vec4(point * 2.0 - 1.0, 1.0, 1.0);
}
)";

inline constexpr const char* skyFragment = R"(
in vec2 point;
out vec4 result;
uniform sampler2D clouds;

#ifdef STARS
float Star(vec3 direction) {
    vec3 cell = floor(direction * 90.0), to = fract(direction * 90.0) - 0.5;
    vec3 seed = fract(cell * vec3(0.1031, 0.1030, 0.0973));
    seed += dot(seed, seed.yzx + 33.33);
    vec3 random = fract((seed.xxy + seed.yzz) * seed.zyx);
    float bright = 4.0 * smoothstep(0.9, 1.0, random.x);
    return bright * smoothstep(0.2, 0.05, length(to + (random - 0.5) * 0.6));
}
#endif

void main() {
    vec3 direction =
        normalize(viewForward.xyz + viewRight.xyz * (point.x * 2.0 - 1.0) + viewUp.xyz * (point.y * 2.0 - 1.0));
    vec3 light = Sky(direction);
    float sun = max(dot(direction, towardsSun.xyz), 0.0);
#ifdef STARS
    light += vec3(0.9, 0.95, 1.0) * (Star(direction) * skyHorizon.w * smoothstep(0.0, 0.3, max(direction.y, -lampCount.z)));
#endif
#ifdef STARS  // a wide shine would grey the dark
    float shine = 0.012 * pow(sun, 24.0) + 0.35 * pow(sun, 600.0);
#else
    float shine = 0.12 * pow(sun, 24.0);
#endif
    light += sunColor.rgb * (shine + 6.0 * smoothstep(0.9993, 0.9996, sun));
#ifdef CLOUDS
    vec2 at = vec2(atan(direction.x, direction.z) / 6.2831853 + viewer.w, direction.y * 1.45 - 0.04);
    vec4 cloud = textureLod(clouds, at, 0.0);
    float cover = cloud.g * smoothstep(cloud.b, cloud.b + 0.1, skyTop.w * 1.1) * 0.95;
    vec3 white = sunColor.rgb * 0.75 + skyHorizon.rgb * 0.5;
    light = mix(light, mix(skyHorizon.rgb * 0.75, white, cloud.r), cover * smoothstep(-0.02, 0.12, direction.y));
#endif
#ifdef COVERS
    result = vec4(Tone(light) + Grain(), 1.0);
#else
    result = vec4(Tone(light) + Grain(), 0.0);
#endif
}
)";

// Computes how much light from the sky reaches a place: less where other surfaces stand close in front of it. Red is
// the light, green the distance, which occlusionBlurFragment needs.
inline constexpr const char* occlusionFragment = R"(
in vec2 point;
out vec4 result;
uniform sampler2D depth;
uniform vec4 part;   // of the whole picture: corner and size
uniform vec2 range;  // near and far distance

vec3 Place(vec2 at) {
    // The middle of the pixel that was read. The points of this smaller picture lie between pixels, where rounding would
    // go now one way and now the other, and draw stripes on slanted walls.
    vec2 size = vec2(textureSize(depth, 0));
    vec2 pixel = clamp(floor((part.xy + at * part.zw) * size + 0.25), vec2(0.0), size - 1.0);
    at = ((pixel + 0.5) / size - part.xy) / part.zw;
    float shown = texelFetch(depth, ivec2(pixel), 0).r * 2.0 - 1.0;
    float metres = 2.0 * range.x * range.y / (range.y + range.x - shown * (range.y - range.x));
    vec2 reach = vec2(length(viewRight.xyz), length(viewUp.xyz));
    return vec3((at * 2.0 - 1.0) * reach, 1.0) * metres;
}

void main() {
    vec3 here = Place(point);
    // At an outline only one side belongs to the same surface: the one that differs less.
    vec2 pixel = 2.0 / (vec2(textureSize(depth, 0)) * part.zw);
    vec3 right = Place(point + vec2(pixel.x, 0.0)) - here, left = here - Place(point - vec2(pixel.x, 0.0));
    vec3 above = Place(point + vec2(0.0, pixel.y)) - here, below = here - Place(point - vec2(0.0, pixel.y));
    vec3 normal = normalize(cross(abs(above.z) < abs(below.z) ? above : below, abs(right.z) < abs(left.z) ? right : left));
    // Sixteen neighbours look in different directions, and are blended afterwards.
    ivec2 cell = ivec2(gl_FragCoord.xy) & 3;
    float turn = float((cell.x * 4 + cell.y * 7 + (cell.x & cell.y) * 2) & 15) * 0.3926991;
    const float radius = 0.4;
    vec2 spread = radius / (2.0 * here.z * vec2(length(viewRight.xyz), length(viewUp.xyz)));
    spread *= min(1.0, 0.15 / spread.y);
    float sum = 0.0;
    for (int i = 0; i < 6; ++i) {
        float angle = turn + float(i) * 2.3999632;
        vec3 way = Place(point + vec2(cos(angle), sin(angle)) * spread * sqrt((float(i) + 0.6) / 6.0)) - here;
        float distance2 = dot(way, way) + 0.0001;
        sum += max(dot(way, normal) * inversesqrt(distance2) - 0.12, 0.0) *
               pow(clamp(1.0 - distance2 / (radius * radius), 0.0, 1.0), 2.0);
    }
    float open = mix(0.42, 1.0, exp(-sum * 0.7));
    result = vec4(mix(open, 1.0, FogAt(here.z)), log2(1.0 + here.z) * 0.1, 0.0, 1.0);
}
)";

// Blends the sixteen neighbours that belong to the same surface.
inline constexpr const char* occlusionBlurFragment = R"(
in vec2 point;
out vec4 result;
uniform sampler2D mainTexture;
void main() {
    ivec2 at = ivec2(gl_FragCoord.xy), last = textureSize(mainTexture, 0) - 1;
    float distance = texelFetch(mainTexture, at, 0).g;
    vec2 sum = vec2(0.0001);
    for (int y = -2; y < 2; ++y) {
        for (int x = -2; x < 2; ++x) {
            vec2 other = texelFetch(mainTexture, clamp(at + ivec2(x, y), ivec2(0), last), 0).rg;
            sum += vec2(other.r, 1.0) * max(0.0, 1.0 - abs(other.g - distance) * 70.0);
        }
    }
    result = vec4(vec3(sum.x / sum.y), 1.0);
}
)";

inline constexpr const char* copyFragment = R"(
in vec2 point;
out vec4 result;
uniform sampler2D mainTexture;
void main() { result = textureLod(mainTexture, point, 0.0); }
)";

// Makes the finished picture from what the cameras drew.
inline constexpr const char* finishFragment = R"(
in vec2 point;
out vec4 result;
uniform sampler2D mainTexture;
uniform sampler2D halo;
uniform mat3 before;

float Luma(vec4 color) { return dot(color.rgb, vec3(0.299, 0.587, 0.114)); }

void main() {
    vec2 pixel = 1.0 / vec2(textureSize(mainTexture, 0));
    result = texture(mainTexture, point);
#ifdef SMOOTH
    // Where the brightness changes, blends along the edge. The first turn looks at the neighbours, the second blends.
    float middle = Luma(result), low = middle, high = middle;
    vec4 x = vec4(-1.0, 1.0, -1.0, 1.0) * pixel.x, y = vec4(-1.0, -1.0, 1.0, 1.0) * pixel.y;
    for (int turn = 0; turn < textureSize(mainTexture, 0).x; ++turn) {
        vec4 a = textureLod(mainTexture, point + vec2(x.x, y.x), 0.0);
        vec4 b = textureLod(mainTexture, point + vec2(x.y, y.y), 0.0);
        vec4 c = textureLod(mainTexture, point + vec2(x.z, y.z), 0.0);
        vec4 d = textureLod(mainTexture, point + vec2(x.w, y.w), 0.0);
        if (turn == 1) {
            vec4 near = (b + c) * 0.5, wide = (a + b + c + d) * 0.25;
            float luma = Luma(wide);
            result = luma < low || luma > high ? near : wide;
            break;
        }
        vec4 lumas = vec4(Luma(a), Luma(b), Luma(c), Luma(d));
        low = min(middle, min(min(lumas.x, lumas.y), min(lumas.z, lumas.w)));
        high = max(middle, max(max(lumas.x, lumas.y), max(lumas.z, lumas.w)));
        if (high - low < max(0.03, high * 0.08)) break;
        vec2 along = vec2(lumas.z + lumas.w - lumas.x - lumas.y, lumas.x + lumas.z - lumas.y - lumas.w);
        float least = max(dot(lumas, vec4(0.03)), 0.008);
        along = clamp(along / (min(abs(along.x), abs(along.y)) + least), -8.0, 8.0) * pixel;
        vec4 steps = vec4(-0.5, -1.0 / 6.0, 1.0 / 6.0, 0.5);
        x = along.x * steps;
        y = along.y * steps;
    }
#endif
#ifdef MOTION
    vec3 last = before * vec3(point * 2.0 - 1.0, 1.0);
    vec2 way = clamp((last.xy / last.z * 0.5 + 0.5 - point) * 0.5, -0.03, 0.03);
    for (int i = 1; i < 7; ++i) result += texture(mainTexture, point + way * (float(i) / 6.0));
    result /= 7.0;
#endif
#ifdef ABERRATION
    vec2 out_ = (point - 0.5) * dot(point - 0.5, point - 0.5) * 0.012;
    result.r = texture(mainTexture, point - out_).r;
    result.b = texture(mainTexture, point + out_).b;
#endif
#ifdef BLOOM
    vec3 light = texture(halo, point).rgb;
    result.rgb += light * (1.0 - result.rgb * 0.6);
#endif
#ifdef UNMULTIPLY
    result.rgb /= max(result.a, 0.004);
#endif
}
)";

// Makes the light around glowing things: first gathers it from the large picture, then spreads it in two directions.
inline constexpr const char* haloFragment = R"(
in vec2 point;
out vec4 result;
uniform sampler2D mainTexture;
uniform vec2 direction;
void main() {
    vec2 pixel = 1.0 / vec2(textureSize(mainTexture, 0));
#ifdef GATHER
    vec3 sum = vec3(0.0);
    for (int i = 0; i < 4; ++i) {
        vec4 part = texture(mainTexture, point + pixel * (vec2(i & 1, i >> 1) * 2.0 - 1.0));
        sum += part.rgb * part.a;
    }
    result = vec4(sum * 0.25, 1.0);
#else
    result = texture(mainTexture, point) * 0.227;
    vec2 near = direction * pixel * 1.385, far = direction * pixel * 3.231;
    result += (texture(mainTexture, point + near) + texture(mainTexture, point - near)) * 0.316;
    result += (texture(mainTexture, point + far) + texture(mainTexture, point - far)) * 0.0703;
#endif
}
)";

// Draws flat triangles over the picture, with colours as written.
inline constexpr const char* paintVertex = R"(
layout(location = 0) in vec2 position;
layout(location = 1) in vec2 texturePoint;
layout(location = 2) in vec4 color;
uniform vec2 pictureSize;
out vec2 point;
out vec4 tone;
void main() {
    point = texturePoint;
    tone = color;
    gl_Position = vec4(position / pictureSize * 2.0 - 1.0, 0.0, 1.0);
}
)";

inline constexpr const char* paintFragment = R"(
in vec2 point;
in vec4 tone;
out vec4 result;
uniform sampler2D mainTexture;
void main() { result = tone * texture(mainTexture, point); }
)";

}  // namespace engine::shaders
