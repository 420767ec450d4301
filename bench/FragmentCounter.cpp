/*
 * Counts how many fragment shader runs one picture takes, by wrapping it in an OpenGL pipeline
 * statistics query on a hidden window. The constructor opens the window first, since the driver
 * can be asked for the query only with a context. Where either is missing the window stays null,
 * so Works is false, the destructor has nothing to undo and Count must not be called.
 */
#include "bench/FragmentCounter.h"

#include <epoxy/gl.h>
#include <fmt/format.h>

#include "engine/render/RenderSystem.h"
#include "engine/render/Window.h"

FragmentCounter::FragmentCounter() {
  try {
    _window = engine::Window::Open({.width = 1280, .height = 720, .isHidden = true, .countsFragments = true});
  } catch (const std::runtime_error& error) {
    fmt::print("Fragments can't be counted here: {}\n", error.what());
    return;
  }
  if (!epoxy_has_gl_extension("GL_ARB_pipeline_statistics_query")) {
    fmt::print("Fragments can't be counted here: the driver has no query for it.\n");
    _window.reset();
    return;
  }
  glGenQueries(1, &_query);
  engine::RenderSystem::Current().SetWindow(_window.get());
  engine::RenderSystem::Current().DrawEachFrame(false);
}

FragmentCounter::~FragmentCounter() {
  if (!_window) return;
  engine::RenderSystem::Current().SetWindow(nullptr);
  // The window is destroyed after this body, so its context still exists here.
  glDeleteQueries(1, &_query);
}

double FragmentCounter::Count() const {
  _window->MakeCurrent();
  glBeginQuery(GL_FRAGMENT_SHADER_INVOCATIONS_ARB, _query);
  engine::RenderSystem::Current().TakePicture();
  glEndQuery(GL_FRAGMENT_SHADER_INVOCATIONS_ARB);
  GLuint64 fragments = 0;
  // Waits until the driver has finished the picture.
  glGetQueryObjectui64v(_query, GL_QUERY_RESULT, &fragments);
  int samples = 0;  // merged on their way to a display, which the query doesn't see: once a pixel
  glGetIntegerv(GL_SAMPLES, &samples);
  // 1,843,200 fragments make 2 a pixel, or 3 with smooth edges.
  return static_cast<double>(fragments) / (1280 * 720) + (samples > 0 ? 1 : 0);
}
