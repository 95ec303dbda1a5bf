// What the renderer keeps on the graphics card: only the files of render/ look inside.
#pragma once

struct Scene {};
