#include "engine/ui/Label.h"
#include "game/core/Core.h"

namespace gearlock {

/// Shows short messages that rise and fade. When all its labels are busy, the oldest message gives way.
class EventQueueCanvas : public Component {
  ENGINE_CLASS(EventQueueCanvas, Component)

  void OnWake() override {
    for (int i = 0; template_ && i < maxText; ++i) {
      const Ref<Label> label = Copy(template_, {.parent = &GetObject()});
      label->SetActive(false);
      label->GetObject().SetName(fmt::format("i{}", i));
      textPool.Add(label);
    }
  }

  void AddEventQueue(const std::string& message) {
    if (textPool.IsEmpty() || !GetObject().IsActiveInHierarchy()) return;  // no fade could run
    const Ref<Label> label = GetFromPool();
    label->SetText(message);
    label->GetRectangle().SetAnchoredPosition({});
    if (label->GetObject().IsActiveSelf()) return;  // its fade goes on, from the bottom
    label->SetActive(true);
    StartRoutine(FadeCorout(label));
  }

  Ref<Label> GetFromPool() {
    const Ref<Label> label = textPool.First();
    textPool.RemoveAt(0);
    textPool.Add(label);
    return label;
  }

  Routine FadeCorout(Ref<Label> label) {
    while (label->GetRectangle().AnchoredPosition().y < fadeDistance) {
      const Vector2 place = label->GetRectangle().AnchoredPosition() + Vector2(0, Time::Delta() * fadeSpeed);
      label->GetRectangle().SetAnchoredPosition(place);
      label->SetColor(Color::White().WithAlpha(Clamp01(1 - place.y / fadeDistance)));
      co_await NextFrame();
    }
    Recycle(label);
  }

  void Recycle(Ref<Label> label) {
    label->SetActive(false);
    textPool.Remove(label);
    textPool.Insert(0, label);
  }

  /// The fades have ended with it.
  void OnDisabled() override {
    if (!IsBeingDestroyed() && !GetObject().IsActiveInHierarchy())
      for (const Ref<Label>& label : textPool) label->SetActive(false);
  }

  Ref<Label> template_;
  float fadeDistance = 300, fadeSpeed = 100;  // in units of the canvas, and a second
  int maxText = 30;

  List<Ref<Label>> textPool;  // the free ones, then the others from old to new
};

DESCRIBE(EventQueueCanvas) {
  description.Field("template", template_);
  FIELDS(fadeDistance, fadeSpeed, maxText);
  OPERATIONS(AddEventQueue);
}

}  // namespace gearlock
