#pragma once
// A SHA-256 of several texts. It also depends on where each text ends: "ab" and "c" differ from "a" and "bc".

#include <memory>
#include <string>
#include <string_view>

struct evp_md_ctx_st;

namespace Pack {

class Digest
{
public:
    Digest();

    Digest& Add(std::string_view bytes);

    // Adds the hashes of all code files whose paths below src/ start with `beginning`. Throws if there are none.
    Digest& AddCode(std::string_view beginning);

    std::string Finish(); // in hexadecimal digits; to be called only once

private:
    std::shared_ptr<evp_md_ctx_st> state;
};

} // namespace Pack
