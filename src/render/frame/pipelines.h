// All combinations of programs and targets that a frame can need, compiled while loading.
#pragma once

struct Renderer;

void prepareScenePipelines(Renderer& renderer);
