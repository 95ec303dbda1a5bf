// Rain on a rock form: it runs downhill from vertex to vertex, cuts channels into the offsets of the pass
// that is under way and leaves its trace in the runoff weights.
#include <algorithm>
#include <array>
#include <cmath>
#include <numeric>

#include "foundation/shaping.h"
#include "world/rock/lattice.h"

namespace {

struct RunoffVertex {
    Vec3 position;    // with the offset that the pass has reached
    Vec3 normalSum;   // the sum of the triangles' area vectors, a unit vector once the vertex is routed
    double flow = 0;  // rain, and what arrives from above; m2 of catchment
    double ownRain = 0;
    double pathLength = 0;  // longest way down to here, metres
    float channelWeight = 0, channelDepth = 0;
};

// The highest underside above each square metre of the form's box.
class RoofRaster {
  public:
    // Squares without an underside keep a height far below any rock, so the comparison for shelter
    // fails there.
    explicit RoofRaster(const RockForm& form)
        : form_(form),
          width_(static_cast<int>(form.x1 - form.x0)),
          depth_(static_cast<int>(form.z1 - form.z0)),
          heights_(width_ * depth_, -10000.0f) {}

    float above(Vec3 point) const { return heights_[cellAt(point.x, point.z)]; }

    void add(Vec3 a, Vec3 b, Vec3 c) {
        // Twice the area in plan, with a sign: positive for a face that looks up, negative for an
        // underside. Nearly vertical faces are dropped with the upper ones.
        const double area = (c.x - a.x) * (b.z - a.z) - (c.z - a.z) * (b.x - a.x);
        if (!(area < -0.00000001)) return;  // faces up
        const double firstX = std::max(std::floor(std::min({a.x, b.x, c.x})), form_.x0);
        const double lastX = std::min(std::floor(std::max({a.x, b.x, c.x})), form_.x1 - 1);
        const double firstZ = std::max(std::floor(std::min({a.z, b.z, c.z})), form_.z0);
        const double lastZ = std::min(std::floor(std::max({a.z, b.z, c.z})), form_.z1 - 1);
        // Samples the centres of the square metres, so a small underside that covers no centre
        // leaves no trace.
        for (double z = firstZ + 0.5; z < lastZ + 1; ++z) {
            for (double x = firstX + 0.5; x < lastX + 1; ++x) {
                const double wa = (b.z - z) * (c.x - x) - (b.x - x) * (c.z - z);
                const double wb = (a.x - x) * (c.z - z) - (a.z - z) * (c.x - x);
                const double wc = area - wa - wb;
                // The area is negative here, so a positive weight means that the centre lies
                // outside. A centre on an edge passes for both neighbours, which does no harm
                // since the higher value is kept.
                if (wa > 0 || wb > 0 || wc > 0) continue;
                float& height = heights_[cellAt(x, z)];
                height = std::max(height, static_cast<float>((wa * a.y + wb * b.y + wc * c.y) / area));
            }
        }
    }

  private:
    int cellAt(double x, double z) const {
        // Points beyond the form's box use the outermost square.
        const int i = std::clamp(static_cast<int>(x - form_.x0), 0, width_ - 1);
        const int j = std::clamp(static_cast<int>(z - form_.z0), 0, depth_ - 1);
        return j * width_ + i;
    }

    const RockForm& form_;
    int width_, depth_;
    std::vector<float> heights_;
};

// Where a vertex drains to: down the steepest edge, or down a face and shared between its two far corners.
struct Descent {
    double slope = 0;
    // A first target of -1 means that no neighbour is lower; a second of -1 means that all the
    // water follows one edge.
    int to1 = -1, to2 = -1;
    double share1 = 0, share2 = 0;
};

// Carries the water through in fixed steps: rain on the faces, routing from the highest vertex to
// the lowest, then erosion. The positions stay frozen throughout, and only the caller's offsets
// and the lattice's runoff data change.
class RunoffRouting {
  public:
    RunoffRouting(RockLattice& lattice, std::vector<Vec3>& offsets, const std::function<double(Vec3)>& weight)
        : lattice_(lattice),
          form_(lattice.form),
          offsets_(offsets),
          vertices_(offsets.size()),
          fades_(offsets.size()) {
        const int stride = form_.columns;
        // The cells are split along the diagonal from the next column to the next row, so that
        // diagonal is an edge and the other one is not. With 10 columns the ring is 1, 10, 9, -1,
        // -10, -9.
        neighbours_ = {1, stride, stride - 1, -1, -stride, 1 - stride};
        forEachVertex(form_, insideMargin(form_, 0), [&](int, int, int v) {
            vertices_[v].position = lattice.points[v] + offsets[v];
            fades_[v] = weight(vertices_[v].position);
        });
    }

