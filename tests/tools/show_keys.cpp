// Shows what each key and each button of a gamepad does in many situations, alone and in rooms.
//     show_keys [PART OF A SITUATION'S NAME]
// Prints which control each press touches and which classes hear it. Presses with two takers are marked; the program
// returns 1 if there are any.
//     show_keys --free [PART OF A SITUATION'S NAME]
// Prints, for each situation of play, which controls a gamepad can't choose after Start.
// Each press is tried in a forked copy of the game, so all of them take a quarter of an hour.
//
// Walking keys are left out, since everything that moves the player reads them, and so are mouse buttons, which tools
// read beside their controls.
#include <SDL2/SDL.h>
#include <dlfcn.h>
#include <execinfo.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <iostream>
#include <map>
#include <set>
#include <sstream>

#include "catalogue/Catalogue.h"
#include "catalogue/GameObjectManager.h"
#include "core/Layers.h"
#include "economy/CoinsManager.h"
#include "engine/base/EnumNames.h"
#include "engine/base/Scenes.h"
#include "engine/data/Resources.h"
#include "engine/input/Input.h"
#include "engine/input/InputActions.h"
#include "engine/net/RealtimeClient.h"
#include "engine/ui/CanvasSystem.h"
#include "game/player/PadReach.h"
#include "modes/roleplay/RPStartWindow.h"
#include "online/lobby/GameMode.h"
#include "online/lobby/TeamSelector.h"
#include "online/session/NetCore.h"
#include "online/session/NetPlayer.h"
#include "online/session/RealtimeAssetBundleHandler.h"
#include "online/session/match/bl_KickVotation.h"
#include "online/vehicles/StationaryTurret.h"
#include "player/LocalPlayer.h"
#include "player/ViewController.h"
#include "support/TestRoom.h"
#include "vehicles/IVehicle.h"

using namespace engine;

// --- Who hears ---

namespace {

constexpr int depth = 12;  // number of callers that are noted for each question about input
using Call = std::vector<void*>;
std::set<Call> heard;  // callers that were told of the press
bool listens = false;
std::vector<std::weak_ptr<InputActions>> actionSets;

template <class T> T Note(T answer) {
    if (listens && answer != T()) {
        void* calls[depth];
        heard.insert(Call(calls, calls + backtrace(calls, depth)));
    }
    return answer;
}

}  // namespace

// The linker redirects the game's questions about input to these functions (--wrap).
extern "C" {
#define HELD _ZNK6engine12InputDevices4HeldENS_3KeyE
#define PRESSED _ZNK6engine12InputDevices7PressedENS_3KeyE
#define PUSHED _ZNK6engine11InputDevice4ReadESt17basic_string_viewIcSt11char_traitsIcEE
#define ACTIONS _ZN6engine12InputActions8FromJsonESt17basic_string_viewIcSt11char_traitsIcEE
#define JOIN(a, b) a##b
#define REAL(name) JOIN(__real_, name)
#define WRAP(name) JOIN(__wrap_, name)
bool REAL(HELD)(const InputDevices*, Key);
bool WRAP(HELD)(const InputDevices* input, Key key) { return Note(REAL(HELD)(input, key)); }
bool REAL(PRESSED)(const InputDevices*, Key);
bool WRAP(PRESSED)(const InputDevices* input, Key key) { return Note(REAL(PRESSED)(input, key)); }
Vector2 REAL(PUSHED)(const InputDevice*, std::string_view);
Vector2 WRAP(PUSHED)(const InputDevice* device, std::string_view control) {
    return Note(REAL(PUSHED)(device, control));
}
std::shared_ptr<InputActions> REAL(ACTIONS)(std::string_view);
std::shared_ptr<InputActions> WRAP(ACTIONS)(std::string_view text) {
    auto made = REAL(ACTIONS)(text);
    actionSets.push_back(made);
    return made;
}
}

