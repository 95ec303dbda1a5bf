// Everything that one run owns, and what the steps of a frame hand to each other. Only src/app looks inside.
#pragma once

#include <cstdint>
#include <future>
#include <memory>
#include <string>
#include <vector>

#include "album/study.h"
#include "app/command_line.h"
#include "app/key_state.h"
#include "app/run.h"
#include "app/scripted_input.h"
#include "audio/sound_engine.h"
#include "camera/view_pose.h"
#include "diagnostics/flight_log.h"
#include "diagnostics/frame_facts.h"
#include "diagnostics/guard/resource_guard.h"
#include "diagnostics/movie_take.h"
#include "diagnostics/photograph.h"
#include "diagnostics/present_history.h"
#include "diagnostics/reports.h"
#include "journey/control_input.h"
#include "journey/journey_state.h"
#include "platform/system.h"
#include "platform/window.h"
#include "readout/readout.h"
#include "render/display_modes.h"
#include "render/renderer.h"
#include "saves/save_commands.h"

// What the main loop remembers from frame to frame.
struct FrameLoopState {
    std::uint32_t frame = 0;
    bool ready = false;       // the world round the player has settled: the journey may go on
    int settled = 0;          // frames in a row without a tile missing or on its way
    double worldSeconds = 0;  // played since the world was ready
    double lastPumpTime = 0;  // steady clock: after the last frame's events
    double lastFrameSeconds = 0;
    double shoulderReach = 0;  // metres from the head of a walking player to the camera
    HallPace hallPace;         // of the flying hall, as the camera behind it follows
    int failedSaves = 0;       // of which the player was told
    bool helpShown = false, overlayShown = false, readoutHidden = false;
    int syncInterval = 1;
    bool firstPresentDone = false;
    double barValue = 0.243;  // of the loading card
    double nextBarTime = 0;   // steady clock
    int barsShown = 0;
    int collisionFailures = 0;                  // frames whose walker stood below the surface
    int underfootLate = 0;                      // frames whose walker stood on a tile without full detail
    std::string phase = "cold", previousPhase;  // of the bench route
    std::string statusText;                     // shown until worldSeconds reaches statusUntil
    double statusUntil = 0;
    int modeFrameLines = 0;
    bool triedFullSizeAgain = false;  // after slow pictures
    bool taskbarMarkDue = false;      // the desktop is yet to be told that the window fills the screen
    std::size_t studyIndex = 0;
    int profileFrames = 0;  // taken of the current study
};

// One frame on its way through the loop.
struct LoopFrame {
    FrameFacts facts;
    double pumped = 0;  // steady clock: after the events
    KeySet keys;        // of persons and scripts together
    ControlInput control;
    KeyFlags held;  // that steer the journey
    bool actPressed = false;
    bool newJourney = false;  // loaded, or begun anew
    double saveSeconds = 0;   // the player waited for the disk
    CameraPose pose;
    double lightTime = 0;                // journey time that lights the frame
    const StudyRecord* study = nullptr;  // in the study modes
    bool staticView = false;             // no journey runs: the picture may wait for its shadows
    bool regionMoved = false;            // the terrain shadows moved on to another region
    bool draw = false;
};

// Members in the order of their creation; they are released in the reverse order.
struct Game {
    Game(const RunOptions& runOptions, double start) : options(runOptions), startTime(start) {}
    ~Game();
    Game(const Game&) = delete;
    Game& operator=(const Game&) = delete;

    RunOptions options;
    double startTime;  // steady clock
    ResourceGuard guard;
    std::future<double> planning;    // the planned start, in milliseconds of work
    std::unique_ptr<Window> window;  // none in a run that only makes pictures
    KeyState keys;
    Renderer renderer;
    JourneyState journey;
    std::vector<StudyRecord> studies;
    FrameLoopState loop;
    PilotScript pilot;
    MovieTake take;
    FlightLogRecorder flightLog;
    PhotoJob photo;
    TimedKeyReader route;
    int routeFrames = 0;
    ReadoutComposer readout;
    BenchRecord bench;
    ProfileRecord profile;
    SoundEngine sound;
    SaveRecord saves;
    EarlyFrameMonitor earlyFrames;
    ModeControllerState displayMode;
    CadenceState cadence;
    FrameTimeStats frameTimes;

    // The keyboard is ours and no other window covers this one.
    bool inFront() const { return keys.windowFocus && window->hasFocus(); }
};

// The parts of a run, in this order. startGame is false when the window was closed while loading.
bool startGame(Game& game);
void runMainLoop(Game& game);
void finishGame(Game& game, ClipReceipt& receipt);

void hearPlayer(Game& game);           // at the window, or at the terminal of a run without one
std::string howFar(const Game& game);  // "2 of 8 pictures", of a run that ends by itself

// A run that ended before its first result leaves its ID free, and tells why in a log of another name.
void giveBackId(const Game& game);
void keepCrossing(SaveRecord& saves);  // makes the last wake save however the run ends
void endWithScreen(const Game& game);  // when the screen goes: saves likewise and ends the process at once

void showLoadingScreen(Game& game, const char* text, bool first);

void showStatusMessage(FrameLoopState& loop, const std::string& text);  // for two seconds
inline constexpr const char* FilmNotSaved = "The recording could not be saved";

// After a jump of the player: the loop holds the journey until the world round the new place has settled.
void restartStreaming(Game& game);
void planTilesAnew(Game& game);  // ... or only the tiles, for the next picture

inline double millisSince(double start) { return (nowSeconds() - start) * 1000; }

double runPlanningTask();  // plans the journey's start; returns the milliseconds that it took

// Frames are stepped by the time that has passed, within reason; a bench run always by 1/60 s. Where pictures
// come slowly, each holds several steps of the journey, so that its time is the player's.
inline constexpr double LongestStep = 0.067;
inline constexpr int MostSteps = 5;
double frameSeconds(bool bench, double measured);
