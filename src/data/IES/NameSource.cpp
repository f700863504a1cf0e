#include "data/IES/NameSource.h"

#include <utility>

namespace IES {
namespace {

constinit const NameSource* last = nullptr;

}  // namespace

NameSource::NameSource(const char* source, HasName has) noexcept : source_(source), has_(has), next_(std::exchange(last, this)) {}

bool NameSource::Has(std::string_view source, std::string_view kind, std::string_view name) {
  const NameSource* each = last;
  while (each && each->source_ != source) each = each->next_;
  return !each || each->has_(kind, name);
}

}  // namespace IES
