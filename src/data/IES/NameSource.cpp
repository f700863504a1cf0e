#include "data/IES/NameSource.h"

#include <utility>

namespace IES {
namespace {

constinit const NameSource* last = nullptr;

}  // namespace

NameSource::NameSource(const char* table, HasName has) noexcept : Has(has), table_(table), next_(std::exchange(last, this)) {}

const NameSource* NameSource::Find(std::string_view table) noexcept {
  const NameSource* source = last;
  while (source && source->table_ != table) source = source->next_;
  return source;
}

}  // namespace IES
