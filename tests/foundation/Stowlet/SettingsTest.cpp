#include <gtest/gtest.h>

#include <map>

#include "base/Errors.h"
#include "foundation/Stowlet/Kv7InternalStorage.h"

using namespace Stowlet;

namespace {

// Keeps 32-bit integers and lists of them, and counts how often it is asked.
struct Backend final : IStowletStorage {
  std::map<std::string, Seq<int32_t>, std::less<>>& values;
  int& reads;
  Backend(std::map<std::string, Seq<int32_t>, std::less<>>& values, int& reads) : values(values), reads(reads) {}
  void Save() override {}
  void DeleteAll() override { values.clear(); }
  void DeleteKey(std::string_view key) override { values.erase(std::string(key)); }
  void Set(std::string_view key, const Type& type, const void* value) override {
    auto& place = values[std::string(key)];
    if (&type == &TypeOf<int32_t>) place = {*static_cast<const int32_t*>(value)};
    if (&type == &TypeOf<Seq<int32_t>>) place = *static_cast<const Seq<int32_t>*>(value);
  }
  bool Get(std::string_view key, const Type& type, void* value) override {
    ++reads;
    const auto found = values.find(key);
    if (found == values.end()) return false;
    if (&type == &TypeOf<int32_t>) *static_cast<int32_t*>(value) = found->second[0];
    if (&type == &TypeOf<Seq<int32_t>>) *static_cast<Seq<int32_t>*>(value) = found->second;
    return true;
  }
  bool HasKey(std::string_view key) override { return values.contains(key); }
};

class Settings : public testing::Test {
 protected:
  Settings() {
    store.SetStorage(Ref<Backend>::New(values, reads));
    store.ErrorLogging = [this](std::string_view name, std::string_view message) { (error = name) += message; };
  }
  std::map<std::string, Seq<int32_t>, std::less<>> values;
  int reads = 0;
  Kv7InternalStorage store;
  std::string error;
};

TEST_F(Settings, KeysHoldTheScope) {
  store.Set("Volume", 1);
  store.Set(EKeyType::Account, "Slot", 2);
  store.KeyMaker.SetPrefixAccount("77");
  store.Set(EKeyType::Account, "Slot", 3);
  store.Set(EKeyType::Object, "Slot", 4);
  std::string keys;
  for (auto& [key, value] : values) keys += key + " ";
  EXPECT_EQ(keys, "77_Slot Account_Slot Object_Slot Volume ");
  EXPECT_EQ(store.GetInt(EKeyType::Account, "Slot"), 3);

  // The same key from another scope.
  store.Set("77_Slot", 9);
  EXPECT_EQ(error, "Kv7InternalStorage77_Slot already used - usedType : Account");
  EXPECT_EQ(values["77_Slot"][0], 3);
}

TEST_F(Settings, AskTheBackendOnce) {
  EXPECT_EQ(store.GetIntByGlobal("A", 5), 5);
  EXPECT_EQ(store.GetIntByGlobal("A", 7), 5);  // the first default stays
  values["B"] = {8};
  EXPECT_EQ(store.GetIntByGlobal("B", 0), 8);
  values["B"] = {9};
  EXPECT_EQ(store.GetIntByGlobal("B", 0), 8);
  EXPECT_EQ(reads, 2);
  store.Delete(EKeyType::Global, "B");
  EXPECT_FALSE(store.Has(EKeyType::Global, "B"));
  values["B"] = {9};
  EXPECT_TRUE(store.Has(EKeyType::Global, "B"));
  EXPECT_EQ(store.GetIntByGlobal("B", 0), 9);
  store.DeleteAll();
  EXPECT_EQ(store.GetIntByGlobal("B", 1), 1);
}

struct Event {
  int64_t localTick = 0;
  FIELDS(localTick)
};

TEST_F(Settings, HoldOneTypePerKey) {
  EXPECT_EQ(store.GetIntList(EKeyType::Global, "List"), Seq<int32_t>());
  EXPECT_FALSE(store.GetIntList(EKeyType::Global, "List").IsNull());
  store.Set("List", std::vector{1, 2});
  EXPECT_EQ(store.GetIntList(EKeyType::Global, "List"), Seq<int32_t>({1, 2}));
  EXPECT_EQ(values["List"].size(), 2u);
  EXPECT_THROW(store.Set("List", Seq<int32_t>()), ArgumentNullError);
  EXPECT_THROW(store.GetInt(EKeyType::Global, "List"), InvalidCastError);
  EXPECT_THROW(store.Set("List", 1), InvalidCastError);
  EXPECT_EQ(values["List"].size(), 2u);

  store.Set("Text", "True");  // not a flag
  EXPECT_EQ(store.GetStringByGlobal("Text", ""), "True");
  store.Set("Real", 0.5);
  EXPECT_EQ(store.GetFloat(EKeyType::Global, "Real"), 0.5f);
  store.Set("Event", Event{7});
  EXPECT_EQ(store.Get<Event>(EKeyType::Global, "Event").localTick, 7);
}

}  // namespace
