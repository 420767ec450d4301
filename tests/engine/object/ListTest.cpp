#include "engine/object/List.h"
#include "engine/object/Map.h"

using namespace engine;

TEST(List, AWalkOverAListOrMapThatChangesItsSizeIsAnError) {
  List<int> list{1, 2, 3};
  EXPECT_THROW(for (int value : list) if (value == 1) list.Add(4), std::logic_error);
  EXPECT_THROW(for (int value : list) if (value == 2) list.Remove(4), std::logic_error);
  EXPECT_EQ(list, (List<int>{1, 2, 3}));

  Map<int, int> map{{1, 1}};
  EXPECT_THROW(for (auto [key, value] : map) map.Set(key + 1, value), std::logic_error);
}
