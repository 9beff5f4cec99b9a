/*
 * Turns the season plan, one JSON file, into the CSV tables of scenes and levels for the career,
 * the daily matches, the minigame and the road of tournaments, and into those of the legends.
 * WriteCareer parses the plan and hands it to Career, whose Write runs one Add method for each
 * part. A scene goes into its scene table and its levels into a LevelTable, which works out minute
 * and score at the start of each level from the final score. Levels come from one shared pool, so
 * the order of the parts matters; texts are stored apart, and the tables carry only their ids.
 */
#include <algorithm>
#include <nlohmann/json.hpp>
#include <span>

#include "runtime/core/Error.h"
#include "runtime/core/Text.h"
#include "tools/contentc/tables/Tables.h"

namespace content {
namespace {

using nlohmann::json;

// Both the path that is read and the name that errors report.
constexpr const char* source = "assets/world/seasons.json";
// LevelTable writes its rows in exactly this order, so a new column must be added to both calls of
// Row there as well.
constexpr const char* levelHeader = "scene,level,minute,myScore,oppoScore,plot,myPenalties,oppoPenalties";
constexpr const char* dressing = "match_day";   // stadium data of every match
constexpr int menuLoops = 3;
constexpr size_t shootOutLevels = 3;

struct Score {
    int own = 0, other = 0;
};

Score ReadScore(const std::string& text) {
    const auto parts = rt::Split(text, '-');
    // "2-1" gives {2, 1}. Anything that does not split into two parts stops the run.
    if (parts.size() != 2) throw rt::DataError(source, "a score is own-other, not " + text);
    return {rt::ToInt(parts[0]), rt::ToInt(parts[1])};
}

/// The opponents' goals before this level, two at a time at most. The single one of a match that is won falls
/// by turns before the last level, after it, or first of all.
int GoalsAgainst(int scene, const Score& final, int level, int count) {
    // With three levels, a single goal against counts from the third level on if scene % 3 is 0,
    // shows up in no level if it is 1, and stands from the first level on if it is 2.
    const int before[] = {count - 1, count, 0};
    if (final.other == 1 && final.own > 1) return level >= before[scene % 3];
    // The goals are shared out over the levels, rounded down. Five goals over two levels give
    // min(5 * 1 / 2, 2) = 2 before the first and min(5, 4) = 4 before the second; the fifth is
    // never shown.
    return std::min(final.other * (level + 1) / count, 2 * (level + 1));
}

/// The player scores once in every level, so the last one starts one goal short of the final score.
Score AtStart(int scene, const Score& final, int level, int count) {
    // A final score of 3 with two levels starts them at 1 and 2 goals. Levels count from 0, and
    // final.own must be at least count, or the first score would be negative.
    return {final.own - count + level, GoalsAgainst(scene, final, level, count)};
}

/// Spread over the match up to its last minute, different in each scene, rising within it.
int Minute(int scene, int level, int count) {
    // The scene shifts the whole row by 8 to 83 before the division. Scene 1 with three levels
    // gives 25 / 3 + 3 = 11, then 41 and 71. With up to three levels the result stays within 90.
    return (90 * level + 8 + scene * 17 % 76) / count + 3;
}

std::string LessonId(const std::string& situation) {
    return "Lesson_" + situation;
}

/// Levels of one mode, with a scene's list on every call.
class LevelTable {
public:
    /// `lessons`: what a situation says where its scene has no lesson.
    LevelTable(const std::string& name, LevelPool& pool, const json& lessons)
        : table("gamedata/B/" + name + ".csv", levelHeader), pool(pool), lessons(lessons) {}

    /// `lesson`: the id of a text that its levels show in place of a drawn line.
    void Add(int scene, std::span<const int> levels, const Score& final, const std::string& lesson = "") {
        constexpr int noPenalties = -1;
        const int count = static_cast<int>(levels.size());
        // Checked before the first row is written, because AtStart takes one goal off the final
        // score for each level.
        if (final.own < count)
            throw rt::DataError(
                source, rt::Format("scene {0} of {1}: {2} levels need a score of as many goals, not {3}",
                                   scene, table.Name(), count, final.own));
        for (int level = 0; level < count; ++level) {
            const Score start = AtStart(scene, final, level, count);
            const std::string& situation = pool.SituationOf(levels[level]);
            // A lesson given by the scene wins. Without one, the level shows the text for its
            // situation if the plan has one, and otherwise the column stays empty.
            table.Row(scene, levels[level], Minute(scene, level, count), start.own, start.other,
                      lesson.empty() && lessons.contains(situation) ? LessonId(situation) : lesson,
                      noPenalties, noPenalties);
        }
    }

