/*
 * Fills the table of entry points with the functions of the football library.
 */
#include "game/engine/EngineLibrary.h"

#include "football/football.h"

const EngineLibrary& EngineLibrary::Football() {
    // Matched by position, so the order must follow the struct's fields.
    static const EngineLibrary football = {
        ::match_init,      ::set_assets_path, ::set_logger,   ::set_message_reader,
        ::set_notify_port, ::send_message,    ::get_cpu_freq, ::wait_until_idle,
    };
    return football;
}
