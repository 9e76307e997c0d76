// Templates of the things that the tool gun places: ropes, rods, rails and lava.
#include "content/SavedLines.h"
#include "engine/data/Resources.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Palette.h"
#include "engine/render/Solids.h"
#include "weapons/Rail.h"
#include "world/Lava.h"
#include "world/RopeLine.h"

namespace game {

namespace {

// The color name must be one that the palette knows, since the result of the lookup is
// dereferenced at once. Both ends get the same width and color, so the line looks even.
LineRenderer& AddLine(GameObject& object, float width, const char* color) {
    auto& line = object.AddComponent<LineRenderer>();
    line.startWidth = line.endWidth = width;
    line.startColor = line.endColor = *PaletteColor(color);
    line.materials = {std::make_shared<Material>("Line")};
    return line;
}

// Ropes and rods have the same components and differ in the isRod flag, the width and the color.
// MyRope and RopeLine must point to the one Rope that is added here, or the drawn line would not
// follow the rope that ties the things.
GameObject& MakeRope(const char* name, bool rod) {
    GameObject& object = GameObject::CreateTemplate(name);
    auto& tie = object.AddComponent<MyRope>();
    tie.isRod = rod;
    tie.rope = object.AddComponent<Rope>();
    auto& drawn = object.AddComponent<RopeLine>();
    drawn.rope = tie.rope;
    object.AddComponent<SaveRope>();
    drawn.line = rod ? AddLine(object, 0.08f, "grey") : AddLine(object, 0.06f, "wood+");
    return object;
}

GameObject* MakeRail() {
    GameObject& object = GameObject::CreateTemplate("Rail");
    auto& rail = object.AddComponent<Rail>();
    object.AddComponent<SaveRail>();
    GameObject& line = object.AddChild("Line");
    rail.line = AddLine(line, 0.12f, "orange");
    // The line is a child of its own, so it can stay hidden while the rail itself is active.
    line.SetActive(false);
    for (Ref<Transform>& point : rail.points) point = object.AddChild("Point").GetTransform();
    return &object;
}

// Makes a sheet of lava that is wider than any map. It begins just below the ground, so that the first rise fills the
// low places.
GameObject* MakeLava() {
    constexpr Vector3 size(1600, 12, 1600);
    GameObject& object = GameObject::CreateTemplate("Lava");
    auto& looks = object.AddComponent<MeshRenderer>();
    auto sheet = std::make_shared<Mesh>();
    sheet->Append(Solids::Box({size.x, 0.1f, size.z}, 0), {{0, -1.35f, 0}, {}});
    looks.mesh = sheet;
    auto glowing = std::make_shared<Material>("Molten", *PaletteColor("orange"));
    glowing->glow = Color(0.9f, 0.28f, 0.03f);
    looks.materials = {glowing};
    looks.castsShadows = false;
    auto& pool = object.AddComponent<BoxCollider>();
    pool.SetTrigger(true);
    pool.SetSize(size);
    // The center lies half the height below the surface: -1.3 - 12 / 2 = -7.3, so the trigger
    // reaches from -13.3 up to -1.3. If the height changes, the surface stays where it is and only
    // the bottom moves.
    pool.SetCenter({0, -1.3f - size.y / 2, 0});
    object.AddComponent<Lava>();
    return &object;
}

// These constants register the makers under their paths when the program starts. The lambdas
// choose rope or rod and turn the reference from MakeRope into the pointer that a maker returns.
const ResourceMaker<GameObject> lava("Prefabs/Tools/Lava", MakeLava);
const ResourceMaker<GameObject> rope("Prefabs/Tools/Rope", [] { return &MakeRope("Rope", false); });
const ResourceMaker<GameObject> rod("Prefabs/Tools/Rod", [] { return &MakeRope("Rod", true); });
const ResourceMaker<GameObject> rail("Prefabs/Tools/Rail", MakeRail);

}  // namespace

}  // namespace game