    /// The next free levels of these kinds.
    void Add(int scene, const std::vector<std::string>& kinds, const Score& final) {
        std::vector<int> levels;
        // The order of the kinds is the order of the levels within the match.
        for (const std::string& kind : kinds) levels.push_back(pool.Take(kind));
        Add(scene, levels, final);
    }

    /// The end of a shoot-out: he draws level, saves, and scores the winner.
    void AddShootOut(int scene, std::span<const int, shootOutLevels> levels, const Score& inPlay,
                     const Score& penalties) {
        constexpr int extraTimeOver = 120;
        // Assumes a shoot-out won by one. At 5-4 the first kick is taken at 3-4 and makes it 4-4;
        // the save leaves the score alone, so the winning kick starts from 4-4 too.
        const std::pair<int, const char*> kicks[shootOutLevels] = {{penalties.own - 2, "ShootOut_Level"},
                                                                   {penalties.own - 1, "ShootOut_Save"},
                                                                   {penalties.own - 1, "ShootOut_Win"}};
        for (size_t kick = 0; kick < shootOutLevels; ++kick)
            table.Row(scene, levels[kick], extraTimeOver, inPlay.own, inPlay.other, kicks[kick].second,
                      kicks[kick].first, penalties.other);
    }

    CsvText table;

private:
    // Only references are kept here, so the pool and the parsed plan must outlive the table.
    LevelPool& pool;
    const json& lessons;
};

// Maps the plan's name of a stage to the id of its text. An unknown name stops the run instead of
// leaving an id without a text in the table.
const char* StageId(const std::string& stage) {
    const std::pair<const char*, const char*> stages[] = {
        {"Qualifier", "CompName_Qualifier"}, {"Group_Stage", "CompName_Group_Stage"},
        {"Round16", "CompName_Round16"},     {"QTR", "CompName_QTR"},
        {"Semi", "CompName_Semi"},           {"Final", "CompName_Final"}};
    for (const auto& [name, id] : stages)
        if (stage == name) return id;
    throw rt::DataError(source, "no stage " + stage);
}

// Collects the tables in memory while the counters hand out ids. The counters are never set back,
// so Write is meant to run once for each object.
class Career {
public:
    Career(const World& world, LevelPool& pool, Texts& texts, const json& all)
        : world(world),
          pool(pool),
          texts(texts),
          all(all),
          levels("levels", pool, all.at("lessons")),
          dailyLevels("levels0", pool, all.at("lessons")),
          minigameLevels("levels3001", pool, all.at("lessons")),
          roadLevels("levels2022", pool, all.at("lessons")) {}

    CsvTexts Write() {
        // Stored under the same ids that LevelTable puts in its plot column through LessonId.
        for (const auto& [situation, text] : all.at("lessons").items())
            texts.Add(LessonId(situation), text.get<std::string>());
        // Seasons ask the pool for the levels of a given match, while the parts below also take
        // free ones by kind. The scenes number themselves across all seasons, so the order of
        // seasons in the plan decides which levels a match gets.
        for (const json& season : all.at("seasons")) AddSeason(season);
        AddMinigame(all.at("minigame"));   // first: it asks for the rarest levels
        AddDaily(all.at("daily"));
        AddRoad(all.at("road"));
        AddLegends();
        return {scenes,
                levels.table,
                seasons,
                dailyScenes,
                dailyLevels.table,
                minigameScenes,
                minigameLevels.table,
                roadScenes,
                roadLevels.table,
                chapters,
                chapterImages,
                unlocks,
                rotation,
                legendary,
                legendarySeasons};
    }

private:
    /// Gives a scene's text an id, "" when there is none.
    std::string TextOf(const json& scene, const char* field, const std::string& id) {
        // The field is part of the id: the "start" text of "Scene_3" becomes "Scene_3_start". The
        // id is returned, not the text.
        if (!scene.contains(field)) return "";
        texts.Add(id + "_" + field, scene.at(field).get<std::string>());
        return id + "_" + field;
    }

