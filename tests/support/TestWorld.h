#pragma once

#include <filesystem>

#include "engine/base/World.h"

// An empty folder that is removed with all that is in it.
class TemporaryFolder {
public:
    TemporaryFolder();
    ~TemporaryFolder();
    TemporaryFolder(const TemporaryFolder&) = delete;
    const std::filesystem::path path;
};

// A world without window, sound or network that a test steps with a clock of its own. It is the current world for as
// long as it exists. An exception that reached its log fails the test, unless the test expected it.
// What it stores goes into a folder of its own, or into one that the test gives it to have several runs of one player.
class TestWorld : private TemporaryFolder, public engine::World {
public:
    explicit TestWorld(const std::filesystem::path& stored = {});
    ~TestWorld();

    // Steps frames of 1/60 s until this much real time has passed.
    void RunRealSeconds(double seconds);
    // The same in game time, at the scale that is set meanwhile.
    void RunSeconds(double seconds);
    void RunFrames(int count, double seconds = 1.0 / 60);
    // Steps until the condition holds, at most this long. Answers whether it does.
    bool RunUntil(const std::function<bool()>& condition, double seconds = 10);

    // Touches the control of this name for a moment. It has to be there and free.
    void Tap(std::string_view control);

    // How many exceptions the test means to cause.
    void ExpectExceptions(int count) { expected = count; }
    // Whether the log has a line of this kind that contains the text.
    bool Logged(engine::LogKind kind, std::string_view text) const;

private:
    Scope scope{*this};
    int expected = 0;
};
