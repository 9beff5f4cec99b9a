#pragma once

#include <chrono>
#include <functional>
#include <map>
#include <string>

#include "server/host/Folder.h"
#include "server/world/Web.h"

struct MHD_Connection;
struct MHD_Daemon;

namespace server {

/// The HTTPS side: TLS, forms and their limits. It has no thread: its owner waits on `Descriptor`.
class WebListener {
public:
    struct Rules {
        /// Asked before anything but the headers is read. The form of whoever is not admitted never is.
        std::function<bool(const WebRequest&)> admits;
        std::function<WebAnswer(const WebRequest&)> answer;
    };

    /// Takes over a socket that listens. `identity` must outlive it. Who needs more time for a request is
    /// sent away. Throws `rt::Error`.
    WebListener(int socket, const Identity& identity, std::chrono::seconds longestRequest, Rules rules);
    ~WebListener();
    WebListener(const WebListener&) = delete;
    WebListener& operator=(const WebListener&) = delete;

    /// Readable when there is work.
    int Descriptor() const;
    /// Does what can be done without waiting; also needed now and then, to end idle connections. True: call
    /// again at once.
    bool Work();

private:
    using Clock = std::chrono::steady_clock;
    struct Caller {
        std::string machine;
        Clock::time_point since;   // his last or present request began then
        bool isSentAway = false;   // and his connection about to close
    };

    void Welcome(MHD_Connection* newest);
    void SendAway(MHD_Connection* caller);
    void EndLongRequests();

    Rules rules;
    const std::chrono::seconds longestRequest;
    std::map<MHD_Connection*, Caller> callers;
    MHD_Daemon* daemon = nullptr;
};

}   // namespace server
