#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/ui/UiEvents.h"

namespace engine {

class EventSystem;

/// Turns controllers and pointers into what the event system beside it hands out. Disable it to shut the players out.
class InputModule : public Component {
  ENGINE_CLASS(InputModule, Component)

 public:
  bool readsAllPlayers = true;
  bool readsFreeControllers = true;  // along with all players: what nobody holds yet
  int player = 0;                    // when it reads one alone, from 0
  bool allowsPointer = true;
  std::string horizontalAction = "UIHorizontal", verticalAction = "UIVertical";
  std::string submitAction = "UISubmit", cancelAction = "UICancel";
  float repeatDelay = 0.4f, repeatTime = 0.14f;  // seconds, while a direction is held

  bool ReadsAllPlayers() const { return readsAllPlayers; }
  void SetReadsAllPlayers(bool value) { readsAllPlayers = value; }
  void SetReadsFreeControllers(bool value) { readsFreeControllers = value; }
  int GetPlayer() const { return player; }
  void SetPlayer(int value) { player = value; }
  bool AllowsPointer() const { return allowsPointer; }
  void SetAllowsPointer(bool value) { allowsPointer = value; }

  /// Called by the event system.
  void Process(EventSystem& system);

 protected:
  void OnDisabled() override;

 private:
  struct Pointer {
    PointerEvent event;
    Ref<SceneObject> dragTarget;
    std::vector<Ref<SceneObject>> entered;
    bool isDown = false;
    bool isSeen = false;
  };
  void ProcessControllers(EventSystem& system);
  void MoveSelection(EventSystem& system, MoveDirection direction);
  void ProcessPointers(EventSystem& system);
  std::shared_ptr<Pointer> Find(int id, const Vector2& position);
  void Process(EventSystem& system, Pointer& pointer, const Vector2& position, bool goesDown, bool isDown, float wheel);
  void Enter(Pointer& pointer, const Ref<SceneObject>& under, bool entersMore = true);
  void Release(Pointer& pointer, const Ref<SceneObject>& under);
  void Drop(Pointer& pointer);
  void DropPointers();
  bool TakesPointers() const { return allowsPointer && IsActiveAndEnabled(); }

  std::vector<std::shared_ptr<Pointer>> _pointers;  // a listener may switch this off while one is being handled
  std::optional<MoveDirection> _held;               // none until it has looked
  float _untilRepeat = 0;
  Ref<SceneObject> _selected;  // when it looked last
};

}  // namespace engine
