// Draws weapons in the player's hands side by side into a picture. A plus adds an action, an @ the seconds after it:
//     show_weapons sheet.png Crowbar Handgun+fire AssaultRifle1+reload@0.8 AssaultRifle1+aim
// The player's own gun is made of parts, by kind of part and variant: CompositeWeapon/12:2,9:1+aim.
// Actions: fire, aim, reload, inspect, run, crouch, grenade, melee.
#include <algorithm>
#include <cstdio>
#include <cstring>
#include <iostream>

#include "SavePicture.h"
#include "actors/kinds/CompositeWeapon.h"
#include "engine/base/World.h"
#include "engine/data/Files.h"
#include "engine/data/Resources.h"
#include "engine/input/Input.h"
#include "engine/render/Graphics.h"
#include "engine/render/Window.h"
#include "engine/ui/Text.h"
#include "player/Character.h"
#include "weapons/InventoryBehaviour.h"
#include "weapons/Movement.h"
#include "weapons/WeaponBuilder.h"

namespace game {
namespace {

using namespace Ombrevo::Kestrune;

constexpr int width = 480, height = 270, columns = 4;

struct Shown {
    std::string text, type, action;
    double seconds = 0.05;
    SavedCharacter parts = {};
};

Shown Parse(std::string text) {
    Shown shown{.text = text, .type = text, .action = ""};
    if (const size_t at = text.find('@'); at != text.npos) {
        shown.seconds = std::stod(text.substr(at + 1));
        text.resize(at);
    }
    if (const size_t plus = text.find('+'); plus != text.npos) {
        shown.action = text.substr(plus + 1);
        text.resize(plus);
    }
    if (const size_t slash = text.find('/'); slash != text.npos) {
        for (const char* pair = &text[slash]; pair; pair = std::strchr(pair + 1, ',')) {
            auto& part = shown.parts.configurations.emplace_back();
            std::sscanf(pair + 1, "%d:%d", &part.categoryType, &part.selectedVariant);
        }
        text.resize(slash);
    }
    shown.type = text;
    return shown;
}

void Run(World& world, double seconds) {
    for (double time = 0; time < seconds; time += 1.0 / 60) world.Step(1.0 / 60);
}

void Act(Character& player, const std::string& action, bool begins) {
    const ActionContext context{nullptr, begins ? ActionPhase::Started : ActionPhase::Canceled, {}, 0};
    const ActionContext performed{nullptr, ActionPhase::Performed, {}, 0};
    if (action == "fire") {
        player.OnTryFire(begins ? FireButtonPressedState::Begin : FireButtonPressedState::Cancel);
        if (begins) player.OnTryFire(FireButtonPressedState::Press);
    } else if (action == "aim") {
        player.OnTryAiming(context);
    } else if (action == "run") {
        for (const Key key : {Key::W, Key::LeftShift}) begins ? Input().Press(key) : Input().Release(key);
    } else if (action == "crouch") {
        player.movement->TryCrouch(begins);
    } else if (begins && action == "reload") {
        player.OnTryPlayReload(performed);
    } else if (begins && action == "inspect") {
        player.OnTryInspect(performed);
    } else if (begins && action == "grenade") {
        player.OnTryThrowGrenade(performed);
    } else if (begins && action == "melee") {
        player.OnTryMelee(performed);
    }
}

int Show(const std::string& file, std::vector<std::string> wanted) {
    Window window({.title = "Weapons", .width = width * 2, .height = height * 2, .offscreen = true});
    World world;
    const World::Scope scope(world);
    Files::SetRoot(std::filesystem::temp_directory_path() / "show_weapons");
    const auto rows = Resources().Load<std::vector<WeaponRow>>("weapons/Inventory");
    if (wanted.empty())
        for (const WeaponRow& row : *rows)
            if (!row.model.empty()) wanted.push_back(row.type);

    Graphics().Attach(&window);  // the panels draw their pictures while they are being built
    GetScenes().LoadNow("Flatgrass");
    GetScenes().LoadNow("MainGameplay", SceneMode::Added);
    Graphics().Attach(nullptr);
    Run(world, 0.5);
    auto player = Character::Instance();
    const int lines = (int(wanted.size()) + columns - 1) / columns;
    Texture sheet(width * std::min(columns, int(wanted.size())), height * lines);
    for (size_t i = 0; i < wanted.size(); ++i) {
        const Shown shown = Parse(wanted[i]);
        const auto row = std::ranges::find(*rows, shown.type, &WeaponRow::type);
        if (row == rows->end()) {
            std::cerr << "there is no weapon " << shown.type << "\n";
            continue;
        }
        if (auto* own = player->GetInventory()->GetWeaponByType(WeaponType::CompositeWeapon);
            own && !shown.parts.configurations.empty())
            own->GetComponent<CompositeWeapon>()->BuildWeapon(shown.parts);
        player->OnTryInventoryNext(WeaponType(row - rows->begin()), true);
        Run(world, 1);
        Act(*player, shown.action, true);
        Run(world, shown.seconds);
        Graphics().Attach(&window);
        world.Step(1.0 / 60);
        const auto picture = Graphics().Capture()->Resized(width, height);
        Graphics().Attach(nullptr);
        Act(*player, shown.action, false);
        Run(world, 2.5);
        PutOnSheet(sheet, *picture, int(i), columns);
    }
    SavePicture(sheet, file);
    return 0;
}

}  // namespace
}  // namespace game

int main(int count, char** arguments) {
    if (count < 2) {
        std::cerr << "show_weapons sheet.png [TYPE[+ACTION][@SECONDS]]...\n";
        return 2;
    }
    return game::Show(arguments[1], {arguments + 2, arguments + count});
}
