#include "engine/render/BackgroundPainter.h"

namespace engine {

BackgroundPainter::BackgroundPainter() {
  constexpr int kThreads = 3;
  for (int i = 0; i < kThreads; ++i) _threads.emplace_back([this](std::stop_token stop) { Work(stop); });
}

std::future<Picture> BackgroundPainter::Add(std::packaged_task<Picture()> paint) {
  std::future<Picture> picture = paint.get_future();
  {
    const std::lock_guard lock(_mutex);
    _queue.push_back(std::move(paint));
  }
  _isFilled.notify_one();
  return picture;
}

void BackgroundPainter::Clear() {
  const std::lock_guard lock(_mutex);
  _queue.clear();
}

void BackgroundPainter::Work(std::stop_token stop) {
  while (true) {
    std::unique_lock lock(_mutex);
    _isFilled.wait(lock, stop, [this] { return !_queue.empty(); });
    if (stop.stop_requested()) return;
    std::packaged_task<Picture()> paint = std::move(_queue.front());
    _queue.pop_front();
    lock.unlock();
    paint();
  }
}

}  // namespace engine
