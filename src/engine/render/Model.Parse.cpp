/*
 * Turns the JSON text of a model into parts and solids. The first part holds what stands still;
 * later ones are moving parts that name their parent by index. Reader goes down the rows: each is
 * first read as a small model of its own, then placed, repeated, mirrored and put into the model
 * round it. Groups do the same with their own rows, and a row can also bring in another model by
 * name. Colour and pattern pass down by value. Errors travel as exceptions up to the nearest row,
 * which is left out and reported while its neighbours are still read.
 */
#include <algorithm>
#include <functional>

#include "engine/render/Model.h"
#include "engine/render/ModelRows.h"
#include "engine/render/Palette.h"
#include "engine/render/PicturePatterns.h"

namespace engine {

namespace {

using namespace Rows;
using Shape = Model::Shape;
using ColliderKind = Model::ColliderKind;

// Limits the solids in the first part of a model or group, and the copies that one row may make of
// its own.
constexpr int mostSolids = 5000;

const std::pair<std::string_view, Shape> shapes[] = {
    {"box", Shape::Box},           {"wedge", Shape::Wedge}, {"ball", Shape::Ball},
    {"cylinder", Shape::Cylinder}, {"cone", Shape::Cone},   {"capsule", Shape::Capsule},
    {"torus", Shape::Torus},       {"lathe", Shape::Lathe}, {"tube", Shape::Tube},
};
const std::pair<std::string_view, ColliderKind> colliderKinds[] = {
    {"none", ColliderKind::None},       {"box", ColliderKind::Box},   {"ball", ColliderKind::Ball},
    {"capsule", ColliderKind::Capsule}, {"hull", ColliderKind::Hull}, {"mesh", ColliderKind::Mesh},
};

// Reads width, height and depth. One number stands for all three, two are the width and the height of something round.
Vector3 Size(const Json& value) {
    const auto n = Numbers(value);
    // [0.4, 1.8] becomes (0.4, 1.8, 0.4). A side of 0 or less is refused.
    const Vector3 size = n.size() == 1   ? Vector3(n[0], n[0], n[0])
                         : n.size() == 2 ? Vector3(n[0], n[1], n[0])
                                         : Vector3(n[0], n[1], n[2]);
    if (n.size() > 3 || std::min({size.x, size.y, size.z}) <= 0) throw BadRow("a size is wrong: " + value.dump());
    return size;
}

// The inner pose is applied first, the outer one after it, so the order of the two matters.
Pose operator*(const Pose& outer, const Pose& inner) {
    return {outer.position + outer.rotation * inner.position, outer.rotation * inner.rotation};
}

// Returns the turn as seen in a mirror across x or z.
Quaternion Mirrored(Quaternion q, char axis) {
    // A mirror keeps turns about its own axis and reverses those about the other two: across x, 30
    // degrees about y become -30.
    return axis == 'x' ? Quaternion(q.x, -q.y, -q.z, q.w) : Quaternion(-q.x, -q.y, q.z, q.w);
}
Vector3 Mirrored(Vector3 v, char axis) { return axis == 'x' ? Vector3(-v.x, v.y, v.z) : Vector3(v.x, v.y, -v.z); }

// Swaps the first word that it finds and stops, so that the second pair doesn't undo the first.
// "FrontLeft" becomes "FrontRight" across x and "BackLeft" across z; a name with none of the words
// stays as it is.
std::string MirroredName(std::string name, char axis) {
    const std::string_view words[2][2] = {{"Left", "Right"}, {"Front", "Back"}};
    const auto [one, other] = words[axis == 'z'];
    for (auto [from, to] : {std::pair(one, other), {other, one}})
        if (const size_t at = name.find(from); at != name.npos) return name.replace(at, from.size(), to);
    return name;
}

Model Mirrored(Model model, char axis) {
    for (size_t i = 0; i < model.parts.size(); ++i) {
        Model::Part& part = model.parts[i];
        part.name = MirroredName(part.name, axis);
        part.place = {Mirrored(part.place.position, axis), Mirrored(part.place.rotation, axis)};
        for (Model::Solid& solid : part.solids) {
            solid.place.position = Mirrored(solid.place.position, axis);
            // Across x, every solid except for its openings and its path is its own mirror image. Across z it is so
            // after half a turn.
            for (Rect& opening : solid.openings) opening.x = -opening.x - opening.width;
            // The flips along x serve both axes, because a mirror across z equals one across x
            // followed by half a turn about y: (x, y, z) goes to (-x, y, z) and then to (x, y,
            // -z). An opening from 0.2 to 0.7 comes to lie from -0.7 to -0.2.
            for (Vector3& point : solid.path) point.x = -point.x;
            solid.place.rotation = Mirrored(solid.place.rotation, axis);
            if (axis == 'z') solid.place.rotation = solid.place.rotation * Quaternion::Euler(0, 180, 0);
        }
    }
    return model;
}

// Puts a model into another one: its solids into the first part, its moving parts below the first part.
void Put(const Model& from, const Pose& place, Model& into) {
    // Part i of `from` lands at index i + offset, since its first part isn't added as one. With
    // three parts already in `into` the offset is 2: part 1 becomes part 3, and a child that named
    // parent 1 now names 3.
    const int offset = int(into.parts.size()) - 1;
    for (Model::Solid solid : from.parts[0].solids) {
        solid.place = place * solid.place;
        into.parts[0].solids.push_back(std::move(solid));
    }
    for (size_t i = 1; i < from.parts.size(); ++i) {
        Model::Part part = from.parts[i];
        // Only parts directly below the first one have to be moved; deeper ones are relative to a
        // parent that moves already. Anything else that the first part of `from` holds, such as
        // its collider, is not taken over.
        if (part.parent == 0)
            part.place = place * part.place;
        else
            part.parent += offset;
        into.parts.push_back(std::move(part));
    }
}

void Scale(Model& model, float scale) {
    for (Model::Part& part : model.parts) {
        part.place.position *= scale;
        for (Model::Solid& solid : part.solids) {
            solid.place.position *= scale;
            solid.size *= scale;
            // A value below 0 is left as it is; ReadSolids never writes one.
            if (solid.edge > 0) solid.edge *= scale;
            for (Vector2& point : solid.profile) point *= scale;
            for (Vector3& point : solid.path) point *= scale;
            for (float& thick : solid.thickness) thick *= scale;
            for (Rect& opening : solid.openings)
                opening = {opening.x * scale, opening.y * scale, opening.width * scale, opening.height * scale};
        }
    }
}

Model::Solid MakeSolid(Shape shape, Vector3 size, std::string color, Vector3 at = {}, Vector3 turn = {}) {
    Model::Solid solid;
    solid.shape = shape;
    solid.size = size;
    solid.color = std::move(color);
    solid.place = {at, Quaternion::Euler(turn)};
    return solid;
}

// Ready-made things that many models have, each of several solids whose sizes depend on each other.

// A wheel that rolls along z, with its outer side to the right.
std::vector<Model::Solid> Wheel(Vector3 size, const std::string& color) {
    // Of the size only the diameter and the thickness count. The rim is a little thicker than the
    // tyre, so that their flat sides don't coincide: with a thickness of 0.2 the tyre ends at 0.1,
    // the rim at 0.106, and the cap has its middle at 0.108.
    const float width = size.x, thick = size.y;
    const Vector3 lying{0, 0, -90};
    auto tyre = MakeSolid(Shape::Cylinder, {width, thick, width}, "dark", {}, lying);
    tyre.edge = std::min(width * 0.1f, thick * 0.35f);
    auto cap =
        MakeSolid(Shape::Ball, {width * 0.22f, thick * 0.3f, width * 0.22f}, color + "-", {thick * 0.54f, 0, 0}, lying);
    return {tyre, MakeSolid(Shape::Cylinder, {width * 0.62f, thick * 1.06f, width * 0.62f}, color, {}, lying), cap};
}

// An eye that looks along z.
std::vector<Model::Solid> Eye(Vector3 size, const std::string& color) {
    // Each ball reaches a little further forward than the one before, or it would be hidden: for a
    // width of 1 their fronts lie at 0.25, 0.3 and 0.325.
    return {MakeSolid(Shape::Ball, {size.x, size.y, size.x * 0.5f}, color),
            MakeSolid(Shape::Ball, {size.x * 0.5f, size.y * 0.55f, size.x * 0.24f}, "dark",
                      {0, -size.y * 0.04f, size.x * 0.18f}),
            MakeSolid(Shape::Ball, {size.x * 0.16f, size.x * 0.16f, size.x * 0.08f}, "white",
                      {size.x * 0.08f, size.y * 0.12f, size.x * 0.285f})};
}

// An upright handle bar in front of the surface that it is screwed to.
std::vector<Model::Solid> Handle(Vector3 size, const std::string& color) {
    // The bar's middle stands `out` away from the surface. The two posts are turned to lie along z
    // and reach from the surface to that middle.
    const float thick = size.x, out = thick * 1.6f;
    std::vector<Model::Solid> solids{MakeSolid(Shape::Capsule, {thick, size.y, thick}, color, {0, 0, out})};
    for (float side : {-0.36f, 0.36f})
        solids.push_back(MakeSolid(Shape::Cylinder, {thick * 0.8f, out, thick * 0.8f}, color,
                                   {0, size.y * side, out / 2}, {90, 0, 0}));
    return solids;
}

// A window: a frame with a pane and a cross, and a sill below. It faces along z; its middle lies in the surface of the
// wall.
std::vector<Model::Solid> Window(Vector3 size, const std::string& color) {
    // The bars are 0.09 thick, but at most 12 % of the shorter side: a window 0.5 wide gets 0.06.
    // The pane ends in the middle of the frame's bars, so no gap shows between them.
    const float w = size.x, h = size.y, bar = std::min(0.09f, 0.12f * std::min(w, h)), deep = bar * 1.3f;
    auto pane = MakeSolid(Shape::Box, {w - bar, h - bar, deep * 0.4f}, "glass");
    pane.edge = 0;
    std::vector<Model::Solid> solids{pane};
    for (float side : {-0.5f, 0.5f}) {
        solids.push_back(MakeSolid(Shape::Box, {bar, h, deep}, color, {side * (w - bar), 0, 0}));
        solids.push_back(MakeSolid(Shape::Box, {w, bar, deep}, color, {0, side * (h - bar), 0}));
    }
    solids.push_back(MakeSolid(Shape::Box, {bar * 0.5f, h - bar, deep * 0.7f}, color));
    solids.push_back(MakeSolid(Shape::Box, {w - bar, bar * 0.5f, deep * 0.7f}, color));
    // The top of the sill meets the lower edge of the frame: its middle lies half a bar below -h /
    // 2.
    solids.push_back(MakeSolid(Shape::Box, {w + bar * 2, bar, deep * 2}, color, {0, -(h + bar) / 2, deep * 0.4f}));
    return solids;
}

// Reads "openings", which are places and sizes, and "grid", which is a number of columns and rows with bars between
// them.
std::vector<Rect> Openings(const Json& row, Vector3 size) {
    std::vector<Rect> openings;
    if (const Json* list = Find(row, "openings"))
        for (auto& one : *list) {
            const auto n = Numbers(one);
            if (n.size() != 4 || n[2] <= 0 || n[3] <= 0) throw BadRow("an opening is [x, y, width, height]");
            // The row gives the middle of an opening, a Rect starts at its lowest corner: [0.5, 0,
            // 1, 2] starts at (0, -1).
            openings.push_back({n[0] - n[2] / 2, n[1] - n[3] / 2, n[2], n[3]});
        }
    if (const Json* grid = Find(row, "grid")) {
        const auto n = Numbers(*grid);
        if (n.size() != 3 || n[0] < 1 || n[1] < 1 || n[0] * n[1] > 400) throw BadRow("a grid is [columns, rows, bar]");
        // There is one bar more than there are columns, as both borders have one. In a box 2 wide,
        // three columns with bars of 0.05 are 0.6 wide each: 3 * 0.6 + 4 * 0.05 = 2.
        const float bar = n[2], width = (size.x - bar) / n[0] - bar, height = (size.y - bar) / n[1] - bar;
        if (bar <= 0 || width <= 0 || height <= 0) throw BadRow("the bars of a grid are too thick");
        for (int x = 0; x < int(n[0]); ++x)
            for (int y = 0; y < int(n[1]); ++y)
                openings.push_back(
                    {-size.x / 2 + bar + x * (width + bar), -size.y / 2 + bar + y * (height + bar), width, height});
    }
    return openings;
}

struct Block {
    std::vector<Model::Solid> (*make)(Vector3 size, const std::string& color);
    std::string_view color;  // used when the row has none of its own
};
// ReadSolids looks here before it looks at the plain shapes. A new name in either table also
// belongs in the list of allowed keys in ReadContent.
const std::pair<std::string_view, Block> blocks[] = {
    {"wheel", {Wheel, "grey"}},
    {"eye", {Eye, "white"}},
    {"handle", {Handle, "white"}},
    {"window", {Window, "white"}},
};

// Fills `model` as it goes and adds to `problems`; both belong to the caller and must outlive the
// reader.
class Reader {
public:
    Reader(Model& model, std::vector<std::string>& problems) : model(model), problems(problems) {}

