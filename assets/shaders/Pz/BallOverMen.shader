// The ball while one aims at it: over whoever stands before it, and over the stroke that begins there.
depth None
queue 3150
like Pz/Ball
