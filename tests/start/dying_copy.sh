#!/bin/bash
# dying_copy.sh GAME: started while a killed copy has not vanished yet, the game waits for that, and has its server.
server=$HOME/.local/share/goalrush/server/identity.pem   # made anew by each
"$1" --no-window --frames 1000000 2>/dev/null &
dying=$!
until [[ -e $HOME/.local/share/goalrush/player2.dat ]] || ! kill -0 $dying 2>/dev/null; do sleep 0.1; done
kill -STOP $dying   # holds all that it had and answers nobody, as the system clears it away
touch "$HOME/killed"
xvfb-run -a "$1" --frames 60 &
next=$!
sleep 5   # that long it takes on a busy machine
kill -9 $dying
wait $next && [[ $server -nt $HOME/killed ]]
