#include "support/TestWorld.h"

#include <dlfcn.h>
#include <gtest/gtest.h>

#include "engine/base/Memory.h"
#include "engine/data/CacheFolder.h"
#include "engine/data/Files.h"
#include "engine/input/Input.h"
#include "engine/nav/NavMesh.h"
#include "engine/ui/CanvasSystem.h"

using namespace engine;

// Turns off the search for leaks in programs that have drawn. It stops all threads at the end of the program, and now
// and then fails on those of the graphics driver.
extern "C" int __lsan_is_turned_off() { return dlopen("libEGL.so.1", RTLD_LAZY | RTLD_NOLOAD) != nullptr; }

static std::filesystem::path MakeTemporaryFolder() {
    std::string name = std::filesystem::temp_directory_path() / "kelvary-XXXXXX";
    if (!mkdtemp(name.data())) throw std::runtime_error("no temporary folder can be made");
    return name;
}

TemporaryFolder::TemporaryFolder() : path(MakeTemporaryFolder()) {}

TemporaryFolder::~TemporaryFolder() { Files::Delete(path); }

// Keeps the navigation meshes of maps beside the program. They take longer to build than most tests, and are the same
// for all.
static void KeepGround() {
    static const bool kept = [] {
        const auto program = std::filesystem::read_symlink("/proc/self/exe");
        NavMesh::KeepGroundIn(CacheFolder(program.string() + ".ground"));
        return true;
    }();
    static_cast<void>(kept);
}

TestWorld::TestWorld(const std::filesystem::path& stored) {
    KeepGround();
    Files::SetRoot(stored.empty() ? path : stored);
    Log::PrintFrom(LogKind::Error);
    SetRepeatable(true);
    makesManyWorlds = true;
}

TestWorld::~TestWorld() { EXPECT_EQ(ExceptionCount(), expected) << "exceptions reached the log"; }

void TestWorld::RunRealSeconds(double seconds) {
    const double end = Time().RealNow() + seconds;
    while (Time().RealNow() < end - 1e-9) Step(std::min(1.0 / 60, end - Time().RealNow()));
}

void TestWorld::RunSeconds(double seconds) {
    const double end = Time().Now() + seconds;
    while (Time().Now() < end - 1e-6) Step(1.0 / 60);
}

void TestWorld::RunFrames(int count, double seconds) {
    for (int i = 0; i < count; ++i) Step(seconds);
}

bool TestWorld::RunUntil(const std::function<bool()>& condition, double seconds) {
    for (const double end = Time().RealNow() + seconds; Time().RealNow() < end; Step(1.0 / 60))
        if (condition()) return true;
    return condition();
}

void TestWorld::Tap(std::string_view control) {
    constexpr int finger = CanvasSystem::FirstByName;  // tests use the lower numbers themselves
    ASSERT_TRUE(RunUntil([&] { return FindTapPoint(control).has_value(); })) << control << " cannot be touched";
    Input().TouchDown(finger, *FindTapPoint(control));
    RunFrames(2);
    Input().TouchUp(finger);
    RunFrames(2);
}

bool TestWorld::Logged(LogKind kind, std::string_view text) const {
    for (auto& entry : LogEntries())
        if (entry.kind == kind && entry.text.find(text) != std::string::npos) return true;
    return false;
}
