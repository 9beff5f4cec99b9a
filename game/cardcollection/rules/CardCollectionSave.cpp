/*
 * Keeps the album in EasySave as plain integers and comma-separated strings, and reads them back
 * at each call, so a replaced save takes effect at once. Lists are changed by parsing the whole
 * text, editing the result and writing it back. Only the collected cards are kept parsed between
 * calls, checked against the stored text. EnsureForEvent must come before an event's other
 * changes, because a new event id wipes the cards, stars, pity and waiting rewards. Rewards wait
 * in queues that grow at the back and are taken from the front.
 */
#include "game/cardcollection/rules/CardCollectionSave.h"

#include <algorithm>
#include <set>

#include "game/cardcollection/rules/AlbumKeys.h"
#include "game/cardcollection/rules/CardCollectionConfig.h"
#include "game/net/save/EasySave.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"

using Album = CardCollectionSave;

namespace {

using Tokens = std::vector<std::string>;

// A missing key counts as 0. The sum is not clamped here, so a caller that needs a lower limit
// checks before the call. The returned sum spares TrySpendStars and the round counters a second
// read.
int AddTo(const char* key, int value) {
    const int sum = EasySave::GetInt(key, 0) + value;
    EasySave::SetInt(key, sum);
    return sum;
}

// Blank parts are dropped, so " 3-12,,4-1" gives "3-12" and "4-1", and an empty text gives an
// empty list instead of one empty token.
Tokens ReadTokens(const char* key) {
    Tokens tokens;
    for (const std::string& token : rt::Split(EasySave::GetString(key, ""), Album::CardSeparator))
        if (!rt::Trim(token).empty()) tokens.emplace_back(rt::Trim(token));
    return tokens;
}

// An empty list is written as an empty string, which HasNewBinder relies on. Tokens are not
// escaped, so they must not contain the comma.
void FlushTokens(const char* key, const Tokens& tokens) {
    std::string text;
    for (const std::string& token : tokens) {
        if (!text.empty()) text += Album::CardSeparator;
        text += token;
    }
    EasySave::SetString(key, text);
}

bool HasToken(const char* key, const std::string& token) {
    return std::ranges::count(ReadTokens(key), token) > 0;
}

// Treats the list as a set: a token already there is not added again and nothing is written. A new
// one goes to the end.
void AddToken(const char* key, const std::string& token) {
    Tokens tokens = ReadTokens(key);
    if (std::ranges::count(tokens, token) > 0) return;
    tokens.push_back(token);
    FlushTokens(key, tokens);
}

// Removes each equal copy, and writes only if something was removed. The result becomes the "was
// new" answer of MarkCardViewed and MarkBinderViewed.
bool RemoveToken(const char* key, const std::string& token) {
    Tokens tokens = ReadTokens(key);
    if (std::erase(tokens, token) == 0) return false;
    FlushTokens(key, tokens);
    return true;
}

/// "4:1"
std::optional<std::pair<int, int>> TwoNumbers(const std::string& token, char separator) {
    // With ':' as separator, "4:1" gives 4 and 1, while "4", "4:1:2" and "4:x" give nothing.
    // Ranges are left to the caller.
    const Tokens parts = rt::Split(token, separator);
    std::pair<int, int> numbers;
    if (parts.size() != 2 || !rt::TryParse(parts[0], numbers.first) ||
        !rt::TryParse(parts[1], numbers.second))
        return std::nullopt;
    return numbers;
}

/// Follows the stored text, whoever changed it: a copy from the cloud replaces the whole save.
const std::set<std::string>& Collected() {
    // The reference points into the shared cache, whose content is replaced by the first call
    // after the stored text has changed. Take a copy to keep or edit the set.
    struct Cache {
        std::string readFrom;
        std::set<std::string> collected;
    };
    static rt::Static<Cache> cache;
    const std::string stored = EasySave::GetString(albumKey::cards, "");
    // Comparing the text replaces any explicit invalidation: writers just store the new string,
    // and the next call here parses it.
    if (stored == cache->readFrom) return cache->collected;
    *cache = {stored, {}};
    // The new text is remembered before the parsing, so a damaged token is logged once for each
    // changed text and not at each lookup. Both ids must be above 0. The token is built again from
    // its numbers so that its spelling matches what IsCollected looks for.
    for (const std::string& token : ReadTokens(albumKey::cards)) {
        const auto ids = TwoNumbers(token, Album::CardIdSeparator);
        if (ids && ids->first > 0 && ids->second > 0)
            cache->collected.insert(Album::Token(ids->first, ids->second));
        else
            rt::Log::Error("[CardCollection] bad card token: {0}", token);
    }
    return cache->collected;
}

bool IsBagType(int type) {
    return type >= CardCollectionConfig::BagTypeCommon && type <= CardCollectionConfig::BagTypeLegendary;
}

// Stars 1, 2 and 3 give the bits 1, 2 and 4. Any other star gives 0, so marking it changes nothing
// and testing it is false.
int BitOfStar(int cardStar) {
    return cardStar >= 1 && cardStar <= 3 ? 1 << (cardStar - 1) : 0;
}

}   // namespace

