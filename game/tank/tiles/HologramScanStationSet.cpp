/*
 * Keeps the rosters of scan stations and hologram boxes from which pairing draws at random. Adding
 * an entry twice leaves it listed once.
 */
#include "game/tank/tiles/HologramScanStationSet.h"

#include "engine/object/Describe.h"
#include "game/data/registry/SetQueries.h"
#include "game/tank/tiles/ConveyorHologramResultBox.h"
#include "game/tank/tiles/ConveyorScanStation.h"

namespace gearlock {

DESCRIBE(HologramScanStationSet) {}

void HologramScanStationSet::Add(Ref<ConveyorScanStation> station) { members::AddOnce(items, station); }

void HologramScanStationSet::Remove(Ref<ConveyorScanStation> station) { items.Remove(station); }

// Returns the list by value, so TankHologramManager can strike out entries while it pairs without
// unregistering a station.
List<Ref<ConveyorScanStation>> HologramScanStationSet::GetArray() const { return items; }

Ref<ConveyorScanStation> HologramScanStationSet::GetRandomStation() const { return members::PickOne(items); }

DESCRIBE(HologramResultBoxSet) {}

void HologramResultBoxSet::Add(Ref<ConveyorHologramResultBox> box) { members::AddOnce(items, box); }

void HologramResultBoxSet::Remove(Ref<ConveyorHologramResultBox> box) { items.Remove(box); }

List<Ref<ConveyorHologramResultBox>> HologramResultBoxSet::GetArray() const { return items; }

Ref<ConveyorHologramResultBox> HologramResultBoxSet::GetRandomStation() const { return members::PickOne(items); }

// A box counts as free while its PairedScanStation is empty, which ReleasePair restores; the
// filter runs on each call, so nothing needs to be kept in step.
Ref<ConveyorHologramResultBox> HologramResultBoxSet::GetRandomUnpairedStation() const {
  return members::PickOne(
      members::Where(items, [](const ConveyorHologramResultBox& box) { return !box.PairedScanStation; }));
}

}  // namespace gearlock
