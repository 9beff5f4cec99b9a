/*
 * Records events and player properties: on mobile devices they go to the analytics service,
 * elsewhere into the log. Until SetReady is called, events and properties wait in eventLog;
 * FlushProperty then sends them, and does nothing if it is called before SetReady. On mobile the
 * overloads of LogEvent and LogEventOnce end in the one that takes a list, so waiting and error
 * handling happen in one place. All functions share one static state, and LoadID moves its answer
 * to the main thread before touching it.
 */
#include "game/foundation/log/EventLog.h"

#include "game/foundation/MonoHelper.h"
#include "runtime/assets/Settings.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Error.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"
#include "runtime/device/Profile.h"
#include "runtime/services/Analytics.h"

namespace {

struct WaitingEvent {
    std::string name;
    std::vector<EventLog::Param> parameters;
};

struct EventLogState {
    bool isReady = false;
    // One entry per key, so of several values set before the service is ready just the last is
    // sent.
    std::map<std::string, std::string, std::less<>> propsBeforeInitial;
    std::vector<WaitingEvent> eventsBeforeInitial;
    std::map<std::string, std::string, std::less<>> propsArchive;
    FirebaseAnalyticsEventLogger analyticsEventLogger;
    std::string firebaseID;
    bool loadingID = false;
};
rt::Static<EventLogState> eventLog;

// The question itself sets the mark, so the first call for a key gives true and later ones false.
bool IsFirstTime(const std::string& key) {
    if (rt::Settings::GetInt(key) != 0) return false;
    rt::Settings::SetInt(key, 1);
    return true;
}

void Trace(std::string_view name, std::string_view parameter, std::string_view value) {
    rt::Log::Info("{3:F3} firelog:{0}-{1}-{2}", name, parameter, value, rt::Clock::RealTime());
}

}   // namespace

EventLog::Param::Param(std::string_view name, std::string_view value)
    : name(name), type(Type::String), text(value) {}
EventLog::Param::Param(std::string_view name, int64_t value) : name(name), type(Type::Long), whole(value) {}
EventLog::Param::Param(std::string_view name, double value) : name(name), type(Type::Double), real(value) {}
EventLog::Param::Param(std::string_view name, bool value) : name(name), type(Type::Bool), flag(value) {}

// Called before the assignment, so an update of the wrong kind throws and leaves the value as it
// was.
void EventLog::Param::Need(Type wanted) const {
    if (type != wanted) throw rt::Error("type not match");
}

void EventLog::Param::UpdateStringValue(std::string_view value) {
    Need(Type::String);
    text = value;
}

void EventLog::Param::UpdateLongvalue(int64_t value) {
    Need(Type::Long);
    whole = value;
}

void EventLog::Param::UpdateDoublevalue(double value) {
    Need(Type::Double);
    real = value;
}

std::string EventLog::Param::ToGeneralLog() const {
    switch (type) {
        case Type::String:
            return name + ":" + text;
        case Type::Long:
            return rt::Format("{0}:{1}", name, whole);
        case Type::Double:
            return rt::Format("{0}:{1:N4}", name, real);
        case Type::Bool:
            return rt::Format("{0}:{1}", name, flag);
    }
    // Reached just when type holds none of the four values.
    return name;
}

rt::EventValue EventLog::Param::ToFirebaseParameter() const {
    switch (type) {
        case Type::String:
            return {name, text};
        case Type::Long:
            return {name, whole};
        case Type::Double:
            return {name, real};
        case Type::Bool:
            // Flags are sent as text, unlike numbers, which keep their type.
            return {name, std::string(flag ? "True" : "False")};
    }
    return {name, text};
}

void EventLog::LogEvent(std::string_view name, const std::vector<Param>& parameters) {
    if (!rt::Profile::Current().isMobile) {
        std::string line = rt::Format("event {0}", name);
        for (const Param& parameter : parameters)
            line += " " + parameter.name + ":" + parameter.ToGeneralLog();
        rt::Log::Info("{0}", line);
        return;
    }
    if (!eventLog->isReady) {
        // Stores a copy of the parameters, since the caller's list may be gone by the time of the
        // flush.
        eventLog->eventsBeforeInitial.push_back({std::string(name), parameters});
        return;
    }
    // An exception from the analytics side ends as a log line, so that logging an event does not
    // break the game code that called it.
    try {
        eventLog->analyticsEventLogger.LogEvent(name, parameters);
    } catch (const std::exception& error) {
        rt::Log::Error("firebase {0}", error.what());
    }
}

void EventLog::LogEvent(std::string_view name) {
    LogEvent(name, std::vector<Param>());
    // Off mobile the call above has already written the name, so the extra line is for mobile.
    if (rt::Profile::Current().isMobile) rt::Log::Info("firelog:{0}", name);
}

void EventLog::LogEvent(std::string_view name, std::string_view parameterName, int parameterValue) {
    // The number travels twice: typed inside the parameter for the service, and as text for the
    // trace.
    LogOne(name, {parameterName, parameterValue}, parameterName, std::to_string(parameterValue));
}

void EventLog::LogEvent(std::string_view name, std::string_view parameterName,
                        std::string_view parameterValue) {
    LogOne(name, {parameterName, parameterValue}, parameterName, parameterValue);
}

