/*
 * Checks the four rock forms at three levels: single points of their shape functions, whole
 * finished bodies, and their tie to the world seed. The bodies are walked vertex by vertex, with
 * column queries that prove the surface closed. One test casts sight lines from the Rain House to
 * the Fold. The getters depend on the global WorldSeed, so the test that changes it has to put the
 * default back.
 */
#include <gtest/gtest.h>

#include "foundation/seed.h"
#include "world/rock/forms.h"
#include "world/rock/rock_column.h"
#include "world/surface/sight_line.h"

namespace {

TEST(RockForms, ShapesHoldTheirPoints) {
    // Recorded results, held to 1e-6. Functions that return a single number are packed into a Vec3
    // with zeros for the rest, as in the lid and scarp rows.
    const struct {
        const char* name;
        Vec3 actual, expected;
    } cases[] = {
        {"Long Fold spine", longFoldSpinePoint(100), {141.040165, 442.003241, -306.032412}},
        {"Long Fold jaw", longFoldVertex(longFoldRow(200), 60), {140.061891, 517.870520, -155.976915}},
        {"Long Fold lid", longFoldVertex(longFoldRow(290), -58), {-62.380583, 655.983476, 16.605110}},
        {"Fan Table brow",
         fanTableVertex(fanTableSpineSamples(300), 60),
         {157.358678, 968.039658, -100.649135}},
        {"Fan Table neck",
         fanTableVertex(fanTableSpineSamples(120), 90),
         {213.799421, 727.710661, -434.432668}},
        {"Fan Table lid", {fanTableLidColumn(60), fanTableLidColumn(-60), 0}, {365.446836, 362.809286, 0}},
        {"Long Fold fracture",
         longFoldFractureNoise({-3500, 500, -3100}),
         {-5.634451, -14.205403, -3.099885}},
        {"Fold", foldVertex(60, 200, foldSection(200)), {164.268174, 1313.258886, -82.760408}},
        {"Fold face", deformFoldFace({300, 1000, 100}), {312.094291, 1000, 100}},
        {"Fold weathering",
         foldWeatheringOffset({250, 1100, -200}, 110, 210, 0.8),
         {-21.117592, -10.550757, 9.676664}},
        {"scarp face", {scarpFacePush({1150, 500, -1300}), 0, 0}, {4.306837, 0, 0}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        EXPECT_NEAR(c.actual.x, c.expected.x, 1e-6);
        EXPECT_NEAR(c.actual.y, c.expected.y, 1e-6);
        EXPECT_NEAR(c.actual.z, c.expected.z, 1e-6);
    }
}

// The border lies on the terrain, and every column over the form meets its surface an odd number of times.
void expectWellFormed(const FoldBody& body) {
    const RockForm& form = *body.form;
    int offTerrain = 0, uncovered = 0, even = 0;
    for (int row = 0; row < form.rows; ++row) {
        for (int column = 0; column < form.columns; ++column) {
            const LatticeVertex* vertex = &body.vertices[row * form.columns + column];
            if (borderDistance(form, row, column) == 0) {
                const Vec3 ground = terrainLatticePoint(form, row, column);
                // A border vertex must coincide with the terrain and have no cavity, or the form
                // would not join the ground around it. Failures are counted, so a broken body
                // gives one number instead of thousands of messages.
                offTerrain += vectorLength(vertex->position - ground) > 1e-9 || vertex->cavity != 0;
                continue;
            }
            // The second point lies halfway to the next vertex in the row. Reading vertex[1] stays
            // within the row because border vertices, the last column among them, were skipped
            // above.
            for (const Vec3 point : {vertex[0].position, 0.5 * (vertex[0].position + vertex[1].position)}) {
                try {
                    // Going down from open air into rock takes one crossing, or three under an
                    // overhang. An even number means a gap or a face counted twice.
                    even += queryRockColumn(body, point).crossings % 2 == 0;
                } catch (const std::runtime_error&) {
                    ++uncovered;
                }
            }
        }
    }
    EXPECT_EQ(offTerrain, 0);
    EXPECT_EQ(uncovered, 0);
    EXPECT_EQ(even, 0);
}

TEST(RockForms, StandClosedOnTheTerrain) {
    buildRockForms();
    const struct {
        const char* name;
        const FoldBody& body;
        std::size_t vertices;
    } bodies[] = {{"Fold", getFold(), 185185},
                  {"scarp", getScarp(), 28033},
                  {"Fan Table", getFanTable(), 277537},
                  {"Long Fold", getLongFold(), 185185}};
    for (const auto& [name, body, vertices] : bodies) {
        SCOPED_TRACE(name);
        EXPECT_EQ(body.vertices.size(), vertices);
        expectWellFormed(body);
    }
}

TEST(RockForms, TheRainHouseSeesTheWholeFace) {
    constexpr struct {
        const char* name;
        int lateral, row;
    } features[] = {{"brow", 69, 347},   {"lid", 73, 297},  {"malar", 82, 247},  {"angle", 108, 110},
                    {"bridge", 10, 240}, {"chin", 38, 106}, {"throat", 102, 47}, {"neck", 93, 28}};
    for (const double alongRail : {-4.0, 0.0, 4.0}) {
        // The eye is 1.6 m above the Rain House floor at 1316, and moves 4 m to either side along
        // z.
        const Vec3 eye{-1419.1866666666667, 1317.6, -288 + alongRail};
        for (const auto& feature : features) {
            EXPECT_TRUE(sightLinePasses(probeFoldFaceSight(eye, feature.lateral, feature.row, -1)))
                << feature.name << " from " << alongRail;
        }
    }
}

TEST(RockForms, RefuseAnotherWorld) {
    const struct {
        const FoldBody& (*get)();
        const char* message;
    } cases[] = {{getFold, "World changed during Fold lifetime"},
                 {getScarp, "World changed under the scarp"},
                 {getFanTable, "No authored fold on this watershed"},
                 {getLongFold, "No authored fold on this watershed"}};
    for (const auto& [get, message] : cases) {
        SCOPED_TRACE(message);
        get();
        // The form was already fetched in its own world, so this shows that a finished body is
        // refused too, not just a new build.
        WorldSeed = 42;
        try {
            get();
            ADD_FAILURE() << "gave the rock of another world";
        } catch (const std::runtime_error& error) {
            EXPECT_STREQ(error.what(), message);
        }
        // Restored before the last call, which shows that the refusal did no lasting harm.
        WorldSeed = DefaultSeed;
        EXPECT_NO_THROW(get());
    }
}

}  // namespace
