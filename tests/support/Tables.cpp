#include "tests/support/Tables.h"

#include "base/Errors.h"
#include "base/Text.h"
#include "data/IES/IESCallback.h"

namespace Tests {

Tables::Tables(std::initializer_list<std::string_view> xml) {
  for (std::string_view text : xml) Add(text);
}
Tables::~Tables() { IES::IESTableManager::Clear(); }

Ptr<IES::IESTable> Tables::Add(std::string_view xml) {
  using enum IES::IESParseOptions::ResolveAction;
  TableErrors errors;
  const bool isRead = IES::IESTableManager::ParseFromString(xml, {.TableResolver = Merge, .ClassResolver = Replace});
  if (!isRead || !errors.Texts.empty()) throw InvalidOperationError("Table not read. " + Join("\n", errors.Texts));
  return IES::IESTableManager::GetTable(IES::IESTableManager::GetTableIdFromString(xml));
}

TableErrors::TableErrors()
    : subscription_(IES::IESCallback::OnError().Subscribe(
          [this](const IES::NotifyError& error) { Texts.push_back(Format("{0}: {1}", error.invoker, error.message)); })) {}

}  // namespace Tests