    void run() {
        letItRain();
        std::vector<int> order(vertices_.size());
        std::iota(order.begin(), order.end(), 0);
        // Water only moves to strictly lower vertices, so from the top down each vertex has
        // received all its inflow before it passes it on. The index settles equal heights, which
        // keeps the result the same from run to run.
        std::sort(order.begin(), order.end(), [&](int a, int b) {
            const double ya = vertices_[a].position.y, yb = vertices_[b].position.y;
            return ya != yb ? ya > yb : a < b;
        });
        for (const int v : order) route(v);
        erode();
        lattice_.runoff = budget_;
    }

  private:
    // Calls visit(a, b, c) for every triangle; those of side 1 start at their far corner.
    template <class Visit>
    void forEachTriangle(const Visit& visit) {
        for (int row = 0; row < form_.rows - 1; ++row) {
            for (int column = 0; column < form_.columns - 1; ++column) {
                const int v = row * form_.columns + column, up = v + form_.columns;
                visit(v, up, v + 1);
                visit(up + 1, v + 1, up);
            }
        }
    }

    void letItRain() {
        RoofRaster roof(form_);
        // The roof has to be complete before any face is asked about shelter, as an overhang may
        // come later in the lattice.
        forEachTriangle([&](int a, int b, int c) {
            roof.add(vertices_[a].position, vertices_[b].position, vertices_[c].position);
        });
        forEachTriangle([&](int ia, int ib, int ic) {
            RunoffVertex &a = vertices_[ia], &b = vertices_[ib], &c = vertices_[ic];
            const Vec3 normal = cross(b.position - a.position, c.position - a.position);
            // The cross product holds twice the area. Legs of 1 m give a normal.y of 1, so each
            // corner gets 1/6 and the triangle 1/2.
            double rain = std::max(0.0, normal.y) / 6;  // a third of the area in plan
            if (rain > 0) {
                const Vec3 centre = (a.position + b.position + c.position) * (1.0 / 3);
                // The margin of 0.1 m keeps an underside at almost the same height from sheltering
                // the face.
                if (roof.above(centre) > centre.y + 0.1) {
                    budget_.shelter_m2 += 3 * rain;
                    rain = 0;
                }
            }
            budget_.precipitation_m2 += 3 * rain;
            for (RunoffVertex* corner : {&a, &b, &c}) {
                corner->flow += rain;
                // Dry and overhanging faces count here too, since the normal describes the surface
                // and not the rain. Larger faces weigh more.
                corner->normalSum += normal;
            }
        });
        // Kept before the routing adds to the flow, so that inflow from above can be told from the
        // vertex's own rain.
        for (RunoffVertex& vertex : vertices_) vertex.ownRain = vertex.flow;
    }

    // Looks up all six neighbours without a bounds check, so the vertex must not lie on the form's
    // border. Slopes are drop over length in space, at most 1.
    Descent steepestDescent(int v) const {
        constexpr double level = -0.000001;
        Descent best;
        std::array<Vec3, 7> edges;  // the first one again at the end
        for (int k = 0; k < 7; ++k) {
            edges[k] = vertices_[v + neighbours_[k % 6]].position - vertices_[v].position;
        }
        for (int k = 0; k < 6; ++k) {
            const Vec3 e = edges[k], f = edges[k + 1];
            if (!(e.y < level)) continue;
            const int to = v + neighbours_[k];
            const double edgeSlope = -e.y / vectorLength(e);
            if (edgeSlope > best.slope) best = {edgeSlope, to, -1, 1, 0};
            // Both edges must fall, or a share of the water would go up or along a level edge and
            // break the order of the routing.
            if (!(f.y < level)) continue;
            const double ef = dot(e, f);
            // Solves for the steepest way down in the plane of the two edges; if either factor is
            // not positive, it leaves the triangle. For e = (1, -1, 0) and f = (0, -1, 1) both are
            // 1: each corner gets half, and the face's slope of 0.82 beats the edges' 0.71.
            const double alpha = f.y * ef - dot(f, f) * e.y, beta = e.y * ef - dot(e, e) * f.y;
            if (!(alpha > 0 && beta > 0)) continue;
            const Vec3 down = alpha * e + beta * f;
            const double faceSlope = -down.y / vectorLength(down);
            const double share = alpha / (alpha + beta);
            if (faceSlope > best.slope)
                best = {faceSlope, to, v + neighbours_[(k + 1) % 6], share, 1 - share};
        }
        return best;
    }

