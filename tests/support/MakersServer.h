#pragma once

#include <nlohmann/json.hpp>

#include "modes/roleplay/plots/LandRegistry.h"
#include "support/WebServer.h"

// Plays the maker's servers on this machine, as far as the game asks them: saves that players share with their
// pictures, the players' coins, houses and plots, and the time. It refuses requests without the right token.
class MakersServer {
public:
    using Json = nlohmann::ordered_json;
    static constexpr const char *token = "token-of-the-maker", *plotToken = "token-of-the-plots";

    MakersServer();

    // Gives the current world's game the address and the tokens.
    void Introduce() const;
    std::string Address(const std::string& path = "") const { return web.Address(path); }
    std::vector<WebServer::Request> Requests() const { return web.Requests(); }

    // Adds a shared save, given as the text of its file. Returns its id.
    int Share(const std::string& name, const std::string& save, int downloads = 0);
    Json Rows() const;
    // Sets an answer that requests for this path get instead of the usual one, until AnswerAgain.
    void AnswerInstead(const std::string& path, WebServer::Answer answer);
    void AnswerAgain(const std::string& path);

private:
    WebServer::Answer Answer(const WebServer::Request& request);
    std::string Table(const WebServer::Request& request);
    std::string Procedure(const std::string& name, const Json& arguments);

    mutable std::mutex mutex;
    Json rows = Json::array();
    game::LandRegistry land;
    int coins = 120;
    std::map<std::string, std::string> icons;
    std::map<std::string, WebServer::Answer> instead;
    WebServer web{[this](const WebServer::Request& request) { return Answer(request); }};
};
