/*
 * Adds advice to a failure's sentence by looking up how the sentence begins. withAdvice goes
 * through the table from the top and takes the first entry that fits, so the order of the entries
 * is part of the logic. The entries hold just pointers to literals, and several failures share one
 * text.
 */
#include "app/advice.h"

namespace {

struct Advice {
    const char *failure, *text;  // how the failure's sentence begins
};

// Texts that more than one entry uses.
constexpr const char *
    Seed = "The second word is the seed, a whole number such as 740831.",
   *Views = "The fourth word names views, for example look-1,look-2,double.",
   *Keys = "key-300 shows picture 300 of the route of bench. The numbers rise, up to the end of the route.",
   *CardFull = "The memory of the graphics card is full: close other programs that use it.",
   *DriverEnded = "The driver gave up the graphics card. Start Kelva again; if it recurs, update the driver.",
   *Place = "Kelva keeps its files beside the program: it needs a folder it may write to.";

// A longer beginning must stand before a shorter one that it contains. "Graphics or file operation
// failed (0xfffffffe)" gets CardFull because it comes before the entry without a code, which
// catches the remaining codes.
constexpr Advice Advices[] = {
    {"Unknown mode.",
     "The first word is one of play, preview, views, blind, verify, bench, profile and live."},
    {"invalid stoull", Seed},
    {"stoull", Seed},
    {"Choose an unused run ID.",
     "The third word names the run; pictures or logs of that name are there already. Take another word."},
    {"Graphics or file operation failed (0xfffffffe)", CardFull},
    {"Video memory headroom exhausted.", CardFull},
    {"Graphics or file operation failed (0xfffffffc)", DriverEnded},
    {"The graphics device stopped responding.", DriverEnded},
    {"Display queue unavailable.", "No graphics card here can show pictures on this screen."},
    {"House light geometry mismatch",
     "Something in the hall has another shape than its light was baked for. This bakes it anew, in minutes:\n"
     "  sudo apt-get install libembree-dev; cmake --preset release; cmake --build build/release --target "
     "house_light\n"
     "Then ./play builds the game with it."},
    {"Graphics or file operation failed", "Often the disk is full or the game's folder can't be written."},
    {"Invalid run ID", "The third word may have up to 255 letters, digits, - and _."},
    {"No matching study", Views},
    {"Unknown study", Views},
    {"Select 1-16", Views},
    {"Profile uses ordinary lighting.", Views},
    {"invalid stoi ", Keys},
    {"stoi ", Keys},
    {"Expected increasing input times.", Keys},
    {"End of timed key input", Keys},
    {"filesystem error", Place},
    {"Cannot write", Place},
    {"Cannot reserve a render slot.", "XDG_RUNTIME_DIR has to name a folder that you may write to."},
    {"Cannot open a window", "Without a screen the mode preview photographs the world."},
    {"A Vulkan 1.3 graphics device is required.",
     "Install the driver of your graphics card; mesa-vulkan-drivers draws even without a card."},
    {"Missing readout font.", "Install the fonts Open Sans and Noto Serif."},
    {"Low disk space.", "Free some: 20.25 GiB of the disk have to stay free."},
    {"Low system memory.", "Close other programs: 2 GiB of memory have to stay free."},
};

}  // namespace

std::string withAdvice(const std::string& failure) {
    for (const Advice& advice : Advices) {
        // The comparison is exact, capitals included. Whoever rewords a thrown sentence has to
        // change its beginning here too, or the advice silently disappears.
        if (failure.starts_with(advice.failure)) return failure + "\n" + advice.text;
    }
    // An unknown failure comes back unchanged, and so does an empty one.
    return failure;
}
