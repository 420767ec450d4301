#include "game/gameplay/items/ItemDispenserWithSpeedUIView.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/data/registry/ItemResInstanceDataBankVar.h"
#include "game/gameplay/items/ItemColorView.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"

namespace gearlock {

DESCRIBE(ItemDispenserWithSpeedUIView) {
  FIELDS(imageOnQueue, imageOnPipePreview, imageOnPipeBuldge, queueItemScale, queueItemYPos, nextItemScale,
         nextItemBuldgeScale, BGColorEmpty, BGColorFilled, nextItemInQueue, varItemDispenseCounter);
  REQUIRED(imageOnPipePreview, imageOnPipeBuldge, nextItemInQueue, varItemDispenseCounter);
  OPERATIONS(AddItemToQueue);
}

namespace {

constexpr float kShiftSeconds = 0.2f;

void Place(Rectangle& rectangle, int axis, float position, float scale) {
  Vector2 place = rectangle.AnchoredPosition();
  place[axis] = position;
  rectangle.SetAnchoredPosition(place);
  rectangle.GetObject().SetLocalScale(Vector3::One() * scale);
}

}  // namespace

void ItemDispenserWithSpeedUIView::Activate() { Find<Canvas>()->SetEnabled(true); }
void ItemDispenserWithSpeedUIView::Deactivate() { Find<Canvas>()->SetEnabled(false); }

void ItemDispenserWithSpeedUIView::OnStart() {
  for (const Ref<Rectangle>& slot : imageOnQueue) SetProjectileImage(slot, nullptr);
  SetProjectileImage(imageOnPipePreview, Queued(0));
}

void ItemDispenserWithSpeedUIView::OnUpdate() {
  if (!Queued(0)) return;
  const float loaded = varItemDispenseCounter->Value();
  const float x = imageOnPipePreview->Parent()->Width() * loaded;
  Place(*imageOnPipePreview, 0, x, nextItemScale.Evaluate(loaded));
  Place(*imageOnPipeBuldge, 0, x, nextItemBuldgeScale.Evaluate(loaded));
}

Shared<ItemResourceInstanceData> ItemDispenserWithSpeedUIView::Queued(int place) const {
  const auto& queue = nextItemInQueue->Value();
  return place < queue.Count() && queue[place] && queue[place]->currentData ? queue[place] : nullptr;
}

void ItemDispenserWithSpeedUIView::SetProjectileImage(Ref<Rectangle> target,
                                                      Shared<ItemResourceInstanceData> instance) {
  const Ref<ItemResourceData> kind = instance ? instance->currentData : nullptr;
  if (const Ref<Image> background = target->Find<Image>()) background->SetColor(kind ? BGColorFilled : BGColorEmpty);
  const Ref<AtlasPicker> picture = target->FindBelow<AtlasPicker>(true);
  picture->ApplyColor(Color::White().WithAlpha(kind ? 1 : 0));
  if (!kind) return;
  picture->ChangeSprite(kind->MidAirSpriteName);
  if (const auto outline = target->FindBelow<ItemColorView>(true))
    outline->Init(Make<ItemResourceModel>(instance, false));
}

void ItemDispenserWithSpeedUIView::AddItemToQueue(Shared<ItemResourceInstanceData>) {
  for (int i = 0; i < imageOnQueue.Count(); ++i)
    SetProjectileImage(imageOnQueue[imageOnQueue.Count() - 1 - i], Queued(i));
  SetProjectileImage(imageOnPipePreview, Queued(0));
  StopAllRoutines();
  StartRoutine(Shift());
}

Routine ItemDispenserWithSpeedUIView::Shift() {
  for (float share = 0; share <= 1; share += Time::Delta() / kShiftSeconds) {
    PlaceSlots(share);
    co_await NextFrame();
  }
  PlaceSlots(1);
}

void ItemDispenserWithSpeedUIView::PlaceSlots(float share) {
  for (int i = 0; i < imageOnQueue.Count(); ++i) {
    const float place = static_cast<float>(i) + share;
    Place(*imageOnQueue[i], 1, queueItemYPos.Evaluate(place), queueItemScale.Evaluate(place));
  }
}

}  // namespace gearlock
