#pragma once

#include <memory>

struct MessageExtension {
    /// A deep copy of a protobuf message, also when only its base class is known.
    template <class Message>
    static std::unique_ptr<Message> Clone(const Message& message) {
        std::unique_ptr<Message> copy(message.New());
        copy->CheckTypeAndMergeFrom(message);
        return copy;
    }
};
