/*
 * Passes events on to listeners, first those queued by Push and then those polled from SDL. A
 * Subscription enters its listener under an id in one list for the whole process and takes it out
 * when destroyed. The lists have no lock, so calls belong on one thread.
 */
#include "engine/input/SdlEvents.h"

namespace engine {
namespace {

struct Entry {
  int id;
  SdlEvents::Listener listener;
};

std::vector<std::shared_ptr<Entry>>& Entries() {
  static std::vector<std::shared_ptr<Entry>> entries;
  return entries;
}

std::vector<SDL_Event>& Pushed() {
  static std::vector<SDL_Event> events;
  return events;
}

void Tell(const SDL_Event& event) {
  // A copy, because listeners may subscribe or unsubscribe while they are called; one added now
  // hears the next event first.
  const auto entries = Entries();
  for (const auto& entry : entries)
    if (entry->id) entry->listener(event);
}

}  // namespace

SdlEvents::Subscription::Subscription(Listener listener) {
  static int lastId = 0;
  _id = ++lastId;
  Entries().push_back(std::make_shared<Entry>(Entry{_id, std::move(listener)}));
}

SdlEvents::Subscription::~Subscription() {
  if (!_id) return;
  std::erase_if(Entries(), [this](const auto& entry) {
    if (entry->id != _id) return false;
    entry->id = 0;  // a pump that is under way skips it
    return true;
  });
}

void SdlEvents::Push(const SDL_Event& event) { Pushed().push_back(event); }

void SdlEvents::Pump() {
  // The queue is emptied before the first listener runs, so what a listener pushes waits for the
  // next pump.
  for (const SDL_Event& event : std::exchange(Pushed(), {})) Tell(event);
  for (SDL_Event event; SDL_PollEvent(&event);) Tell(event);
}

bool SdlEvents::Start(Uint32 parts) {
  if (SDL_WasInit(parts) == parts) return true;
  SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");  // Ctrl+C ends the game as it ends any program
  return SDL_InitSubSystem(parts) == 0;
}

}  // namespace engine
