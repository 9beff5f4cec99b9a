#pragma once

#include <optional>
#include <string>
#include <vector>

/// The nine cards of the shirt number choice: which number lies where, and what the player has paid for.
///
/// Every draw is noted in the save. A new object turns the cards from before the last draw; `RepeatLastDraw`
/// does the rest. Only the numbers come back, not their places.
class NumberCards {
public:
    static constexpr int Count = 9, DrawCount = 3, DoubleDrawCount = 6;
    using Places = std::vector<int>;   // of the cards that turn, in their order

    /// `numbers` in the order in which they come to light.
    NumberCards(std::vector<int> numbers, int legendaryNumber);

    /// None while it lies face down.
    std::optional<int> NumberAt(int place) const { return cards[place]; }
    int Size() const { return static_cast<int>(cards.size()); }
    int FaceDownCount() const { return static_cast<int>(squaredIndices.size()); }
    int LegendaryNumber() const { return legendaryNumber; }
    bool IsCaptain(int number) const { return allCaped || number == legendaryNumber; }
    bool IsRefreshed() const { return !newNums.empty(); }
    bool IsAllCaptain() const { return allCaped; }
    /// For a player who has gone without videos for several transfers.
    bool IsDoubleDrawOffered() const;

    /// The free draw, or what was bought last.
    Places RepeatLastDraw();
    Places Draw(bool doubled);
    /// Nine other numbers, one of them the captain's.
    Places Refresh();
    Places MakeAllCaptain();

    /// Ends the choice. `captainKey` is set when the armband was bought; the season's own number needs none.
    void Confirm(int number, const std::string& captainKey);

private:
    Places TurnFaceDown(int count);
    Places ShuffledPlaces() const;
    void DealRefreshed(const Places& places);

    std::vector<int> numbers;
    std::vector<int> newNums;   // after a refresh; the captain's is the last
    int legendaryNumber;
    bool allCaped;   // sic
    std::vector<std::optional<int>> cards;
    Places squaredIndices;   // face down
    int videoInterval;
    int confirmInverval = 0;   // sic
};
