#pragma once

#include <array>
#include <string>

#include "game/ui/images/UI_Confetti.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/UiImage.h"
#include "runtime/ui/UiText.h"

/// A trophy or a shirt beside the route: an upright card with a long shadow.
class UI_TourStand : public rt::Component {
public:
    enum class State { Hidden, NotYet /* only its outline */, Won };
    static void Describe(rt::Fields<UI_TourStand>& saved);

    void Show(State state);
    /// "trophy_league"; one that the atlas lacks leaves the stand's own shape.
    void ShowTrophy(const std::string& name);
    /// In the colours of the competition that it was won in.
    void TieRibbons(std::string_view competitionId);
    /// Dresses it anew only when something has changed. False when nothing has.
    bool ShowShirt(int teamAvatarId, int number, bool isCaptain);

    /// It falls and stamps. Off the screen it is simply there.
    void Drop();
    bool IsDropping() const { return dropping.IsRunning(); }

    bool IsShown() const { return state != State::Hidden; }

    rt::Ref<rt::Button> button;
    rt::Vec2 listed;   // where its pitch wants it, if there is room

private:
    void Disabled() override;
    rt::Routine DelayShowRotateAnim();

    State state = State::Hidden;
    std::string shape;   // of a trophy
    rt::Ref<rt::UiImage> shadow, icon, outline;
    rt::Ref<rt::Object> dropAnchor;
    rt::Ref<UI_Confetti> dirt;
    std::array<rt::Ref<rt::UiImage>, 2> ribbons;
    rt::Ref<rt::UiImage> pattern;   // of a shirt, like the next two
    rt::Ref<rt::UiText> numberText;
    rt::Ref<rt::Object> captain;

    std::pair<int, int> worn;   // kit, number
    rt::RoutineHandle dropping;
};
