/*
 * Draws moments of a match from above as a PNG sheet of panels, using cairo. Add copies what a
 * picture needs out of each state; Write later picks the moments worth a panel and lays them out,
 * and Draw fills one panel. Draw works in metres with the pitch's middle as origin, so Write must
 * set clip, origin and scale before it. The ways of men and ball come from earlier moments, so Add
 * should be called for moments between the panels too.
 */
#include "tools/measure/football_bench/Picture.h"

#include <cairo.h>

#include <algorithm>
#include <cmath>

using namespace football;

namespace {

constexpr int Columns = 4;
constexpr double Scale = 5.2;   // pixels for each metre
// The pitch of 110 by 72 m with 3 m to spare on each side: a panel is about 603 by 406 pixels.
constexpr double Width = 116 * Scale, Height = 78 * Scale;

// The y axis is turned over, because cairo's y grows downwards.
void Line(cairo_t* to, Vec2 a, Vec2 b) {
    cairo_move_to(to, a.x, -a.y);
    cairo_line_to(to, b.x, -b.y);
    cairo_stroke(to);
}

void Pitch(cairo_t* to) {
    cairo_set_source_rgb(to, 0.25, 0.5, 0.25);
    // Paint fills the whole clip, which Write has narrowed to this panel.
    cairo_paint(to);
    cairo_set_source_rgba(to, 1, 1, 1, 0.6);
    cairo_set_line_width(to, 0.2);
    cairo_rectangle(to, -55, -36, 110, 72);
    cairo_rectangle(to, 55 - 16.5, -20.15, 16.5, 40.3);
    cairo_rectangle(to, -55, -20.15, 16.5, 40.3);
    cairo_rectangle(to, 55, -3.73, 2.3, 7.46);
    cairo_rectangle(to, -57.3, -3.73, 2.3, 7.46);
    cairo_stroke(to);
    Line(to, {0, -36}, {0, 36});
}

}   // namespace

void PictureSheet::Add(const State& state) {
    Moment& moment = moments.emplace_back();
    moment.frame = state.frame;
    moment.ball = state.ball.position;
    moment.ownMen = state.playerCount[0];
    moment.owner = state.play.owner;
    moment.asked = state.play.phase == Phase::Halted;
    for (int man = 0; man < state.Count(); ++man) {
        moment.men.push_back(state.players[man].position.Flat());
        moment.jobs.push_back(static_cast<uint8_t>(state.players[man].mind.job));
    }
}

void PictureSheet::Draw(void* cairo, std::size_t index) const {
    auto* to = static_cast<cairo_t*>(cairo);
    Pitch(to);
    const Moment& now = moments[index];
    // The way reaches back 100 stored moments, not frames: index 250 starts at 150, index 40 at 0.
    const std::size_t first = index > 100 ? index - 100 : 0;
    for (std::size_t man = 0; man < now.men.size(); ++man) {
        const bool own = static_cast<int>(man) < now.ownMen;
        cairo_set_source_rgba(to, own ? 0.2 : 1, own ? 0.4 : 0.3, own ? 1 : 0.2, 0.7);
        cairo_set_line_width(to, 0.35);
        // Every fourth moment is enough for the line, which may end up to three moments short of
        // the man. All moments on the way must hold the same men in the same order.
        for (std::size_t i = first; i + 4 <= index; i += 4)
            Line(to, moments[i].men[man], moments[i + 4].men[man]);
        cairo_arc(to, now.men[man].x, -now.men[man].y, view.width > 0 ? 0.35 : 0.9, 0, 2 * M_PI);
        cairo_set_source_rgb(to, own ? 0.2 : 1, own ? 0.4 : 0.3, own ? 1 : 0.2);
        cairo_fill(to);
        static const char jobs[] = "prmhMCKWS-";
        // The job's number is the index into the letters, so a new job needs a letter here.
        const char text[] = {jobs[now.jobs[man]], 0};
        cairo_set_font_size(to, view.width > 0 ? 0.7 : 2);
        cairo_set_source_rgb(to, 1, 1, 1);
        cairo_move_to(to, now.men[man].x - 0.3, -now.men[man].y + 0.3);
        cairo_show_text(to, view.width > 0 ? (std::to_string(man) + text).c_str() : text);
    }
    cairo_set_source_rgba(to, 1, 1, 0, 0.9);
    cairo_set_line_width(to, 0.25);
    for (std::size_t i = first; i + 2 <= index; i += 2)
        Line(to, moments[i].ball.Flat(), moments[i + 2].ball.Flat());
    const double size = view.width > 0 ? 0.11 : 0.5;
    // The higher the ball, the larger its dot: at 2 m the radius doubles, from 0.5 to 1 m on the
    // full pitch.
    cairo_arc(to, now.ball.x, -now.ball.y, size * (1 + 0.5 * now.ball.z), 0, 2 * M_PI);
    cairo_fill(to);
    cairo_set_source_rgb(to, 1, 1, 1);
}

void PictureSheet::Write(const std::string& file) const {
    std::vector<std::size_t> shown;
    // Questions get a panel whatever their frame; other moments need a frame that `spacing`
    // divides, so `spacing` must not be 0.
    for (std::size_t i = 0; i < moments.size(); ++i)
        if (moments[i].frame >= view.first && (moments[i].asked || moments[i].frame % view.spacing == 0))
            shown.push_back(i);
    if (shown.size() > 24) shown.resize(24);
    // Rounds up: 5 panels need 2 rows.
    const int rows = (static_cast<int>(shown.size()) + Columns - 1) / Columns;
    // With nothing to show, the sheet still gets the height of one row.
    cairo_surface_t* surface =
        cairo_image_surface_create(CAIRO_FORMAT_RGB24, int(Columns * Width), int(std::max(rows, 1) * Height));
    cairo_t* to = cairo_create(surface);
    for (std::size_t i = 0; i < shown.size(); ++i) {
        cairo_save(to);
        // The clip is set while units are still pixels; the inset leaves a gap between panels.
        cairo_rectangle(to, (i % Columns) * Width + 1, (i / Columns) * Height + 1, Width - 2, Height - 2);
        cairo_clip(to);
        cairo_translate(to, (i % Columns + 0.5) * Width, (i / Columns + 0.5) * Height);
        // A view 30 m wide gives about 20 pixels for each metre.
        const double zoom = view.width > 0 ? Width / view.width : Scale;
        const Vec3& ball = moments[shown[i]].ball;
        cairo_scale(to, zoom, zoom);
        // Moves the ball to the panel's middle. Its y keeps its sign here, because Draw turns y
        // over.
        if (view.width > 0) cairo_translate(to, -ball.x, ball.y);
        Draw(to, shown[i]);
        // Back to pixels for the caption. The clip stays in force until the restore below.
        cairo_identity_matrix(to);
        cairo_set_font_size(to, 20);
        cairo_move_to(to, (i % Columns + 0.02) * Width, (i / Columns + 0.06) * Height);
        const Moment& moment = moments[shown[i]];
        cairo_show_text(to, (std::to_string(moment.frame) + (moment.asked ? " ?" : "")).c_str());
        cairo_restore(to);
    }
    cairo_surface_write_to_png(surface, file.c_str());
    cairo_destroy(to);
    cairo_surface_destroy(surface);
}
