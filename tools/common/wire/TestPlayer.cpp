/*
 * Acts as a client of the world without a game. A sent message is packed into a frame and handed
 * straight to the world, whose replies gather as bytes in the line. Before messages are taken,
 * listed or forgotten, those bytes are cut into frames and added to one queue, where they wait by
 * op in the order of arrival.
 */
#include "tools/common/wire/TestPlayer.h"

#include <algorithm>

#include "game/protocol/DuelVersion.h"
#include "game/protocol/message.pb.h"
#include "runtime/core/Digest.h"

TestPlayer::TestPlayer(TestWorld& world, std::string name, std::string address)
    : world(world), name(std::move(name)), address(std::move(address)) {
    LogIn();
}

Srv::PvpMatchRequest TestPlayer::DuelRequest() {
    Srv::PvpMatchRequest request;
    request.set_rule_version(DuelVersion::Rules);
    request.set_level_pool_version(DuelVersion::Levels);
    return request;
}

std::string TestPlayer::DeviceId() const {
    return rt::Md5Hex(name);
}

void TestPlayer::LogIn() {
    // The old line loses its owner here. If it was still open, the world closes it with the next
    // tick, so both connections exist until then.
    line = world.Open(address);
    line->keepsAlive = true;
    // An old login answer left in the queue would be taken below for the new one.
    waiting.clear();
    Srv::LoginInfo login;
    login.set_device_id(DeviceId() + world.world->settings.word);
    login.set_hero_name(name);
    Send(Srv::LOGIN, login);
    // No time has to pass: the world handles the login within Send. Without an answer the id
    // becomes -1, also after an earlier login that worked.
    const auto account = Take<Srv::AccoutInfo>(Srv::LOGIN);
    id = account ? account->playerid() : -1;
}

void TestPlayer::Send(Srv::OpCode op) {
    SendBytes(Framing::Pack(static_cast<uint16_t>(op), {}).value());
}

void TestPlayer::Send(Srv::OpCode op, const Record::Message& message) {
    SendBytes(Framing::Pack(static_cast<uint16_t>(op), Record::Encode(message)).value());
}

void TestPlayer::Collect() {
    Framing::Reader reader;   // a line holds whole frames only
    reader.Add(std::exchange(line->arrived, {}));
    while (const auto frame = reader.Next()) waiting.emplace_back(frame->op, frame->body);
}

std::optional<std::string> TestPlayer::TakeBody(Srv::OpCode op) {
    Collect();
    // The search starts at the oldest, and messages of other ops keep their places.
    const auto found = std::ranges::find(waiting, op, &std::pair<int, std::string>::first);
    if (found == waiting.end()) return std::nullopt;
    std::string body = std::move(found->second);
    waiting.erase(found);
    return body;
}

std::vector<int> TestPlayer::Waiting() {
    Collect();
    std::vector<int> ops;
    for (const auto& [op, body] : waiting) ops.push_back(op);
    return ops;
}

void TestPlayer::Forget() {
    Collect();
    waiting.clear();
}
