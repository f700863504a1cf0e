#include "frontend/kit/RowIndex.h"

#include "data/IES/IESTableManager.h"

namespace kit {

IES::RowList RowIndex::Find(std::string_view key) {
  const IES::RowList rows = IES::IESTableManager::Contains(table_) ? IES::IESTableManager::GetTable(table_)->Rows() : empty;
  if (rows.data() != rows_.data()) {
    rows_ = rows;
    found_.clear();
    for (const auto& row : rows)
      for (const Str& word : keys_(*row)) {
        IES::RowList& found = found_[std::string(word)];
        if (found.empty() || found.back() != row) found.Add(row);
      }
  }
  const auto found = found_.find(key);
  return found == found_.end() ? IES::RowList(empty) : found->second;
}

}  // namespace kit