    void AddSeason(const json& season) {
        // The count goes up before its first use, so ids start at 1. AddScene reads the same
        // counter, which is why the scenes are added while this season is still the current one.
        const std::string title = rt::Format("Season_{0}_title", ++seasonId);
        texts.Add(title, season.at("title").get<std::string>());
        auto offers = season.at("offers").get<std::vector<std::string>>();
        // The table has six club columns. Fewer offers are filled up with empty cells so that
        // later columns stay in place; a seventh would be cut off.
        offers.resize(6);
        seasons.Start();
        seasons.Add(seasonId);
        seasons.AddAll(offers);
        // The cells follow the header from Replacement to MainmenuTimeline. The two empty ones are
        // Cutscenes and CutscenesStr. The menu loops take turns: seasons 1 to 4 get menu_season1,
        // 2, 3 and 1 again.
        seasons.AddAll({season.value("replacement", ""), season.at("stay").get<bool>() ? "True" : "False",
                        season.at("numbers"), season.at("nationNumbers"), "", "", title,
                        rt::Format("menu_season{0}", (seasonId - 1) % menuLoops + 1)});
        seasons.Add(season.at("video").get<int>());
        seasons.Add(seasonId == 1);
        seasons.End();
        for (const json& scene : season.at("scenes")) AddScene(scene);
    }

    void AddScene(const json& scene) {
        const std::string type = scene.at("type"), at = scene.value("at", "home"),
                          id = rt::Format("Scene_{0}", ++sceneId);
        const bool isTraining = type.starts_with("training") || type == "trial", isNeutral = at == "neutral";
        const Score inPlay = ReadScore(scene.at("score")),
                    penalties = ReadScore(scene.value("penalties", "0-0"));
        // The scene table shows goals and penalties added up: 1-1 with 5-4 on penalties becomes
        // 6-5. The levels below use the score in play instead.
        const Score score{inPlay.own + penalties.own, inPlay.other + penalties.other};
        const std::vector<int> ids = pool.OfMatch(sceneId);
        const size_t count = ids.size(), kicks = scene.contains("penalties") ? shootOutLevels : 0;
        // A shoot-out takes the last three levels, and at least one must be left for the match
        // itself. This also keeps the subtraction of kicks from count from wrapping around.
        if (count <= kicks)
            throw rt::DataError(ListedLevel::File, rt::Format("match {0} has too few levels", sceneId));
        const std::string stage = scene.value("stage", "");
        const std::string look =
            rt::Format("{0}|{1}|0", dressing, scene.value("weather", isTraining ? 1 : 0));
        // Cells must follow the header of scenes one by one. A neutral ground counts as home here
        // and is marked in its own column. StarStep1 and StarStep2 grow with the match: three
        // levels give 6 and 12, the fixed numbers of a daily match.
        scenes.Row(sceneId, type, seasonId, scene.value("place", 0), at != "away", TextOf(scene, "start", id),
                   TextOf(scene, "comment", id), TextOf(scene, "news", id),
                   stage.empty() ? "" : StageId(stage), "", scene.value("rank", 0), score.own, score.other,
                   scene.value("captain", false) ? 1 : 0, look, 0, 0, 0, 0, count * 2, count * 4,
                   scene.value("hard", 0), "", "",
                   scene.value("ground", isTraining  ? "city_training"
                                         : isNeutral ? "s3"
                                                     : ""),
                   isNeutral ? 1 : 0, penalties.own, penalties.other);
        // Of five levels with penalties, the first two belong to the match and the last three to
        // the shoot-out. The score in play must then have at least two own goals.
        levels.Add(sceneId, std::span(ids).first(count - kicks), inPlay, TextOf(scene, "lesson", id));
        if (kicks) levels.AddShootOut(sceneId, std::span(ids).last<shootOutLevels>(), inPlay, penalties);
    }