namespace game {
namespace {

using TarnwickOnline::NetCore;

// Finds the names of the functions at these addresses.
std::map<void*, std::string> FindNames(const std::set<void*>& calls) {
    Dl_info program;
    dladdr(reinterpret_cast<void*>(&FindNames), &program);
    std::ostringstream command;
    command << "addr2line -f -C -e /proc/" << getpid() << "/exe" << std::hex;
    for (void* call : calls) command << " 0x" << uintptr_t(call) - uintptr_t(program.dli_fbase);
    std::map<void*, std::string> names;
    FILE* output = popen(command.str().c_str(), "r");
    char line[2000];
    for (void* call : calls) {
        if (!fgets(line, sizeof line, output)) break;
        names[call] = std::string(line).substr(0, std::string(line).find_first_of("(\n"));
        if (!fgets(line, sizeof line, output)) break;  // file and line, which only debug builds know
    }
    pclose(output);
    return names;
}

// The class whose Update, LateUpdate or PhysicsStep asked.
std::string ListenerOf(const Call& call, const std::map<void*, std::string>& names) {
    for (void* each : call)
        for (const char* hook : {"::Update", "::LateUpdate", "::PhysicsStep"})
            if (const std::string& name = names.at(each); name.ends_with(hook) && !name.starts_with("engine::"))
                return name.substr(name.find("::") + 2, name.rfind("::") - name.find("::") - 2);
    return "";
}

// --- The stage ---

constexpr int players = 3;  // players of a room; the first one presses the keys

class Stage {
public:
    Stage(std::string map, std::optional<GameMode> mode) : mode(mode) {
        if (!mode) {
            alone = std::make_unique<TestWorld>();
            SetUpCollisionLayers();
            GetScenes().LoadNow(map);
            GetScenes().LoadNow("MainGameplay", SceneMode::Added);
        } else {
            room = std::make_unique<TestRoom>(players);
            for (int player = 0; player < players; ++player) {
                auto as = room->As(player);
                SetUpCollisionLayers();
                NetCore::ChangeGameType(NetCore::GameStatusType::Online);
                GameObject::Create("NetCore").AddComponent<NetCore>();
                NetCore::LastSelectedRoom().Mode = *mode;
                NetCore::LastSelectedRoom().MapName = map;
                GetScenes().LoadNow(map);
            }
            room->Join({.name = "room", .properties = {{"GameMode", std::string(NameOf(*mode))}}});
            for (int player = 0; player < players; ++player) {
                auto as = room->As(player);
                GetScenes().LoadNow("MainGameplay_Online", SceneMode::Added);
            }
        }
        As(0, [] { Input().UseKeysAsFingers(*Resources().Load<std::string>("input/desktop")); });
        Run(2);
        if (mode == GameMode::Shooter5x5)  // each player chooses a side here; the host is the first
            for (int player = 0; player < players; ++player) {
                As(player, [] { TarnwickOnline::TeamSelector::Instance()->SetTeam(TeamType::Alpha); });
                Run(1);
            }
        Run(4);
    }

    template <class F> void As(int player, F action) {
        auto as = room ? room->As(player) : World::Scope(*alone);
        action();
    }
    void Run(double seconds) { room ? room->RunSeconds(seconds) : alone->RunRealSeconds(seconds); }
    // Steps only the first player's world.
    void StepOwn() {
        As(0, [&] { (room ? (*room)[0] : *alone).Step(1.0 / 60); });
    }

