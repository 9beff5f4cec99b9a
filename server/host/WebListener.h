#pragma once

#include <functional>
#include <string>

#include "server/host/Folder.h"
#include "server/world/Web.h"

struct MHD_Daemon;

namespace server {

/// The HTTPS side: TLS, forms and their limits. It has no thread: its owner waits on `Descriptor`.
class WebListener {
public:
    using Answer = std::function<WebAnswer(const WebRequest&)>;

    /// Takes over a socket that listens. `identity` must outlive it. Throws `rt::Error`.
    WebListener(int socket, const Identity& identity, bool isOnlyLocal, Answer answer);
    ~WebListener();
    WebListener(const WebListener&) = delete;
    WebListener& operator=(const WebListener&) = delete;

    /// Readable when there is work.
    int Descriptor() const;
    /// Does what can be done without waiting; also needed now and then, to end idle connections. True: call
    /// again at once.
    bool Work();

private:
    Answer answer;
    MHD_Daemon* daemon = nullptr;
};

}   // namespace server