    /// Three levels a day: open play, one of its own, a free kick. Each day offers some pairs of clubs of one
    /// league, so that the player's first club can be among them.
    void AddDaily(const json& daily) {
        constexpr int playerChooses = 0, chanceSuggests = 3;   // the camp
        const auto competitions = daily.at("competitions").get<std::vector<std::string>>();
        int id = 0;
        for (const json& day : daily.at("days")) {
            // The day is counted up before the remainder is taken, so day 1 uses the second
            // competition of the list and the first one comes up when the list is used up.
            const Competition& competition =
                world.CompetitionOf("Comp_" + competitions[++id % competitions.size()]);
            const int clubs = static_cast<int>(competition.teams.size());
            std::vector<int> own, other;
            for (int pair = 0; pair < 3; ++pair) {
                // With 20 clubs, day 1 pairs 1-2, 3-4 and 5-6. From day 20 on the distance grows
                // by one, so day 20 pairs 0-2, 2-4 and 4-6 instead of repeating neighbours.
                own.push_back((id + pair * 2) % clubs);
                other.push_back((id + pair * 2 + 1 + id / clubs) % clubs);
            }
            const std::string title = TextOf(day, "title", rt::Format("Daily_{0}", id));
            // Braces are worked out from left to right, so levels leave the pool in the order they
            // are played. The middle one is named by the plan and has to be reserved.
            const std::vector<int> ids{pool.Take("open"), pool.Reserve(day.at("level"), source),
                                       pool.Take("free_kick")};
            // Three levels and three goals mean that the day starts at 0 own goals. The opponents
            // end with 0, 1 or 2, depending on the day.
            const Score score{3, id % 3};
            // Cells follow EventHeader. The title fills InfoStr, TitleStr and Title alike, and
            // TargetScore runs from 3 to 5 with the day.
            dailyScenes.Row(id, "league", 1, Joined(own), Joined(other), "", "", "", title, title, 0,
                            score.own, score.other, 0, rt::Format("{0}|{1}|0", dressing, id % 3 + 1), 0, 0, 0,
                            0, 6, 12, title, competition.id, 3 + id % 3, day.value("ground", ""),
                            id % 2 ? playerChooses : chanceSuggests, 0);
            dailyLevels.Add(id, ids, score);
        }
    }

    /// One level a scene, between two clubs of one league.
    void AddMinigame(const json& minigame) {
        const auto competitions = minigame.at("competitions").get<std::vector<std::string>>();
        for (const auto& [name, text] : minigame.at("lessons").items())
            texts.Add("Minigame_" + name, text.get<std::string>());
        // One level and one goal: the scene starts at 0-0 and the goal wins it.
        const Score score{1, 0};
        int id = 0;
        for (const json& scene : minigame.at("scenes")) {
            const Competition& competition =
                world.CompetitionOf("Comp_" + competitions[++id % competitions.size()]);
            const int clubs = static_cast<int>(competition.teams.size());
            minigameScenes.Row(id, "league", 1, id % clubs, (id + 3) % clubs, "", "", "", "", "", 0,
                               score.own, score.other, 0, rt::Format("{0}|1|0", dressing), 0, 0, 0, 0, 2, 4,
                               "", competition.id, 1, scene.at(1).get<std::string>(), 0, 0);
            // A scene is a short list: the kind of level, the ground and, if there is one, the
            // name of a lesson. Without the name the text for the situation is used.
            const int level[] = {pool.Take(scene.at(0).get<std::string>())};
            minigameLevels.Add(id, level, score,
                               scene.size() > 2 ? "Minigame_" + scene.at(2).get<std::string>() : "");
        }
    }

    void AddRoad(const json& road) {
        for (const json& chapter : road.at("main")) {
            AddChapter(chapter);
            // Chapters of the main road must say after how many levels they open; for rotating
            // ones the field may be left out.
            unlocks.Row(chapterId, chapter.at("after").get<int>());
        }
        // Chapters share one count, so the rotating ones follow the main ones. With 5 main and 3
        // rotating chapters, first is 6 and the days run 6, 7, 8, 6 and so on. There must be at
        // least one rotating chapter, since their number is the divisor.
        const int first = chapterId + 1;
        for (const json& chapter : road.at("rotation")) AddChapter(chapter);
        for (int day = 1; day <= 14; ++day) rotation.Row(day, first + (day - 1) % (chapterId - first + 1));
    }

    struct ChapterImage {
        const char *ground, *cutscene;
        int frame;   // of 60 a second
    };
    // Picked by chapter number and used again from the start after the last one. An entry put in
    // the middle moves the pictures of the chapters behind it.
    static constexpr ChapterImage chapterMoments[] = {
        {"s2", "knee_slide", 165},        {"s3", "aeroplane", 140},
        {"s1_new", "win2", 190},          {"s2", "pile_on", 100},
        {"s2", "corner_flag_dance", 150}, {"s1_new", "shirt_swing", 70},
        {"s2", "backflip", 165},          {"s3", "w1", 200},
        {"s1_new", "hattrick", 260},      {"s2", "calm_nod", 90},
        {"s3", "handshakes", 60},         {"s1_new", "point_to_stand", 100},
        {"s2", "endleague2", 290},        {"s3", "endleague", 210}};

