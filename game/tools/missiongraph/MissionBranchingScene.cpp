/*
 * Loads the missions of a folder, works out which have to be done before which, and draws them as
 * a graph that can be panned and zoomed. Recalculate runs the whole path and its order matters:
 * sort into layers, link, draw the cards, then the lines. branchingDict holds the items and
 * activeView their cards, both under the mission's "MQ-" name, which is also how requirements
 * refer to it. A click on a card highlights its links, and the info window lists which mission
 * unlocks what.
 */
#include "game/tools/missiongraph/MissionBranchingScene.h"

#include "engine/input/Input.h"
#include "engine/ui/Button.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/Toggle.h"
#include "game/data/definitions/MissionSingle.h"
#include "game/data/definitions/ProjectileDatabase.h"
#include "game/data/definitions/TankVariableDatabase.h"
#include "game/data/registry/StringsVariable.h"
#include "game/modifier/ModifierData.h"
#include "game/tools/ToolWidgets.h"

namespace gearlock {

DESCRIBE(MissionBranchingScene) {
  FIELDS(_missionFolder, projectileDatabase, projectileStarting, tankDatabase, tankStarting, npcDatabase, npcStarting,
         relicStarting, correctValueGetter, uiItemTemplate, uiDistance);
  FIELDS(lineTemplate, lineTemplateStraight, itemParent, zoomParent, uiMoveSpeed, zoomSpeed, resetButton,
         verticallyGroupedToggle, criticalFirstToggle, infoWindowView, isUsingStraightLine);
  REQUIRED(projectileDatabase, projectileStarting, tankDatabase, tankStarting, npcDatabase, npcStarting, relicStarting,
           correctValueGetter);
  REQUIRED(uiItemTemplate, lineTemplate, lineTemplateStraight, itemParent, zoomParent, resetButton,
           verticallyGroupedToggle, criticalFirstToggle, infoWindowView);
}

void MissionBranchingScene::OnStart() {
  resetButton->onClick += {this, &Self::Recalculate};
  // Wraps a query so that it runs when its tab is pressed and not now; the window thus always
  // reads the graph of the latest Recalculate.
  const auto display = [this](Rows (Self::*info)() const) {
    return Callback<void()>{this, [this, info] { infoWindowView->DisplayInfo((this->*info)()); }};
  };
  infoWindowView->Init(display(&Self::GetProjectilesInfo), display(&Self::GetEnemyInfo), display(&Self::GetNPCInfo),
                       display(&Self::GetRelicInfo), display(&Self::GetProjectilesInfo));
  Recalculate();
}

void MissionBranchingScene::OnUpdate() {
  const Input& input = Input::Current();
  const auto held = [&](KeyCode key) { return input.GetKey(key) ? 1.0f : 0.0f; };
  const Vector3 scale = zoomParent->LocalScale();
  // itemParent moves inside the zoomed parent, so dividing by the scale keeps the speed on screen
  // the same: at scale 2 it moves half as far. A and W shift the content right and down, which
  // moves the view left and up.
  const Vector2 pan((held(KeyCode::A) - held(KeyCode::D)) / scale.x, (held(KeyCode::S) - held(KeyCode::W)) / scale.y);
  itemParent->SetAnchoredPosition(itemParent->AnchoredPosition() + pan * (Time::Delta() * uiMoveSpeed));

  // Skips the zoom when the wheel is at rest, so nothing may be added below that has to run in
  // each frame.
  if (std::abs(input.MouseWheel()) <= 0.001f) return;
  const float growth = input.MouseWheel() * zoomSpeed * Time::Delta();
  // The lower limit keeps the scale above zero, which the division for panning needs.
  zoomParent->SetLocalScale({Clamp(scale.x + growth, 0.1f, 10), Clamp(scale.y + growth, 0.1f, 10), 1});
}

// The graph

void MissionBranchingScene::Recalculate() {
  // The cards are reached through activeView, so they are destroyed before it is cleared. The
  // items are made anew as well, or Link would add its links a second time.
  for (const auto& entry : activeView) Destroy(Ref(&entry.value->GetObject()));
  activeView.Clear();
  branchingDict.Clear();
  filledPositions.Clear();

  const List<Item> unplaced = SortIntoLayers();
  Link();
  // Placed missions, then those that can never open: "12/3" means that three are left over.
  Logger::Log(FormatPattern("{0}/{1}", branchingDict.Count(), unplaced.Count()));

  int row = 0;
  // Missions that need no others start the rows; all later ones are reached from them through
  // DrawItemWithNext.
  for (const auto& entry : branchingDict)
    if (entry.value->layer == 0) DrawItemWithNext(entry.value, {0, row++});
  for (int i = 0; i < unplaced.Count(); ++i) {
    // Added only now, so that linking and drawing ignored them. From here on they can be found by
    // name, for the highlights and the unlock lists. They stand apart, two columns left of the
    // start.
    branchingDict.Set(unplaced[i]->GetMQName(), unplaced[i]);
    DrawMissionView({-2, i}, unplaced[i]);
  }
  DrawConnections();
}

List<std::string> MissionBranchingScene::RequiredMissions(const ListRequirement& group) const {
  List<std::string> names;
  // Other kinds of requirement are passed over, so a group without a mission in it gives an empty
  // list.
  for (const GameplayEventRequirements& requirement : group.requirements)
    if (requirement.ValueGetter == correctValueGetter) names.Add(requirement.AdditionalGetterInfo);
  return names;
}

// Joins the groups, so a mission named in two of them appears twice.
List<std::string> MissionBranchingScene::RequiredMissions(const MissionBranchingItem& item) const {
  List<std::string> names;
  for (const ListRequirement& group : item.missionSingle->Mission->ListRequirements)
    names.AddRange(RequiredMissions(group));
  return names;
}

// Groups are alternatives, and within one all missions are needed. With the groups {A, B} and {C},
// having done C is enough, while A alone is not. A group that names no mission counts as met.
bool MissionBranchingScene::IsMissionValidForCompletedMission(const MissionData& mission,
                                                              const List<std::string>& completed) const {
  const auto isOpen = [&](const std::string& name) { return !completed.Contains(name); };
  return mission.ListRequirements.IsEmpty() || mission.ListRequirements.Any([&](const ListRequirement& group) {
    return !RequiredMissions(group).Any(isOpen);
  });
}

List<MissionBranchingScene::Item> MissionBranchingScene::SortIntoLayers() {
  List<Item> remaining;
  for (const Ref<MissionSingle>& mission : AssetStore::LoadFolder<MissionSingle>(_missionFolder))
    remaining.Add(Make<MissionBranchingItem>(mission));

  for (int layer = 0;; ++layer) {
    // The names are gathered before the pass, so missions placed in it do not count until the next
    // one. If B needs A and C needs B, they get layers 0, 1 and 2; with a live list C could slip
    // into the layer of A.
    List<std::string> completed;
    for (const auto& entry : branchingDict) completed.Add(entry.key);
    for (const Item& item : remaining) {
      if (!IsMissionValidForCompletedMission(*item->missionSingle->Mission, completed)) continue;
      item->layer = layer;
      branchingDict.Set(item->GetMQName(), item);
    }
    // A pass that places nothing would repeat forever, so it ends the loop. What remains waits on
    // itself in a circle or on a mission that is unknown or never opens.
    if (remaining.RemoveWhere([](const Item& item) { return item->layer >= 0; }) == 0) return remaining;
  }
}

void MissionBranchingScene::Link() {
  // The first entry is read below, which needs at least one.
  if (branchingDict.IsEmpty()) return;
  for (const auto& entry : branchingDict)
    for (const std::string& name : RequiredMissions(*entry.value))
      if (const Item required = branchingDict.Get(name)) required->nextItems.Add(entry.value.Get());

  // The clock starts at the first entry. Times elsewhere begin as infinite, so only missions
  // reachable from it get a finite one.
  MissionBranchingItem& first = *branchingDict.EntryAt(0).value;
  first.minimumMinutesPlayTimeUntilThisMissionCompleted = first.missionSingle->Mission->ExpectedMinutePlayTime();
  // A mission has to be complete before it passes anything on. SortIntoLayers adds the missions
  // layer by layer, so those in front come first.
  for (const auto& entry : branchingDict) SendInfoToNexts(*entry.value);
}

void MissionBranchingScene::SendInfoToNexts(MissionBranchingItem& item) {
  if (const std::string& note = item.missionSingle->Mission->ExtraInfo; !item.prevInfos.Contains(note))
    item.prevInfos.Add(note);
  for (const Ref<MissionBranchingItem>& next : item.nextItems) {
    for (const std::string& note : item.prevInfos)
      if (!next->prevInfos.Contains(note)) next->prevInfos.Add(note);
    float& minutes = next->minimumMinutesPlayTimeUntilThisMissionCompleted;
    // The shortest way wins: after a mission finished at 10 minutes, one that takes 15 is done at
    // 25, unless another way is quicker. An infinite time stays infinite when added to and changes
    // nothing.
    minutes = std::min(minutes, item.minimumMinutesPlayTimeUntilThisMissionCompleted +
                                    next->missionSingle->Mission->ExpectedMinutePlayTime());
  }
}

// Its picture

void MissionBranchingScene::DrawItemWithNext(const Item& item, Vector2Int cell) {
  while (filledPositions.Contains(cell)) ++cell.y;
  // The card has to exist before the successors are checked, since they wait until their required
  // missions are in activeView.
  DrawMissionView(cell, item);

  const int order = criticalFirstToggle->IsOn() ? 1 : -1;
  // A copy, so that sorting for the picture leaves the item's own links in order.
  List<Ref<MissionBranchingItem>> nexts = item->nextItems;
  nexts.Sort([&](const auto& a, const auto& b) {
    return order * a->GetUnlockedMissionCount() < order * b->GetUnlockedMissionCount();
  });
  // A mission with several required ones is left until the last of them is drawn, and is then
  // placed one column after that one.
  for (const Ref<MissionBranchingItem>& next : nexts)
    if (next->ComesAfter(*item) && IsAllRequiredMissionsDrawed(*next))
      DrawItemWithNext(branchingDict[next->GetMQName()], {cell.x + 1, cell.y - nexts.Count() / 2});
}

/// An alternative that is unknown, or opens no earlier than the mission itself, would never be drawn before it.
bool MissionBranchingScene::IsAllRequiredMissionsDrawed(const MissionBranchingItem& item) const {
  return !RequiredMissions(item).Any([&](const std::string& name) {
    const Item required = branchingDict.Get(name);
    return required && item.ComesAfter(*required) && !activeView.Contains(name);
  });
}

// Draws a card or, if the mission has one already, moves it. That happens when a mission drawn
// through a longer way is met again from an earlier one.
void MissionBranchingScene::DrawMissionView(Vector2Int cell, const Item& item) {
  const Vector2 pitch = uiItemTemplate->rt().Size() + uiDistance;
  // Rows count downwards while y grows upwards, hence the minus. With a pitch of 250 by 120, cell
  // (2, 3) lies at (500, -360).
  const Vector2 place(pitch.x * cell.x, -pitch.y * cell.y);
  if (const Card card = CardOf(item->GetMQName())) {
    const Vector2 old = card->rt().AnchoredPosition();
    // A card moves only right and down, so meeting it again from an earlier column does not pull
    // it back. With vertical grouping it keeps its row.
    card->rt().SetAnchoredPosition(
        {std::max(old.x, place.x), verticallyGroupedToggle->IsOn() ? old.y : std::min(old.y, place.y)});
    return;
  }
  const Card card = activeView.Add(item->GetMQName(), CopyBeside(uiItemTemplate));
  card->GetObject().SetName(item->GetMQName());
  card->rt().SetAnchoredPosition(place);
  card->Init(item, {this, &Self::HighlighView});
  if (filledPositions.Contains(cell)) LogInfo(item->missionSingle->Name() + " overlapping");
  filledPositions.Add(cell);
}

// Runs after all cards are placed, because a line is laid out once and does not follow a card that
// moves.
void MissionBranchingScene::DrawConnections() {
  DestroyObjects(activeConnection);
  const Ref<Image> original = isUsingStraightLine ? lineTemplateStraight : lineTemplate;
  for (const auto& entry : branchingDict)
    for (const Ref<MissionBranchingItem>& next : entry.value->nextItems)
      activeConnection.Add(DrawLine(original, CardOf(entry.key), CardOf(next->GetMQName()), 4));
}

Ref<Image> MissionBranchingScene::DrawLine(const Ref<Image>& original, const Card& from, const Card& to,
                                           float thickness) const {
  // Goes from the middle of the right edge to the middle of the left edge, taking the cards'
  // position as their upper left corner.
  const Vector2 start = from->rt().AnchoredPosition() + Vector2(from->rt().Width(), -from->rt().Height() / 2);
  const Vector2 way = to->rt().AnchoredPosition() - Vector2(0, to->rt().Height() / 2) - start;
  const Ref<Image> line = CopyBeside(original);
  Rectangle& rectangle = line->GetRectangle();
  // A straight line is a thin bar, centred between the ends and turned. For a way of (30, 40) it
  // is 50 long and turned by about 53 degrees. The other template takes its size from the way and
  // ignores the thickness.
  if (original == lineTemplateStraight) {
    rectangle.SetAnchoredPosition(start + way / 2);
    rectangle.SetSize({std::hypot(way.x, way.y), thickness});
    line->GetObject().SetLocalEulerAngles({0, 0, std::atan2(way.y, way.x) * RadiansToDegrees});
  } else {
    rectangle.SetAnchoredPosition(start);
    rectangle.SetSize({std::abs(way.x), std::abs(way.y)});
  }
  return line;
}

void MissionBranchingScene::HighlighView(Card card) {
  DestroyObjects(highlightedConnections);
  const auto highlight = [this](const Card& from, const Card& to) {
    // Required missions may have no card, because their names come from the data unchecked.
    if (from && to) highlightedConnections.Add(DrawLine(lineTemplateStraight, from, to, 8))->SetColor(Color::White());
  };
  for (const std::string& name : RequiredMissions(*card->DataItem())) highlight(CardOf(name), card);
  for (const Ref<MissionBranchingItem>& next : card->DataItem()->nextItems) highlight(card, CardOf(next->GetMQName()));

  // Goes over all the cards, so the details of the one chosen before are closed.
  for (const auto& entry : activeView) entry.value->SetDetailVisibility(entry.value == card);
  card->GetObject().SetAsLastSibling();  // its details cover its neighbours
}

// Who unlocks what

MissionBranchingScene::Rows MissionBranchingScene::GetProjectilesInfo() const {
  return UnlockInfo(projectileDatabase->GetAllData(), *projectileStarting, ETrasureType::Projectile);
}

MissionBranchingScene::Rows MissionBranchingScene::GetEnemyInfo() const {
  return UnlockInfo(tankDatabase->GetIDList(), *tankStarting, ETrasureType::Enemy);
}

MissionBranchingScene::Rows MissionBranchingScene::GetNPCInfo() const {
  return UnlockInfo(npcDatabase->Values, *npcStarting, ETrasureType::NPC);
}

MissionBranchingScene::Rows MissionBranchingScene::GetRelicInfo() const {
  // Relics are read from their folder at each press, as there is no database field for them.
  const auto relics = AssetStore::LoadFolder<ModifierData>(DataPath("Variable/Modifiers/Type"));
  return UnlockInfo(NamesOf(relics), *relicStarting, ETrasureType::Relic);
}

MissionBranchingScene::Rows MissionBranchingScene::UnlockInfo(const List<std::string>& ids,
                                                              const StringsVariable& starting,
                                                              ETrasureType type) const {
  // Later steps overwrite earlier ones: "-" for nothing, then "starting", then a mission. An ID
  // that is both a starting one and a reward therefore shows the mission, and with several
  // missions the last one visited stays. Rewards that are not among the IDs get a row too.
  Map<std::string, std::string> sources;
  for (const std::string& id : ids) sources.Set(id, "-");
  for (const std::string& id : starting.Values) sources.Set(id, "starting");
  for (const auto& entry : branchingDict) {
    const MissionData& mission = *entry.value->missionSingle->Mission;
    for (const auto* rewards : {&mission.ForceUnlockReward(), &mission.UnlockBuyable()})
      for (const TreasureReward& reward : *rewards)
        if (reward.Type() == type) sources.Set(reward.Name(), entry.key);
  }

  Rows rows;
  // IDs that nothing unlocks go to the front, where they stand out; the others follow in the order
  // of the map.
  for (const auto& entry : sources) rows.Insert(entry.value == "-" ? 0 : rows.Count(), {entry.key, entry.value});
  return rows;
}

}  // namespace gearlock
