// Plays a game that reaches a copy of the maker's server, with things in it that other players have shared:
//
//     with_makers_server DATA build/release/kelvary --data DATA --input steps.txt …
//
// The settings in the data folder tell the game where the server is. The player begins with 1000 coins.
#include <spawn.h>
#include <sys/wait.h>

#include <cstdio>

#include "core/GameObjectType.h"
#include "economy/CoinsManager.h"
#include "engine/base/World.h"
#include "engine/data/Base64.h"
#include "engine/data/Files.h"
#include "engine/data/Resources.h"
#include "engine/platform/Platform.h"
#include "engine/render/Texture.h"
#include "support/MakersServer.h"

using namespace engine;
using Json = MakersServer::Json;

static Json ReadSave(const char* name) {
    const auto folder = Files::Asset().parent_path() / "tests/game/content/files";
    return Json::parse(Files::Read(folder / name).value_or("{}"));
}

static void Fill(MakersServer& server) {
    const Json map = ReadSave("map.json"), composition = ReadSave("composition.json");
    const struct {
        const char *name, *picture;
    } things[] = {{"Castle by the lake", "Flatgrass"},
                  {"Tank museum", "BigCity"},
                  {"The longest name for a map", "Hotel"},
                  {"My first car", "KelvaryRoom"},
                  {"<size=90>Loud</size>", "Lonegrass"},
                  {"Zoo", "BigCity2"},
                  {"Without a picture", nullptr},
                  {"Tower 12", "School"},
                  {"Race track", "TheTrain"},
                  {"Camp", "BearsConstruct"},
                  {"Airport", "DovurEdad"},
                  {"Bridge", "HotelPortals"},
                  {"Small house", "BearsFireworks"}};
    int downloads = 1000;
    for (const auto& [name, picture] : things) {
        Json save = std::string_view(name) == "My first car" ? composition : map;
        save["presetName"] = name;
        save["imageData"] = "http://127.0.0.1/gone.png";
        if (const auto drawn = picture ? Resources().Load<Texture>(std::string("maps/pictures/") + picture) : nullptr)
            save["imageData"] = ToBase64(drawn->Resized(256, 256)->ToPng());
        if (std::string_view(name) == "Tank museum")
            save["savedObjects"][0]["gameObjectType"] = int(game::GameObjectType::T72);
        server.Share(name, save.dump(), downloads--);
    }
    server.Share("Damaged", "{\"savedObjects\": ", 999);
}

int main(int count, char** arguments) {
    if (count < 3) {
        std::fprintf(stderr, "Usage: %s DATA COMMAND…\n", arguments[0]);
        return 2;
    }
    MakersServer server;
    World world;
    World::Scope scope(world);
    Files::SetRoot(arguments[1]);
    Fill(server);
    server.Introduce();
    game::CoinsManager::ChangeCoins(1000);
    Files::Write(Files::Root() / "settings.json", Json{{"settings", Platform().settings}}.dump());

    pid_t game = 0;
    int result = posix_spawnp(&game, arguments[2], nullptr, nullptr, arguments + 2, environ);
    if (result == 0) waitpid(game, &result, 0);
    return result == 0 ? 0 : 1;
}
