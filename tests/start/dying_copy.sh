#!/bin/bash
# dying_copy.sh GAME: started while a killed copy has not vanished yet, the game waits for that, and has its server.
server=$HOME/.local/share/goalrush/server/identity.pem   # made anew by each
"$1" --no-window --frames 1000000 2>/dev/null &
dying=$!
until [[ -e $HOME/.local/share/goalrush/player2.dat ]] || ! kill -0 $dying 2>/dev/null; do sleep 0.1; done
kill -STOP $dying   # holds all that it had and answers nobody, as the system clears it away
touch "$HOME/killed"
xvfb-run -a bash -c 'echo $$ >"$HOME/next"; exec "$0" --frames 60' "$1" &
next=$!
has_asked() { readlink "/proc/$(<"$HOME/next")/fd/"* | grep -q '/state/goalrush$'; } 2>/dev/null
until has_asked || ! kill -0 $next 2>/dev/null; do sleep 0.1; done
sleep 3   # longer than its 60 frames, which do not count yet
kill -9 $dying
wait $next && [[ $server -nt $HOME/killed ]]
