#pragma once

#include <cstdint>

/// The match engine as the game sees it: eight entry points. It runs on the thread that calls `match_init`
/// and talks in messages; their numbers and bodies are in `game/protocol/game.proto`.
///
/// Start-up, once and in this order: assets path and callbacks, then `match_init` on a thread of its own,
/// which returns after a stop message. All callbacks come from that thread.
extern "C" {

/// Folder of "res.dat"; ends with a slash.
void set_assets_path(const char* text, int length);

void set_logger(void (*logger)(const char* line));

/// The body is only valid during the call.
void set_message_reader(void (*reader)(uint16_t op, const void* body, int size));

/// Called once, when the engine takes messages.
void set_notify_port(void (*notify)(uint16_t port));

/// 0 after a stop message, -1 if "res.dat" is missing or damaged. May be called again after it has returned.
int match_init(const char* text, int length);

/// Any thread, any time. Keeps a copy. Messages are carried out strictly in this order. Before `match_init`
/// only a stop message counts: it is remembered.
void send_message(uint16_t op, const void* body, int size);

/// Returns when every message sent so far has been answered; at once when the engine does not run. For
/// callers that want the same frames twice.
void wait_until_idle();

/// MHz, or 0 if there is no such core.
int get_cpu_freq(int core);
}