void EventLog::LogOne(std::string_view name, const Param& parameter, std::string_view parameterName,
                      std::string_view value) {
    if (!rt::Profile::Current().isMobile) {
        rt::Log::Info("event {0} {1} {2}", name, parameterName, value);
        return;
    }
    LogEvent(name, {parameter});
    Trace(name, parameterName, value);
}

void EventLog::LogEventOnce(std::string_view name, std::string_view parameterName, int parameterValue) {
    // The value is not part of the key: "open" with "level" 3 sets "open_level", and the same with
    // 4 is not sent any more.
    if (IsFirstTime(rt::Format("{0}_{1}", name, parameterName)))
        LogEvent(name, parameterName, parameterValue);
}

void EventLog::LogEventOnce(std::string_view name, std::string_view parameterName,
                            std::string_view parameterValue) {
    // Here the value belongs to the key, so "open_mode_a" and "open_mode_b" are each sent once.
    if (IsFirstTime(rt::Format("{0}_{1}_{2}", name, parameterName, parameterValue)))
        LogEvent(name, parameterName, parameterValue);
}

bool EventLog::LogEventOnce(std::string_view name, const std::vector<Param>& parameters) {
    // The key is the bare name, so other parameters do not make the event new.
    if (!IsFirstTime(std::string(name))) return false;
    LogEvent(name, parameters);
    return true;
}

void EventLog::SetPlayerInfo(std::string_view key, std::string_view value) {
    // Written before the platform is asked, so GetPlayerInfo works off mobile too.
    eventLog->propsArchive[std::string(key)] = value;
    if (!rt::Profile::Current().isMobile) {
        rt::Log::Info("SetPlayerInfo {0} {1}", key, value);
        return;
    }
    if (eventLog->isReady)
        rt::Analytics::UserProperty(key, value);
    else
        eventLog->propsBeforeInitial[std::string(key)] = value;
    Trace("set_props", key, value);
}

void EventLog::SetPlayerInfo(std::string_view key, int value) {
    SetPlayerInfo(key, std::to_string(value));
}

std::string EventLog::GetPlayerInfo(std::string_view key) {
    const auto found = eventLog->propsArchive.find(key);
    // An unknown key reads as "0", the same as a stored zero.
    return found == eventLog->propsArchive.end() ? "0" : found->second;
}

bool EventLog::FirebaseIsReady() {
    return eventLog->isReady;
}

void EventLog::SetReady() {
    eventLog->isReady = true;
}

void EventLog::FlushProperty() {
    if (!eventLog->isReady) return;
    // Properties go first because the service attaches them to the events that follow. The
    // exchange empties the stored list before the loop, so a second flush does not send the same
    // entries again.
    for (const auto& [key, value] : std::exchange(eventLog->propsBeforeInitial, {}))
        rt::Analytics::UserProperty(key, value);
    for (const auto& [name, parameters] : std::exchange(eventLog->eventsBeforeInitial, {}))
        LogEvent(name, parameters);
}

FirebaseAnalyticsEventLogger& EventLog::Logger() {
    return eventLog->analyticsEventLogger;
}

void FirebaseAnalyticsEventLogger::LogEvent(std::string_view name,
                                            const std::vector<EventLog::Param>& parameters) const {
    // The filter is asked at sending time, so events that waited are judged during the flush;
    // without a filter everything passes.
    if (IsEventBlackList && IsEventBlackList(name)) return;
    std::vector<rt::EventValue> values;
    for (const EventLog::Param& parameter : parameters) values.push_back(parameter.ToFirebaseParameter());
    rt::Analytics::Event(name, values);
}

void EventLog::LoadID(bool /*isInstallReferrer*/) {
    // Tests and sets the flag in one step, so a second call during a running request returns. Off
    // mobile the flag is not touched.
    if (!rt::Profile::Current().isMobile || std::exchange(eventLog->loadingID, true)) return;
    Common::MonoHelper::Instance();   // takes the answer to the main thread
    rt::Analytics::InstallationId([](const rt::ServiceAnswer& answer) {   // on any thread
        Common::MonoHelper::AddTaskToMainThread([id = answer.Text("id")] {
            // Lowered even when the id is empty, so that LoadID can ask again after a failure.
            eventLog->loadingID = false;
            if (id.empty()) {
                rt::Log::Warning("{0}", "the analytics service has no id for this installation");
                return;
            }
            eventLog->firebaseID = id;
            rt::Log::Info("{0}", "firebase id is known");   // the id itself never reaches a log
        });
    });
}

// Empty until LoadID has had its answer.
std::string EventLog::FirebaseID() {
    return eventLog->firebaseID;
}

void EventLog::AddEvent(std::string_view name, std::string_view value) {
    if (!rt::Profile::Current().isMobile) rt::Log::Info("AddEvent {0} {1}", name, value);
}

void EventLog::SetEvent(const std::map<std::string, std::string>& properties) {
    if (rt::Profile::Current().isMobile) return;
    for (const auto& [name, value] : properties) rt::Log::Info("SetEvent {0} {1}", name, value);
}

void EventLog::SetPublicEvent() {
    if (!rt::Profile::Current().isMobile) rt::Log::Info("{0}", "SetPublicEvent");
}
