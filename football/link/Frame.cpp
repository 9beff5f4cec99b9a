/*
 * Turns a match state into a FlatBuffers message. Begin builds a zeroed message with room for the
 * level's men, officials, nets and tools and keeps a copy of its bytes; Write then overwrites the
 * numbers in that copy. Begin must therefore run first, and again when the number of men or tools
 * changes, since Write takes its loop bounds from the state and does not compare them with the
 * room.
 */
#include "football/link/Frame.h"

#include <cstring>

#include "football/world/Nets.h"
#include "game/protocol/frame_generated.h"

namespace football {
namespace {

namespace wire = EngineMessages;

constexpr int OfficialNumbers = 18;   // three positions; the reader expects room for as many again

// The cast relies on a host that stores floats as FlatBuffers does: 32 bits, little-endian.
float* Numbers(flatbuffers::Vector<float>* list) {
    return reinterpret_cast<float*>(list->Data());
}

float* Put(float* to, const Vec3& v) {
    *to++ = v.x;
    *to++ = v.y;
    *to++ = v.z;
    return to;
}
float* Put(float* to, const Quat& q) {
    *to++ = q.x;
    *to++ = q.y;
    *to++ = q.z;
    *to++ = q.w;
    return to;
}

/// Writes a pose's rotations and returns the place behind them.
float* PutBones(float* to, const Pose& pose) {
    for (const Quat& bone : pose.bones) to = Put(to, bone);
    return to;
}

}   // namespace

void FrameWriter::Begin(const State& state, const Setup& setup) {
    flatbuffers::FlatBufferBuilder builder(16 * 1024);
    builder.ForceDefaults(true);   // every number needs its place, also while it is 0
    const auto room = [&](std::size_t count) { return builder.CreateVector(std::vector<float>(count)); };
    const int men = state.Count();
    const auto ball = room(10);
    // The team sizes are fixed here; Write does not touch them.
    const auto counts = builder.CreateVector(std::vector<int>{state.playerCount[0], state.playerCount[1]});
    const auto places = room(3 * men), bones = room(4 * BoneCount * men);
    const auto officials = room(OfficialNumbers), officialBones = room(4 * BoneCount * 3);
    const auto nets = room(2 * 3 * Nets::Vertices);
    // FlatBuffers cannot build one object inside another, so the tools and their vectors have to
    // be complete before the frame table is begun.
    std::vector<flatbuffers::Offset<wire::PhysicsObject>> tools;
    for (int i = 0; i < state.tools.count; ++i) {
        const auto place = room(7);
        tools.push_back(wire::CreatePhysicsObject(builder, setup.tools[i].id, place));
    }
    const auto toolList = builder.CreateVector(tools);
    wire::FrameDetailBuilder frame(builder);
    frame.add_BallPosRotation(ball);
    frame.add_Playercount(counts);
    frame.add_PlayerPos(places);
    frame.add_PlayerRotation(bones);
    frame.add_OfficialPos(officials);
    frame.add_OfficialRotation(officialBones);
    frame.add_GoalNetVertices(nets);
    frame.add_FrameCount(0);
    frame.add_BallTouchNet(false);
    frame.add_PhysicsObjs(toolList);
    builder.Finish(frame.Finish());
    const auto* data = reinterpret_cast<const std::byte*>(builder.GetBufferPointer());
    // The builder frees its memory when Begin returns, so the bytes are copied out.
    buffer.assign(data, data + builder.GetSize());
    toolLengths.clear();
    // Trans() points at the vector's length, which lies just before its numbers. Write needs that
    // place to change the length, and an offset stays right even if the buffer moves.
    const auto* list = wire::GetFrameDetail(buffer.data())->PhysicsObjs();
    for (const auto* tool : *list)
        toolLengths.push_back(reinterpret_cast<const std::byte*>(tool->Trans()) - buffer.data());
}

std::span<const std::byte> FrameWriter::Write(const State& state, const Setup& setup) {
    auto* frame = flatbuffers::GetMutableRoot<wire::FrameDetail>(buffer.data());
    const Ball& ball = state.ball;
    // The ball is shown no lower than resting on the ground: with a radius of 0.11, a centre at
    // 0.05 goes out as 0.11. The state itself keeps its value.
    const Vec3 shown = Raise(ball.position.Flat(), std::max(ball.position.z, setup.ballRules.radius));
    // The innermost call writes first: 3 numbers of position, 4 of rotation, 3 of velocity, which
    // fill the 10 that Begin reserved.
    Put(Put(Put(Numbers(frame->mutable_BallPosRotation()), shown), ball.rotation), ball.velocity);

    float* places = Numbers(frame->mutable_PlayerPos());
    float* bones = Numbers(frame->mutable_PlayerRotation());
    for (int man = 0; man < state.Count(); ++man) {
        const Pose pose = PosePlayer(state, setup, man);
        places = Put(places, pose.place);
        bones = PutBones(bones, pose);
    }
    // Three officials fill 9 of the 18 numbers; the rest stay 0 from Begin.
    places = Numbers(frame->mutable_OfficialPos());
    bones = Numbers(frame->mutable_OfficialRotation());
    for (int official = 0; official < 3; ++official) {
        const Pose pose = PoseOfficial(state, official);
        places = Put(places, pose.place);
        bones = PutBones(bones, pose);
    }
    WriteNets(state.nets, Numbers(frame->mutable_GoalNetVertices()));
    frame->mutate_FrameCount(state.frame);
    frame->mutate_BallTouchNet(state.nets.touched == state.frame);
    for (int i = 0; i < state.tools.count; ++i) {
        const Tool& tool = state.tools.all[i];
        auto* place = frame->mutable_PhysicsObjs()->GetMutableObject(i)->mutable_Trans();
        // an empty list means that the tool is broken; its numbers keep their room
        const uint32_t length = flatbuffers::EndianScalar(tool.gone ? 0u : 7u);
        // Written for whole tools too, so that a state in which the tool still stands gets its 7
        // back after one in which it was gone.
        std::memcpy(&buffer[toolLengths[i]], &length, sizeof length);
        if (!tool.gone) Put(Put(Numbers(place), tool.position), tool.rotation);
    }
    // The caller gets a view of the buffer, not a copy: the next Write changes these bytes and the
    // next Begin may move them.
    return buffer;
}

}   // namespace football
