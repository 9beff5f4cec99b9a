#pragma once

#include "game/events/EventScreen.h"

/// Announces a new term of the building event.
class Win_NewOuterBuild : public EventScreen {
public:
    static void Describe(rt::Fields<Win_NewOuterBuild>& saved);
    void OnOpen(const std::any& parameter) override;

private:
    void TellLapse();

    rt::Ref<rt::Button> playBtn;
    rt::Ref<StringID> words;
};

/// Explains it in steps that pop in one after the other. One step depends on the plan of factors.
class Win_OuterBuildInfo : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_OuterBuildInfo>& saved);
    void OnOpen(const std::any& parameter) override;

private:
    rt::Ref<rt::Button> closeBtn;
    rt::Ref<rt::Object> steps;
    rt::Ref<rt::Object> infoPlan0, infoPlan1, infoPlan2;
};
