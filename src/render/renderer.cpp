/*
 * Holds the renderer's making and unmaking, here because the destructor of its Scene pointer needs
 * the complete type.
 */
#include "render/renderer.h"

#include "platform/gpu.h"
#include "render/scene.h"

Renderer::Renderer() = default;
Renderer::~Renderer() { destroySceneRenderer(*this); }

void createSceneRenderer(Renderer& renderer, ResourceGuard& guard, bool hidden) {
    renderer.guard = &guard;
    renderer.hidden = hidden;
    renderer.scene = std::make_unique<Scene>();
}

void destroySceneRenderer(Renderer& renderer) {
    // The scene's textures and buffers come from the gpu, so they go first. A second call finds
    // empty pointers and does nothing.
    renderer.scene.reset();
    renderer.gpu.reset();
}

bool anyRendererVariantFlag(const Renderer& renderer) {
    return renderer.native || renderer.high || renderer.gridPreview;
}
