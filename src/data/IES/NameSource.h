// Names that rows give and code knows, such as those of scripts. A schema refers to them as to a table's rows:
//
//   const IES::NameSource kScripts("Script", [](std::string_view category, std::string_view name) { ... });
//   <Property Name="Script" Type="Reference" ForeignProperty="Script.buff"/>
#pragma once

#include <string_view>

namespace IES {

class NameSource {
 public:
  using HasName = bool (*)(std::string_view kind, std::string_view name);

  // For static objects: it stays known.
  NameSource(const char* table, HasName has) noexcept;
  NameSource(const NameSource&) = delete;

  // Null if the name is a table's.
  static const NameSource* Find(std::string_view table) noexcept;

  const HasName Has;

 private:
  const std::string_view table_;
  const NameSource* const next_;
};

}  // namespace IES
