#pragma once

#include "runtime/scene/Component.h"

/// Keeps a light switched on only while a cutscene plays. Its handlers end with it.
class EnableInTimeline : public rt::Component {
public:
    static void Describe(rt::Fields<EnableInTimeline>& saved);

private:
    void Created() override;
    void Destroyed() override;
    void OnPrepare();
    void SwitchOn();
    void SwitchOff();

    rt::Ref<rt::Component> light;   // none: the first other component of its object
};
