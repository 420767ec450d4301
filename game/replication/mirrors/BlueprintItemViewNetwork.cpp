/*
 * Mirrors a blueprint card, its colours, icons and movement, between peers whose screens may
 * differ in size. Positions are therefore counted from the middle of the strip that holds the
 * cards, and turned back into local or world positions on arrival. The card's parent decides which
 * of the two applies, so it is settled before the position. Animation triggers are momentary and
 * travel as remote calls instead of replicated values.
 */
#include "game/replication/mirrors/BlueprintItemViewNetwork.h"

#include "engine/animation/Animator.h"
#include "engine/net/Describe.h"
#include "engine/render/Sprite.h"
#include "engine/ui/Rectangle.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/gameplay/items/ItemColorView.h"
#include "game/tank/scrap/ProjectileBlueprintItemView.h"
#include "game/tank/scrap/ProjectileBlueprintView.h"

namespace gearlock {

DESCRIBE(BlueprintItemViewNetwork) {
  REPLICATED(HostPosition, HostRotation, HostScale, ImageParentColor, IngredientColor1, IngredientColor2, EmblemColor1,
             EmblemColor2, AmmoImageName, AmmoImageColor, _ammoOutline, ingridientIcon1, ingridientIcon2,
             ingridientColor1, ingridientColor2, isMoving, _hasLeft);
  REMOTE(RpcSetTriggerAnim, Host, Clients);
}

namespace {

constexpr float kLowestPlace = -50;
constexpr Vector3 kOutOfSight{0, -5000, 0};

Ref<SceneObject> Strip() {
  return ProjectileBlueprintView::instance ? &ProjectileBlueprintView::instance->GetObject() : nullptr;
}

// In the strip's own coordinates. Without a strip it is zero, and a place is then just the local
// position.
Vector3 MiddleOfStrip() {
  const Vector2 middle = Strip() ? Strip()->Find<Rectangle>()->LocalRect().Center() : Vector2();
  return {middle.x, middle.y, 0};
}

/// A card that is consumed leaves the strip, and lies above those that take its place.
bool HasLeft(const SceneObject& card) { return Strip() && card.Parent() != Strip(); }

// This goes one way: whatever the flag says, setting it moves the card out to the strip's parent,
// and nothing here brings it back.
constexpr Aspect kLeft{HasLeft, [](SceneObject& card, bool) { card.SetParent(Strip()->Parent()); }};

/// From the strip's middle: screens differ around it.
Vector3 PlaceOf(const SceneObject& card) {
  // A card that has left is no longer a child of the strip, so its world position is first brought
  // into the strip's coordinates. With the middle at x 200, a card at 260 has the place 60; a peer
  // whose middle is at 150 shows it at 210.
  return (HasLeft(card) ? Strip()->InverseTransformPoint(card.Position()) : card.LocalPosition()) - MiddleOfStrip();
}

void Place(SceneObject& card, const Vector3& place) {
  // The limit counts from the middle as well: a card at -60 is put far away, one at -50 or -40 is
  // shown where it belongs.
  const Vector3 below = place.y < kLowestPlace ? kOutOfSight : MiddleOfStrip() + place;
  // The counterpart of `PlaceOf`; both must treat a card that has left alike, or it would jump.
  if (HasLeft(card))
    card.SetPosition(Strip()->TransformPoint(below));
  else
    card.SetLocalPosition(below);
}

constexpr Aspect kMoving{[](const Animator& animator) { return animator.GetBool("isMoving"); },
                         [](Animator& animator, bool isMoving) { animator.SetBool("isMoving", isMoving); }};

}  // namespace

void BlueprintItemViewNetwork::CacheComponents(SceneObject& view) {
  _card = view.Find<ProjectileBlueprintItemView>();
  // Only the authority listens for triggers, so a trigger set by the remote call isn't sent round
  // again by a client.
  if (HasStateAuthority()) _card->onTrigger += {this, &Self::RpcSetTriggerAnim};
}

void BlueprintItemViewNetwork::Sync(SceneObject& view) {
  SyncPlace(view);
  Mirror(isMoving, _card->Animator(), kMoving);
  Mirror(ImageParentColor, view.Find<Image>(), aspect::Tint);
  Mirror(IngredientColor1, _card->IngridientsImage1(), aspect::Tint);
  Mirror(IngredientColor2, _card->IngridientsImage2(), aspect::Tint);
  Mirror(EmblemColor1, _card->EmblemBG1(), aspect::Tint);
  Mirror(EmblemColor2, _card->EmblemBG2(), aspect::Tint);

  const Ref<Image> projectile = _card->atlasPicker->GetImage();
  MirrorSprite(AmmoImageName, projectile->GetSprite(), _card->atlasPicker);
  Mirror(AmmoImageColor, projectile, aspect::Tint);
  Mirror(_ammoOutline, _card->itemColorView, Aspect{&ItemColorView::ItemColor, &ItemColorView::SetItemColor});

  SyncIcon(ingridientIcon1, _card->IngridientIconImages1());
  SyncIcon(ingridientIcon2, _card->IngridientIconImages2());
  Mirror(ingridientColor1, _card->IngridientIconImages1(), aspect::Tint);
  Mirror(ingridientColor2, _card->IngridientIconImages2(), aspect::Tint);
}

void BlueprintItemViewNetwork::SyncPlace(SceneObject& view) {
  // A card without a parent would count as one that has left, so a client hangs it under the strip
  // before anything else is compared.
  if (!HasStateAuthority() && !view.Parent() && Strip()) view.SetParent(Strip(), false);
  // Must come before the position, since `Place` picks world or local coordinates by the parent
  // set here.
  Mirror(_hasLeft, &view, kLeft);
  Mirror(HostPosition, &view, Aspect{PlaceOf, Place});
  Mirror(HostRotation, &view, aspect::LocalAngles);
  Mirror(HostScale, &view, aspect::Scale);
}

void BlueprintItemViewNetwork::SyncIcon(Replicated<NetworkText<64>>& name, const Ref<Image>& icon) {
  const auto read = [](const Image& image) { return NameOf(image.GetSprite()); };
  // The name is looked up among the card's own ingredient sprites; one that isn't there clears the
  // picture.
  const auto show = [this](Image& image, const std::string& wanted) {
    const List<Ref<Sprite>>& icons = _card->ingridientSprites;
    const int index = icons.FindIndex([&](const Ref<Sprite>& sprite) { return NameOf(sprite) == wanted; });
    image.SetSprite(index < 0 ? nullptr : icons[index]);
  };
  Mirror(name, icon, Aspect{read, show});
}

void BlueprintItemViewNetwork::RpcSetTriggerAnim(std::string triggerName) {
  REMOTE_CALL(RpcSetTriggerAnim, triggerName);
  // The call may come before the card is cached. A name that is no trigger of this animator is
  // ignored.
  if (_card && _card->Animator()->FindParameter(triggerName) == ParameterKind::Trigger)
    _card->Animator()->SetTrigger(triggerName);
}

}  // namespace gearlock
