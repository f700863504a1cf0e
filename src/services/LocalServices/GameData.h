// The game's tables for the stand-in's rules. The registered tables belong to the client's thread; these
// are a copy that any thread may read.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "base/Ref.h"
#include "data/IES/Fwd.h"

namespace LocalServices {

class GameData {
 public:
  struct Row {
    int32_t ClassId = 0;
    std::string ClassName, Category, SubCategory;
    std::map<std::string, std::string, std::less<>> Columns;  // also those that it inherits

    // Empty if there is none.
    std::string_view Text(std::string_view column) const;
    int32_t Int(std::string_view column, int32_t defaultValue = 0) const;
    bool Bool(std::string_view column) const;  // "true" in any case, or 1
  };

  GameData();
  // The tables that the rules read, from the game's data. On the client's thread.
  explicit GameData(const std::string& dataRoot);

  // Null if there is none.
  const Row* Find(std::string_view table, int32_t classId) const;
  const Row* Find(std::string_view table, std::string_view className) const;
  std::vector<const Row*> All(std::string_view table) const;
  std::vector<const Row*> OfCategory(std::string_view table, std::string_view category) const;

  // For the rules that client and zone share. Their reads leave traces, so only one thread at a time may call them: the server's
  // does, while it holds its lock. Empty if there is none.
  const IES::IESTable& Table(std::string_view table) const;

 private:
  template <class Fits>
  const Row* FindIf(std::string_view table, Fits fits) const;

  std::map<std::string, std::vector<Row>, std::less<>> tables_;
  std::map<std::string, Ref<IES::IESTable>, std::less<>> shared_;
  Ref<IES::IESTable> none_;
};

}  // namespace LocalServices