// --- Event and round

int Album::EventId() {
    return EasySave::GetInt(albumKey::event, 0);
}

void Album::EnsureForEvent(int eventId, int defaultLastClaimedScene) {
    if (eventId < 1)
        return rt::Log::Error("[CardCollection] EnsureForEvent skipped: invalid event id {0}", eventId);
    // Written before the comparison below, so an album that is kept gets the version too.
    EasySave::SetInt(albumKey::version, EncodeVersion);
    // The same event keeps its whole album, which makes repeated calls harmless to progress.
    if (eventId == EventId()) return;
    StartAfresh(eventId, defaultLastClaimedScene);
    // StartAfresh does not touch the figures of the round, so they are cleared separately.
    ClearRoundStats();
}

// Event id 0 makes IsInitialized false, so the next EnsureForEvent with a valid id starts a new
// album.
void Album::ResetAll() {
    StartAfresh(0, 0);
}

void Album::StartAfresh(int eventId, int lastClaimedScene) {
    using namespace albumKey;
    EasySave::SetInt(event, eventId);
    SetRound(1);
    // The prefix is needed: the parameter of the same name hides the key that the using directive
    // brings in.
    EasySave::SetInt(albumKey::lastClaimedScene, lastClaimedScene);
    // Join progress 0 means "not recorded", which lets the card flags record it again for the new
    // event.
    for (const char* key : {stars, progress, joinProgress, wildcards, storeMark}) EasySave::SetInt(key, 0);
    for (const char* key : {bags, bonuses, exhaustRound, closed}) EasySave::SetString(key, "");
    ClearCards();
    ClearPity();
}

// The waiting lists are parsed to be counted, so damaged tokens are left out of the numbers and
// logged on the way.
std::string Album::Dump() {
    return rt::Format(
        "event={0} round={1} stars={2} progress={3} lastClaimedScene={4} cards={5} pity={6}/{7}/{8} "
        "pendingBags={9} "
        "pendingBonus={10} pendingWildcards={11} bonusExhaust={12} closed={13} joinProgress={14}",
        EventId(), Round(), StarBalance(), CollectionProgress(), LastClaimedScene(), CollectedCount(),
        GetPity(1), GetPity(2), GetPity(3), int(PendingBags().size()), PendingBonusCount(),
        PendingWildcardCount(), EasySave::GetString(albumKey::exhaustRound, ""),
        EasySave::GetString(albumKey::closed, ""), JoinProgress());
}

int Album::Round() {
    return EasySave::GetInt(albumKey::round, 1);
}
void Album::SetRound(int round) {
    EasySave::SetInt(albumKey::round, round);
}
int Album::CollectionProgress() {
    return EasySave::GetInt(albumKey::progress, 0);
}
void Album::AddCollectionProgress(int value) {
    AddTo(albumKey::progress, value);
}
int Album::LastClaimedScene() {
    return EasySave::GetInt(albumKey::lastClaimedScene, 0);
}
void Album::MarkSceneClaimed(int sceneId) {
    if (sceneId > LastClaimedScene()) EasySave::SetInt(albumKey::lastClaimedScene, sceneId);
}
int Album::JoinProgress() {
    return EasySave::GetInt(albumKey::joinProgress, 0);
}
// Zero and below are ignored because 0 stands for "not recorded". Within this class only
// StartAfresh puts it back to 0.
void Album::SetJoinProgress(int progress) {
    if (progress > 0) EasySave::SetInt(albumKey::joinProgress, progress);
}