    void Read(const Json& file) {
        CheckKeys(file, {"colors", "color", "collider", "solids"});
        // Colours come before the rows, because CheckedColor looks them up in the model. A colour
        // can only refer to the palette or to one entered before it, so no circle can arise; the
        // recursion in ReadModel depends on that.
        if (const Json* colors = Find(file, "colors"))
            for (auto& [name, value] : colors->items()) {
                if (PaletteColor(name)) throw BadRow("\"" + name + "\" is a colour of the palette");
                model.colors[name] = CheckedColor(Text(value));
            }
        Context context{model.colors.contains("main") ? "main" : "white", ""};
        if (const Json* color = Find(file, "color")) context.color = CheckedColor(Text(*color));
        ReadRows(file, context, model);
        if (const Json* collider = Find(file, "collider"))
            model.parts[0].collider = Named(colliderKinds, Text(*collider));
    }

private:
    // Values that the rows of a group inherit from it.
    struct Context {
        std::string color;
        PatternName pattern;
    };

    std::string CheckedColor(std::string color) const {
        // Signs at the end only shade a colour: for "red--" the name "red" is checked, but the
        // whole text is returned.
        const std::string base = color.substr(0, color.find_last_not_of("+-") + 1);
        if (!model.colors.contains(base) && !PaletteColor(base)) throw BadRow("there is no colour \"" + color + "\"");
        return color;
    }

