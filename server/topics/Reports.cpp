/*
 * Stores six kinds of game messages, encoded again as bytes, in one table that is trimmed after
 * each insert. The constructor defines the table, then registers one handler for each kind through
 * `Take`.
 */
#include "server/topics/Reports.h"

#include "game/protocol/message.pb.h"

namespace server {

namespace {
constexpr int reportsKept = 1000;
}

template <class Message>
void Reports::Take(Srv::OpCode op) {
    world.On<Message>(op, [this, op](const Sender& sender, const Message& report) {
        const std::string body = Record::Encode(report);
        world.store.Run("INSERT INTO reports (account, op, stored_at, body) VALUES (?, ?, ?, ?)",
                        {sender.account, op, world.Now().utc, Store::Bytes{body}});
        // Ids rise by one, so after id 1500 everything up to 500 goes, and 501 to 1500 stay.
        // `LastId` has to be read before any other insert.
        world.store.Run("DELETE FROM reports WHERE id <= ?", {world.store.LastId() - reportsKept});
    });
}

Reports::Reports(World& world) : world(world) {
    world.store.Define("reports", {R"(
        CREATE TABLE reports (
            id INTEGER PRIMARY KEY,
            account INTEGER NOT NULL,
            op INTEGER NOT NULL,
            stored_at INTEGER NOT NULL,
            body BLOB NOT NULL))"});
    Take<Srv::FailureCine>(Srv::FAILURE_UPLOAD);
    Take<Srv::LevelMark>(Srv::LEVEL_MARK);
    Take<Srv::LevelReview>(Srv::LEVEL_REVIEW);
    Take<Srv::MatchThumbnailInfo>(Srv::Match_Thumbnail_Info);
    Take<Srv::MatchThumbnailFrame>(Srv::Match_Thumbnail_Frame);
    Take<Srv::MatchThumbnailResult>(Srv::Match_Thumbnail_Result);
}

}   // namespace server
