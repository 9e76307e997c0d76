#pragma once

#include <filesystem>

#include "engine/base/World.h"

// An empty folder that is deleted with all its content in the destructor.
class TemporaryFolder {
public:
    TemporaryFolder();
    ~TemporaryFolder();
    TemporaryFolder(const TemporaryFolder&) = delete;
    const std::filesystem::path path;
};

// A world without window, sound or network that a test steps with a clock of its own. It is the current world for as
// long as it exists. An exception in its log fails the test, unless the test expected it.
// What the game stores goes into a temporary folder, or into `stored`, with which several worlds play several runs of
// one player's game.
class TestWorld : private TemporaryFolder, public engine::World {
public:
    explicit TestWorld(const std::filesystem::path& stored = {});
    ~TestWorld();

    // Steps frames of 1/60 s until this much real time has passed.
    void RunRealSeconds(double seconds);
    // Does the same in game time, which depends on the time scale.
    void RunSeconds(double seconds);
    void RunFrames(int count, double seconds = 1.0 / 60);
    // Steps until the condition holds, at most this long. Returns whether it holds.
    bool RunUntil(const std::function<bool()>& condition, double seconds = 10);

    // Touches the control of this name for a moment, once it can be touched.
    void Tap(std::string_view control);

    // Number of exceptions that the test causes on purpose.
    void ExpectExceptions(int count) { expected = count; }
    // Whether the log has a line of this kind that contains the text.
    bool Logged(engine::LogKind kind, std::string_view text) const;

private:
    Scope scope{*this};
    int expected = 0;
};