    void ReadRows(const Json& group, const Context& context, Model& into) {
        const Json* rows = Find(group, "solids");
        if (!rows || !rows->is_array()) throw BadRow("\"solids\" is missing");
        for (auto& row : *rows) {
            // A row that fails leaves nothing behind in `into`, as ReadRow adds its result in its
            // very last step.
            try {
                ReadRow(row, context, into);
            } catch (const std::exception& problem) {
                problems.push_back(model.name + ": " + problem.what() + " in " + row.dump().substr(0, 120));
            }
        }
    }

    // Takes the context by value, since ReadContent writes the row's own colour and pattern into
    // it; the next row must not see them.
    void ReadRow(const Json& row, Context context, Model& into) {
        Model made = ReadContent(row, context);
        const Pose place{Vector(row, "at"), Quaternion::Euler(Vector(row, "turn"))};
        const Json* name = Find(row, "part");
        const Json* repeat = Find(row, "repeat");
        const Json* ring = Find(row, "ring");
        const int copies = repeat ? int(Number(*repeat)) : ring ? int(Number(*ring)) : 1;
        // Checked before any copy is made, so that a huge number costs no time or memory.
        if (copies < 1 || copies * made.parts[0].solids.size() > size_t(mostSolids)) throw BadRow("a strange number");
        const Vector3 step = Vector(row, "step");
        if (repeat && step == Vector3::Zero) throw BadRow("\"repeat\" needs a \"step\"");

        Model all;
        for (int i = 0; i < copies; ++i) {
            Pose there = place;
            if (repeat) there.position += step * float(i);
            // The turn goes outside the row's place, so "at" sets the radius: four copies at (1,
            // 0, 0) stand round the origin at 0, 90, 180 and 270 degrees, each turned along with
            // its place.
            if (ring) there = Pose{{}, Quaternion::Euler(0, 360.0f * i / copies, 0)} * there;
            // With a name, the solids move from the first part into a new part 1, and the row's
            // own moving parts hang below it. All of those shift by one place, so their parents do
            // too: part 1 with parent 0 becomes part 2 with parent 1.
            if (name) {
                Model part;
                part.parts.push_back(made.parts[0]);
                // Copies are numbered from 1: "Leg" repeated twice gives "Leg1" and "Leg2".
                part.parts[1].name = Text(*name) + (copies > 1 ? std::to_string(i + 1) : "");
                part.parts[1].parent = 0;
                for (size_t k = 1; k < made.parts.size(); ++k) {
                    part.parts.push_back(made.parts[k]);
                    ++part.parts.back().parent;
                }
                Put(part, there, all);
            } else {
                Put(made, there, all);
            }
        }
        if (const Json* mirror = Find(row, "mirror")) {
            const std::string axes = Text(*mirror);
            if (axes != "x" && axes != "z" && axes != "xz") throw BadRow("\"mirror\" is \"x\", \"z\" or \"xz\"");
            // With "xz" the second pass also mirrors what the first one added, so one leg becomes
            // four. Mirrored returns a finished copy, which is why `all` can be source and target
            // at once.
            for (char axis : axes) Put(Mirrored(all, axis), {}, all);
        }
        if (into.parts[0].solids.size() + all.parts[0].solids.size() > size_t(mostSolids))
            throw BadRow("too many solids");
        Put(all, {}, into);
    }

