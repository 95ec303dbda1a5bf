// Stand-ins until the real functions land; whoever writes one deletes its line here.
#include "world/vegetation/great_trees.h"
#include "world/vegetation/groves.h"

std::span<const GreatTreeRecord> greatTreeTable() { return {}; }
Vec3 greatTreeStemPoint(const GreatTreeRecord& tree, double) { return {tree.x, tree.groundY, tree.z}; }
Vec3 greatTreeLimbPoint(const GreatTreeRecord& tree, int, double) { return {tree.x, tree.groundY, tree.z}; }
double segmentHitsPlaceItems(Vec3, Vec3, double) { return 1; }

std::span<const GroveTree> windStepsTreeList() { return {}; }
