#!/bin/bash
# second_copy.sh GAME: a second copy says so in one line, and leaves save and log to the first.
log=$HOME/.local/state/goalrush/game.log
"$1" --no-window --frames 1000000 2>/dev/null &
until [[ -e $HOME/.local/share/goalrush/player2.dat ]] || ! kill -0 $! 2>/dev/null; do sleep 0.1; done
"$1" --no-window --frames 60 2>"$HOME/second"
kill -9 $!
[[ $(grep -c '^error' "$HOME/second") == 1 && -e $log && ! -e $log.old ]] && grep -q 'already running' "$HOME/second"
