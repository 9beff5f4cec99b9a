#!/bin/bash
# dying_display.sh GAME: the game ends with an error when its display dies, also while it waits for that.
coproc display { exec Xvfb -displayfd 1 2>/dev/null; }
read -r number <&"${display[0]}"
DISPLAY=:$number "$1" &
game=$!
until [[ -e $HOME/.local/state/goalrush/game.log ]] || ! kill -0 $game 2>/dev/null; do sleep 0.1; done   # it has its window
work() { cut -d' ' -f14,15 "/proc/$game/task/$game/stat"; }   # of its main thread
kill -STOP "$display_PID"
until before=$(work); sleep 1; [[ $(work) == "$before" ]]; do :; done
kill -9 "$display_PID"
wait $game
(($? == 1))
