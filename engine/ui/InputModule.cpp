#include "engine/ui/InputModule.h"

#include "engine/input/Input.h"
#include "engine/object/Describe.h"
#include "engine/render/RenderSystem.h"
#include "engine/scene/Game.h"
#include "engine/scene/Time.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/ScreenLock.h"
#include "engine/ui/TextInput.h"
#include "engine/ui/UiSystem.h"

namespace engine {

DESCRIBE(InputModule) {
  FIELDS(readsAllPlayers, readsFreeControllers, player, allowsPointer, horizontalAction, verticalAction, submitAction,
         cancelAction, repeatDelay, repeatTime);
  OPERATIONS(SetReadsAllPlayers, SetReadsFreeControllers, SetPlayer, SetAllowsPointer);
}

void InputModule::OnDisabled() {
  DropPointers();
  _held.reset();
}

void InputModule::Process(EventSystem& system) {
  ProcessControllers(system);
  if (TakesPointers())
    ProcessPointers(system);
  else
    DropPointers();
}

static MoveDirection DirectionOf(float across, float up) {
  if (std::max(std::abs(across), std::abs(up)) < 0.5f) return MoveDirection::None;
  if (std::abs(across) > std::abs(up)) return across > 0 ? MoveDirection::Right : MoveDirection::Left;
  return up > 0 ? MoveDirection::Up : MoveDirection::Down;
}

void InputModule::ProcessControllers(EventSystem& system) {
  Input& input = Game::Current().Get<Input>();
  float across = 0, up = 0;
  bool submits = false, cancels = false, isGamepadPress = false;
  List<InputPlayer*> players;
  const auto read = [&](InputPlayer* p) {
    if (!p) return;
    players.Add(p);
    const float x = p->GetAxis(horizontalAction), y = p->GetAxis(verticalAction);
    if (std::abs(x) > std::abs(across)) across = x;
    if (std::abs(y) > std::abs(up)) up = y;
    submits = submits || p->GetButtonDown(submitAction);
    cancels = cancels || p->GetButtonDown(cancelAction);
    if (const Controller* last = p->LastActiveController(); last && last->Type() == ControllerType::Joystick)
      isGamepadPress = isGamepadPress || p->GetButtonDown(submitAction) || p->GetButtonDown(cancelAction) ||
                       std::max(std::abs(x), std::abs(y)) >= 0.5f;
  };
  if (readsAllPlayers)
    for (int i = 0; i < input.PlayerCount(); ++i) read(input.GetPlayer(i));
  else
    read(input.GetPlayer(player));
  if (readsAllPlayers && readsFreeControllers) read(input.SystemPlayer());
  if (system.Selected() && ScreenLock::IsLockedOut(*system.Selected())) return;
  if (const Ref<TextInput> edited = UiSystem::Current().edited) {
    // A gamepad has no other way out. Letters are no commands.
    if (isGamepadPress && cancels)
      edited->Press(UiSystem::EditKey::Cancel);
    else if (isGamepadPress)
      edited->EndEdit();
    // A key that ends the typing does nothing else.
    for (InputPlayer* p : players) p->TakePress(cancelAction);
    return;
  }

  MoveSelection(system, DirectionOf(across, up));
  const UiEvent event{&system, system.Selected()};
  const auto tell = [&](const char* hook, bool (IControlListener::*answer)(const UiEvent&), const std::string& action) {
    bool isUsed = false;
    Notify<IControlListener>(event.target, hook, [&](auto& listener) { isUsed |= (listener.*answer)(event); });
    if (!isUsed) return;
    for (InputPlayer* p : players) p->TakePress(action);
  };
  if (submits) tell("OnSubmit", &IControlListener::OnSubmit, submitAction);
  if (cancels) tell("OnCancel", &IControlListener::OnCancel, cancelAction);
}

/// At once, and again and again while the stick or key is held.
void InputModule::MoveSelection(EventSystem& system, MoveDirection direction) {
  const bool isNew = _held && direction != *_held;
  _held = direction;
  // Whoever still runs as a screen opens doesn't leave what it has selected at once.
  _untilRepeat = _selected.IsSameAs(system.Selected()) ? _untilRepeat - Time::UnscaledDelta() : repeatDelay;
  if (direction != MoveDirection::None && (isNew || _untilRepeat <= 0)) {
    _untilRepeat = isNew ? repeatDelay : repeatTime;
    MoveEvent event;
    event.system = &system;
    event.target = system.Selected();
    event.direction = direction;
    Notify<IControlListener>(event.target, "OnMove", [&](auto& listener) { listener.OnMove(event); });
  }
  _selected = system.Selected();
}

std::shared_ptr<InputModule::Pointer> InputModule::Find(int id, const Vector2& position) {
  for (const auto& pointer : _pointers)
    if (pointer->event.pointer == id) return pointer;
  _pointers.push_back(std::make_shared<Pointer>());
  _pointers.back()->event.pointer = id;
  _pointers.back()->event.position = position;
  return _pointers.back();
}

void InputModule::ProcessPointers(EventSystem& system) {
  Input& input = Game::Current().Get<Input>();
  for (auto& pointer : _pointers) pointer->isSeen = false;
  for (const Touch& touch : List<Touch>(input.Touches())) {
    if (!TakesPointers()) return;
    const bool isDown = touch.phase != TouchPhase::Ended && touch.phase != TouchPhase::Canceled;
    const std::shared_ptr<Pointer> finger = Find(touch.fingerId, touch.position);
    if (touch.phase == TouchPhase::Canceled) finger->event.isDragging = true;
    Process(system, *finger, touch.position, touch.phase == TouchPhase::Began, isDown, 0);
    finger->isSeen = isDown;
  }
  // Where there is no mouse, it lies in the very corner; looking under it each frame would be wasted.
  const bool hasMouse = input.MousePosition() != Vector2() || input.GetMouseButton(0);
  if (TakesPointers() && hasMouse && !input.IsMouseAFinger()) {
    const std::shared_ptr<Pointer> mouse = Find(-1, input.MousePosition());
    mouse->isSeen = true;
    Process(system, *mouse, input.MousePosition(), input.GetMouseButtonDown(0), input.GetMouseButton(0),
            input.MouseWheel());
  }
  // A finger that has left is over nothing any more.
  for (const std::shared_ptr<Pointer>& pointer : std::vector(_pointers)) {
    if (pointer->isSeen) continue;
    std::erase(_pointers, pointer);
    Drop(*pointer);
  }
}

void InputModule::Drop(Pointer& pointer) {
  Release(pointer, {});  // over nothing, so that it clicks nothing
  Enter(pointer, {});
}

void InputModule::DropPointers() {
  for (const std::shared_ptr<Pointer>& pointer : std::exchange(_pointers, {})) Drop(*pointer);
}

void InputModule::Process(EventSystem& system, Pointer& pointer, const Vector2& position, bool goesDown, bool isDown,
                          float wheel) {
  PointerEvent& event = pointer.event;
  event.system = &system;
  event.delta = position - event.position;
  event.position = position;
  event.scroll = {0, wheel};
  const Ref<SceneObject> under = UiSystem::Current().FindAt(position);
  event.target = under;
  // What appears under a resting mouse leaves the selection to the players at other devices.
  const bool isResting =
      event.pointer < 0 && !Input::Current().HasMouseMoved() && !pointer.isDown && !goesDown && wheel == 0;
  Enter(pointer, under, !isResting);
  if (!TakesPointers()) return;

  // What was down before this screen took pointers presses nothing.
  if (goesDown && !pointer.isDown) {
    pointer.isDown = true;
    event.pressPosition = position;
    event.delta = {};
    event.isDragging = false;
    event.pressed = ListenerAt<IControlListener>(under);
    pointer.dragTarget = ListenerAt<IDragListener>(under);
    if (const Ref<TextInput> edited = UiSystem::Current().edited; edited && event.pressed != &edited->GetObject())
      edited->EndEdit();
    // One listener may shut the players out; what has ended thereby must not begin for the next.
    Notify<IControlListener>(event.pressed, "OnPointerDown", [&](auto& listener) {
      if (pointer.isDown) listener.OnPointerDown(event);
    });
  } else if (!isDown && pointer.isDown) {
    Release(pointer, under);
  } else if (isDown && pointer.dragTarget) {
    const float threshold = std::max(8.0f, RenderSystem::Current().DotsPerInch() / 12);
    if (!event.isDragging && (position - event.pressPosition).Length() > threshold) {
      // A list that moves under the finger takes the press away from the button in it.
      if (event.pressed != pointer.dragTarget)
        Notify<IControlListener>(std::exchange(event.pressed, {}), "OnPointerUp",
                                 [&](auto& listener) { listener.OnPointerUp(event); });
      if (!pointer.isDown) return;
      event.isDragging = true;
      Notify<IDragListener>(pointer.dragTarget, "OnDragBegin", [&](auto& listener) { listener.OnDragBegin(event); });
    }
    if (event.isDragging && event.delta != Vector2())
      Notify<IDragListener>(pointer.dragTarget, "OnDrag", [&](auto& listener) { listener.OnDrag(event); });
  }
  if (wheel != 0)
    Notify<IScrollListener>(ListenerAt<IScrollListener>(under), "OnScroll",
                            [&](auto& listener) { listener.OnScroll(event); });
}

void InputModule::Release(Pointer& pointer, const Ref<SceneObject>& under) {
  if (!pointer.isDown) return;
  pointer.isDown = false;
  PointerEvent& event = pointer.event;
  const Ref<SceneObject> pressed = std::exchange(event.pressed, {}), dragged = std::exchange(pointer.dragTarget, {});
  const bool wasDragging = std::exchange(event.isDragging, false);
  Notify<IControlListener>(pressed, "OnPointerUp", [&](auto& listener) { listener.OnPointerUp(event); });
  if (wasDragging)
    Notify<IDragListener>(dragged, "OnDragEnd", [&](auto& listener) { listener.OnDragEnd(event); });
  else if (pressed && ListenerAt<IControlListener>(under) == pressed)
    Notify<IControlListener>(pressed, "OnPointerClick", [&](auto& listener) { listener.OnPointerClick(event); });
}

/// Tells what the pointer has left and entered: the object under it and all above that.
void InputModule::Enter(Pointer& pointer, const Ref<SceneObject>& under, bool entersMore) {
  const auto contains = [](const auto& list, const Ref<SceneObject>& object) {
    return std::any_of(list.begin(), list.end(), [&](const auto& other) { return other.IsSameAs(object); });
  };
  std::vector<Ref<SceneObject>> now;
  for (SceneObject* at = under.Get(); at; at = at->Parent().Get())
    if (entersMore || contains(pointer.entered, Ref<SceneObject>(at))) now.emplace_back(at);
  const std::vector<Ref<SceneObject>> before = std::exchange(pointer.entered, now);
  for (const auto& object : before)
    if (!contains(now, object))
      Notify<IControlListener>(object, "OnPointerExit", [&](auto& listener) { listener.OnPointerExit(pointer.event); });
  for (const auto& object : now)
    if (!contains(before, object))
      Notify<IControlListener>(object, "OnPointerEnter", [&](auto& listener) {
        if (contains(pointer.entered, object)) listener.OnPointerEnter(pointer.event);
      });
}

}  // namespace engine
