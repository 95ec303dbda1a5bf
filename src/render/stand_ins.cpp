// Stand-ins until the real functions land; whoever writes one deletes its line here.
#include "render/study_checks.h"

void checkStudyCoverage(Renderer&, const std::string&, const CameraPose&) {}
