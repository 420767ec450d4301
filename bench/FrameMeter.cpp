/*
 * Measures what a frame costs the processor, with the OpenGL calls that would make a card work
 * swapped for empty ones. FrameStart zeroes the thread's allocation count and notes the time as a
 * step begins, and LastFrame reads both after it. FrameSeries collects these costs and boils them
 * down to named figures, keeping the worst of several reports. FrameBars sets limits on the same
 * names, so the two lists of names have to agree.
 */
#include "bench/FrameMeter.h"

#include <epoxy/gl.h>
#include <fmt/format.h>
#include <malloc.h>

#include <algorithm>
#include <ctime>
#include <numeric>

#include "engine/object/Log.h"
#include "engine/render/RenderSystem.h"
#include "engine/render/Window.h"
#include "engine/scene/Game.h"
#include "engine/scene/System.h"

namespace {

constexpr double kMebibyte = 1024 * 1024;

// One for each thread: what other threads allocate never shows in a frame's cost.
thread_local int allocations = 0;

}  // namespace

// Every allocation ends in one of these, those of the libraries too.
extern "C" {
// The names under which glibc offers its own allocator. Calling malloc from its replacement would
// recurse without end.
void* __libc_malloc(size_t size);
void* __libc_calloc(size_t count, size_t size);
void* __libc_realloc(void* memory, size_t size);

// The memory still comes from glibc, so free needs no replacement.
void* malloc(size_t size) noexcept { return ++allocations, __libc_malloc(size); }
void* calloc(size_t count, size_t size) noexcept { return ++allocations, __libc_calloc(count, size); }
void* realloc(void* memory, size_t size) noexcept { return ++allocations, __libc_realloc(memory, size); }
}

double ProcessorMilliseconds() {
  timespec time;
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

double HeapMebibytes() {
  const struct mallinfo2 heap = mallinfo2();
  // Blocks within the heap, plus the large ones that glibc maps on their own.
  return static_cast<double>(heap.uordblks + heap.hblkhd) / kMebibyte;
}

namespace {

/// The first thing in a frame.
class FrameStart : public engine::System {
  ENGINE_SYSTEM(FrameStart)

 public:
  void SampleInput() override {
    // Idle until a FrameMeter turns it on.
    if (!isMeasured) return;
    allocations = 0;
    milliseconds = ProcessorMilliseconds();
  }

  bool isMeasured = false;
  double milliseconds = 0;
};
ENGINE_SYSTEM_NODE(FrameStart, -1)

/// Swaps a function of OpenGL with one that does nothing, and back the next time.
template <auto& function>
void Toggle() {
  // Epoxy's functions are variables that hold pointers, so they can be swapped. Each function has
  // its own instance of this template and thus its own `other`, which is set up once and
  // afterwards holds whichever of the two isn't in use.
  static std::remove_reference_t<decltype(function)> other = [](auto...) {};
  std::swap(function, other);
}

void ToggleTheCardsWork() {
  Toggle<glClear>();
  Toggle<glDrawElements>();
  Toggle<glGenerateMipmap>();
}

}  // namespace

FrameMeter::FrameMeter() : _window(engine::Window::Open({.width = 1920, .height = 1080, .isHidden = true})) {
  // A second meter alive at the same time would swap the real functions back in.
  ToggleTheCardsWork();
  engine::RenderSystem::Current().SetWindow(_window.get());
  engine::Game::Current().Get<FrameStart>().isMeasured = true;
}

FrameMeter::~FrameMeter() {
  // Before the window goes, which happens after this body.
  engine::RenderSystem::Current().SetWindow(nullptr);
  ToggleTheCardsWork();
}

FrameCost FrameMeter::LastFrame() const {
  const engine::RenderSystem& picture = engine::RenderSystem::Current();
  // The time is read first, as braces are evaluated in order, so gathering the other figures isn't
  // in it.
  return {.milliseconds = ProcessorMilliseconds() - engine::Game::Current().Get<FrameStart>().milliseconds,
          .allocations = allocations,
          .draws = picture.DrawCount(),
          .triangles = picture.TriangleCount(),
          .textureBytes = picture.TextureBytes()};
}

int FrameMeter::AtlasOverflows() const {
  return static_cast<int>(std::ranges::count_if(engine::Log::Current().Entries(), [](const engine::LogEntry& entry) {
    // Found by its wording: whoever changes that message in the log must change this too.
    return entry.text.find("don't fit into the atlas") != std::string::npos;
  }));
}

std::vector<std::pair<std::string, double>> FrameSeries::Figures() const {
  // Without a frame there is no mean and no last element.
  if (_frames.empty()) throw std::runtime_error("no such frames were played");
  // Each figure is sorted by itself, so the longest frame and the one with most allocations may be
  // different ones.
  const auto sorted = [this](auto FrameCost::*member) {
    std::vector<double> values;
    for (const FrameCost& frame : _frames) values.push_back(static_cast<double>(frame.*member));
    std::ranges::sort(values);
    return values;
  };
  const std::vector<double> times = sorted(&FrameCost::milliseconds), counts = sorted(&FrameCost::allocations);
  // Of 200 frames it is index 198, with one frame above it. Up to 100 frames it is the last index,
  // the same as the longest.
  const size_t ninetyNinth = _frames.size() * 99 / 100;
  return {{"mean ms", std::reduce(times.begin(), times.end()) / static_cast<double>(times.size())},
          {"ms in 99 of 100 frames", times[ninetyNinth]},
          {"longest ms", times.back()},
          {"allocations in 99 of 100 frames", counts[ninetyNinth]},
          {"most allocations", counts.back()},
          {"draw calls", sorted(&FrameCost::draws).back()},
          {"triangles", sorted(&FrameCost::triangles).back()},
          {"texture MiB", sorted(&FrameCost::textureBytes).back() / kMebibyte}};
}

void FrameSeries::Report(benchmark::State& state, const std::string& name) const {
  for (const auto& [figure, value] : Figures()) {
    // A new counter starts at 0, so the first report sets it.
    double& worst = state.counters[name + ": " + figure].value;
    worst = std::max(worst, value);
  }
}

std::string FrameSeries::Summary() const {
  std::string text = fmt::format("{} frames", _frames.size());
  // 3.14159 becomes 3.14, and 812.4 becomes 812.
  for (const auto& [figure, value] : Figures()) text += fmt::format(", {:.{}f} {}", value, value < 50 ? 2 : 0, figure);
  return text;
}

FrameBars::FrameBars(const std::string& name) {
  // Spelt as in Figures, or the bar would look for a counter that no report writes.
  const std::pair<const char*, double> limits[] = {
      {"mean ms", 2},      {"ms in 99 of 100 frames", 4}, {"longest ms", 8},   {"most allocations", 1500},
      {"draw calls", 150}, {"triangles", 200'000},        {"texture MiB", 128}};
  for (const auto& [figure, atMost] : limits)
    _bars.emplace_back(name + ", " + figure, name + ": " + figure, "", atMost);
}
