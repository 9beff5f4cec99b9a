#pragma once

namespace content {

class Build;
class Check;

/// Builds scene, meshes and crowd file of every ground in `assets/grounds/`, and what all of them share.
void DeclareGrounds(Build& build);

/// Every entry of the match dressing names an object of its ground.
void CheckDressing(Check& check);

}   // namespace content
