#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <map>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace google::protobuf {
class Message;
}
namespace rt {
struct EventValue;
}

class FirebaseAnalyticsEventLogger;

/// The one door through which the game tells analytics what happens. Before the service is ready, events and
/// properties wait here. No call fails. Off a phone nothing is sent. Main thread.
class EventLog {
public:
    /// One named value of an event.
    class Param {
    public:
        enum class Type { String, Long, Double, Bool };

        Param(std::string_view name, std::string_view value);
        Param(std::string_view name, const char* value) : Param(name, std::string_view(value)) {}
        Param(std::string_view name, int64_t value);
        Param(std::string_view name, int value) : Param(name, int64_t{value}) {}
        Param(std::string_view name, double value);
        Param(std::string_view name, bool value);

        // Another type than the parameter has throws `rt::Error`.
        void UpdateStringValue(std::string_view value);
        void UpdateLongvalue(int64_t value);   // sic
        void UpdateDoublevalue(double value);

        bool IsMiddleParameter() const { return type == Type::String && text.empty(); }
        std::string ToGeneralLog() const;   // "name:value"
        rt::EventValue ToFirebaseParameter() const;

    private:
        friend class EventLog;
        void Need(Type wanted) const;

        std::string name;
        Type type;
        std::string text;
        int64_t whole = 0;
        double real = 0;
        bool flag = false;
    };

    static constexpr const char* ParameterLevel = "level";
    static constexpr const char* ParameterLevelName = "level_name";
    static constexpr const char* ParameterValue = "value";
    static constexpr const char* ParameterCurrency = "currency";
    static constexpr const char* PropertyEnergy = "energy";
    static constexpr const char* PropertyMedal = "medal";

    static void LogEvent(std::string_view name);
    static void LogEvent(std::string_view name, std::string_view parameterName, int parameterValue);
    static void LogEvent(std::string_view name, std::string_view parameterName,
                         std::string_view parameterValue);
    static void LogEvent(std::string_view name, const std::vector<Param>& parameters);

    // Only the first time on this device
    static void LogEventOnce(std::string_view name, std::string_view parameterName, int parameterValue);
    static void LogEventOnce(std::string_view name, std::string_view parameterName,
                             std::string_view parameterValue);
    static bool LogEventOnce(std::string_view name, const std::vector<Param>& parameters);

    /// What is known about the player; the last value of a key counts.
    static void SetPlayerInfo(std::string_view key, std::string_view value);
    static void SetPlayerInfo(std::string_view key, int value);
    static std::string GetPlayerInfo(std::string_view key);   // "0" when never set

    /// The service takes events from now on. Sends the properties that wait, then the events, in order.
    static void FlushProperty();
    static void SetReady();
    static bool FirebaseIsReady();

    static FirebaseAnalyticsEventLogger& Logger();

    /// Asks the service for the id of this installation; it arrives in a later frame.
    static void LoadID(bool isInstallReferrer = false);
    static std::string FirebaseID();   // empty until it is known

    // Off a phone these write a debug line; the phone's own service does without them

    static void AddEvent(std::string_view name, std::string_view value);
    static void SetEvent(const std::map<std::string, std::string>& properties);
    static void SetPublicEvent();

    // Small pictures of a match for the server: positions of all players, a few times a second

    /// What the log needs from the features above it; start-up fills it.
    struct MatchLink {
        std::function<int()> currentLevelId;
        std::function<int()> currentSceneId;
        std::function<void(int opCode, const google::protobuf::Message& message)> send;
    };
    static void UseMatchLink(MatchLink link);

    /// A level begins. Players of the own and of the other team.
    static void StartMatchLog(int playercount0, int playercount1);
    /// One sample; goes out when the next one of that length would not fit any more.
    static void LogReplay(std::span<const std::byte> frame);
    static void FlushBuff();   // sic
    static void SendLevelResult(bool result);

private:
    static void LogOne(std::string_view name, const Param& parameter, std::string_view parameterName,
                       std::string_view value);
};

/// The last stop before the analytics service.
class FirebaseAnalyticsEventLogger {
public:
    /// When set, events whose name it answers with true are dropped.
    std::function<bool(std::string_view name)> IsEventBlackList;

    void LogEvent(std::string_view name, const std::vector<EventLog::Param>& parameters = {}) const;
};
