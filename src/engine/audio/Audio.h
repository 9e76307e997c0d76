#pragma once

#include <map>
#include <string>

#include "engine/base/World.h"

namespace engine {

// The sound of a world. It plays on the machine's sound device once the application has asked for it, and is silent
// without one; everything that the game can see of a sound is the same either way.
class AudioModule : public WorldModule {
public:
    AudioModule();
    ~AudioModule() override;

    // Opens the device. Answers false, and stays silent, when there is none.
    bool OpenDevice();

    float Volume() const { return volume; }  // of everything, 0 to 1
    void SetVolume(float newVolume);

    // Levels of named groups of sources ("Music", "Effects") in decibels: 0 is unchanged, minus infinity is silence.
    float GroupLevel(const std::string& group) const;
    void SetGroupLevel(const std::string& group, float decibels);

private:
    float volume = 1;
    std::map<std::string, float> levels;
};

// The sound of the current world.
AudioModule& Audio();

}  // namespace engine
