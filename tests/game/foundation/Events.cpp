/*
 * Raises an event whose listeners are member functions bound to an object, and checks who is
 * called and in what order. The hearers append their names to one shared text, which HeardFrom()
 * clears before a single raise and then returns, for example "AB". An action in a hearer runs in
 * the middle of the raise, so a test can change the event or throw from there.
 */
#include "game/foundation/Event.h"

#include <gtest/gtest.h>

#include "tests/TestGame.h"

namespace {

using Event = Common::Event<int>;

struct Hearer {
    explicit Hearer(std::string name) : name(std::move(name)) {}
    void Hear(int) {
        heard += name;
        // The action is taken out before it runs, so it works for one raise only and may set a new
        // one.
        if (then) std::exchange(then, {})();
    }
    std::string name;
    std::function<void()> then;
    static inline std::string heard;
};

std::string HeardFrom(const Event& event) {
    Hearer::heard.clear();
    event.Invoke(1);
    return Hearer::heard;
}

}   // namespace

TEST(Event, ChangesDuringARaiseCountFromTheNext) {
    Event event;
    Hearer a("A"), b("B"), c("C");
    event.AddListener(&a, &Hearer::Hear);
    event.AddListener(&b, &Hearer::Hear);
    a.then = [&] {
        event.RemoveListener(&b, &Hearer::Hear);
        event.AddListener(&c, &Hearer::Hear);
    };
    // B is removed and C added while A is being called, yet this raise still reaches B and not C.
    EXPECT_EQ(HeardFrom(event), "AB");
    EXPECT_EQ(HeardFrom(event), "AC");
    event.Clear();
    EXPECT_FALSE(event.HaveListener());
    EXPECT_EQ(HeardFrom(event), "");
}

TEST(Event, TellsOfTheSameListenerAndKeepsBoth) {
    TestGame game;
    game.ExpectError("register event muti times");
    Event event;
    Hearer a("A"), b("B");
    event += {&a, &Hearer::Hear};
    event += {&a, &Hearer::Hear};
    event += {&b, &Hearer::Hear};   // another target is no repeat
    EXPECT_EQ(game.Log().Count("register event muti times"), 1);
    // Removing takes away one of A's two registrations, so A is still heard once.
    event -= {&a, &Hearer::Hear};
    EXPECT_EQ(HeardFrom(event), "AB");

    a.then = [] { throw rt::Error("no"); };
    EXPECT_THROW((void)HeardFrom(event), rt::Error);   // reaches the raiser
    // The exception ends the raise before B's turn.
    EXPECT_EQ(Hearer::heard, "A");
}

TEST(Event, ListeningEndsWithEitherSide) {
    auto event = std::make_unique<Event>();
    Hearer a("A");
    struct Owner {
        // Declared before the listening, so it is built first and destroyed last, and the
        // registered address stays valid as long as the listening exists.
        Hearer hearer{"O"};
        Common::Listening listening;
        explicit Owner(Event& event) : listening(event, &hearer, &Hearer::Hear) {}
    };
    auto owner = std::make_unique<Owner>(*event);
    EXPECT_EQ(HeardFrom(*event), "O");
    owner.reset();
    EXPECT_EQ(HeardFrom(*event), "");

    event->AddListener(&a, &Hearer::Hear);
    owner = std::make_unique<Owner>(*event);
    a.then = [&] { owner.reset(); };   // gone before its turn in the same raise
    // Unlike B in the first test, who was removed by hand, a listener whose Listening has ended is
    // skipped even in the raise under way.
    EXPECT_EQ(HeardFrom(*event), "A");

    owner = std::make_unique<Owner>(*event);
    event.reset();
    // The event is gone already, so the Listening ends with nothing left to deregister from.
    owner.reset();
}
