#pragma once
#include <string>
#include <vector>

#include "engine/data/Json.h"
#include "engine/object/Callback.h"
#include "engine/object/Object.h"

namespace engine {

/// News that quests may count: "kill" with a tank's id, "Journey:Win", a talk with somebody.
struct QuestMessage {
  static constexpr const char* kGreet = "Greet";
  static constexpr const char* kGreeted = "Greeted";
  static constexpr const char* kDiscussQuest = "Discuss Quest";
  static constexpr const char* kDiscussedQuest = "Discussed Quest";

  Ref<Object> sender, target;  // both may be none
  std::string message, parameter;
  std::vector<Json> values;

  /// Reaches every journal and whoever else listens.
  static void Send(const QuestMessage& message);
  static Chain<void(const QuestMessage&)>& Listeners();
};

}  // namespace engine