    // Returns what a row describes, as a model whose origin is the row's place.
    Model ReadContent(const Json& row, Context& context) {
        if (!row.is_object()) throw BadRow("a row in {} was expected");
        Model made;
        const bool hasColor = Find(row, "color");
        if (hasColor) context.color = CheckedColor(Text(*Find(row, "color")));
        if (const Json* pattern = Find(row, "pattern")) {
            context.pattern = Text(*pattern);
            // An unknown pattern is only reported; the row is still read.
            if (!context.pattern.IsKnown())
                problems.push_back(model.name + ": there is no pattern \"" + context.pattern + "\"");
        }

        if (Find(row, "solids")) {
            CheckKeys(row, {"solids", "part", "at", "turn", "color", "pattern", "collider", "mirror", "repeat", "step",
                            "ring"});
            ReadRows(row, context, made);
            if (const Json* collider = Find(row, "collider")) {
                // Put takes over the solids of an unnamed group but not the collider of its first
                // part, which would be lost.
                if (!Find(row, "part")) throw BadRow("a \"collider\" round several solids needs a \"part\"");
                made.parts[0].collider = Named(colliderKinds, Text(*collider));
            }
            return made;
        }
        if (const Json* other = Find(row, "model")) {
            CheckKeys(row, {"model", "part", "at", "turn", "scale", "colors", "mirror", "repeat", "step", "ring"});
            // The context is not handed on: a model brought in by name doesn't take the colour or
            // pattern of the group round it.
            return ReadModel(Text(*other), row);
        }
        CheckKeys(row, {"box",   "wedge",   "ball",     "cylinder", "cone",     "capsule", "torus", "lathe",
                        "tube",  "thick",   "wheel",    "eye",      "handle",   "window",  "part",  "at",
                        "turn",  "color",   "edge",     "top",      "openings", "grid",    "ridge", "glow",
                        "glass", "pattern", "collider", "mirror",   "repeat",   "step",    "ring"});
        made.parts[0].solids = ReadSolids(row, context, hasColor);
        const Json* collider = Find(row, "collider");
        // A ready-made block consists of several solids, and these values go to every one of them.
        for (Model::Solid& solid : made.parts[0].solids) {
            solid.pattern = context.pattern;
            if (const Json* glow = Find(row, "glow")) solid.glow = Number(*glow);
            if (collider) solid.collider = Named(colliderKinds, Text(*collider));
        }
        return made;
    }

