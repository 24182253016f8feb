/*
 * Pins down how freely Json converts between kinds of values and where it refuses: numbers and
 * flags may come as text, but a value without such a meaning throws unless a fallback is passed.
 * Parsing takes one complete value or nothing, and dumping gives the keys back in the order they
 * came.
 */
#include "core/json.h"

#include <gtest/gtest.h>

using namespace velmora;

TEST(Json, ReadsWhatTheServerMeans) {
  auto reply =
      *Json::parse(R"({"id":"12","on":1,"off":"false","price":"2.5","name":7,"deep":{"a":[1,"2"]}})");
  EXPECT_EQ(reply["id"].toInt(), 12);
  EXPECT_TRUE(reply["on"].toBool());
  EXPECT_FALSE(reply["off"].toBool());
  EXPECT_DOUBLE_EQ(reply["price"].toDouble(), 2.5);
  EXPECT_EQ(reply["name"].toText(), "7");
  EXPECT_EQ(reply["deep"]["a"][1].toInt(), 2);
  EXPECT_TRUE(reply["missing"]["deeper"][3].isNull());
}

TEST(Json, RefusesWhatHasNoSuchMeaning) {
  auto reply = *Json::parse(R"({"object":{},"text":"twelve","huge":99999999999,"null":null})");
  EXPECT_THROW(reply["object"].toInt(), JsonError);
  EXPECT_THROW(reply["text"].toInt(), JsonError);
  // Too large for 32 bits, so toInt throws, while toInt64 below returns the same value.
  EXPECT_THROW(reply["huge"].toInt(), JsonError);
  EXPECT_THROW(reply["null"].toText(), JsonError);
  for (const char* name : {"nan", "Infinity"}) EXPECT_THROW(Json(name).toDouble(), JsonError) << name;
  EXPECT_EQ(reply["text"].toInt(5), 5);
  EXPECT_EQ(reply["huge"].toInt64(), 99999999999);
}

TEST(Json, KeepsTheOrderOfKeys) {
  const char* text = R"({"z":1,"a":{"y":2.5,"b":[true,null]}})";
  EXPECT_EQ(Json::parse(text)->dump(), text);
}

TEST(Json, ParsesWholeValuesOnly) {
  for (auto text : {"", "{", "{\"a\":1", "[1,2", "1 2", "{a:1}"}) EXPECT_FALSE(Json::parse(text)) << text;
  // Nesting this deep must end as a failed parse, not as an exhausted stack.
  EXPECT_FALSE(Json::parse(std::string(100000, '[')));
}
