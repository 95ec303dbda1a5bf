#include "world/vegetation/leaf_balls.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cmath>
#include <limits>
#include <vector>

namespace {

// Balls that lie closer to others, in sides, are not drawn, or not from far off.
constexpr double Hidden = 0.3, HiddenFar = 0.5;

Vec3 placeOf(const MeshVertex& vertex) { return {vertex.x, vertex.y, vertex.z}; }

float withStep(float normal, double metres) {
    constexpr float least = 0x1p-10f;  // a smaller number could be taken for 0, with all that it holds
    if (std::abs(normal) < least) normal = std::copysign(least, normal);
    const std::uint32_t step = static_cast<std::uint16_t>(std::lround(metres * BallStepsAMetre));
    const std::uint32_t nearest = std::bit_cast<std::uint32_t>(normal) + 0x8000 - step;
    return std::bit_cast<float>((nearest & 0xFFFF0000) | step);
}

double stepOf(float normal) {
    return static_cast<std::int16_t>(std::bit_cast<std::uint32_t>(normal)) / BallStepsAMetre;
}

struct Card {
    std::span<MeshVertex> vertices;
    Vec3 middle;
    double side;
    bool drawn = false, drawnFar = false;
    double apart = std::numeric_limits<double>::max();  // from the nearest ball that is drawn, in sides
};

std::vector<Card> cardsOf(MeshBuilder& mesh, std::size_t first) {
    constexpr std::uint32_t tipRow = 3;  // of a card's coordinates
    std::vector<Card> cards;
    for (std::size_t i = first; i < mesh.vertices.size();) {
        if (mesh.vertices[i].material < LeafCard) {
            ++i;
            continue;
        }
        const std::size_t count = mesh.vertices[i + 2].colour >> 28 == tipRow ? 4 : 8;
        const std::span vertices(&mesh.vertices[i], count);
        Vec3 middle;
        for (const MeshVertex& vertex : vertices)
            middle += 1.0 / static_cast<double>(count) * placeOf(vertex);
        const double diagonals = vectorLength(placeOf(vertices[count - 1]) - placeOf(vertices[0])) +
                                 vectorLength(placeOf(vertices[count - 2]) - placeOf(vertices[1]));
        cards.push_back({vertices, middle, std::min(0.37 * diagonals, 0.99 * MostBallSide)});
        i += count;
    }
    return cards;
}

// Keeps the highest, then always the one that lies farthest from those kept, until the rest hides in them.
void chooseBalls(std::vector<Card>& cards) {
    auto next = std::max_element(cards.begin(), cards.end(),
                                 [](const Card& a, const Card& b) { return a.middle.y < b.middle.y; });
    while (next != cards.end() && next->apart > Hidden) {
        next->drawn = true;
        next->drawnFar = next->apart > HiddenFar;
        for (Card& card : cards)
            card.apart = std::min(card.apart, vectorLength(card.middle - next->middle) / card.side);
        next = std::max_element(cards.begin(), cards.end(),
                                [](const Card& a, const Card& b) { return a.apart < b.apart; });
    }
}

}  // namespace

void storeBall(std::span<MeshVertex> card, const LeafBall& ball) {
    const double share = (ball.reach + ball.kind + ball.side / MostBallSide) / BallNumbers;
    for (MeshVertex& vertex : card) {
        const Vec3 way = ball.middle - placeOf(vertex);
        vertex.nx = withStep(vertex.nx, way.x);
        vertex.ny = withStep(vertex.ny, way.y);
        vertex.nz = withStep(vertex.nz, way.z);
        vertex.material = static_cast<float>(std::floor(vertex.material) + share);
    }
}

LeafBall ballOf(const MeshVertex& corner) {
    const double share = BallNumbers * (corner.material - std::floor(corner.material));
    const int numbers = static_cast<int>(share), reach = numbers % StaysFar;
    return {placeOf(corner) + Vec3{stepOf(corner.nx), stepOf(corner.ny), stepOf(corner.nz)},
            MostBallSide * (share - numbers), reach, numbers - reach};
}

void rollLeaves(MeshBuilder& mesh, std::size_t first, bool conifer) {
    std::vector<Card> cards = cardsOf(mesh, first);
    chooseBalls(cards);
    // Not all at once: each card changes at a distance of its own, and earlier where few large ones stand.
    const bool few = cards.size() < 30;
    double turn = 0;
    for (const Card& card : cards) {
        turn = std::fmod(turn + 0.618034, 1);
        const int reach = static_cast<int>(few ? 13 + 12 * turn : 22 + 18 * turn);
        storeBall(card.vertices, {card.middle, card.drawn ? card.side : 0, reach,
                                  (card.drawnFar ? StaysFar : 0) + (conifer ? Conifer : 0)});
    }
}
