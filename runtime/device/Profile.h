#pragma once

#include <string>

namespace rt {

template <class T>
class Fields;

/// What the game knows about the device it runs on. The play build pretends to be a phone; a file
/// (`device.json` in the config folder) or a test changes any value.
struct Profile {
    enum class Network { None, Mobile, Local, AsSystem };

    bool isMobile = true;
    std::string platform = "Android";
    int systemLevel = 34;
    int memoryMB = 6144;

    int screenWidth = 0, screenHeight = 0;   // pixels; the window keeps them up to date
    float dpi = 0;
    int cutOutHeight = 0;   // pixels at the top that a camera covers
    bool canVibrate = false;

    int cores = 0;
    int megahertz = 0;
    std::string gpuName;   // asked from the graphics driver, like the next three
    int largestTexture = 0;
    bool readsAstc = false, readsEtc2 = false;

    std::string model;
    std::string deviceName = "<unknown>";   // told in reports; never taken from the machine
    std::string languageName;               // "pt"
    std::string languageTag;                // "pt-BR"
    std::string appVersion;
    Network network = Network::AsSystem;   // any other value pretends

    /// Made at first use from the defaults, the system's answers and the file, when there is one.
    static Profile& Current();

    /// None, Mobile or Local: may change while the game runs.
    static Network NetworkNow();

    /// Random, made once, kept for good. Never a machine id, never logged.
    static std::string DeviceId();

    static void Describe(Fields<Profile>& saved);
};

}   // namespace rt
