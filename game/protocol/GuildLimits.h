#pragma once

/// What game and server both hold a guild to. Lengths count UTF-16 units.
namespace GuildLimits {

constexpr int LeastLevel = 21, HighestLevelLimit = 100;   // progress of a career
constexpr int Price = 100;                                // medals
constexpr int ShortestName = 3, LongestName = 20;
constexpr int LongestFlag = 40, LongestDescription = 200, LongestChat = 30;
constexpr int MostGifts = 30;   // that wait for one player
constexpr int KeptTexts = 50;   // in a guild's chat, and as many of the server's news

}   // namespace GuildLimits

/// What the server itself says in a guild's chat: this mark, one of the letters, and the name that it is
/// about. Players cannot write the mark.
namespace GuildNews {

constexpr char Mark = '\x01';
constexpr char Joined = 'j', Left = 'l', Leads = 'c';
constexpr char Asks = 'a';   // to come back: the leader has removed him

}   // namespace GuildNews
