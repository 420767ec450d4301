/*
 * Records for each peer which texts, pictures, things and sounds its player meets in a scene, and
 * reports where the host's and the guests' records differ. Watch runs in the peer's own game: it
 * opens and closes scenes, and while one is open calls Listen each frame and Look every tenth.
 * Tell pairs each finished scene of the host with the guests' scenes that overlap it, and Compare
 * words the differences, only tallying those that a pattern in kReasons explains. Frame counts of
 * different peers are compared directly, so all peers have to be watched from the same frame on.
 */
#include "tests/support/SideBySide.h"

#include <fmt/ranges.h>

#include <regex>

#include "engine/audio/Audio.h"
#include "engine/data/Text.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/RenderSystem.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/session/Role.h"
#include "tests/support/InSight.h"

namespace gearlock {

namespace {

constexpr int kFramesBetweenLooks = 10;
constexpr float kSecond = 60;  // frames

/// Why players see and hear some things apart, with a pattern for scene, thing and place.
struct Reason {
  const char *words, *pattern;
};
// Compare takes the first entry whose pattern is found anywhere in the line of scene, name, kind
// and path, so an early broad pattern takes differences from later ones. A ^ ties a pattern to the
// scene, and a word such as "once" or "more" to one kind of difference.
constexpr Reason kReasons[] = {
    {"the host decides; guests read what about, and what came of it",
     "Confirmation/|World map/Directions|Host chooses|/Instruction$|/Guest$|/Ring$|Mechanic panel|"
     "(guests|once) Rewards/Notices/|Overview/|Host note|sound UI "},
    {"the host alone picks from a draft, and is shown what that brings",
     "/Picked|(Projectile|Modifier) gain|Modifier draft\\(Clone\\)|sound Curse"},
    {"only the host shops", "Merchants/.*/(Back|Hint)"},
    {"prompts, aims and names are for one's own hero",
     "OnboardingController|GrabableIndicator|InteractionNotification|sound (Reach|Aim Step)"},
    {"each sees their own line to the others", " Ping"},
    {"loading tips are random", "Versus transition/Hints"},
    {"found tank parts are each player's own",
     "Result screen/(Tank part|Screen/Money/Pa(rt|nel))|^GameResultScene sound (Power Rising|Unlock|Piece|Modifier)"},
    {"achievements are each player's own", "text \"Achievement!|picture Panel on Notices"},
    {"the reward chest is the host's", "Treasure screen|sound Chest|^EmptyScene sound Modifier"},
    {"what is known about enemy tanks is each player's own",
     "Versus transition/.*/(Shots|Facts)/|Strip/Middle/Hint|Info\\(Clone\\)"},
    {"whoever is there first waits for the others", "Result/Waiting|World map/Curtain|Scene transitions/Fader"},
    {"a guest may leave at any time, and the host pause only between events", "Pause/Corner"},
    {"mist drifts by chance", "Stage/.*/Cloud"},
    {"the menu plays the music of each player's own leading faction", "sound BGM Main Menu"},
    {"a blow may land on one screen and just miss on another", "sound (Enemy Hit|Player Hurt) once"},
    {"a stage may creak as it is built, before there is anybody to tell", "sound Machine Choke once"},
    {"in the story each reads at their own pace", " more Cutscenes/Root/"},
    {"in the menu each arrives at their own time",
     "^MainMenuScene .* (Yard|Gate|Backdrop|Lobby|Room set-up|Cutscenes)/"}};

std::string Plain(std::string name) {
  while (name.ends_with("(Clone)")) name.resize(name.size() - 7);
  return name;
}

// A label is measured by the bounds of its text instead of its box. The corners are sorted again
// on the screen, since a mirrored box swaps them.
Rect AreaOf(const Graphic& graphic) {
  const Rectangle& box = graphic.GetRectangle();
  const auto* label = dynamic_cast<const Label*>(&graphic);
  const Rect area = label ? label->TextBounds() : box.LocalRect();
  const Vector2 a = box.LocalToScreen(area.Min()), b = box.LocalToScreen(area.Max());
  return Rect::MinMax(Min(a, b), Max(a, b));
}

/// A shot may be for sale on one screen and known on another. What hangs in the world may be a guest's copy.
std::string ScreenOf(const Graphic& graphic) {
  const Ref<Canvas> canvas = graphic.GetObject().FindAbove<Canvas>()->Root();
  return canvas->place == CanvasPlace::World ? "" : " on " + Plain(canvas->Name());
}

/// In pixels, or in units of the world, where things may lie flat.
float SizeOf(const Renderer& thing) {
  if (dynamic_cast<const ParticleSystem*>(&thing)) return 1;  // they fly by chance
  const Vector3 size = thing.GetBounds().Size();
  return std::max({size.x, size.y, size.z});
}
float SizeOf(const Graphic& graphic) { return AreaOf(graphic).height; }

// Only the centre of the bounds is tested: a thing whose middle lies beyond the edge counts as
// unseen, even if a part of it still shows.
bool IsInView(const Renderer& thing) {
  const Camera* camera = CameraOf(thing.GetObject());
  // What is scaled to nothing may keep some depth.
  const Vector3 size = thing.GetBounds().Size();
  if (!camera || (size.x == 0 && size.y == 0)) return false;
  const Vector3 point = camera->WorldToViewportPoint(thing.GetBounds().center);
  return point.z > 0 && point.x > 0 && point.x < 1 && point.y > 0 && point.y < 1;
}

// An empty name means that there is nothing to see, and Look drops the thing. Labels and sprites
// go by what they show, so the same text on differently named objects is one entry; the rest go by
// class and object.
std::string NameOf(const Renderer& thing) {
  const auto* colored = dynamic_cast<const IColored*>(&thing);
  if (!thing.IsEnabled() || (colored && colored->GetAlpha() < 0.2f) || !IsInView(thing)) return {};
  if (const auto* label = dynamic_cast<const WorldLabel*>(&thing))
    return PlainText(label->GetText()).empty() ? "" : fmt::format("text \"{}\"", PlainText(label->GetText()));
  if (const auto* sprite = dynamic_cast<const SpriteRenderer*>(&thing))
    return sprite->GetSprite() ? "sprite " + Plain(sprite->GetSprite()->Name()) : "";
  return Plain(thing.GetClass().name) + " " + Plain(thing.GetObject().Name());
}

std::string NameOf(const Graphic& graphic) {
  const Rect area = AreaOf(graphic);
  if (area.height < 1 || !area.Overlaps({{}, RenderSystem::Current().ScreenSize()})) return {};
  if (const auto* label = dynamic_cast<const Label*>(&graphic))
    return PlainText(label->GetText()).empty() ? "" : fmt::format("text \"{}\"", PlainText(label->GetText()));
  if (const auto* image = dynamic_cast<const Image*>(&graphic))
    return image->GetSprite() && image->FillAmount() > 0 ? "picture " + Plain(image->GetSprite()->Name()) : "";
  return {};
}

}  // namespace

void SideBySide::Watch(int index) {
  Peer& peer = _peers[index];
  ++peer.frame;
  const std::string name = Role::IsConnected() || Role::IsGuestOnRun() ? SceneManager::ActiveName() : "";
  if (!peer.scenes.empty() && peer.scenes.back().end < 0 && peer.scenes.back().name != name)
    peer.scenes.back().end = peer.frame;
  if (name.empty()) return;
  if (peer.scenes.empty() || peer.scenes.back().end >= 0) peer.scenes.push_back({.name = name, .begin = peer.frame});
  Scene& scene = peer.scenes.back();
  Listen(peer, scene);
  if (peer.frame % kFramesBetweenLooks == 0) Look(scene, peer.frame - scene.begin);
}

void SideBySide::Listen(Peer& peer, Scene& scene) {
  const auto hear = [&](const std::string& id) {
    Impression& heard = scene.impressions["sound " + id];
    if (heard.amount++ == 0) heard.first = peer.frame - scene.begin;
    // For a sound only the number of starts is known. A full second lifts it over Compare's
    // threshold of half a second, yet stays below the 3 seconds from which sizes are compared.
    heard.longest = kSecond;
  };
  const Audio& audio = Audio::Current();
  // The set holds what was playing at the last call, so a sound counts when it starts and again
  // only after it has stopped. One that plays on into the next scene isn't counted there.
  for (const auto& item : audio.Catalogue().Items())
    if (item->IsMusic() || !audio.IsPlaying(item->id))
      peer.sounds.erase(item->id);
    else if (peer.sounds.insert(item->id).second)
      hear(item->id);
  const Shared<PlayingSound> music = audio.CurrentMusic();
  const std::string piece = music ? music->Id() : "";
  if (std::exchange(peer.music, piece) != piece) peer.musicBegin = peer.frame;
  // A guest may begin the last land's piece a frame before hearing of the next land.
  if (music && peer.frame - peer.musicBegin == kFramesBetweenLooks) hear(piece);
}

void SideBySide::Look(Scene& scene, int frame) {
  const auto note = [&](const std::string& name, const auto& thing) {
    if (name.empty()) return;
    Impression& seen = scene.impressions[name];
    if (seen.amount == 0) {
      seen.first = frame;
      seen.where = PathOf(thing.GetObject());
    }
    // Copies of one name in the same look each add to amount and sizes, but the streak grows only
    // once. Looks at 20, 30, 40 and 60 give streaks of 10, 20, 30 and again 10, so longest stays
    // 30.
    if (seen.last != frame) {
      seen.streak = frame - seen.last == kFramesBetweenLooks ? seen.streak + kFramesBetweenLooks : kFramesBetweenLooks;
      seen.longest = std::max(seen.longest, seen.streak);
    }
    seen.last = frame;
    seen.amount += kFramesBetweenLooks / kSecond;
    seen.sizes += SizeOf(thing);
    ++seen.looks;
  };
  const std::vector<Ref<Graphic>> graphics = ShownGraphics();
  const auto isCurtain = [](const Ref<Graphic>& graphic) {
    return PathOf(graphic->GetObject()).starts_with("World map/Curtain/");
  };
  const bool isCurtained = std::ranges::any_of(graphics, isCurtain);  // nobody sees what is behind
  // The name is checked before ScreenOf adds to it, or nameless graphics would be noted under
  // their canvas alone.
  for (const Ref<Graphic>& graphic : graphics)
    if (const std::string name = NameOf(*graphic); !name.empty() && (!isCurtained || isCurtain(graphic)))
      note(name + ScreenOf(*graphic), *graphic);
  if (isCurtained) return;
  for (const Ref<Renderer>& thing : SceneManager::FindAll<Renderer>()) note(NameOf(*thing), *thing);
}

/// A guest's scene belongs to the one of the host's with which it shares most time.
std::string SideBySide::Tell(bool isEnd) {
  std::string text;
  std::deque<Scene>& hosts = _peers[0].scenes;
  const auto isOver = [&] {
    if (hosts.empty()) return false;
    if (isEnd) return true;
    // Guests may stay a while longer.
    return hosts.front().end >= 0 && _peers[0].frame - hosts.front().end > 180 * kSecond;
  };
  while (isOver()) {
    const Scene& host = hosts.front();
    const int end = host.end < 0 ? _peers[0].frame : host.end;
    std::vector<const Scene*> guests;
    for (size_t i = 1; i < _peers.size(); ++i) {
      const Scene *best = nullptr, *next = nullptr;
      // Of a host's scene from frame 600 to 1800 a guest has to share more than 600 frames: a
      // scene from 700 to 1500 shares 800 and is taken, one from 1300 on shares 500 at most and
      // isn't.
      int most = (end - host.begin) / 2;  // who left in the middle counts as away
      for (const Scene& scene : _peers[i].scenes) {
        if (best && !next) next = &scene;
        const int shared =
            std::min(scene.end < 0 ? _peers[i].frame : scene.end, end) - std::max(scene.begin, host.begin);
        if (scene.name != host.name || shared <= most) continue;
        most = shared;
        best = &scene;
        next = nullptr;
      }
      const bool hasGoneHome = next && next->name == "MainMenuScene" && next->name != host.name;
      // Who went to the menu more than 3 s before the host's scene ended counts as away, however
      // much they shared. A next scene implies that best is set and has ended, so its end is a
      // real frame.
      if (hasGoneHome && best->end < end - 3 * kSecond) best = nullptr;
      guests.push_back(best);
    }
    // Compare reads through pointers into the peers' deques, so it has to come before the erasing
    // and the pop below.
    text += Compare(host, guests);
    ++_compared;
    // The host's later scenes begin later still, so what ended before this one can't match them
    // either.
    for (size_t i = 1; i < _peers.size(); ++i)
      std::erase_if(_peers[i].scenes, [&](const Scene& scene) { return scene.end >= 0 && scene.end < host.begin; });
    hosts.pop_front();
  }
  if (!isEnd) return text;
  text += fmt::format("{} scenes compared. Left out:\n", _compared);
  for (const auto& [reason, count] : _explained) text += fmt::format("{:6} {}\n", count, reason);
  return text;
}

std::string SideBySide::Compare(const Scene& host, const std::vector<const Scene*>& guests) {
  const auto length = [](const Scene& scene) { return (scene.end < 0 ? 0 : scene.end - scene.begin) / kSecond; };
  std::string text =
      fmt::format("== {} at {:.0f} s for {:.0f} s; guests", host.name, host.begin / kSecond, length(host));
  std::set<std::string> names;
  for (const auto& [name, impression] : host.impressions) names.insert(name);
  for (const Scene* guest : guests) {
    text += guest ? fmt::format(" {:.0f} s", length(*guest)) : " elsewhere";
    if (guest)
      for (const auto& [name, impression] : guest->impressions) names.insert(name);
  }
  text += "\n";
  for (const std::string& name : names) {
    const Impression* seen = nullptr;  // by the first who did
    bool beganAtTheEnd = false;
    int longest = 0;
    std::string amounts;
    std::vector<float> all, sizes;
    const auto add = [&](const Scene& scene) {
      const auto found = scene.impressions.find(name);
      const Impression impression = found == scene.impressions.end() ? Impression() : found->second;
      if (impression.amount > 0 && !seen) {
        seen = &found->second;
        beganAtTheEnd = scene.end >= 0 && scene.end - scene.begin - seen->first < kSecond / 2;
      }
      longest = std::max(longest, impression.longest);
      all.push_back(impression.amount);
      if (impression.longest > 3 * kSecond) sizes.push_back(impression.Size());
      amounts += fmt::format("{:.1f} ", impression.amount);
    };
    add(host);
    // A guest who was there but missed the thing adds a zero, which makes least 0 below. One who
    // was away adds only the word, so absence isn't taken for a difference.
    for (const Scene* guest : guests) guest ? add(*guest) : void(amounts += "away ");
    const auto [least, most] = std::ranges::minmax(all);
    // A streak has to pass 30 frames, so three looks in a row can't be enough. What gets past this
    // line was met by somebody, so seen isn't null further down.
    if (longest <= kSecond / 2 || beganAtTheEnd) continue;  // between two looks, or too late to reach everybody
    const char* kind = nullptr;
    // Amounts of 0 and 0.8 are "once"; 0 for the host and 5 for a guest are "guests", the reverse
    // is "only". 3 and 9 are "more", since 9 exceeds twice 3 and the gap of 6 exceeds 4; 1 and 4
    // aren't, as their gap is 3.
    if (least == 0)
      kind = most <= 1 ? "once" : all.front() == 0 ? "guests" : "only";
    else if (most > 2 * least && most - least > 4)
      kind = "more";
    else if (!sizes.empty() && std::ranges::max(sizes) > 1.25f * std::ranges::min(sizes)) {
      // Sizes are averages over all sightings: 40 and 52 differ, since 52 exceeds 1.25 times 40,
      // which is 50. The report then shows them in place of the amounts.
      kind = "size";
      amounts = fmt::format("{:.2f} ", fmt::join(sizes, " "));
    }
    if (!kind) continue;
    // The kind stands right before the path, so " more Cutscenes/Root/" excuses a longer stay
    // there, but not a picture that one player lacks. For sounds the path is empty.
    const Reason* reason = std::ranges::find_if(kReasons, [&](const Reason& each) {
      return std::regex_search(host.name + " " + name + " " + kind + " " + seen->where, std::regex(each.pattern));
    });
    if (reason != std::end(kReasons)) {
      ++_explained[reason->words];
      continue;
    }
    text += fmt::format("{} {}  [{}] from {:.0f} s  {}\n", kind, Replace(name, "\n", " "), amounts,
                        seen->first / kSecond, seen->where);
  }
  return text;
}

}  // namespace gearlock
