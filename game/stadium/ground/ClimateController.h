#pragma once

#include <vector>

#include "runtime/scene/Component.h"

namespace rt {
class ParticleSystem;
}

/// Lets it rain or snow. It sits on the object of a ground that `StadiumStatus` switches on in bad weather.
class ClimateController : public rt::Component {
public:
    enum class Climate { None, Rain, Snow, Count };

    static void Describe(rt::Fields<ClimateController>& saved);

    /// None in a ground that has not seen bad weather since it was loaded.
    static ClimateController* Instance();
    /// The wanted weather; outlasts the ground.
    static Climate TargetClimate();
    static void SetClimate(Climate climate);

    void InkRain(rt::Color ink);
    void Pause();
    void Play(float = 0, float = 0);

private:
    void Created() override;
    void Enabled() override;

    std::vector<rt::Ref<rt::Object>> groups;   // one for each climate but None
    std::vector<rt::Ref<rt::ParticleSystem>> particles;
};
