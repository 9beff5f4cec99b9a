// Half the size of the grass: what shows the aim ends at the boards.
const vec2 boards = vec2(60.2, 41.2);