// --- Stars

int Album::StarBalance() {
    return EasySave::GetInt(albumKey::stars, 0);
}

// A negative value is logged and refused, so that spending goes through the balance check of
// TrySpendStars. Zero returns quietly without raising the store mark.
void Album::AddStars(int value) {
    if (value < 0)
        rt::Log::Error("[CardCollection] AddStars rejected negative value {0}, use TrySpendStars", value);
    if (value <= 0) return;
    AddTo(albumKey::stars, value);
    SetStoreNotification(true);
}

// Refuses without any change when the balance is too small, so the balance cannot go below 0 here.
// An amount of 0 succeeds and leaves the store mark alone.
bool Album::TrySpendStars(int amount) {
    if (amount == 0) return true;
    if (amount < 0 || StarBalance() < amount) return false;
    // The mark goes out once the rest no longer buys the cheapest bag. If that cost 20, spending
    // 35 of 50 would leave 15 and clear it, while spending 20 would leave 30 and keep the mark as
    // it was.
    if (AddTo(albumKey::stars, -amount) < CardCollectionConfig::MinStoreBagStars())
        SetStoreNotification(false);
    return true;
}

bool Album::StoreNotification() {
    return EasySave::GetInt(albumKey::storeMark, 0) != 0;
}
void Album::SetStoreNotification(bool value) {
    EasySave::SetInt(albumKey::storeMark, value);
}

// --- Cards

std::string Album::Token(int binderId, int cardId) {
    return rt::ToText(binderId) + CardIdSeparator + rt::ToText(cardId);
}
bool Album::IsCollected(int binderId, int cardId) {
    return Collected().contains(Token(binderId, cardId));
}

void Album::CollectCard(int binderId, int cardId) {
    // A copy, because the cache must go on matching the text it was read from. The write below
    // changes that text, and the next Collected call parses it anew.
    std::set<std::string> cards = Collected();
    // A duplicate stops here, so a card already viewed is not marked as new again.
    if (!cards.insert(Token(binderId, cardId)).second) return;
    // The set is sorted as text, so "10-1" is stored before "2-1"; the order does not tell when a
    // card was won. Damaged tokens are not in the set and vanish with this write.
    FlushTokens(albumKey::cards, {cards.begin(), cards.end()});
    AddToken(albumKey::newCards, Token(binderId, cardId));
    AddToken(albumKey::newBinders, rt::ToText(binderId));
}

int Album::CollectedCount() {
    return static_cast<int>(Collected().size());
}

// Goes through the configured cards of the binder, so a stored card that the configuration does
// not list is not counted here, though the total above includes it.
int Album::CollectedCount(int binderId) {
    return static_cast<int>(std::ranges::count_if(
        CardCollectionConfig::GetBinderCards(binderId),
        [](const CardCollectionBinderCard& card) { return IsCollected(card.BinderId, card.CardId); }));
}

// The marks go too, or cards no longer owned would still show as new. The cache needs no reset,
// since it notices the changed text.
void Album::ClearCards() {
    EasySave::SetString(albumKey::cards, "");
    ClearNewMarks();
}

bool Album::IsCardNew(int binderId, int cardId) {
    return HasToken(albumKey::newCards, Token(binderId, cardId));
}
bool Album::IsBinderNew(int binderId) {
    return HasToken(albumKey::newBinders, rt::ToText(binderId));
}
bool Album::HasNewBinder() {
    return !EasySave::GetString(albumKey::newBinders, "").empty();
}
bool Album::MarkCardViewed(int binderId, int cardId) {
    return RemoveToken(albumKey::newCards, Token(binderId, cardId));
}
// Card marks and binder marks are separate lists: viewing a binder leaves its cards new, and
// viewing its last new card leaves the binder new.
bool Album::MarkBinderViewed(int binderId) {
    return RemoveToken(albumKey::newBinders, rt::ToText(binderId));
}