    void Press(Key key, int player = 0) {
        As(player, [key] { Input().Press(key); });
        Run(0.1);
        As(player, [key] { Input().Release(key); });
        Run(0.6);
    }
    // Places a vehicle, and lets the first player drive it or ride along.
    void Enter(std::string_view type, bool drives = true) {
        const Vector3 place(30, 0.3f, 30);
        int view = 0;
        Ref<IVehicle> vehicle;
        As(0, [&] {
            const auto row = EnumFromName<GameObjectType>(type);
            if (!row) throw std::runtime_error("there is no " + std::string(type));
            if (room) {
                auto* shell =
                    GameObjectManager::Instance()->SpawnNewObjectInRealtimeNetwork(*row, place, {}, false, false, "");
                view = ViewOf(shell->gameObject)->Id();
                return;
            }
            for (const CatalogueChapter& chapter : LoadCatalogue())
                for (const auto& each : chapter.rows)
                    if (each.first == *row)
                        vehicle = Ref<IVehicle>(
                            Instantiate(*Resources().Load<GameObject>(TemplatePath(chapter.chapter, *row)), place, {})
                                .GetComponentInChildren<IVehicle>(true));
        });
        Run(2);
        const auto getIn = [&](int player) {
            As(player, [&] {
                if (view) vehicle = Ref<IVehicle>(Realtime().FindView(view)->GetComponentInChildren<IVehicle>(true));
                ViewController::Instance()->ActivateCar(*vehicle);
            });
            Run(1.5);
        };
        if (!drives) getIn(1);
        getIn(0);
    }

