/*
 * Builds the message texts of two property exceptions, with the owner and the key or the key alone
 * put into fixed wording.
 */
#include "data/IES/IESException.h"

#include "base/Format.h"

namespace IES {

IESPropertyNotFoundException::IESPropertyNotFoundException(std::string_view owner, std::string_view key)
    : Error(Format("[{0}] => [{1}] was not found.", owner, key)) {}

IESClassPropertyDuplicationException::IESClassPropertyDuplicationException(std::string_view key)
    : Error(Format("Resetting property is not allowed ins IESClass. Key was '{0}'.", key)) {}

}  // namespace IES
