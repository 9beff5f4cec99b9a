/*
 * Hooks onto the button of its own object at the start and logs its clicks.
 */
#include "game/foundation/windows/ButtonEvent.h"

#include "game/foundation/log/EventLog.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/scene/Scene.h"
#include "runtime/ui/Controls.h"

void ButtonEvent::Start() {
    if (rt::Button* button = Get<rt::Button>()) button->Clicked.Add(this, &ButtonEvent::Clicked);
}

void ButtonEvent::Clicked() {
    if (!PZ::ABTest::ExtraLog()) return;
    const rt::Object* parent = Owner().Parent();
    // Play under Panel in scene Main gives "Main.Panel.Play"; without a parent it is "Main..Play".
    EventLog::LogEvent("button_click", "path",
                       Owner().InScene().Name() + "." + (parent ? parent->Name() : "") + "." + Name());
}
