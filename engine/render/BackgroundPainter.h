#pragma once
#include <condition_variable>
#include <deque>
#include <future>
#include <mutex>
#include <thread>
#include <vector>

#include "engine/render/Picture.h"

namespace engine {

/// Paints pictures beside the game, in the order in which they are asked for. Its threads stay: starting one for each
/// picture would cost the frame more than a small picture does.
class BackgroundPainter {
 public:
  BackgroundPainter();

  std::future<Picture> Add(std::packaged_task<Picture()> paint);
  /// Those that are not begun never come.
  void Clear();

 private:
  void Work(std::stop_token stop);

  std::mutex _mutex;
  std::condition_variable_any _isFilled;
  std::deque<std::packaged_task<Picture()>> _queue;
  std::vector<std::jthread> _threads;  // last, so that they end first
};

}  // namespace engine
