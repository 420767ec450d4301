/*
 * Tells what a rectangle of the screen would cover. Heroes, their numbers and dangers are boxed in
 * the world, projected into viewport shares and tested for overlap. FindThing goes the other way
 * and turns the rectangle into a box in the world for the physics to search. Only HidesMate copes
 * with a missing main camera; callers of the rest must have one.
 */
#include "game/battle/hud/FloorSights.h"

#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/render/SpriteRenderer.h"
#include "game/battle/hud/Danger.h"
#include "game/character/CharacterView.h"
#include "game/data/registry/CharacterSet.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"

namespace gearlock::FloorSights {

/// `low` and `high`: opposite corners of something that stands upright.
static Rect InPicture(const Vector3& low, const Vector3& high) {
  const Ref<Camera> camera = Camera::Main();
  return Rect::MinMax(camera->WorldToViewportPoint(low).XY(), camera->WorldToViewportPoint(high).XY());
}

static Vector3 NumberOf(const CharacterView& hero) { return hero.GetObject().FindChild("Mark")->Child(0)->Position(); }

float FeetDrawnAt(const CharacterView& hero) { return hero.visual->Child(0)->FindChild("Picture")->Position().x; }

/// With what they hold.
static Rect FigureOf(const CharacterView& hero) {
  const Vector3 hands = hero.itemGrabber()->itemCarrySlot->Position();
  // Sideways the drawn picture counts, since heroes who share a spot are drawn apart; height and
  // depth come from the hero.
  const Vector3 feet(FeetDrawnAt(hero), hero.Position().y, hero.Position().z);
  // Added to the height of the hands to get the figure's top: hands at 2 give 3.2 with an item and
  // 1.5 without.
  const float load = hero.IsHoldingItem() ? 1.2f : -0.5f;
  return InPicture(feet - Vector3(0.8f, 0, 0), {feet.x + 0.8f, hands.y + load, hands.z});
}

static Rect NumberAt(const Vector3& place) {
  constexpr Vector3 kHalf{0.4f, 0.5f, 0};
  return InPicture(place - kHalf, place + kHalf);
}

bool HasHero(const Rect& area) {
  return VariableGetter::GetActiveGameCharacterSet()->items.Any([&](const Ref<CharacterView>& hero) {
    return hero && (area.Overlaps(FigureOf(*hero)) || area.Overlaps(NumberAt(NumberOf(*hero))));
  });
}

// The number's place is passed in, so a spot can be tried before the number is there.
bool HidesMate(const Vector3& number, const CharacterView& owner) {
  if (!Camera::Main()) return false;
  const Rect area = NumberAt(number);
  return VariableGetter::GetActiveGameCharacterSet()->items.Any(
      [&](const Ref<CharacterView>& hero) { return hero && hero.Get() != &owner && area.Overlaps(FigureOf(*hero)); });
}

bool HasDanger(const Rect& area) {
  constexpr Vector3 kHalf{1, 0.6f, 0}, kHeight{0, 2, 0}, kTrunk{1.4f, 1, 0};  // with its wings
  return Danger::All().Any([&](const Ref<Danger>& danger) {
    if (!danger) return false;
    // The place is near the bottom of this box: at height 0 it reaches from -0.6 to 2.6.
    if (area.Overlaps(InPicture(danger->Position() - kHalf, danger->Position() + kHalf + kHeight))) return true;
    if (!danger->Body()) return false;
    const Vector3 middle = danger->Body()->GetBounds().center;
    return area.Overlaps(InPicture(middle - kTrunk, middle + kTrunk));
  });
}

Thing FindThing(const Rect& area) {
  constexpr float kHeight = 1, kHalfDepth = 2.5f;  // of what lies or stands on the floor, along the line of sight
  const Camera& camera = *Camera::Main();
  const Ray sight = camera.ViewportPointToRay(Vector3(area.Center(), 0));
  // Follows the sight line to the plane at kHeight: from height 11 with a direction of -0.5
  // downwards, that is (1 - 11) / -0.5 = 20 units along.
  const Vector3 middle = sight.origin + sight.direction * ((kHeight - sight.origin.y) / sight.direction.y);
  // The orthographic size is half the view's height, so a share times it is already a half extent:
  // 0.2 at size 10 gives 2.
  const Vector2 half = Vector2(area.width * camera.Aspect(), area.height) * camera.orthographicSize;
  Thing found = Thing::None;
  for (const Ref<Collider>& collider :
       Physics::OverlapBox(middle, {half.x, half.y, kHalfDepth}, camera.GetObject().Rotation(),
                           ItemGridPositionManager::OccupyingLayers(), false)) {
    // Anything but a belt settles the answer at once; a belt is only remembered, as something else
    // may follow in the list.
    if (collider->GetObject().Layer() != LayerByName("ConveyorBelt")) return Thing::Other;
    found = Thing::Belt;
  }
  return found;
}

}  // namespace gearlock::FloorSights
