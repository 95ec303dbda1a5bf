// All combinations of programs and targets that a frame can need.
#include "render/renderer.h"
#include "render/scene.h"

namespace {

// Each value stands for a set of target formats, not for one pass: passes that draw into the same
// formats share it.
enum class Onto {
    Shadow,  // near, and of the land
    SceneDepth,
    Scene,  // lit, with depth
    Stone,
    Mist,
    Screen,       // the back buffer
    ScreenDepth,  // a study without atmosphere is drawn straight into it
};

// One pair of programs with its targets and blending. The programs are named by pointers to
// members, so the table can be constant and is tied to real programs later, in
// prepareScenePipelines.
struct Row {
    GpuProgram Programs::*vertex;
    GpuProgram Programs::*pixel;  // null: depth only
    Onto onto;
    BlendMode blend = BlendMode::None;
};

using P = Programs;
// clang-format off
constexpr Row PipelineTable[] = {
    {&P::shadowVS,     nullptr,            Onto::Shadow},
    {&P::sparDepth,    nullptr,            Onto::Shadow},
    {&P::leafDepth,    &P::leafShadow,     Onto::Shadow},
    {&P::leaves,       &P::leafMask,       Onto::SceneDepth},
    {&P::leaves,       &P::distantMask,    Onto::SceneDepth},
    {&P::terrain,      nullptr,            Onto::Scene},
    {&P::terrain,      &P::shade,          Onto::Scene},
    {&P::terrain,      &P::shadeGrown,     Onto::Scene},
    {&P::terrain,      &P::riverSurface,   Onto::Scene},
    {&P::terrain,      &P::riverSurface,   Onto::Scene, BlendMode::Alpha},
    {&P::planking,     nullptr,            Onto::Scene},
    {&P::planking,     &P::lacquer,        Onto::Scene},
    {&P::geology,      &P::bedrock,        Onto::Scene},
    {&P::geology,      &P::stoneField,     Onto::Stone},
    {&P::leaves,       &P::leafColour,     Onto::Scene},
    {&P::leaves,       &P::leafVisible,    Onto::Scene},
    {&P::leaves,       &P::distantVisible, Onto::Scene},
    {&P::screen,       &P::lightStone,     Onto::Scene},
    {&P::screen,       &P::highStone,      Onto::Scene},
    {&P::screen,       &P::clouds,         Onto::Scene},
    {&P::screen,       &P::gatherExact,    Onto::Mist},
    {&P::screen,       &P::gatherBanks,    Onto::Mist},
    {&P::screen,       &P::settleMist,     Onto::Mist},
    {&P::screen,       &P::integrateMist,  Onto::Mist},
    {&P::finger,       &P::palmLight,      Onto::Scene},
    {&P::sunlitScreen, &P::compose,        Onto::Screen},
    {&P::sunlitScreen, &P::composeExact,   Onto::Screen},
    {&P::sunlitScreen, &P::highView,       Onto::Screen},
    {&P::terrain,      &P::sprite,         Onto::Screen, BlendMode::Alpha},
    {&P::screen,       &P::arrival,        Onto::Screen},
    {&P::screen,       &P::lettering,      Onto::Screen, BlendMode::Alpha},
    {&P::planking,     &P::lacquer,        Onto::ScreenDepth},
    {&P::geology,      &P::bedrock,        Onto::ScreenDepth},
    {&P::screen,       &P::clouds,         Onto::ScreenDepth},
};
// clang-format on

void addTargets(PipelineRecipe& recipe, Onto onto, const Renderer& renderer) {
    // The order of these calls is the order of the targets, which must match the one in beginPass.
    const auto colour = [&](GpuFormat format) { recipe.colours[recipe.colourCount++] = format; };
    // Depth32 unless told otherwise. The shadow maps are Depth16, as drawShadowPass creates them.
    const auto depth = [&](GpuFormat format = GpuFormat::Depth32) {
        recipe.depth = true;
        recipe.depthFormat = format;
    };
    switch (onto) {
        case Onto::Shadow:
            return depth(GpuFormat::Depth16);
        case Onto::SceneDepth:
            return depth();
        case Onto::Scene:
            depth();
            return colour(shadingFormat(renderer));
        case Onto::Stone:
            // Stone first and slopes second, as beginLand binds them.
            depth();
            colour(GpuFormat::RGBA16Float);
            return colour(slopeFormat(*renderer.gpu));
        case Onto::Mist:
            return colour(GpuFormat::RGBA16Float);
        case Onto::ScreenDepth:
            // Adds depth, then falls through to take the same colour format as the plain screen.
            depth();
            [[fallthrough]];
        case Onto::Screen:
            return colour(GpuFormat::BGRA8);
    }
}

}  // namespace

// Hands all recipes to the GPU layer in one call. The scene must exist by then with its programs,
// because each recipe points into them. The formats are those of the renderer at the time of the
// call. A pass that pairs programs or targets in a new way needs its own row: the leaf masks, for
// instance, are listed for depth alone, since prepareLeaves binds no colour.
void prepareScenePipelines(Renderer& renderer) {
    Gpu& gpu = *renderer.gpu;
    const Programs& programs = renderer.scene->programs;
    std::vector<PipelineRecipe> recipes;
    for (const Row& row : PipelineTable) {
        // A null member pointer can't be applied to `programs`, so rows without a pixel program
        // are told apart first and pass null on.
        PipelineRecipe recipe{&(programs.*row.vertex), row.pixel ? &(programs.*row.pixel) : nullptr};
        recipe.blend = row.blend;
        addTargets(recipe, row.onto, renderer);
        recipes.push_back(recipe);
    }
    gpu.preparePipelines(recipes);
}
