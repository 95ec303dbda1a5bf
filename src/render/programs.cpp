/*
 * Creates the shader programs from compiled code that is embedded in the executable. One table
 * ties each listed member of Programs to its entry and stage, and loadPrograms walks it, derives
 * the name of the embedded data from the entry, and stores the result in the member. A new program
 * therefore needs a member, a row and embedded code under the derived name; a member without a row
 * is never filled here.
 */
#include "render/programs.h"

#include <algorithm>
#include <stdexcept>
#include <string>

#include "platform/system.h"

namespace {

struct ProgramRow {
    // A pointer to the member, not to a program, so one constant table serves whichever Programs
    // object is passed in.
    GpuProgram Programs::*program;
    // Used twice: in capitals as part of the data's name, and as it stands when the program is
    // created. A changed spelling must match the embedded name.
    const char* entry;
    ProgramStage stage;
    // Set for vertex programs that are fed from a mesh's vertices. The two screen programs leave
    // it false: bindScreen's users draw three vertices without a mesh.
    bool readsMesh = false;
};

// The build compiles what stands in this table.
// clang-format off
constexpr ProgramRow ProgramTable[] = {
    {&Programs::terrain,        "terrain",        ProgramStage::Vertex,  true},
    {&Programs::geology,        "geology",        ProgramStage::Vertex,  true},
    {&Programs::shadowVS,       "shadowVS",       ProgramStage::Vertex,  true},
    {&Programs::planking,       "planking",       ProgramStage::Vertex,  true},
    {&Programs::sparDepth,      "sparDepth",      ProgramStage::Vertex,  true},
    {&Programs::leaves,         "leaves",         ProgramStage::Vertex,  true},
    {&Programs::leafDepth,      "leafDepth",      ProgramStage::Vertex,  true},
    {&Programs::finger,         "finger",         ProgramStage::Vertex,  true},
    {&Programs::screen,         "screen",         ProgramStage::Vertex},
    {&Programs::sunlitScreen,   "sunlitScreen",   ProgramStage::Vertex},
    {&Programs::shade,          "shade",          ProgramStage::Pixel},
    {&Programs::shadeGrown,     "shadeGrown",     ProgramStage::Pixel},
    {&Programs::clouds,         "clouds",         ProgramStage::Pixel},
    {&Programs::lettering,      "lettering",      ProgramStage::Pixel},
    {&Programs::arrival,        "arrival",        ProgramStage::Pixel},
    {&Programs::farDepth,       "farDepth",       ProgramStage::Compute},
    {&Programs::testRange,      "testRange",      ProgramStage::Compute},
    {&Programs::bedrock,        "bedrock",        ProgramStage::Pixel},
    {&Programs::stoneField,     "stoneField",     ProgramStage::Pixel},
    {&Programs::lightStone,     "lightStone",     ProgramStage::Pixel},
    {&Programs::highStone,      "highStone",      ProgramStage::Pixel},
    {&Programs::lacquer,        "lacquer",        ProgramStage::Pixel},
    {&Programs::palmLight,      "palmLight",      ProgramStage::Pixel},
    {&Programs::highView,       "highView",       ProgramStage::Pixel},
    {&Programs::leafColour,     "leafColour",     ProgramStage::Pixel},
    {&Programs::leafMask,       "leafMask",       ProgramStage::Pixel},
    {&Programs::distantMask,    "distantMask",    ProgramStage::Pixel},
    {&Programs::distantVisible, "distantVisible", ProgramStage::Pixel},
    {&Programs::leafShadow,     "leafShadow",     ProgramStage::Pixel},
    {&Programs::leafVisible,    "leafVisible",    ProgramStage::Pixel},
    {&Programs::settleMist,     "settleMist",     ProgramStage::Pixel},
    {&Programs::integrateMist,  "integrateMist",  ProgramStage::Pixel},
    {&Programs::compose,        "compose",        ProgramStage::Pixel},
    {&Programs::composeExact,   "composeExact",   ProgramStage::Pixel},
    {&Programs::gatherExact,    "gatherExact",    ProgramStage::Pixel},
    {&Programs::gatherBanks,    "gatherBanks",    ProgramStage::Pixel},
    {&Programs::riverSurface,   "riverSurface",   ProgramStage::Pixel},
    {&Programs::sprite,         "sprite",         ProgramStage::Pixel},
};
// clang-format on

}  // namespace

int loadPrograms(Gpu& gpu, Programs& programs, bool forSimplePictures) {
    int loaded = 0;
    for (const ProgramRow& row : ProgramTable) {
        // Vertex and compute programs have one form only, so they keep the SC_ prefix for simple
        // pictures, too.
        const bool simple = forSimplePictures && row.stage == ProgramStage::Pixel;
        std::string name = std::string(simple ? "SIMPLE_" : "SC_") + row.entry;
        // For example, leafMask becomes SC_LEAFMASK, or SIMPLE_LEAFMASK in its cheaper form. Only
        // a to z are changed, so the result doesn't depend on the locale.
        std::transform(name.begin(), name.end(), name.begin(),
                       [](char c) { return c >= 'a' && c <= 'z' ? static_cast<char>(c - 'a' + 'A') : c; });
        const std::span<const std::byte> code = embeddedData(name);
        // The throw ends loading at the first gap: members of earlier rows are filled by then,
        // those of later ones are not.
        if (code.empty()) throw std::runtime_error("Missing a compiled shader resource.");
        programs.*row.program =
            gpu.createProgram(row.stage, {reinterpret_cast<const std::uint8_t*>(code.data()), code.size()},
                              row.entry, row.readsMesh);
        ++loaded;
    }
    return loaded;
}
