/*
 * Carries web requests from the main thread to a single curl thread and brings their answers back.
 * Send puts a Transfer into waiting; the web thread runs it and moves it to finished; Deliver,
 * called in a step of the frame, passes the answer to WebCall::Finish, which calls the reply. The
 * two locked lists and the counter underWay link the threads. A carrier set with SendWith takes
 * the place of all this.
 */
#include "runtime/web/Client.h"

#include <algorithm>
#include <atomic>
#include <thread>

#include "runtime/core/LockStep.h"
#include "runtime/core/Locked.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"
#include "runtime/scene/Frame.h"
#include "runtime/web/Transfer.h"

namespace rt {

/// Runs all requests on one thread.
class WebThread {
public:
    WebThread() : multi(curl_multi_init()), thread([this](std::stop_token stop) { Run(stop); }) {
        Frame::On(Step::FinishedWork, [this] { Deliver(); });
        LockStep::AddWorker([this] {
            // Blocks until no request is under way. The wait returns once the number differs from
            // left, so going from 2 to 1 leads to another round.
            for (int left = underWay; left > 0; left = underWay) underWay.wait(left);
        });
    }
    ~WebThread() {
        thread.request_stop();
        curl_multi_wakeup(multi);
        thread.join();
        // Run has taken these out of multi by now, so they can be freed before it. Their calls get
        // no answer.
        running.clear();
        curl_multi_cleanup(multi);
    }

    void Add(std::unique_ptr<Transfer> transfer) {
        // Counted before it is handed over; otherwise the web thread could finish it first and
        // count down too early.
        ++underWay;
        waiting.Lock()->push_back(std::move(transfer));
        curl_multi_wakeup(multi);
    }

    std::map<std::string, std::string> pins;   // main thread

private:
    using Transfers = std::vector<std::unique_ptr<Transfer>>;

    void Run(const std::stop_token& stop) {
        while (!stop.stop_requested()) {
            for (auto& transfer : waiting.Take()) Begin(std::move(transfer));
            int left = 0;
            curl_multi_perform(multi, &left);
            for (const CURLMsg* message = curl_multi_info_read(multi, &left); message;
                 message = curl_multi_info_read(multi, &left))
                if (message->msg == CURLMSG_DONE) End(message->easy_handle, message->data.result);
            curl_multi_poll(multi, nullptr, 0, 1000, nullptr);
        }
        for (const auto& transfer : running) curl_multi_remove_handle(multi, transfer->easy);
    }

    void Begin(std::unique_ptr<Transfer> transfer) {
        if (!transfer->Prepare()) {
            HandOver(std::move(transfer));
            return;
        }
        curl_multi_add_handle(multi, transfer->easy);
        running.push_back(std::move(transfer));
    }

    void End(CURL* easy, CURLcode result) {
        const auto place = std::find_if(running.begin(), running.end(),
                                        [easy](const auto& transfer) { return transfer->easy == easy; });
        std::unique_ptr<Transfer> transfer = std::move(*place);
        running.erase(place);
        curl_multi_remove_handle(multi, easy);
        // True asks for another run of the same transfer, which stays counted in underWay
        // meanwhile.
        if (transfer->Finish(result))
            Begin(std::move(transfer));
        else
            HandOver(std::move(transfer));
    }

    void HandOver(std::unique_ptr<Transfer> transfer) {
        // Into the list before the count drops, so that whoever waits for 0 finds the answer
        // there.
        finished.Lock()->push_back(std::move(transfer));
        --underWay;
        underWay.notify_all();
    }

    void Deliver() {
        for (const auto& transfer : finished.Take()) transfer->call->Finish(std::move(transfer->answer));
    }

    CURLM* multi;
    Transfers running;   // web thread
    Locked<Transfers> waiting;
    Locked<Transfers> finished;
    std::atomic<int> underWay = 0;   // added and not yet finished
    // Last, so that what Run uses exists before it starts.
    std::jthread thread;
};

namespace {
Static<WebThread> web;
Static<WebClient::Carrier> otherCarrier;
}   // namespace

void WebCall::Finish(WebAnswer given) {
    if (isCancelled) return;
    answer = std::move(given);
    isDone = true;
    // A reply that throws must not keep the other answers of this round from being delivered.
    try {
        reply(answer);
    } catch (...) {
        detail::LogListenerError();
    }
}

std::string WebAnswer::Header(std::string_view lowerCaseName) const {
    // The first of several headers with the same name wins; a missing one reads like an empty one.
    for (const auto& [name, value] : headers)
        if (name == lowerCaseName) return value;
    return {};
}

std::shared_ptr<WebCall> WebClient::Send(WebRequest request, Delegate<WebAnswer> reply) {
    const auto call = std::make_shared<WebCall>();
    call->reply = std::move(reply);
    if (*otherCarrier)
        (*otherCarrier)(std::move(request), [call](WebAnswer answer) { call->Finish(std::move(answer)); });
    else
        web->Add(std::make_unique<Transfer>(std::move(request), call, web->pins));
    return call;
}

void WebClient::SendWith(Carrier carrier) {
    *otherCarrier = std::move(carrier);
}

std::string WebClient::Origin(std::string_view scheme, std::string_view host, int port) {
    // A colon in the host means IPv6, which needs brackets to set it off from the port: ::1
    // becomes [::1].
    return Format(host.find(':') == host.npos ? "{0}://{1}:{2}" : "{0}://[{1}]:{2}", scheme, host, port);
}

void WebClient::Pin(std::string_view host, std::string_view sha256) {
    // Kept in lower case, so a pin is replaced or removed however the host is written.
    if (sha256.empty())
        web->pins.erase(ToLower(host));
    else
        web->pins[ToLower(host)] = ToLower(sha256);
}

}   // namespace rt
