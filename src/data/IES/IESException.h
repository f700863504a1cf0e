// The exceptions of strict reads and writes of properties.
#pragma once

#include "base/Errors.h"

namespace IES {

class IESPropertyNotFoundException : public Error {
 public:
  explicit IESPropertyNotFoundException(Str message) : Error(static_cast<Str&&>(message)) {}
  IESPropertyNotFoundException(std::string_view owner, std::string_view key);
};

class IESTypeMismatchException : public Error {
 public:
  using Error::Error;
};

class IESClassPropertyDuplicationException : public Error {
 public:
  explicit IESClassPropertyDuplicationException(std::string_view key);
};

}  // namespace IES