    void route(int v) {
        RunoffVertex& vertex = vertices_[v];
        // Done before any way out of the function, since the erosion needs a unit normal at
        // vertices without a channel too.
        vertex.normalSum = normalize3(vertex.normalSum);
        const double flow = vertex.flow;
        budget_.catchment_m2 = std::max(budget_.catchment_m2, flow);
        budget_.longest_m = std::max(budget_.longest_m, vertex.pathLength);
        const int border = borderDistance(form_, v / form_.columns, v % form_.columns);
        // Water leaves the form at its border and drips off overhangs. A vertex in a hollow, with
        // no lower neighbour, ends its flow in the same way below.
        const bool ends = border == 0 || vertex.normalSum.y < -0.048 || flow <= 0.0000001;
        const Descent descent = ends ? Descent{} : steepestDescent(v);
        if (descent.to1 < 0) {
            budget_.out_m2 += flow;
            return;
        }
        Vec3 direction = drainTo(descent.to1, descent.share1, vertex);
        if (descent.to2 >= 0) direction += drainTo(descent.to2, descent.share2, vertex);

        const double edgeFade = smoothstep01(border / 15.0) * fades_[v];
        const Vec3 across = normalize3(cross(vertex.normalSum, direction));
        double width = 0;
        // Estimates the strip of ground that the vertex drains. On a level square lattice with a
        // spacing of 2 m and flow along a row, four of the six edges reach 2 m across, and a
        // quarter of their sum is 2 m.
        for (const int k : neighbours_)
            width += std::abs(dot(vertices_[v + k].position - vertex.position, across));
        width = std::clamp(0.25 * width, 1.75, 26.0);
        const double fromAbove = std::max(flow - vertex.ownRain, 0.0);
        // Water from above counts more where it is squeezed into a narrow strip. With a width of
        // 3.6 and 700 m2 from above this is log2(1 + 7) = 3.
        const double discharge = log2Exact(1 + 0.01 * std::min(3.6 / width, 1.58) * fromAbove);
        const double steepness = ramp(descent.slope, 0.05, 0.49);
        vertex.channelWeight =
            static_cast<float>(ramp(discharge, 1.42, 3.81) * edgeFade * (0.32 * steepness + 0.68));
        // Depth vanishes on level ground, while the weight above keeps 0.68 of its value there, so
        // a trace can run on where nothing is cut.
        vertex.channelDepth = static_cast<float>(ramp(discharge, 1.28, 5.59) * 4.6 * edgeFade * steepness);
        if (vertex.channelDepth > 0.62) ++budget_.cuts;
    }

    // Sends a share of the vertex's flow down one edge; returns the share of the edge.
    Vec3 drainTo(int to, double share, const RunoffVertex& from) {
        RunoffVertex& receiver = vertices_[to];
        const Vec3 edge = receiver.position - from.position;
        if (share > 0) {
            // Each edge loses 0.13 % per metre, up to a quarter. A flow of 200 with a share of 0.5
            // over 10 m delivers 98.7 and loses 1.3. Shares add up to 1, so out and lost together
            // match the precipitation, apart from rounding.
            const double length = vectorLength(edge), loss = std::min(0.0013 * length, 0.25);
            receiver.flow += share * from.flow * (1 - loss);
            budget_.lost_m2 += share * from.flow * loss;
            receiver.pathLength = std::max(receiver.pathLength, from.pathLength + length);
            ++budget_.links;
        }
        return share * edge;
    }

    void erode() {
        // Runs after all routing because it reads the neighbours' channels. It writes only to the
        // offsets and the weights, never to what other vertices read.
        forEachVertex(form_, insideMargin(form_, 1), [&](int row, int column, int v) {
            const RunoffVertex& vertex = vertices_[v];
            double sum = 0, depths = 0, weights = 0;
            for (const int k : neighbours_) {
                const RunoffVertex& neighbour = vertices_[v + k];
                const Vec3 edge = neighbour.position - vertex.position;
                // Near neighbours count more; the influence is halved at about 4.2 m.
                const double near = 1 / (1 + 0.057 * dot(edge, edge));
                sum += near;
                depths += near * neighbour.channelDepth;
                weights += near * neighbour.channelWeight;
            }
            const double edgeFade = smoothstep01(borderDistance(form_, row, column) / 5.0) * fades_[v];
            // Mixing in the neighbours widens a channel beyond a single line of vertices, so that
            // its sides slope.
            const double depth = (0.46 * depths / sum + 0.54 * vertex.channelDepth) * edgeFade;
            lattice_.runoffWeight[v] =
                static_cast<float>((0.34 * weights / sum + 0.66 * vertex.channelWeight) * edgeFade);
            // Cuts partly downwards and partly into the face. A depth of 2 on a vertical wall
            // moves the vertex 0.74 down and 1.26 into the rock.
            offsets_[v] -= depth * (WorldUp + 0.63 * (vertex.normalSum - WorldUp));
        });
    }

    RockLattice& lattice_;
    const RockForm& form_;
    std::vector<Vec3>& offsets_;
    std::vector<RunoffVertex> vertices_;
    std::vector<double> fades_;  // the caller's weight at each vertex
    // In a ring: two that follow each other share a triangle with the vertex.
    std::array<int, 6> neighbours_{};
    RunoffBudget budget_;
};

}  // namespace

// Needs one offset for each lattice point. The points themselves are only read; the caller applies
// the changed offsets.
void routeRunoff(RockLattice& lattice, std::vector<Vec3>& offsets,
                 const std::function<double(Vec3)>& weight) {
    RunoffRouting(lattice, offsets, weight).run();
}