void Album::ClearNewMarks() {
    EasySave::SetString(albumKey::newCards, "");
    EasySave::SetString(albumKey::newBinders, "");
}

// Each star has its own key, made of the prefix and the star's number. ClearPity resets stars 1 to
// 3 only.
int Album::GetPity(int cardStar) {
    return EasySave::GetInt(albumKey::pity + rt::ToText(cardStar), 0);
}
void Album::SetPity(int cardStar, int value) {
    EasySave::SetInt(albumKey::pity + rt::ToText(cardStar), value);
}
void Album::ClearPity() {
    for (const int star : {1, 2, 3}) SetPity(star, 0);
}

// --- Won and not yet shown

std::vector<int> Album::PendingBags() {
    std::vector<int> bags;
    for (const std::string& token : ReadTokens(albumKey::bags))
        IsBagType(rt::ToInt(token)) ? bags.push_back(rt::ToInt(token))
                                    : rt::Log::Error("[CardCollection] bad pending bag token: {0}", token);
    return bags;
}

// New bags go behind those waiting, and equal types are kept, since each entry is one bag. A bad
// type is logged and skipped without stopping the rest.
void Album::AddPendingBags(const std::vector<int>& bagTypes) {
    if (bagTypes.empty()) return;
    std::vector<int> bags = PendingBags();
    for (const int type : bagTypes)
        IsBagType(type) ? bags.push_back(type)
                        : rt::Log::Error("[CardCollection] bad pending bag type: {0}", type);
    FlushPendingBags(bags);
}

// Drops the oldest bag, the front one of PendingBags. With nothing waiting, nothing is written.
void Album::RemoveFirstPendingBag() {
    const std::vector<int> bags = PendingBags();
    if (!bags.empty()) FlushPendingBags({bags.begin() + 1, bags.end()});
}

void Album::FlushPendingBags(const std::vector<int>& bags) {
    Tokens tokens;
    for (const int type : bags) tokens.push_back(rt::ToText(type));
    FlushTokens(albumKey::bags, tokens);
}

void Album::ClearPendingBags() {
    FlushPendingBags({});
}

int Album::PendingWildcardCount() {
    return std::max(0, EasySave::GetInt(albumKey::wildcards, 0));
}
// Adds to the clamped count instead of the raw value: if -2 were stored, adding 3 would give 3 and
// not 1.
void Album::AddPendingWildcards(int count) {
    if (count > 0) EasySave::SetInt(albumKey::wildcards, PendingWildcardCount() + count);
}
void Album::RemovePendingWildcard() {
    if (HasPendingWildcards()) AddTo(albumKey::wildcards, -1);
}
void Album::ClearPendingWildcards() {
    EasySave::SetInt(albumKey::wildcards, 0);
}

std::vector<CardCollectionPendingBonus> Album::PendingBonuses() {
    std::vector<CardCollectionPendingBonus> bonuses;
    for (const std::string& token : ReadTokens(albumKey::bonuses)) {
        Tokens parts =
            rt::Split(token, ':');   // progress, binder, and perhaps whether it is the whole album's
        // A token of two parts gets an empty third one, which is read as "not full": "5:3" means
        // progress 5, binder 3, false. "5:0:1" is valid as well, but "0:3:1" is refused because
        // progress must be above 0.
        if (parts.size() == 2) parts.emplace_back();
        int progress = 0, binder = 0, full = 0;
        if (parts.size() == 3 && rt::TryParse(parts[0], progress) && rt::TryParse(parts[1], binder) &&
            (parts[2].empty() || rt::TryParse(parts[2], full)) && progress > 0 && binder >= 0)
            bonuses.push_back({progress, binder, full != 0});
        else
            rt::Log::Error("[CardCollection] bad pending bonus token: {0}", token);
    }
    return bonuses;
}

// Only looks. The bonus stays in front until RemoveFirstPendingBonus is called, so an interrupted
// claim can be taken up again.
std::optional<CardCollectionPendingBonus> Album::PeekPendingBonus() {
    const auto bonuses = PendingBonuses();
    return bonuses.empty() ? std::nullopt : std::optional(bonuses.front());
}

