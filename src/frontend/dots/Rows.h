// Rows of tables that the game's data may lack.
#pragma once

#include "data/IES/IESTableManager.h"
#include "frontend/dots/Tree.h"

namespace Dots {

inline IES::RowList RowsOf(std::string_view table) {
  return IES::IESTableManager::Contains(table) ? IES::IESTableManager::GetTable(table)->Rows() : IES::RowList();
}
inline IES::RowList RowsOf(std::string_view table, std::string_view category) {
  return IES::IESTableManager::Contains(table) ? IES::IESTableManager::GetByCategory(table, category) : IES::RowList();
}
inline Ptr<IES::IESClass> RowOf(std::string_view table, std::string_view className) {
  return IES::IESTableManager::Contains(table) ? IES::IESTableManager::GetClass(table, className) : nullptr;
}

// A node for each row; `then` adds what belongs below it.
template <class Kind = Node, class F>
void AddRows(Tree& tree, Node& parent, const IES::RowList& rows, F then) {
  for (const auto& row : rows) then(tree.Add<Kind>(parent, row->ClassName(), row->ClassId()), *row);
}
template <class Kind>
void AddRows(Tree& tree, Node& parent, const IES::RowList& rows) {
  for (const auto& row : rows) tree.Add<Kind>(parent, row->ClassName(), row->ClassId());
}

}  // namespace Dots
