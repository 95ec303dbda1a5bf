// Stand-ins until the real functions land; whoever writes one deletes its line here.
#include "world/rock/forms.h"

FoldBody buildFold() {
    RockLattice lattice(FoldForm);
    forEachVertex(FoldForm, interiorOf(FoldForm, 0), [&](int row, int column, int v) {
        lattice.points[v] = terrainLatticePoint(FoldForm, row, column);
    });
    return finishRockBody(std::move(lattice), [](int, int) { return 0.0; });
}
