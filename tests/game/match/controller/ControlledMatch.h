#pragma once

#include <string>
#include <vector>

#include "game/match/controller/GameView.h"
#include "tests/game/match/PlayedMatch.h"

/// A played match as its controller sees it: windows, HUD and the ends of levels.
class ControlledMatch : public PlayedMatch {
public:
    /// `flags`: lines of key=value that are served.
    explicit ControlledMatch(const DirectMatch& which, const std::string& flags = "");

    PZ::GameView& View() const { return *PZ::GameView::Current(); }
    static bool IsOpen(const char* window);
    /// Until it has come to rest; cutscenes play to their end meanwhile.
    [[nodiscard]] bool ReachWindow(const char* window, double longest = 30);
    /// Taps a node of that window, or of the HUD.
    void Press(const char* window, std::string_view node);
    void PressHud(std::string_view path);
    bool HudShows(std::string_view path) const;
    std::string HudSays(std::string_view path) const;

    /// Swipes to where the engine suggests; at the goal when a boost has turned the sector there.
    void KickAsSuggested();
    /// Past the sector's rule, high over the nearer touchline.
    void KickOutOfPlay();
    /// The engine's own end of a level; returns when the controller has heard of it.
    [[nodiscard]] bool WinLevel();
    /// In the engine's name: a goal by the hero, a lost level.
    void TellGoal(bool isSeen = true);
    static void TellLoss();

    /// What the engine was told under this key, in order.
    static std::vector<std::string> SentSettings(std::string_view key);
    template <class Message>
    static std::vector<Message> SentAs(OpCode op) {
        std::vector<Message> messages;
        for (const std::string& body : Sent(op)) messages.emplace_back().ParseFromString(body);
        return messages;
    }
    /// The cutscenes so far, by name.
    std::vector<std::string> Cutscenes();
};
