#include "rhythm_group_status.h"

#include <gtest/gtest.h>

namespace {

const QByteArray kAddress = QByteArray::fromHex("f301020304050607");

// ver, operation, result, network role, count and flags are what the cases change.
QByteArray status(const char* prefix, const char* head) {
  return QByteArray::fromHex(prefix) + QByteArray::fromHex(head) + kAddress + QByteArray(8, 0x22) +
         QByteArray::fromHex(
             "3412"
             "0f"
             "00");
}

QByteArray extended(const char* head, char musicRole) {
  return status("7f31", head) + musicRole + QByteArray(8, 0x33) + kAddress.repeated(3);
}

TEST(RhythmGroupStatus, TellsTheNetworkToJoin) {
  const RhythmGroupState state = parseRhythmGroupStatus(status("7f30", "010205030312"));
  EXPECT_EQ(state.operation, RhythmGroupOperation::Joining);
  EXPECT_EQ(state.result, RhythmGroupLastResult::StorageFailed);
  EXPECT_EQ(state.networkRole, RhythmGroupNetworkRole::PrivateLeader);
  EXPECT_EQ(state.shortPan, 0x1234);
  EXPECT_EQ(state.eui.toHex(), "F301020304050607");
  EXPECT_EQ(state.networkJoinDescriptor(),
            kAddress + QByteArray(8, 0x22) + QByteArray::fromHex("34120f"));
  EXPECT_FALSE(state.musicRole);
}

TEST(RhythmGroupStatus, OnlyALeaderTellsItsFollowers) {
  const RhythmGroupState leader = parseRhythmGroupStatus(extended("010000030290", 1));
  ASSERT_TRUE(leader.followers);
  ASSERT_EQ(leader.followers->size(), 2);
  EXPECT_TRUE(leader.followers->at(0).confirmed);
  EXPECT_FALSE(leader.followers->at(1).confirmed);
  EXPECT_FALSE(parseRhythmGroupStatus(extended("010000040290", 2)).followers);
}

TEST(RhythmGroupStatus, RefusesWhatItCannotRead) {
  const QByteArray good = status("7f30", "010000030000");
  const struct {
    const char* what;
    QByteArray bytes;
    RhythmGroupParseErrorKind kind;
  } cases[] = {
      {"a byte short", good.chopped(1), RhythmGroupParseErrorKind::InvalidLength},
      {"four followers", status("7f30", "010000030400"),
       RhythmGroupParseErrorKind::InvalidRegisteredCount},
      {"a later version", status("7f30", "020000030000"),
       RhythmGroupParseErrorKind::UnsupportedProtocolVersion},
      {"a packet", QByteArray::fromHex("ae0009010189"), RhythmGroupParseErrorKind::UnknownPrefix},
  };
  for (const auto& c : cases) {
    try {
      parseRhythmGroupStatus(c.bytes);
      ADD_FAILURE() << c.what << " was accepted";
    } catch (const RhythmGroupParseException& error) {
      EXPECT_EQ(error.kind(), c.kind) << c.what << ": " << error.what();
    }
  }
}

}  // namespace