    const std::optional<GameMode> mode;

private:
    std::unique_ptr<TestWorld> alone;
    std::unique_ptr<TestRoom> room;
};

// --- Situations ---

using Preparation = std::function<void(Stage&)>;
struct Situation {
    std::string name;
    Preparation prepare;
};
struct Place {
    std::string map;
    std::optional<GameMode> mode;
    std::vector<Situation> situations;
};

Preparation Holds(HandTool tool) {
    return [tool](Stage& stage) {
        stage.As(0, [tool] { LocalPlayer::Instance()->Take(tool); });
        stage.Run(1);
    };
}
Preparation After(std::vector<Key> keys) {
    return [keys](Stage& stage) {
        for (const Key key : keys) stage.Press(key);
    };
}
Preparation Drives(std::string type) {
    return [type](Stage& stage) { stage.Enter(type); };
}
Preparation Rides(std::string type) {
    return [type](Stage& stage) { stage.Enter(type, false); };
}
Preparation Both(Preparation first, Preparation second) {
    return [first, second](Stage& stage) {
        first(stage);
        second(stage);
    };
}
void Vote(Stage& stage) {
    stage.As(1,
             [] { TarnwickOnline::bl_KickVotation::Instance()->RequestKick(Realtime().CurrentRoom()->Find(players)); });
    stage.Run(1);
}
void TakeGunOfTrain(Stage& stage) {
    stage.As(0, [] {
        const auto* gun = FindComponent<StationaryTurret>(true);
        ViewController::Instance()->ActivateCar(*gun->GetComponentInParent<IVehicle>(true));
    });
    stage.Run(1.5);
}
void FlyShip(Stage& stage) {
    stage.As(0, [] { ViewController::Instance()->ActivateCar(*FindComponents<IVehicle>().front()); });
    stage.Run(2);
}
// Gives each player a profession.
void Choose(Stage& stage) {
    for (int player = 0; player < players; ++player)
        stage.As(player, [] {
            CoinsManager::ChangeCoins(1000);  // all these games share one folder of stored data
            RPStartWindow& roles = *RPStartWindow::Instance();
            roles.SelectProfession(*RolesConfig::Instance().GetRoleByType(RolesConfig::RoleType::Courier));
            roles.OnContinueButtonClick();
        });
    stage.Run(5);
}

std::vector<Place> Places() {
    std::vector<Situation> alone = {{"on foot", {}},
                                    {"free camera", After({Key::B})},
                                    {"catalogue", After({Key::Q})},
                                    {"settings", After({Key::Escape})},
                                    {"saved maps", After({Key::F5})},
                                    {"shop", After({Key::F6})},
                                    {"daily rewards", After({Key::F7})},
                                    {"list of driver's keys", Both(Drives("WhiteCar"), After({Key::F1}))}};
    for (const HandTool tool : EnumValues<HandTool>())
        if (tool != HandTool::None) alone.push_back({"holds " + std::string(NameOf(tool)), Holds(tool)});
    for (const char* type :
         {"WhiteCar", "PoliceCar", "CarTruck", "T72", "VehicleHellicopter", "Plane", "Bike", "TitanSpeakerMan"})
        alone.push_back({"drives " + std::string(type), Drives(type)});

    const std::vector<Situation> inRoom = {{"on foot", {}},
                                           {"writes", After({Key::T})},
                                           {"chat", After({Key::C})},
                                           {"settings", After({Key::Escape})},
                                           {"players", After({Key::F4})},
                                           {"vote", Vote},
                                           {"drives WhiteCar", Drives("WhiteCar")},
                                           {"drives WhiteCar, vote", Both(Drives("WhiteCar"), Vote)},
                                           {"rides along", Rides("WhiteCar")},
                                           {"drives T72", Drives("T72")}};
    std::vector<Place> places = {{"Flatgrass", {}, alone}, {"TheTrain", {}, {{"at a gun", TakeGunOfTrain}}}};
    places.push_back({"Galaxy_Online", GameMode::FreeMode, {{"on foot", {}}, {"flies a ship", FlyShip}}});
    for (const auto& [mode, map] : {std::pair(GameMode::FreeMode, "Flatgrass"),
                                    {GameMode::BuildBattle, "Flatgrass"},
                                    {GameMode::KelvaryMod, "Flatgrass"},
                                    {GameMode::SprankMode, "SprankMod"},
                                    {GameMode::KillOrDie, "Flatgrass"},
                                    {GameMode::Shooter5x5, "BigCity"},
                                    {GameMode::SquidGame, "SquidGame"},
                                    {GameMode::Soccer, "SoccerPlay"},
                                    {GameMode::RolePlay, "Rp_City"}})
        places.push_back({map, mode, inRoom});
    for (Situation& each : places.back().situations) each.prepare = each.prepare ? Both(Choose, each.prepare) : Choose;
    return places;
}

// --- Presses ---

struct Press {
    std::string name;
    std::function<void(bool)> set;
};

// All keys and gamepad buttons to try. The pad is a virtual one of SDL.
std::vector<Press> Presses() {
    constexpr Key walking[] = {Key::W,       Key::A,         Key::S,         Key::D,
                               Key::UpArrow, Key::DownArrow, Key::LeftArrow, Key::RightArrow};
    std::vector<Press> presses;
    for (int number = 1; number < int(Key::MouseLeft); ++number) {
        const Key key{number};
        if (KeyFromName(KeyName(key)) != key || std::ranges::count(walking, key) > 0) continue;
        presses.push_back(
            {std::string(KeyName(key)), [key](bool on) { on ? Input().Press(key) : Input().Release(key); }});
    }
    SDL_SetHint(SDL_HINT_JOYSTICK_ALLOW_BACKGROUND_EVENTS, "1");
    SDL_Init(SDL_INIT_GAMECONTROLLER);
    static const int pad = SDL_JoystickAttachVirtual(SDL_JOYSTICK_TYPE_GAMECONTROLLER, SDL_CONTROLLER_AXIS_MAX,
                                                     SDL_CONTROLLER_BUTTON_MAX, 0);
    static const int id = SDL_JoystickInstanceID(SDL_JoystickOpen(pad));
    for (int button = 0; button <= SDL_CONTROLLER_BUTTON_DPAD_RIGHT; ++button) {
        if (button == SDL_CONTROLLER_BUTTON_GUIDE) continue;
        const char* name = SDL_GameControllerGetStringForButton(SDL_GameControllerButton(button));
        presses.push_back({"pad " + std::string(name), [button](bool on) {
                               SDL_Event event{};
                               event.type = on ? SDL_CONTROLLERBUTTONDOWN : SDL_CONTROLLERBUTTONUP;
                               event.cbutton.which = id;
                               event.cbutton.button = Uint8(button);
                               Input().Handle(event);
                           }});
    }
    for (const auto axis : {SDL_CONTROLLER_AXIS_TRIGGERLEFT, SDL_CONTROLLER_AXIS_TRIGGERRIGHT})
        presses.push_back({"pad " + std::string(SDL_GameControllerGetStringForAxis(axis)), [axis](bool on) {
                               SDL_Event event{};
                               event.type = SDL_CONTROLLERAXISMOTION;
                               event.caxis.which = id;
                               event.caxis.axis = axis;
                               event.caxis.value = on ? 32767 : 0;
                               Input().Handle(event);
                           }});
    return presses;
}

void PlugIn() {
    SDL_Event event{};
    event.type = SDL_CONTROLLERDEVICEADDED;
    event.cdevice.which = 0;
    Input().Handle(event);
}

// Runs `action` in a forked copy of the game. Returns what it wrote.
std::string Apart(const std::function<void(FILE*)>& action) {
    int ends[2];
    if (pipe(ends) != 0) return "no pipe";
    std::cout.flush();
    const pid_t child = fork();
    if (child == 0) {
        close(ends[0]);
        alarm(600);
        FILE* output = fdopen(ends[1], "w");
        try {
            action(output);
        } catch (const std::exception& problem) {
            fprintf(output, "problem %s\n", problem.what());
        }
        fclose(output);
        _exit(0);
    }
    close(ends[1]);
    std::string text;
    char part[4096];
    for (ssize_t length; (length = read(ends[0], part, sizeof part)) > 0;) text.append(part, size_t(length));
    close(ends[0]);
    int status = 0;
    waitpid(child, &status, 0);
    if (status != 0) text += "problem it ended with " + std::to_string(status) + "\n";
    // Throws away what the copy sent over the connections that both processes share.
    for (int line = 3; line < 1024; ++line)
        while (recv(line, part, sizeof part, MSG_DONTWAIT) > 0) continue;
    return text;
}

// Takers whose response to a press changes nothing when another taker responds, too.
bool DoesNothingMore(std::string_view taker) {
    constexpr std::string_view such[] = {
        "TarnwickOnline::bl_FirstPersonController",  // jumps, which the button that hears Space does, too
        "P1Input ConnectTrailer"};                   // does nothing without a trailer, and with one there is a button
    return std::ranges::count(such, taker) > 0;
}

// Writes a line for each taker of the press: its name, or the callers that led to the question. Later frames show what
// the touched control does, so they don't count.
void Try(Stage& stage, const Press& press, FILE* output) {
    constexpr int firstKeyTouch = 110, patience = 4;  // frames
    std::set<std::string> takers;
    listens = true;
    for (int frame = 0; frame < patience && takers.empty() && heard.empty(); ++frame) {
        if (frame == 0) stage.As(0, [&] { press.set(true); });
        stage.StepOwn();
        stage.As(0, [&] {
            if (!Input().TypedKeys().empty()) takers.insert("text field");
            for (const PointerEvent& event : Input().PointerEvents()) {
                if (event.kind != PointerEvent::Kind::Down || event.pointer < firstKeyTouch) continue;
                const Pointer* finger = Canvases().FindPointer(event.pointer);
                takers.insert(finger && finger->pressed ? finger->pressed->name : "a control");
            }
            for (const auto& each : actionSets) {
                const auto set = each.lock();
                if (!set) continue;
                for (const auto& map : set->maps)
                    for (const auto& action : map->actions)
                        if (action->IsPressed() && !(action->OnStarted.Empty() && action->OnPerformed.Empty()))
                            takers.insert(set->name + " " + action->name);
            }
        });
    }
    for (const std::string& taker : takers) fprintf(output, "%s\n", taker.c_str());
    for (const Call& call : heard) {
        fprintf(output, "heard");
        for (void* each : call) fprintf(output, " %p", each);
        fprintf(output, "\n");
    }
}

// Where the choice begins after Start, and which controls can't be reached from there. An empty text if nobody plays
// here.
std::string TryFreeChoice(Stage& stage) {
    bool plays = false;
    int pad = 0;
    stage.As(0, [&] {
        plays = !Input().PadChoosesControls();
        pad = Input().Gamepads().front()->id;
    });
    if (!plays) return "";
    for (const bool down : {true, false}) {
        stage.As(0, [&] { down ? Input().Press(Key::PadStart, pad) : Input().Release(Key::PadStart, pad); });
        stage.StepOwn();
        stage.StepOwn();
    }
    std::string found;
    stage.As(0, [&] {
        const GameObject* first = Canvases().Pad().Chosen();
        found = "begins on " + (first ? first->name : "nothing");
        const std::string missed = OutOfPadsReach(pad, [&] { stage.StepOwn(); });
        if (!missed.empty()) found += ", doesn't reach " + missed;
    });
    return found;
}

int Show(const std::string& part, bool freesChoice) {
    void* warmUp[1];
    backtrace(warmUp, 1);  // the first call allocates memory
    const std::vector<Press> presses = Presses();
    int doubles = 0;
    for (const Place& place : Places()) {
        const std::string where =
            place.map + (place.mode ? ", " + std::string(LabelOf(*place.mode)) : ", alone") + ": ";
        if (std::ranges::none_of(place.situations,
                                 [&](auto& each) { return (where + each.name).find(part) != part.npos; }))
            continue;
        std::cerr << where << "\n";
        Stage stage(place.map, place.mode);
        stage.As(0, PlugIn);
        for (const Situation& situation : place.situations) {
            if ((where + situation.name).find(part) == part.npos) continue;
            const std::string found = Apart([&](FILE* output) {
                if (situation.prepare) situation.prepare(stage);
                if (freesChoice) return void(fprintf(output, "%s", TryFreeChoice(stage).c_str()));
                for (const Press& press : presses) {
                    const std::string takers = Apart([&](FILE* own) { Try(stage, press, own); });
                    fprintf(output, "press %s\n%s", press.name.c_str(), takers.c_str());
                }
            });
            if (freesChoice) {
                if (!found.empty()) std::cout << where << situation.name << ": " << found << std::endl;
                doubles += found.find("doesn't reach") != found.npos;
                continue;
            }
            std::istringstream lines(found);
            std::vector<std::pair<std::string, std::set<std::string>>> table;
            std::vector<std::pair<size_t, Call>> calls;
            std::set<void*> addresses;
            for (std::string line; std::getline(lines, line);) {
                if (line.starts_with("press ")) {
                    table.push_back({line.substr(6), {}});
                } else if (line.starts_with("heard")) {
                    std::istringstream words(line.substr(5));
                    Call call;
                    for (void* each; words >> each;) call.push_back(each);
                    addresses.insert(call.begin(), call.end());
                    calls.emplace_back(table.size() - 1, std::move(call));
                } else if (!table.empty()) {
                    table.back().second.insert(line);
                } else {
                    std::cout << where << situation.name << ": " << line << "\n";
                }
            }
            const auto names = addresses.empty() ? std::map<void*, std::string>() : FindNames(addresses);
            for (const auto& [row, call] : calls)
                if (const std::string name = ListenerOf(call, names); !name.empty()) table[row].second.insert(name);
            std::cout << "\n" << where << situation.name << "\n";
            for (const auto& [press, takers] : table) {
                if (takers.empty()) continue;
                const bool isDouble = std::ranges::count_if(takers, std::not_fn(DoesNothingMore)) > 1;
                doubles += isDouble;
                std::cout << (isDouble ? "TWO " : "    ") << press << ": ";
                for (const std::string& taker : takers) std::cout << (taker == *takers.begin() ? "" : " + ") << taker;
                std::cout << "\n";
            }
            std::cout.flush();
        }
    }
    if (!freesChoice) std::cout << "\n" << doubles << " presses have more than one taker\n";
    return doubles > 0;
}

}  // namespace
}  // namespace game

int main(int count, char** arguments) {
    const bool freesChoice = count > 1 && arguments[1] == std::string_view("--free");
    if (count <= 2 + freesChoice) return game::Show(count == 2 + freesChoice ? arguments[count - 1] : "", freesChoice);
    std::cerr << "show_keys [--free] [PART OF A SITUATION'S NAME]\n";
    return 2;
}