    /// The last rounds of a tournament, one for each opponent.
    void AddChapter(const json& chapter) {
        const std::string title = rt::Format("champion_road_chap{0}", ++chapterId);
        const Competition& competition =
            world.CompetitionOf("Comp_" + chapter.at("competition").get<std::string>());
        chapters.Row(chapterId, chapter.value("after", 0), title);
        const ChapterImage& image = chapterMoments[(chapterId - 1) % std::size(chapterMoments)];
        // roadScene still holds the last scene of the chapter before, so roadScene + 1 is the
        // first round of this one. The row has to be written before the loop counts on.
        chapterImages.Row(chapterId, image.ground, image.cutscene, roadScene + 1, image.frame, 0);
        struct Round {
            const char *type, *stage, *setPiece;
            Score score;
            int weather;
        };
        // Each round has two levels, so its own score must be at least 2, or LevelTable refuses
        // it.
        constexpr Round rounds[] = {{"world_cup_knockout", "Round16", "corner", {2, 0}, 2},
                                    {"world_cup_knockout", "QTR", "free_kick", {2, 0}, 1},
                                    {"world_cup_semi_final", "Semi", "corner", {3, 1}, 2},
                                    {"world_cup_final", "Final", "free_kick", {2, 1}, 3}};
        constexpr const char* moves[] = {"through_", "one_two_", "counter_", "box_", "cross_", "open_"};
        const auto opponents = chapter.at("against").get<std::vector<int>>();
        // Must come before the pointer below is set, which would otherwise point in front of the
        // first round.
        if (opponents.size() > std::size(rounds)) throw rt::DataError(source, title + ": too many opponents");
        const int own = chapter.at("own"), size = static_cast<int>(competition.teams.size());
        // Counted from the end, so that a chapter always finishes with the final: two opponents
        // give the semi-final and the final.
        const Round* round = std::end(rounds) - opponents.size();
        for (const int opponent : opponents) {
            // Own club and opponent are places in the competition's list of teams, counted from 0.
            if (own >= size || opponent >= size || own == opponent)
                throw rt::DataError(source, title + ": no such pair in " + competition.id);
            const bool isFinal = round + 1 == std::end(rounds), isHome = (round - rounds) % 2 == 1;
            // The SeasonId column holds the chapter here, and SeasonRank is 1 only for the final.
            // Quarter-final and final are played at home.
            roadScenes.Row(++roadScene, round->type, chapterId, own, opponent, isHome, "", "", "",
                           StageId(round->stage), "", isFinal ? 1 : 0, round->score.own, round->score.other,
                           0, rt::Format("{0}|{1}|0", dressing, round->weather), 0, 0, 0, 0, 4, 8, "",
                           competition.id, "");
            // The move follows the scene number, not the round. With four rounds a chapter, the
            // first uses moves 1 to 4 and the second moves 5, 6, 1 and 2.
            roadLevels.Add(
                roadScene,
                std::vector<std::string>{moves[(roadScene - 1) % std::size(moves)], round->setPiece},
                round->score);
            ++round;
        }
    }

    void AddLegends() {
        int season = 0;
        for (const json& legend : all.at("legends")) {
            const Competition& competition =
                world.CompetitionOf("Comp_" + legend.at("competition").get<std::string>());
            const auto teams = legend.at("teams").get<std::vector<std::string>>();
            legendarySeasons.Start();
            legendarySeasons.Add(++season);
            legendarySeasons.AddAll({competition.id, legend.at("type")});
            // The header has room for four clubs, and the list is written as it is, without
            // filling up or cutting.
            legendarySeasons.AddAll(teams);
            legendarySeasons.End();
            for (const std::string& team : teams)
                AddLegend(competition, world.TeamOf(team), legend.at("year"));
        }
    }

    /// Three group matches and four rounds to the title, against the others in turn. Each match is won by one
    /// goal after a draw or a lead of the opponent.
    void AddLegend(const Competition& competition, const Team& team, int year) {
        std::vector<const Team*> others;
        // Compares addresses, so the team must be the very object that the competition points to,
        // not a copy.
        for (const Team* other : competition.teams)
            if (other != &team) others.push_back(other);
        legendary.Start();
        legendary.AddAll({competition.id, competition.nameId, team.id});
        constexpr int matches = 7;
        for (int match = 0; match < matches; ++match) {
            // Takes the place of chance: the same year, team and match give the same dates and
            // minutes on each run.
            const int seed = year + team.index * 7 + match * 5;
            // The ranges keep the goals in order: the first falls in minutes 8 to 27, the second
            // in 20 to 55 and the last in 62 to 88. A seed of 2007 gives 15, 28 and 71.
            const int first = 8 + seed % 20, equal = first + 12 + seed % 17, last = 62 + seed % 27;
            // The three group matches fall in September, October and November of the year before,
            // the four rounds in February to May. Days stop at 27, so the date exists in February
            // too.
            const int month = match < 3 ? 9 + match : match - 1;
            const std::string date =
                rt::Format("{0}{1:D2}{2:D2}", match < 3 ? year - 1 : year, month, seed % 27 + 1);
            // Two cells for each match, the opponent and its course, which is why the header
            // leaves every second name empty. The first match of 2000 with a seed of 2007 reads
            // 19990910|15-1-0|28-1-1|71-2-1.
            legendary.AddAll({others[(seed + match * 3) % others.size()]->id,
                              rt::Format("{0}|{1}-1-0|{2}-1-1|{3}-2-1", date, first, equal, last)});
        }
        legendary.End();
    }

