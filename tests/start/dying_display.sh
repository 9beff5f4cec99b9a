#!/bin/bash
# dying_display.sh GAME: the game ends with an error when its display dies, and doesn't hang.
coproc display { exec Xvfb -displayfd 1 2>/dev/null; }
read -r number <&"${display[0]}"
DISPLAY=:$number timeout 120 "$1" &
until [[ -e $HOME/.local/state/goalrush/game.log ]] || ! kill -0 $! 2>/dev/null; do sleep 0.1; done   # it has its window
kill -9 "$display_PID"
wait $!
(($? == 1))
