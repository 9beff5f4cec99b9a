// Where a place lies in _MainTex. A player's picture fills only a part of its texture when that is compressed.
uniform vec4 _MainTexTiling;

vec2 Tiled(vec2 uv) { return uv * (_MainTexTiling.x == 0.0 ? vec2(1) : _MainTexTiling.xy) + _MainTexTiling.zw; }
