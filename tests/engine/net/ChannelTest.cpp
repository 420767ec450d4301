#include <gtest/gtest.h>

#include <random>

#include "engine/net/Channel.h"
#include "engine/net/MemoryTransport.h"

namespace engine {
namespace {

constexpr double Tick = 1 / 30.0;
using Bytes = Channel::Bytes;

/// Two channels over one link, and what arrives at the second.
struct Pair {
  explicit Pair(MemoryNetwork::Conditions conditions) {
    network.conditions = conditions;
    there->Listen(4);
    LinkId link = here->Connect(there->Address());
    TransportEvent event;
    while (!there->Poll(event)) network.Step(Tick);
    ends[0] = {here.get(), link};
    ends[1] = {there.get(), event.link};
  }

  void Step() {
    network.Step(Tick);
    for (int i = 0; i < 2; i++) {
      TransportEvent event;
      while (ends[i].transport->Poll(event))
        if (event.kind == TransportEvent::Kind::Received)
          ASSERT_TRUE(ends[i].channel.Receive(network.Now(), event.bytes));
      for (Bytes message; ends[i].channel.Next(message);) arrived[i].push_back({network.Now(), message});
    }
    for (auto& end : ends)
      end.channel.Flush(network.Now(), [&](auto datagram) { end.transport->Send(end.link, datagram); });
  }

