/*
 * Deals the shirt numbers onto shuffled cards and notes each step in the save. Numbers come up in
 * the order they were passed in, while their places are shuffled anew for each object. To resume,
 * the constructor opens what lay open before the last draw, and `RepeatLastDraw` then runs that
 * draw again. `Confirm` clears the noted state and settles the count of transfers without a video.
 */
#include "game/career/transfer/NumberCards.h"

#include <algorithm>
#include <numeric>

#include "game/gamedata/FeatureTables.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/LocalDataBase.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Random.h"

namespace {

/// Transfers in a row that ended without a video.
constexpr const char* VideoIntervalKey = "transfer_number_video_interval";

/// The attackers' and midfielders' numbers first; none of `old`.
std::vector<int> OtherNumbers(const std::vector<int>& old) {
    std::vector<int> numbers;
    const auto take = [&](int number) {
        const bool fits = numbers.size() < NumberCards::Count && std::ranges::count(old, number) == 0 &&
                          std::ranges::count(numbers, number) == 0;
        if (fits) numbers.push_back(number);
        return fits;
    };
    const auto& classes = PZ::GameData::Features().TransferNumbers;
    // Kinds 2 and 1 give at most four numbers each, and only numbers that were really taken use up
    // that limit.
    for (auto [kind, most] : {std::pair{4, NumberCards::Count}, {3, NumberCards::Count}, {2, 4}, {1, 4}}) {
        if (!classes.contains(kind)) continue;
        for (const int number : classes.at(kind))
            if (most > 0 && take(number)) --most;
    }
    while (numbers.size() < NumberCards::Count) take(rt::Random::Shared().Int(1, 100));
    return numbers;
}

}   // namespace

// `ShuffledPlaces` reads the size of `cards`, so `cards` has to stay declared before
// `squaredIndices`.
NumberCards::NumberCards(std::vector<int> offered, int legendaryNumber)
    : numbers(std::move(offered)),
      legendaryNumber(legendaryNumber),
      allCaped(LocalDataBase::PickNumberAllCaped()),
      cards(std::min<size_t>(numbers.size(), Count)),
      squaredIndices(ShuffledPlaces()),
      videoInterval(EasySave::GetInt(VideoIntervalKey, 0)) {
    if (const std::vector<int> stored = LocalDataBase::PickNumberRefreshed(); stored.size() == Count)
        newNums = stored;

    // After a refresh or the armband for all, no card may stay face down, whatever progress is
    // stored.
    if (IsRefreshed() || allCaped)
        TurnFaceDown(Count);
    else   // a double draw stores 6, though only the free three lay open before it
        TurnFaceDown(LocalDataBase::PickNumberDoubled() ? DrawCount : LocalDataBase::PickNumber3X3Progress());
    if (IsRefreshed()) DealRefreshed(ShuffledPlaces());
}

bool NumberCards::IsDoubleDrawOffered() const {
    // With a limit of 2 the offer comes at 3. A double draw then leaves 1, so it takes two more
    // transfers without a video to come back.
    return videoInterval > PZ::ABTest::TransferNumberVideoNewCount();
}

NumberCards::Places NumberCards::RepeatLastDraw() {
    if (allCaped) return MakeAllCaptain();
    return IsRefreshed() ? Refresh() : Draw(LocalDataBase::PickNumberDoubled());
}

NumberCards::Places NumberCards::Draw(bool doubled) {
    // Noted before any card turns: a second single draw stores 3, and a new object opens three
    // cards before it repeats the draw.
    LocalDataBase::SetPickNumber3X3Progress(doubled ? DoubleDrawCount : Size() - FaceDownCount());
    LocalDataBase::SetPickNumberDoubled(doubled);
    const Places turned = TurnFaceDown(doubled ? DoubleDrawCount : DrawCount);
    if (doubled)
        confirmInverval = videoInterval - 2;
    else if (FaceDownCount() < DoubleDrawCount)
        confirmInverval = FaceDownCount() == 0 ? -2 : 0;
    return turned;
}

NumberCards::Places NumberCards::Refresh() {
    if (!IsRefreshed()) {
        newNums = OtherNumbers(numbers);
        const auto captain = newNums.begin() + rt::Random::Shared().Int(0, Count);
        // Moves the chosen number to the end and keeps the order of the rest: from index 2 it goes
        // to 8, and those at 3 to 8 move down by one.
        std::rotate(captain, captain + 1, newNums.end());
        LocalDataBase::SetPickNumberRefreshed(newNums);
    }
    const Places places = ShuffledPlaces();
    DealRefreshed(places);
    return places;
}

NumberCards::Places NumberCards::MakeAllCaptain() {
    allCaped = true;
    LocalDataBase::SetPickNumberAllCaped(true);
    // The numbers stay where they are; the places only tell the order in which all cards turn.
    return ShuffledPlaces();
}

void NumberCards::Confirm(int number, const std::string& captainKey) {
    LocalDataBase::SetPickNumber3X3Progress(0);
    LocalDataBase::SetPickNumberDoubled(false);
    LocalDataBase::SetPickNumberRefreshed({});
    LocalDataBase::SetPickNumberAllCaped(false);
    // Without a refresh, `legendaryNumber` is still the one passed in, so it alone does not set
    // the key.
    if (allCaped || (IsRefreshed() && number == legendaryNumber)) EasySave::SetInt(captainKey, 1);
    const bool sawNoVideo = FaceDownCount() == Count - DrawCount;
    EasySave::SetInt(VideoIntervalKey, sawNoVideo ? videoInterval + 1 : confirmInverval);
}

NumberCards::Places NumberCards::TurnFaceDown(int count) {
    Places turned;
    for (; count > 0 && !squaredIndices.empty(); --count) {
        turned.push_back(squaredIndices.back());
        // Counts the open cards before the pop: with six of nine face down, the next number is at
        // index 3.
        cards[turned.back()] = numbers[Size() - FaceDownCount()];
        squaredIndices.pop_back();
    }
    return turned;
}

NumberCards::Places NumberCards::ShuffledPlaces() const {
    Places places(cards.size());
    std::iota(places.begin(), places.end(), 0);
    rt::Random::Shared().Shuffle(std::span(places));
    return places;
}

void NumberCards::DealRefreshed(const Places& places) {
    legendaryNumber = newNums.back();
    // Fewer cards skip the front of the list: seven start at index 2, so the captain's number
    // still turns last.
    for (size_t turn = 0; turn < places.size(); ++turn)
        cards[places[turn]] = newNums[Count - places.size() + turn];
}
