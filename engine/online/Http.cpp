#include "engine/online/Http.h"

#include "engine/scene/Game.h"

namespace engine {

ENGINE_SYSTEM_NODE(Http, 10)

HttpRequest Http::Send(HttpMessage message) {
  Http& self = Game::Current().Get<Http>();
  auto answer = std::make_shared<HttpAnswer>();
  if (self.answers) {
    self._answered.emplace_back(answer, self.answers(message));
  } else {
    if (!self._thread) self._thread = std::make_unique<HttpThread>();
    self._thread->Send(std::move(message), answer);
  }
  return HttpRequest(std::move(answer));
}

void Http::Receive() {
  std::vector<HttpThread::Job> finished = std::exchange(_answered, {});
  if (_thread)
    for (HttpThread::Job& job : _thread->TakeFinished()) finished.push_back(std::move(job));
  for (auto& [receiver, answer] : finished) *receiver = std::move(answer);
}

}  // namespace engine