    const World& world;
    LevelPool& pool;
    Texts& texts;
    const json& all;

    // Shared by the headers of the career, the daily matches, the minigame and the road. A column
    // added here has to be filled in the rows of these four tables.
    static constexpr const char* courseHeader =
        "StartStr,CommentStr,NewsStr,InfoStr,TitleStr,SeasonRank,MyScore,OppoScore,Captain,Stadium,Steps,"
        "StarScore1,"
        "StarScore2,StarScore3,StarStep1,StarStep2";
    CsvText scenes{
        "gamedata/B/scenes.csv",
        rt::Format(
            "Id,MatchType,SeasonId,ClubOrderId,IsHome,{0},DifficultyTag,CompId,MyClubOrderId,StadiumType,"
            "IsNeutral,MyPenalties,OppoPenalties",
            courseHeader)};
    CsvText dailyScenes{"gamedata/B/scenes0.csv", EventHeader()},
        minigameScenes{"gamedata/B/scenes3001.csv", EventHeader()};
    // The two commas after the shared part make a column without a name, which AddChapter fills
    // with an empty cell.
    CsvText roadScenes{
        "gamedata/B/scenes2022.csv",
        rt::Format("Id,MatchType,SeasonId,MyClubOrderId,ClubOrderId,IsHome,{0},,CompId,StadiumType",
                   courseHeader)};
    CsvText seasons{"gamedata/B/seasons.csv",
                    "Id,Club1,Club2,Club3,Club4,Club5,Club6,Replacement,CanStay,NumberChoice,"
                    "NationNumberChoice,Cutscenes,"
                    "CutscenesStr,SeasonTitleStr,MainmenuTimeline,TransferVideo,IpClub"};
    CsvText chapters{"women_instance_season.csv", "Id,Progress,Name"};
    CsvText chapterImages{"women_instance_season_img.csv", "Id,Stadium,Timeline,SceneId,Frame,CameraIndex"};
    CsvText unlocks{"champion_road_unlock.csv", "Chapter,Levels"},
        rotation{"champion_road_rotation.csv", "Day,Chapter"};

    CsvText legendary{
        "gamedata/B/legendary_competitions.csv",
        "CompId,NameStr,ClubId,Group1,,Group2,,Group3,,EighthFinal,,QuarterFinal,,SemiFinal,,Final,"};
    CsvText legendarySeasons{"gamedata/B/legendary_seasons.csv", "Id,CompId,Type,Club1,Club2,Club3,Club4"};

    static std::string EventHeader() {
        return rt::Format(
            "Id,MatchType,SeasonId,MyClubOrderIds,ClubOrderIds,{0},Title,CompId,TargetScore,StadiumType,"
            "ChooseTeam,IsNeutral",
            courseHeader);
    }

    LevelTable levels, dailyLevels, minigameLevels, roadLevels;
    // The last id given out in each table, 0 before the first. Chapters and road scenes run on
    // through main road and rotation.
    int seasonId = 0, sceneId = 0, chapterId = 0, roadScene = 0;
};

}   // namespace

CsvTexts WriteCareer(Job& job, const World& world, LevelPool& levels, Texts& texts) {
    try {
        const json all = json::parse(job.Read(source));
        // The plan lives on this stack frame and Career only refers to it, so Write has to finish
        // before the return.
        return Career(world, levels, texts, all).Write();
    } catch (const json::exception& error) {
        // Bad syntax, missing fields and wrong types end up here, also those met halfway through
        // Write, and are passed on with the name of the plan. Pool and texts may have been changed
        // by then.
        throw rt::DataError(source, error.what());
    }
}

}   // namespace content