    std::vector<Model::Solid> ReadSolids(const Json& row, const Context& context, bool hasColor) {
        for (auto& [name, block] : blocks)
            if (const Json* size = Find(row, name))
                return block.make(Size(*size), hasColor ? context.color : std::string(block.color));
        for (auto& [name, shape] : shapes) {
            const Json* size = Find(row, name);
            if (!size) continue;
            Model::Solid solid;
            solid.shape = shape;
            solid.color = context.color;
            if (shape == Shape::Lathe) {
                for (auto& point : *size) {
                    const auto n = Numbers(point);
                    if (n.size() != 2 || n[0] < 0) throw BadRow("a \"lathe\" takes pairs of radius and height");
                    solid.profile.push_back({n[0], n[1]});
                }
                if (solid.profile.size() < 2) throw BadRow("a \"lathe\" takes two points or more");
            } else if (shape == Shape::Tube) {
                for (auto& point : *size) {
                    const auto n = Numbers(point);
                    if (n.size() != 3) throw BadRow("a \"tube\" goes through points of three numbers");
                    // Two equal points in a row would leave that piece of the tube without a
                    // direction.
                    if (!solid.path.empty() && Vector3(n[0], n[1], n[2]) == solid.path.back())
                        throw BadRow("a \"tube\" stands still");
                    solid.path.push_back({n[0], n[1], n[2]});
                }
                if (solid.path.size() < 2) throw BadRow("a \"tube\" takes two points or more");
                solid.thickness = Find(row, "thick") ? Numbers(*Find(row, "thick")) : std::vector<float>{0.1f};
                if (std::ranges::min(solid.thickness) < 0) throw BadRow("a \"thick\" is below 0");
            } else {
                solid.size = Size(*size);
            }
            if (shape == Shape::Box) solid.openings = Openings(row, solid.size);
            if (const Json* edge = Find(row, "edge")) solid.edge = std::max(0.0f, Number(*edge));
            if (const Json* top = Find(row, "top")) {
                const auto n = Numbers(*top);
                // A single number is both front and back of the list, so it narrows the top
                // equally in both directions.
                solid.top = {n.front(), n.back()};
            }
            if (const Json* ridge = Find(row, "ridge")) solid.ridge = Number(*ridge);
            if (const Json* glass = Find(row, "glass")) solid.glass = glass->is_boolean() && glass->get<bool>();
            return {solid};
        }
        throw BadRow("there is no solid");
    }

