#pragma once
// Shared by the sources of this folder.

#include "json/TypeInfo.h"

namespace Json {

std::string WriteMapKey(const void* key, const TypeInfo& type);

// Whether lists of these elements are read without their nulls. That is so for records held by pointer, since loops
// over them don't check for null.
bool DropsNulls(const TypeInfo& element);

uint64_t MixHash(uint64_t hash, uint64_t value);
uint64_t HashText(std::string_view text);

} // namespace Json