void Album::AddPendingBonusCore(int progress, int binderId, bool isFull) {
    if (progress <= 0) return rt::Log::Error("[CardCollection] bad pending bonus progress: {0}", progress);
    auto bonuses = PendingBonuses();
    // The checks match those of PendingBonuses: a negative binder is stored as 0, since the reader
    // would reject it and the bonus would be lost.
    bonuses.push_back({progress, std::max(0, binderId), isFull});
    FlushPendingBonuses(bonuses);
}

void Album::RemoveFirstPendingBonus() {
    const auto bonuses = PendingBonuses();
    if (!bonuses.empty()) FlushPendingBonuses({bonuses.begin() + 1, bonuses.end()});
}

// Writes the three-part form each time, so progress 5, binder 3 and a full bonus become "5:3:1".
void Album::FlushPendingBonuses(const std::vector<CardCollectionPendingBonus>& bonuses) {
    Tokens tokens;
    for (const auto& [progress, binder, isFull] : bonuses)
        tokens.push_back(rt::Format("{0}:{1}:{2}", progress, binder, int(isFull)));
    FlushTokens(albumKey::bonuses, tokens);
}

// --- The end

std::optional<bool> Album::TryGetBonusExhaustRound(int round) {
    const std::string stored = EasySave::GetString(albumKey::exhaustRound, "");
    if (round <= 0 || stored.empty()) return std::nullopt;
    const auto record = TwoNumbers(stored, ':');
    if (!record) rt::Log::Error("[CardCollection] bad bonus exhaust round token: {0}", stored);
    if (!record || record->first != round) return std::nullopt;
    return record->second != 0;
}

// Overwrites the record of the round before. Rounds below 1 are ignored.
void Album::SetBonusExhaustRound(int round, bool exhausted) {
    if (round >= 1) EasySave::SetString(albumKey::exhaustRound, rt::Format("{0}:{1}", round, int(exhausted)));
}

int Album::ClosedRound() {
    return std::max(0, rt::ToInt(EasySave::GetString(albumKey::closed, "")));
}
void Album::SetClosed(int round) {
    if (round > 0) EasySave::SetString(albumKey::closed, rt::ToText(round));
}

// An album of another event never closes this one. Otherwise it is closed either by SetClosed or
// by itself from round 3 on, when the current round is recorded as exhausted. In round 3 with
// "3:1" stored, a waiting bonus still keeps the event open until it is removed. Without a record
// for the round the event stays open.
bool Album::IsClosedForEvent(int eventId) {
    if (!IsForEvent(eventId)) return false;
    return IsClosed() ||
           (Round() >= 3 && !HasPendingBonus() && TryGetBonusExhaustRound(Round()).value_or(false));
}

// --- Figures

int Album::StatsRound() {
    return EasySave::GetInt(albumKey::statsRound, 0);
}
int Album::StatsStartLevel() {
    return EasySave::GetInt(albumKey::statsLevel, 0);
}
int Album::StatsBagCount() {
    return EasySave::GetInt(albumKey::statsBags, 0);
}

// Sets the round and start level and puts the four counters, including the bits of finished stars,
// back to 0.
void Album::ResetRoundStats(int round, int startLevel) {
    EasySave::SetInt(albumKey::statsRound, round);
    EasySave::SetInt(albumKey::statsLevel, startLevel);
    for (const char* key :
         {albumKey::statsBags, albumKey::statsBinders, albumKey::statsTurn, albumKey::statsDone})
        EasySave::SetInt(key, 0);
}

int Album::AddStatsBag() {
    return AddTo(albumKey::statsBags, 1);
}
int Album::AddStatsBinder() {
    return AddTo(albumKey::statsBinders, 1);
}
int Album::AddStatsStarTurn() {
    return AddTo(albumKey::statsTurn, 1);
}
bool Album::IsStatsStarDone(int cardStar) {
    return EasySave::GetInt(albumKey::statsDone, 0) & BitOfStar(cardStar);
}
// Adds the star's bit and keeps the others: stars 1 and 3 together give 1 | 4 = 5. Marking a star
// twice changes nothing.
void Album::MarkStatsStarDone(int cardStar) {
    EasySave::SetInt(albumKey::statsDone, EasySave::GetInt(albumKey::statsDone, 0) | BitOfStar(cardStar));
}