  struct End {
    Transport* transport = nullptr;
    LinkId link = 0;
    Channel channel;
  };
  struct Arrival {
    double at;
    Bytes bytes;
  };
  MemoryNetwork network{7};
  std::unique_ptr<Transport> here = network.MakeTransport(), there = network.MakeTransport();
  std::array<End, 2> ends;
  std::array<std::vector<Arrival>, 2> arrived;
};

Bytes Numbered(uint32_t number, size_t length) {
  Bytes bytes(std::max<size_t>(length, 4), static_cast<uint8_t>(number * 31));
  std::memcpy(bytes.data(), &number, 4);
  return bytes;
}

TEST(Channel, KeepsOrderAndContentsOnABadLine) {
  Pair pair({0.07, 0.02, 0.2});
  std::mt19937 random(3);
  std::vector<Bytes> sent;
  for (uint32_t tick = 0; tick < 600; tick++) {
    for (uint32_t i = random() % 4; i > 0; i--) {
      sent.push_back(Numbered(static_cast<uint32_t>(sent.size()), random() % 50 == 0 ? 30000 : random() % 300));
      pair.ends[0].channel.Send(sent.back());
    }
    pair.Step();
  }
  for (int i = 0; i < 300; i++) pair.Step();
  ASSERT_EQ(pair.arrived[1].size(), sent.size());
  for (size_t i = 0; i < sent.size(); i++) ASSERT_EQ(pair.arrived[1][i].bytes, sent[i]) << i;
  EXPECT_EQ(pair.ends[0].channel.Backlog(), 0u);
  EXPECT_NEAR(pair.ends[0].channel.RoundTripTime(), 0.14, 0.05);
}

TEST(Channel, OneLostPacketDelaysNothing) {
  for (const bool isThrifty : {false, true}) {
    Pair pair({0.07, 0.02, 0.05});
    for (auto& end : pair.ends)
      if (isThrifty) end.channel.BeThrifty();
    const int count = 3000;
    for (uint32_t i = 0; i < count; i++) {
      pair.ends[0].channel.Send(Numbered(i, 60));
      pair.Step();
    }
    for (int i = 0; i < 60; i++) pair.Step();
    ASSERT_EQ(pair.arrived[1].size(), static_cast<size_t>(count));
    double start = pair.arrived[1][0].at;
    int late = 0;
    for (int i = 0; i < count; i++) late += pair.arrived[1][i].at - start > i * Tick + 0.09;
    EXPECT_LT(late, count * 0.03);
  }
}

TEST(Channel, LargeDataTravelsBesideLiveMessages) {
  Pair pair({0.07, 0.02, 0.05});
  pair.ends[0].channel.Send(Numbered(1, 10));
  Bytes large = Numbered(2, 1'000'000);
  pair.ends[0].channel.SendLarge(large);
  double longest = 0;
  for (uint32_t i = 0; pair.ends[0].channel.IsLargeBusy() && i < 3000; i++) {
    pair.ends[0].channel.Send(Numbered(3 + i, 40));
    double sentAt = pair.network.Now();
    pair.Step();
    if (!pair.arrived[1].empty()) longest = std::max(longest, sentAt - pair.arrived[1].back().at);
  }
  auto& arrived = pair.arrived[1];
  ASSERT_FALSE(arrived.empty());
  EXPECT_EQ(arrived[0].bytes, Numbered(1, 10));
  EXPECT_TRUE(std::any_of(arrived.begin(), arrived.end(), [&](auto& arrival) { return arrival.bytes == large; }));
  EXPECT_LT(longest, 0.4) << "live messages stood still";
  EXPECT_LT(pair.network.Now(), 15);
}

TEST(Channel, FallsSilentAtRestButForSignsOfLife) {
  Pair pair({0.03, 0, 0});
  pair.ends[0].channel.Send(Numbered(1, 10));
  for (int i = 0; i < 30; i++) pair.Step();
  pair.network.bytesSent = 0;
  for (int i = 0; i < 300; i++) pair.Step();
  EXPECT_LT(pair.network.bytesSent / 10, 200u) << "bytes a second, both ways";
}

TEST(Channel, LastWordsArriveWithoutAnybodyToRepeatThem) {
  int whole = 0;
  for (int round = 0; round < 50; round++) {
    Pair pair({0.07, 0.02, 0.05});
    for (int i = 0; i < round; i++) pair.Step();
    for (uint32_t i = 0; i < 20; i++) pair.ends[0].channel.Send(Numbered(i, 200));
    auto& end = pair.ends[0];
    end.channel.FlushLast(pair.network.Now(), [&](auto datagram) { end.transport->Send(end.link, datagram); });
    pair.network.Step(0.2);
    TransportEvent event;
    int count = 0;
    while (pair.there->Poll(event)) pair.ends[1].channel.Receive(pair.network.Now(), event.bytes);
    for (Bytes message; pair.ends[1].channel.Next(message);) count++;
    whole += count == 20;
  }
  EXPECT_GE(whole, 49);
}

TEST(Channel, EmptyLargeMessagesCannotPileUp) {
  Channel sender, receiver;
  for (int i = 0; i < 5000; i++) sender.SendLarge({});
  bool isSound = true;
  sender.Flush(0, [&](auto datagram) { isSound = isSound && receiver.Receive(0, datagram); });
  EXPECT_FALSE(isSound);
}

TEST(Channel, EndsTheLinkOnNoiseAndFloods) {
  std::mt19937 random(5);
  int refused = 0;
  for (int i = 0; i < 20000; i++) {
    Channel channel;
    Bytes noise(random() % 200);
    for (auto& byte : noise) byte = random() % 3 == 0 ? static_cast<uint8_t>(random()) : 0;
    refused += !channel.Receive(0, noise);
    for (Bytes message; channel.Next(message);) EXPECT_LE(message.size(), noise.size());
  }
  EXPECT_GT(refused, 10000);

  Channel sender, flooded;
  Bytes datagram;
  sender.Flush(1, [&](auto bytes) { datagram.assign(bytes.begin(), bytes.end()); });
  int taken = 0;
  while (taken < 100000 && flooded.Receive(1, datagram)) taken++;
  EXPECT_LT(taken, 20000);
}

TEST(ChannelFarewell, AnyOneOfThreeDatagramsCarriesTheLastWord) {
  Channel leaver;
  leaver.Send(Bytes{7});
  std::vector<Bytes> datagrams;
  leaver.FlushLast(1, [&](auto datagram) { datagrams.emplace_back(datagram.begin(), datagram.end()); });
  ASSERT_EQ(datagrams.size(), 3u);
  for (const Bytes& datagram : datagrams) {
    Channel other;
    Bytes message;
    EXPECT_TRUE(other.Receive(1, datagram) && other.Next(message));
    EXPECT_EQ(message, Bytes{7});
  }
}

}  // namespace
}  // namespace engine
