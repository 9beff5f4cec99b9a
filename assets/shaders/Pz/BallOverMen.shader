// The ball while one aims at it: over whoever stands before it.
depth None
queue 2700
like Pz/Ball
