#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace rt {

/// One thing that an outside service says: a word and values, `earned amount=1 item="coin bag"`.
struct ServiceAnswer {
    std::string result;
    std::vector<std::pair<std::string, std::string>> values;

    std::string Text(std::string_view name, std::string_view missing = {}) const;
    int Int(std::string_view name, int missing = 0) const;
    double Number(std::string_view name, double missing = 0) const;
};

/// May come seconds later, from another thread, more than once, or never: the script decides.
/// Whoever waits must test that its window still lives.
using ServiceReply = std::function<void(const ServiceAnswer&)>;

/// Something that the script wants the player to see. Texts are ids.
struct ServiceSheet {
    std::string title;
    std::string words;
    std::string value;         // fills {0}: what the game sent with its call
    double seconds = 0;        // above 0: it has no button and goes by itself
    bool isQuestion = false;   // may be refused
    bool isStrip = false;      // a line at the foot that blocks nothing; one without words takes it away
    std::function<void(bool isYes)> answer;
};

/// The world outside the game as a text file. Every service in this folder asks it; the play build and the
/// tests run the same code and differ only in the file.
///
///     # a comment
///     ads.rewarded.show: opened; paid micros=1200 after 0.2 worker; earned after 1 worker; closed after 1.2
///     billing.pay: cancelled after 0.5
///     billing.pay: paid token=t1
///     ads.banner.load: silence
///
/// Lines with the same operation are its answers in order: each call takes the next, the last one repeats.
/// `after` counts real seconds from the call; `worker` = on another thread. An operation without a line
/// answers nothing and says so in the log.
///
/// The answer `sheet` is shown to the player instead: `sheet words=ID [title=ID] [seconds=1.2] [yes=paid]
/// [no=cancelled]`. His choice gives the answer named for it. `strip [words=ID]` stands for a banner.
///
/// `PlayScript.h` holds what a player meets. A file `services.txt` in the config folder changes it line by
/// line.
class ServiceScript {
public:
    struct Call {
        std::string operation;
        std::string details;   // what the game sent, for example "coins_1"
    };

    /// Replaces the whole script. A line that cannot be read throws `DataError` with file and line.
    static void Read(std::string_view text, std::string_view file = "script");
    /// Replaces the answers of the operations in this text and keeps the others.
    static void Change(std::string_view text);

    /// Who shows sheets. Without one each question is refused.
    static void UseSheets(std::function<void(ServiceSheet)> show);

    /// Records the call and answers as scripted.
    static void Ask(std::string_view operation, std::string_view details, ServiceReply reply = {});
    /// The same for what must be known at once; delay and thread do not count.
    static ServiceAnswer AskNow(std::string_view operation, std::string_view details = {});

    /// Everything the game asked for, in order. Holds no secrets: services leave tokens and receipts out.
    static const std::vector<Call>& Calls();
    static int Count(std::string_view operation);
    /// From now on also writes what is asked for, without mere questions (`AskNow`), to a new file.
    static void RecordTo(const std::string& path);

    /// Waits until the other thread has nothing left to do.
    static void Settle();
};

}   // namespace rt
