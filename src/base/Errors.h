// The one family of exceptions. what() is the message as the system words it;
// errors about an argument also name the parameter.
#pragma once

#include <exception>

#include "base/Str.h"

namespace base {

// Root of the family: a handler for a reference to it catches all the classes below. It owns its
// message, which doesn't change after construction.
class Error : public std::exception {
 public:
  explicit Error(Str message) : message_(static_cast<Str&&>(message)) {}
  // The pointer leads into this object's message, so don't keep it longer than the error.
  const char* what() const noexcept override { return message_.c_str(); }
  const Str& Message() const noexcept { return message_; }

 private:
  Str message_;
};

class ArgumentError : public Error {
 public:
  // A single argument is the message. The parameter's name is kept beside it and doesn't appear in
  // what(), so a handler that wants it must read ParamName.
  explicit ArgumentError(Str message, Str paramName = {}) : Error(static_cast<Str&&>(message)), ParamName(static_cast<Str&&>(paramName)) {}
  const Str ParamName;
};

class ArgumentNullError : public ArgumentError {
 public:
  // The order is the reverse of the base's: a single argument here is the parameter's name, and
  // the message takes its default.
  explicit ArgumentNullError(Str paramName, Str message = "Value cannot be null.")
      : ArgumentError(static_cast<Str&&>(message), static_cast<Str&&>(paramName)) {}
};

// A handler for ArgumentError catches this too, but not IndexError, which derives from Error
// directly.
class OutOfRangeError : public ArgumentError {
 public:
  explicit OutOfRangeError(Str paramName, Str message = "Specified argument was out of the range of valid values.")
      : ArgumentError(static_cast<Str&&>(message), static_cast<Str&&>(paramName)) {}
};

// The rest differ only in type and default message.
#define BASE_ERROR(Name, text)                                                \
  class Name : public Error {                                                 \
   public:                                                                    \
    explicit Name(Str message = text) : Error(static_cast<Str&&>(message)) {} \
  }

// The default text also makes these constructible without arguments, which ThrowNull and
// ThrowIndex rely on.
BASE_ERROR(NullError, "Object reference not set to an instance of an object.");
BASE_ERROR(IndexError, "Index was outside the bounds of the array.");
BASE_ERROR(FormatError, "Input string was not in a correct format.");
BASE_ERROR(OverflowError, "Arithmetic operation resulted in an overflow.");
BASE_ERROR(DivideByZeroError, "Attempted to divide by zero.");
BASE_ERROR(InvalidOperationError, "Operation is not valid due to the current state of the object.");
BASE_ERROR(KeyNotFoundError, "The given key was not present in the dictionary.");
BASE_ERROR(FileNotFoundError, "Unable to find the specified file.");
BASE_ERROR(InvalidCastError, "Specified cast is not valid.");
BASE_ERROR(NotSupportedError, "Specified method is not supported.");
BASE_ERROR(NotImplementedError, "The method or operation is not implemented.");

#undef BASE_ERROR

// Out of line, so that the checks that call them stay small.
[[noreturn]] void ThrowNull();
// What is thrown is a class derived from IndexError. Catch it by reference: a copy made as the
// base loses the calling line from what().
[[noreturn]] void ThrowIndex();
// Gives the default text; the overloads that take a key put it into the message.
[[noreturn]] void ThrowKeyNotFound();

}  // namespace base
