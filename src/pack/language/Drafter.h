#pragma once
// Turns the description of an object into a draft: pieces, children, words, components and styles. A key that is wrong
// is reported and left out.

#include "pack/Report.h"
#include "pack/language/Draft.h"
#include "pack/language/Pieces.h"
#include "pack/language/Theme.h"

namespace Pack {

class Drafter
{
public:
    // `words` is the document content/words.yaml.
    Drafter(const Pieces& pieces, const Theme& theme, const Node& words, Report& report);

    // Throws Mistake if the root's own pieces can't be found.
    std::shared_ptr<Draft> Make(const std::string& name, const Node& description, const Variables& variables) const;

private:
    // The object that a piece marks with `slot`: it gets the children that the piece's user adds.
    using Slot = std::weak_ptr<Draft>;

    void Describe(Draft& draft, const Node& description, const Variables& variables, Slot& slot) const;
    void Apply(Draft& draft, const Layer& layer, Slot& slot) const;
    void ApplySettings(Draft& draft, const std::vector<Node>& settings) const;
    void AddChildren(Draft& draft, const Node& entry, const Variables& variables, Slot& slot) const;
    void Change(Draft& draft, const Node& name, const Node& change, const Variables& variables, Slot& slot) const;

    std::optional<DraftComponent> ReadComponent(Draft& draft, const Node& entry) const;
    void SetField(Draft& draft, const Node& entry) const;
    void SetStyle(Draft& draft, const Node& name) const;

    const Pieces& pieces;
    const Theme& theme;
    const Node& words;
    Report& report;
};

} // namespace Pack