    Model ReadModel(const std::string& name, const Json& row) {
        if (name == model.name) throw BadRow("a model cannot be a part of itself");
        const auto other = Model::Load(name);
        Model copy;
        // The loaded model is shared, so its parts are copied before they are coloured and scaled.
        copy.parts = other->parts;
        // Translates the colours of the other model into names that this model knows.
        const Json* changed = Find(row, "colors");
        // Looks first in the row's "colors", then follows the other model's own definitions until
        // a name has none. Shades add up on the way: if "main" is "blue+" over there, "main-"
        // becomes "blue+-"; if the row sets "main" to "red", it becomes "red-".
        const std::function<std::string(const std::string&)> translate = [&](const std::string& color) {
            const size_t shades = color.find_last_not_of("+-") + 1;
            const std::string base = color.substr(0, shades), shade = color.substr(shades);
            if (const Json* here = changed ? Find(*changed, base) : nullptr) return CheckedColor(Text(*here)) + shade;
            const auto own = other->colors.find(base);
            return (own == other->colors.end() ? base : translate(own->second)) + shade;
        };
        for (Model::Part& part : copy.parts)
            for (Model::Solid& solid : part.solids) solid.color = translate(solid.color);
        if (const Json* scale = Find(row, "scale")) {
            if (Number(*scale) <= 0) throw BadRow("a \"scale\" is above 0");
            Scale(copy, Number(*scale));
        }
        return copy;
    }

    Model& model;
    std::vector<std::string>& problems;
};

}  // namespace

// Doesn't throw for bad text or rows: it returns what could be read, which after a syntax error is
// no more than the name. Callers learn of failures from `problems` only.
Model Model::Parse(std::string_view name, std::string_view json, std::vector<std::string>& problems) {
    Model model;
    model.name = name;
    try {
        Reader(model, problems).Read(Json::parse(json));
    } catch (const std::exception& problem) {
        problems.push_back(model.name + ": " + problem.what());
    }
    return model;
}

}  // namespace engine
