/*
 * Puts what the current game shows into text, so that games can be compared without sharing
 * objects. The functions look only at the game they run in, which is why callers pass them to
 * room.On. Numbers are rounded in the text, so tiny differences vanish, while heroes and scrap
 * keep their place apart and are compared by distance. Things without a common name go into
 * multisets: their order doesn't matter, but a double one does.
 */
#include "tests/game/replication/Sights.h"

#include "engine/animation/Animator.h"
#include "engine/navigation/NavMeshObstacle.h"
#include "engine/physics/Collider.h"
#include "engine/render/Material.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/Sprite.h"
#include "engine/ui/Canvas.h"
#include "game/character/CharacterController.h"
#include "game/character/CharacterHealth.h"
#include "game/character/CharacterView.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/data/definitions/FSMData.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/gameplay/items/ItemResourceView.h"
#include "game/replication/mirrors/AmmoViewNetwork.h"
#include "game/tank/belts/PipeAssembler.h"
#include "game/tank/scrap/CraftingQueues.h"
#include "game/tank/scrap/ProjectileBlueprintController.h"
#include "game/tank/scrap/ProjectileBlueprintItemView.h"
#include "game/tank/scrap/ProjectileScrapController.h"

namespace gearlock {

// The keys have to be the same in every game, so they are built from the hero's authority and the
// scrap's network id and not from object names.
std::map<std::string, Sight> HeroesAndScrap() {
  std::map<std::string, Sight> seen;
  for (const Ref<CharacterView>& hero : SceneManager::FindAll<CharacterView>()) {
    const Ref<GrabableComponent> held = hero->itemGrabber()->HeldItem();
    // The direction is given in tenths, so (0.6, 0.8) reads 6 8 and slight turns don't count.
    // Empty hands read 0.
    seen["hero " + std::to_string(hero->Authority)] = {
        fmt::format("{} with health {}{}{}, {}, {}, shown as {} {} of size {:.2f}, facing {} {}, holding {}",
                    hero->GetID(), hero->Health().currentHealth(),
                    hero->Health().isInvulnerable ? ", invulnerable" : "",
                    hero->CharCollider()->IsEnabled() ? "" : ", out of reach", hero->stateMachine()->ActiveStateName(),
                    hero->movementStateMachine()->ActiveStateName(), hero->animator()->StateName(),
                    hero->animator()->GetFloat("danceId"), hero->GetObject().WorldScale().x,
                    RoundToInt(hero->direction.Normalized().x * 10), RoundToInt(hero->direction.Normalized().y * 10),
                    held ? held->Network()->Id() : 0),
        hero->Position()};
  }
  for (const Ref<ProjectileScrapController>& piece : SceneManager::FindAll<ProjectileScrapController>())
    seen["scrap " + piece->Network()->IdText()] = {
        fmt::format("type {}, shown as {}, in reach {}, taken {}, carried {}", piece->ScrapType(),
                    piece->Find<Animator>()->StateName(), piece->Find<Collider>()->IsEnabled(),
                    piece->compGrabable()->isInteracted, static_cast<bool>(piece->GetObject().Parent())),
        // What is carried bobs with the picture.
        piece->compGrabable()->isInteracted ? piece->FindAbove<CharacterController>()->characterView()->Position()
                                            : piece->Position()};
  return seen;
}

// Takes its own copy of seen, because looking up a missing name adds an empty entry. That is also
// why the sizes are compared before the loop. Something that only this game has shows up in the
// count alone, since the loop goes over the host's names.
std::string DifferencesOfSights(int game, std::map<std::string, Sight> seen, const std::map<std::string, Sight>& host) {
  std::string found;
  if (seen.size() != host.size())
    found += fmt::format("game {} sees {} things of {}\n", game, seen.size(), host.size());
  for (const auto& [name, sight] : host)
    if (seen[name].what != sight.what || Distance(seen[name].place, sight.place) > 0.05f)
      found += fmt::format("{} in game {}: {}; {} off; on the host: {}\n", name, game, seen[name].what,
                           Distance(seen[name].place, sight.place), sight.what);
  return found;
}

// Reads all games without a step between them, so the sights belong to the same moment.
std::string DifferencesOfHeroesAndScrap(TestSession& room, const List<int>& playing) {
  std::string found;
  const auto host = room.On(0, HeroesAndScrap);
  for (int game : playing) found += DifferencesOfSights(game, room.On(game, HeroesAndScrap), host);
  return found;
}

Seen Projectiles() {
  std::multiset<std::string> seen;
  for (const auto& picture : SceneManager::FindAll<SpriteRenderer>()) {
    // Takes pictures below either the item itself or its network mirror, so the same text comes
    // out whichever of the two a peer has.
    if (!picture->FindAbove<ItemResourceView>() && !picture->FindAbove<AmmoViewNetwork>()) continue;
    if (picture->Name() == "Glow") continue;
    const MaterialValues look = picture->GetValues();
    seen.insert(fmt::format("{} at {:.2f} {:.2f} {:.2f}, size {:.2f}, outline {:.2f}, shine {}",
                            picture->GetSprite() ? picture->GetSprite()->Name() : "", picture->Position().x,
                            picture->Position().y, picture->Position().z, picture->GetObject().WorldScale().x,
                            look.GetColor("_OutlineColor").r, look.GetFloat("_ShineSpeed")));
  }
  return seen;
}

// Besides the looks, it notes whether the belt blocks the way and can be reached, so a belt that
// looks right but stands in the way on one peer only is found. Places are rounded to one decimal,
// coarser than for projectiles.
Seen Belts() {
  std::multiset<std::string> seen;
  for (const auto& belt : SceneManager::FindAll<PipeAssembler>()) {
    const auto shape = belt->FindBelow<MeshRenderer>();
    seen.insert(
        fmt::format("{} at {:.1f} {:.1f} shows {}, status {}, blocks {}, in reach {}, broken {}, smokes {}, runs {}",
                    belt->Name(), belt->Position().x, belt->Position().z, shape->Name(), int(belt->ConnectionStatus()),
                    belt->Find<NavMeshObstacle>()->IsEnabled(), belt->Find<Collider>()->IsEnabled(), belt->IsBreak(),
                    belt->FindBelow<ParticleSystem>()->GetEmissionRate(), belt->currentScrollingSpeed()));
  }
  return seen;
}

List<Ref<ProjectileBlueprintItemView>> CardsOnScreen() {
  auto cards = SceneManager::FindAll<ProjectileBlueprintItemView>();
  // A card without a canvas above it is not drawn, so it must not count as seen.
  cards.RemoveWhere([](const Ref<ProjectileBlueprintItemView>& card) { return !card->FindAbove<Canvas>(); });
  return cards;
}

Seen Cards() {
  std::multiset<std::string> seen;
  for (const auto& card : CardsOnScreen()) {
    std::string look = fmt::format("{:.0f} {:.0f} outline {:.2f}", card->Position().x, card->Position().y,
                                   card->atlasPicker->GetImage()->OwnMaterial()->GetColor("_OutlineColor").r);
    // Adds the pictures in the order of the hierarchy, so the same pictures in another order make
    // another text.
    for (const auto& image : card->GetObject().FindAllBelow<Image>()) {
      const Color tint = image->GetColor();
      look += fmt::format(", {} {:.2f} {:.2f}", image->GetSprite() ? image->GetSprite()->Name() : "-", tint.g, tint.a);
    }
    seen.insert(look);
  }
  return seen;
}

// Unlike the sights above this is one string, so the order in both queues counts. A blueprint
// reads as its projectile, then its two ingredients.
std::string Queues() {
  const CraftingQueues queues = SceneManager::FindFirst<ProjectileBlueprintController>()->Queues();
  std::string text;
  for (const QueuedBlueprint& blueprint : queues.blueprints)
    text += fmt::format("{} of {} and {}; ", blueprint.projectileID, blueprint.recipe[0], blueprint.recipe[1]);
  for (const QueuedScrap& scrap : queues.scraps) text += fmt::format("scrap {}; ", scrap.type);
  return text;
}

}  // namespace gearlock
