/*
 * Puts speech bubbles on the screen near a point in the world and keeps them pointing at whoever
 * speaks. The manager copies a bubble from its prefab, InitBubble stores the speaker, offset and
 * texts, and Show, which has to come after it, fits the height and places the bubble. From then on
 * the late update repeats the placement. A bubble from ShowCharacterTalk is destroyed by its own
 * read callback, while those from ShowBubble are kept in a map by speaker until RemoveBubble.
 */
#include "game/story/cutscene/dialogue/ConversationBubble.h"

#include "engine/math/Scalar.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "game/core/AssetPath.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/stage/GameCharacterManager.h"
#include "game/story/cutscene/CutsceneCommand.h"

namespace gearlock {

DESCRIBE(ConversationBubble) {
  FIELDS(uiTail, uiCharName, uiConvBody, bubbleMarginFromScreenEdge);
  REQUIRED(uiTail, uiCharName, uiConvBody);
  REQUIRES(Rectangle);
}

void ConversationBubble::InitBubble(Ref<SceneObject> speaker, Vector3 worldOffset, const std::string& name,
                                    const std::string& text, Callback<void()> onRead) {
  target = speaker;
  offset = worldOffset;
  onComplete = std::move(onRead);
  uiCharName->SetText(name);
  uiConvBody->SetText(text);
}

void ConversationBubble::Show() {
  const Rectangle& body = uiConvBody->GetRectangle();
  // The margins around the body are added to the text's height. For a stretched body that begins
  // 10 below the top (-10) and ends 30 above the bottom, a text 50 high gives 50 + 10 + 30 = 90.
  Find<Rectangle>()->SetHeight(uiConvBody->PreferredHeight() - body.OffsetMax().y + body.OffsetMin().y);
  UpdateBubblePosition();
}

void ConversationBubble::UpdateBubblePosition() {
  const Ref<Camera> camera = Camera::Main();
  Rectangle& own = *Find<Rectangle>();
  const Rectangle* screen = own.Parent();
  if (!camera || !screen) return;
  const auto onScreen = [&](const Vector3& world) {
    const Vector3 pixel = camera->WorldToScreenPoint(world);
    return screen->ScreenToLocal({pixel.x, pixel.y});
  };
  // Places are counted from the middle of the screen, so the room is half of what the bubble
  // leaves free, less the margin. A bubble 400 wide on a screen of 1920 with a margin of 20 may
  // move from -740 to 740.
  const Vector2 room = (screen->Size() - own.Size()) / 2 - bubbleMarginFromScreenEdge;
  const Vector2 wanted = onScreen(GetCenterWorldPosition());
  const Vector2 place{Clamp(wanted.x, -room.x, room.x), Clamp(wanted.y, -room.y, room.y)};
  own.SetAnchoredPosition(place);

  // Without a speaker both world points are the offset itself, so there is nothing to point at.
  uiTail->SetActive(static_cast<bool>(target));
  const Vector2 way = onScreen(GetEndTailWorldPosition()) - place;
  // Halfway along and as long as the whole way, the tail spans from the bubble's middle to the
  // target: a way of (30, 40) puts it at (15, 20) with a height of 50.
  uiTail->GetRectangle().SetAnchoredPosition(way / 2);
  uiTail->GetRectangle().SetHeight(way.Length());
  // The tail's picture points up, which is 90 degrees for atan2, so that much is taken off. A
  // target straight to the right (0 degrees) turns it by -90.
  uiTail->GetObject().SetLocalEulerAngles({0, 0, std::atan2(way.y, way.x) * RadiansToDegrees - 90});
}

DESCRIBE(ConversationBubbleManager) {
  FIELDS(bubblePrefab, _talkOffset);
  REQUIRED(bubblePrefab);
}

Ref<ConversationBubbleManager> ConversationBubbleManager::Instance() {
  ASSET(ConversationBubbleManager, Template, "/Template/UI/ConversationBubbleManager");
  // Stored at once, so that a second call before OnStart gets the same manager.
  if (!_instance) _instance = Copy(Template());
  return _instance;
}

void ConversationBubbleManager::OnStart() {
  // A manager that starts later replaces the present one and destroys its whole object. The one
  // made by Instance() finds itself here and stays.
  if (_instance && *_instance != this) Destroy(&_instance->GetObject());
  _instance = this;
}

Ref<ConversationBubble> ConversationBubbleManager::NewBubble() { return Copy(bubblePrefab, {.parent = &GetObject()}); }

Ref<ConversationBubble> ConversationBubbleManager::ShowCharacterTalk(const CutsceneCommand& command,
                                                                     Callback<void()> onComplete) {
  Ref<SceneObject> speaker;
  GameCharacterManager::TryGetCharacter(command.characterObj(), speaker, 0);
  if (!speaker) return {};
  const Ref<ConversationBubble> bubble = NewBubble();
  bubble->InitBubble(speaker, _talkOffset, command.characterObj()->Name(), GameTextManager::GetText(command.textID()),
                     [bubble, onComplete] {
                       Destroy(&bubble->GetObject());
                       onComplete();
                     });
  bubble->Show();
  return bubble;
}

void ConversationBubbleManager::ShowBubble(Ref<SceneObject> target, Vector3 offset, const std::string& name,
                                           const std::string& text) {
  Ref<ConversationBubble> bubble = bubbles.Get(target);
  // A speaker who already has a bubble gets the new text in it instead of a second bubble.
  if (!bubble) bubble = bubbles.Set(target, NewBubble());
  bubble->InitBubble(target, offset, name, text, {});
  bubble->Show();
}

void ConversationBubbleManager::RemoveBubble(Ref<SceneObject> target) {
  if (const Ref<ConversationBubble> bubble = bubbles.Get(target)) Destroy(&bubble->GetObject());
  bubbles.Remove(target);
}

}  // namespace gearlock
