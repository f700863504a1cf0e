// Names that rows give and code knows, such as those of scripts. A schema refers to them much as to a table's rows:
//
//   const IES::NameSource kScripts("script", [](std::string_view kind, std::string_view name) { ... });
//   <Property Name="Script" Type="Reference" ForeignProperty="code.script.buff"/>
#pragma once

#include <string_view>

namespace IES {

class NameSource {
 public:
  using HasName = bool (*)(std::string_view kind, std::string_view name);

  // For static objects: it stays known.
  NameSource(const char* source, HasName has) noexcept;
  NameSource(const NameSource&) = delete;

  // Programs without the code that knows take each name for a good one.
  static bool Has(std::string_view source, std::string_view kind, std::string_view name);

 private:
  const std::string_view source_;
  const HasName has_;
  const NameSource* const next_;
};

}  // namespace IES
