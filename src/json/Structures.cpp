// Reads, writes, compares, hashes and copies what is made of other values: records, lists, maps and holders.

#include "json/Json.h"
#include "json/Scalars.h"

#include <boost/json/monotonic_resource.hpp>
#include <fmt/ranges.h>

#include <numeric>

namespace Json {

// One of the objects around the one that is being written. A holder that points back to it is written as null.
struct Ancestor
{
    // Each entry lives on the stack of the WriteRoot or WriteHolder call that made it, so the
    // chain is valid only while those calls run.
    const void* object;
    // An address alone doesn't identify an object, because a record and its first member can share
    // one.
    const TypeInfo* type;
    const Ancestor* above;
};

namespace {

void* Mutable(const void* object)
{
    return const_cast<void*>(object); // accessors take non-const pointers, since ReadInto fills objects through them
}

// Null leaves the target as it is: a record's member keeps its value, and a fresh list element or
// map entry keeps its default. The read functions behind it therefore needn't expect null from
// here.
void ReadElement(const Value& json, void* into, const TypeInfo& type, const ReadOptions& options)
{
    if (!json.is_null())
        type.operations->read(json, into, type, options);
}

// Most documents have their members in the order of `fields`, so the search starts at `next`, after the last one found.
const Field* FindFrom(const Field* next, std::span<const Field> fields, std::string_view name)
{
    const Field* end = fields.data() + fields.size();
    // With the fields a, b and c, `next` points to c once b has been found. A member "a" is then
    // compared with c and afterwards with a.
    for (const Field* field = next; field != end; ++field)
        if (field->name == name)
            return field;
    // Covers the part before `next`, so each field is compared at most once. This also works if
    // `next` is the end, after the last field was found.
    for (const Field* field = fields.data(); field != next; ++field)
        if (field->name == name)
            return field;
    return nullptr;
}

[[noreturn]] void RefuseMember(std::string_view name, const std::vector<Field>& fields)
{
    std::vector<std::string_view> known;
    for (const Field& field : fields)
        known.push_back(field.name);
    Error error = UnknownName("key", name, known);
    error.Within(name);
    throw error;
}

// How many letters must be added, dropped or changed to turn one text into the other. Letter case doesn't count.
size_t EditDistance(std::string_view a, std::string_view b)
{
    // After each letter of `a`, row[i] is the distance between the letters of `a` so far and the
    // first i letters of `b`. One row is enough, since a step needs only the row before it.
    std::vector<size_t> row(b.size() + 1);
    // Before the first letter of `a`, reaching i letters takes i additions.
    std::iota(row.begin(), row.end(), 0);
    for (const unsigned char letter : a) {
        // Keeps the previous row's value from one column to the left, which the loop is about to
        // overwrite. Column 0 grows by one, since all letters so far must be dropped.
        size_t diagonal = row[0]++;
        for (size_t i = 1; i <= b.size(); i++) {
            // The casts are needed because std::tolower is undefined for negative values other
            // than EOF.
            const bool differs = std::tolower(letter) != std::tolower(static_cast<unsigned char>(b[i - 1]));
            // The three candidates drop a letter, add one, or keep or change one. The exchange
            // stores the smallest and hands the old row[i] on as the next diagonal.
            diagonal = std::exchange(row[i], std::min({row[i] + 1, row[i - 1] + 1, diagonal + differs}));
        }
    }
    return row.back();
}

void ReadRecord(const Value& json, void* into, const TypeInfo& type, const ReadOptions& options)
{
    const auto* object = json.if_object();
    if (!object)
        throw Error("no object");
    const std::vector<Field>& fields = type.Members().fields;
    const Field* next = fields.data();
    for (const auto& member : *object) {
        const Field* field = FindFrom(next, fields, member.key());
        // In strict mode "type_name" passes only for records that have such a name, which are
        // those for which WriteRecord writes it.
        if (!field && options.strict && (member.key() != "type_name" || type.Members().typeName.empty()))
            RefuseMember(member.key(), fields);
        if (!field)
            continue;
        // May now point past the last field; FindFrom then starts over from the front.
        next = field + 1;
        // Each level adds its own step while the exception passes through, so the path grows from
        // the inside out. The catch takes a reference and rethrows the same object, which keeps
        // the step.
        try {
            ReadElement(member.value(), field->In(into), *field->type, options);
        } catch (Error& error) {
            error.Within(field->name);
            throw;
        }
    }
}

void WriteRecord(const void* record, Value& out, const TypeInfo& type, const WriteOptions& options)
{
    const MemberList& members = type.Members();
    auto& object = out.emplace_object();
    // The extra place is for "type_name".
    object.reserve(members.fields.size() + 1);
    if (!members.typeName.empty())
        object.emplace("type_name", members.typeName);
    for (const Field& field : members.fields) {
        // Shares the object's storage, so that the move below takes over the contents. Between
        // different storages it would copy them.
        Value value(object.storage());
        field.type->operations->write(field.In(record), value, *field.type, options);
        // Reading treats a missing member like null, so nothing is lost by leaving it out.
        if (!value.is_null())
            object.emplace(field.name, std::move(value));
    }
}

bool EqualFields(const void* a, const void* b, const std::vector<Field>& fields)
{
    return std::ranges::all_of(fields, [&](const Field& field) {
        return field.type->operations->equal(field.In(a), field.In(b), *field.type);
    });
}

bool EqualRecords(const void* a, const void* b, const TypeInfo& type)
{
    // Unserialised members count here but not in HashRecord. Equal records still have equal
    // hashes, while records with equal hashes may differ in those members.
    return EqualFields(a, b, type.Members().fields) && EqualFields(a, b, type.Members().unserialised);
}

uint64_t HashRecord(const void* record, const TypeInfo& type)
{
    uint64_t hash = 3;
    for (const Field& field : type.Members().fields)
        hash = MixHash(hash, field.type->operations->hash(field.In(record), *field.type));
    return hash;
}

// Doesn't check whether both pointers are the same; copying a record onto itself relies on the
// members' copy functions to cope with that.
void CopyRecord(const void* from, void* to, const TypeInfo& type, void* context)
{
    for (const auto* fields : {&type.Members().fields, &type.Members().unserialised})
        for (const Field& field : *fields)
            field.type->operations->copy(field.In(from), field.In(to), *field.type, context);
}

// Finds a list's elements by their index, whatever their type is.
struct Elements
{
    const TypeInfo& type;
    size_t size;
    size_t stride;
    char* data;

    // Takes the data pointer once, so it must be made after the list has its size: a later resize
    // may move the elements. `type` is the type of the elements, not of the list.
    Elements(const void* list, const TypeInfo& listType)
        : type(*listType.element), size(listType.list->size(list)), stride(listType.list->stride),
          data(static_cast<char*>(listType.list->data(Mutable(list))))
    {
    }

    void* operator[](size_t index) const { return data + index * stride; }
};

void ReadList(const Value& json, void* into, const TypeInfo& type, const ReadOptions& options)
{
    const auto* array = json.if_array();
    if (!array)
        throw Error("no list");
    // Emptying the list first makes all elements new. Otherwise members that are missing in the
    // JSON would keep values from the elements that stood there before.
    type.list->resize(into, 0);
    type.list->resize(into, array->size());
    Elements elements(into, type);
    // `index` counts the elements of the JSON and `size` those that are kept. For [null, x] with
    // nulls dropped, x has index 1 but goes to place 0, and an error still names [1].
    size_t index = 0, size = 0;
    try {
        for (; index < array->size(); ++index)
            if (const Value& element = (*array)[index]; !element.is_null() || !DropsNulls(elements.type))
                ReadElement(element, elements[size++], elements.type, options);
    } catch (Error& error) {
        error.Within(fmt::format("[{}]", index));
        throw;
    }
    // Cuts off the places that were set aside for dropped nulls.
    type.list->resize(into, size);
}

void WriteList(const void* list, Value& out, const TypeInfo& type, const WriteOptions& options)
{
    Elements elements(list, type);
    auto& array = out.emplace_array();
    // Fills the array with nulls that use its storage, so each element is written in place. An
    // element that writes null stays, which keeps the positions of the others.
    array.resize(elements.size);
    for (size_t index = 0; index < elements.size; ++index)
        elements.type.operations->write(elements[index], array[index], elements.type, options);
}

bool EqualLists(const void* a, const void* b, const TypeInfo& type)
{
    Elements left(a, type), right(b, type);
    // The loop uses one index for both lists, so their sizes must agree first.
    if (left.size != right.size)
        return false;
    for (size_t index = 0; index < left.size; ++index)
        if (!left.type.operations->equal(left[index], right[index], left.type))
            return false;
    return true;
}

uint64_t HashList(const void* list, const TypeInfo& type)
{
    Elements elements(list, type);
    // Starting with the size makes lists of different length start from different values.
    uint64_t hash = elements.size;
    for (size_t index = 0; index < elements.size; ++index)
        hash = MixHash(hash, elements.type.operations->hash(elements[index], elements.type));
    return hash;
}

void CopyList(const void* from, void* to, const TypeInfo& type, void* context)
{
    // Without this, emptying the target would also empty the source.
    if (from == to)
        return;
    Elements source(from, type);
    type.list->resize(to, 0);
    type.list->resize(to, source.size);
    // Made only after the resize, which may have moved the target's data.
    Elements target(to, type);
    for (size_t index = 0; index < source.size; ++index)
        source.type.operations->copy(source[index], target[index], source.type, context);
}

void ReadMap(const Value& json, void* into, const TypeInfo& type, const ReadOptions& options)
{
    const auto* object = json.if_object();
    if (!object)
        throw Error("no object");
    // Entries that are not in the JSON disappear, unlike the members of a record.
    type.map->clear(into);
    for (const auto& entry : *object) {
        try {
            // The entry is added before its value is read, so a null value leaves a default under
            // its key. A key that can't be read also fails inside this try, and its error names
            // it.
            ReadElement(entry.value(), type.map->add(into, entry.key(), *type.key), *type.element, options);
        } catch (Error& error) {
            error.Within(entry.key());
            throw;
        }
    }
}

void WriteMap(const void* map, Value& out, const TypeInfo& type, const WriteOptions& options)
{
    std::vector<MapEntry> entries = type.map->entries(map);
    auto& object = out.emplace_object();
    object.reserve(entries.size());
    for (const MapEntry& entry : entries) {
        Value value(object.storage());
        type.element->operations->write(entry.value, value, *type.element, options);
        // Null values are written, unlike those of a record, because the key itself is
        // information.
        object.emplace(WriteMapKey(entry.key, *type.key), std::move(value));
    }
}

bool EqualMaps(const void* a, const void* b, const TypeInfo& type)
{
    // Compares the entries pairwise in the order in which the map lists them. HashMap depends on
    // that order as well.
    return std::ranges::equal(type.map->entries(a), type.map->entries(b), [&](const MapEntry& x, const MapEntry& y) {
        return type.key->operations->equal(x.key, y.key, *type.key) &&
               type.element->operations->equal(x.value, y.value, *type.element);
    });
}

uint64_t HashMap(const void* map, const TypeInfo& type)
{
    uint64_t hash = 4;
    for (const MapEntry& entry : type.map->entries(map)) {
        hash = MixHash(hash, type.key->operations->hash(entry.key, *type.key));
        hash = MixHash(hash, type.element->operations->hash(entry.value, *type.element));
    }
    return hash;
}

void CopyMap(const void* from, void* to, const TypeInfo& type, void* context)
{
    if (from == to)
        return;
    // Must come after the check above, since it would otherwise discard the entries to be copied.
    type.map->clear(to);
    for (const MapEntry& entry : type.map->entries(from))
        type.element->operations->copy(entry.value, type.map->addCopy(to, entry.key), *type.element, context);
}

void ReadHolder(const Value& json, void* into, const TypeInfo& type, const ReadOptions& options)
{
    // An object that is already held is updated in place, so other holders of the same object see
    // the change too. Only an empty holder gets a new one.
    void* held = type.holder->get(into);
    type.element->operations->read(json, held ? held : type.holder->make(into), *type.element, options);
}

void WriteHolder(const void* holder, Value& out, const TypeInfo& type, const WriteOptions& options)
{
    const void* held = type.holder->get(Mutable(holder));
    // If a parent holds a child that points back to the parent, that pointer is written as null,
    // and WriteRecord then leaves it out. Setting `held` to null also ends the loop.
    for (const Ancestor* ancestor = options.ancestors; ancestor && held; ancestor = ancestor->above)
        if (ancestor->object == held && ancestor->type == type.element)
            held = nullptr;
    if (!held)
        return out.emplace_null();
    // Links to the chain of the caller, and the options are copied to carry it. Siblings thus
    // don't see each other: an object held twice side by side is written twice, and only a way
    // back to an enclosing object is cut.
    Ancestor self{held, type.element, options.ancestors};
    WriteOptions within = options;
    within.ancestors = &self;
    type.element->operations->write(held, out, *type.element, within);
}

bool EqualHolders(const void* a, const void* b, const TypeInfo& type)
{
    const void* left = type.holder->get(Mutable(a));
    const void* right = type.holder->get(Mutable(b));
    // Two empty holders are equal, as are two that share an object; an empty and a full one are
    // not.
    return left == right || (left && right && type.element->operations->equal(left, right, *type.element));
}

uint64_t HashHolder(const void* holder, const TypeInfo& type)
{
    const void* held = type.holder->get(Mutable(holder));
    return held ? MixHash(5, type.element->operations->hash(held, *type.element)) : 5;
}

void CopyHolder(const void* from, void* to, const TypeInfo& type, void* context)
{
    if (from == to)
        return;
    // Each holder gets an object of its own. Two holders that share one in the source therefore no
    // longer share it in the copy.
    if (const void* held = type.holder->get(Mutable(from)))
        type.element->operations->copy(held, type.holder->make(to), *type.element, context);
    else
        type.holder->clear(to);
}

void ReadOneOf(const Value& json, void* into, const TypeInfo& type, const ReadOptions& options)
{
    const auto* object = json.if_object();
    if (!object)
        throw Error("no object");
    // The text under this name selects the record type; WriteRecord puts it there when the value
    // is written.
    const Value* name = object->if_contains("type_name");
    for (size_t index = 0; index < type.oneOf->records.size(); ++index) {
        const TypeInfo& record = *type.oneOf->records[index];
        // Makes a new record even if one of the same type is held, so missing members get defaults
        // here instead of keeping their current values.
        if (name && name->is_string() && std::string_view(name->get_string()) == record.Members().typeName)
            return record.operations->read(json, type.oneOf->make(into, index), record, options);
    }
    if (options.strict)
        throw Error("no known \"type_name\"");
    // Without strict, an object of an unknown kind reads as empty rather than failing the
    // document.
    type.oneOf->clear(into);
}

void WriteOneOf(const void* object, Value& out, const TypeInfo& type, const WriteOptions& options)
{
    // The record type is looked up before the check for an empty value, so index() must give a
    // valid index even then. HashOneOf and CopyOneOf need the same.
    const TypeInfo& record = *type.oneOf->records[type.oneOf->index(object)];
    if (const void* held = type.oneOf->get(Mutable(object)))
        record.operations->write(held, out, record, options);
    else
        out.emplace_null();
}

bool EqualOneOfs(const void* a, const void* b, const TypeInfo& type)
{
    const void* left = type.oneOf->get(Mutable(a));
    const void* right = type.oneOf->get(Mutable(b));
    // At least one is empty here, so the pointers are equal only if both are.
    if (!left || !right)
        return left == right;
    size_t index = type.oneOf->index(a);
    const TypeInfo& record = *type.oneOf->records[index];
    // The indices are compared first, because `record` describes only the left value and mustn't
    // be applied to another type.
    return index == type.oneOf->index(b) && record.operations->equal(left, right, record);
}

uint64_t HashOneOf(const void* object, const TypeInfo& type)
{
    size_t index = type.oneOf->index(object);
    const void* held = type.oneOf->get(Mutable(object));
    const TypeInfo& record = *type.oneOf->records[index];
    // The index goes into the hash so that two record types with equal contents get different
    // starting values.
    return held ? MixHash(6 + index, record.operations->hash(held, record)) : 6;
}

void CopyOneOf(const void* from, void* to, const TypeInfo& type, void* context)
{
    if (from == to)
        return;
    size_t index = type.oneOf->index(from);
    const TypeInfo& record = *type.oneOf->records[index];
    if (const void* held = type.oneOf->get(Mutable(from)))
        record.operations->copy(held, type.oneOf->make(to, index), record, context);
    else
        type.oneOf->clear(to);
}

// Reads a text that holds JSON. An empty text leaves the value as it is.
void ReadEmbedded(const Value& json, void* into, const TypeInfo& type, const ReadOptions& options)
{
    const auto* text = json.if_string();
    if (!text)
        throw Error("no text that holds JSON");
    // Parses straight into the object. The byte offset in a syntax error counts from the start of
    // this inner text, not of the outer document.
    if (!text->empty())
        ParseInto(*text, into, *type.element, options);
}

void WriteEmbedded(const void* object, Value& out, const TypeInfo& type, const WriteOptions& options)
{
    Value value;
    type.element->operations->write(object, value, *type.element, options);
    // Null stays null instead of becoming the text "null", so WriteRecord can leave the member
    // out.
    if (value.is_null())
        out.emplace_null();
    else
        out = ToText(value);
}

// In memory the value is an ordinary object and only its JSON form is a text, so comparing,
// hashing and copying go straight to the inner type.
bool EqualEmbedded(const void* a, const void* b, const TypeInfo& type)
{
    return type.element->operations->equal(a, b, *type.element);
}

uint64_t HashEmbedded(const void* object, const TypeInfo& type)
{
    return type.element->operations->hash(object, *type.element);
}

void CopyEmbedded(const void* from, void* to, const TypeInfo& type, void* context)
{
    type.element->operations->copy(from, to, *type.element, context);
}

// Makes the outermost object the first ancestor, so that pointers back to it are recognised too.
// If the options already carry a chain, it is continued. They are taken by value because they are
// changed here.
void WriteRoot(const void* object, Value& out, const TypeInfo& type, WriteOptions options)
{
    Ancestor self{object, &type, options.ancestors};
    options.ancestors = &self;
    type.operations->write(object, out, type, options);
}

} // namespace

bool DropsNulls(const TypeInfo& element)
{
    // A holder of anything but a record, such as a flag, keeps its null entries; reading
    // std::vector<bool> below depends on that.
    return element.holder && element.element->members;
}

const Operations RECORD_OPERATIONS = {ReadRecord, WriteRecord, EqualRecords, HashRecord, CopyRecord};
const Operations LIST_OPERATIONS = {ReadList, WriteList, EqualLists, HashList, CopyList};
const Operations MAP_OPERATIONS = {ReadMap, WriteMap, EqualMaps, HashMap, CopyMap};
const Operations HOLDER_OPERATIONS = {ReadHolder, WriteHolder, EqualHolders, HashHolder, CopyHolder};
const Operations ONE_OF_OPERATIONS = {ReadOneOf, WriteOneOf, EqualOneOfs, HashOneOf, CopyOneOf};
const Operations EMBEDDED_OPERATIONS = {ReadEmbedded, WriteEmbedded, EqualEmbedded, HashEmbedded, CopyEmbedded};

// std::vector<bool> packs its flags into bits and has no addresses for its elements, so the list
// operations with data and stride can't serve it.
void Codec<std::vector<bool>>::Read(const Value& json, std::vector<bool>& into, const ReadOptions&)
{
    // Reads into a list of its own first, so `into` is unchanged if this throws. A null keeps its
    // place and becomes false: [true, null] gives true, false.
    auto flags = Json::Read<std::vector<std::optional<bool>>>(json);
    into.clear();
    for (const auto& flag : flags)
        into.push_back(flag.value_or(false));
}

Value Codec<std::vector<bool>>::Write(const std::vector<bool>& flags, const WriteOptions&)
{
    return boost::json::array(flags.begin(), flags.end());
}

void ReadInto(const Value& json, void* object, const TypeInfo& type, const ReadOptions& options)
{
    // A document that is just null leaves the object unchanged and is no error.
    ReadElement(json, object, type, options);
}

Value WriteFrom(const void* object, const TypeInfo& type, const WriteOptions& options)
{
    Value result;
    WriteRoot(object, result, type, options);
    return result;
}

std::string WriteTextFrom(const void* object, const TypeInfo& type, const WriteOptions& options, Layout layout)
{
    // Small values are built in this buffer without heap allocations. `result` is declared after
    // `memory`, so it is destroyed first, and the returned text doesn't use either.
    unsigned char buffer[8 * 1024];
    boost::json::monotonic_resource memory(buffer);
    Value result(&memory);
    WriteRoot(object, result, type, options);
    return ToText(result, layout);
}

bool EqualObjects(const void* a, const void* b, const TypeInfo& type)
{
    return type.operations->equal(a, b, type);
}

uint64_t HashObject(const void* object, const TypeInfo& type)
{
    return type.operations->hash(object, type);
}

void CopyObject(const void* from, void* to, const TypeInfo& type, void* context)
{
    type.operations->copy(from, to, type, context);
}

void Error::Within(std::string_view step)
{
    // For the reason "x", the steps "price", "[3]" and "items" give "price: x", "[3].price: x" and
    // "items[3].price: x". The first step is told by the empty list, since a reason may itself
    // start with a bracket.
    std::string_view separator = steps.empty() ? ": " : text.starts_with('[') ? "" : ".";
    // Map keys come from the document and may be long, so the message takes only 60 bytes of a
    // step. Steps() has it in full.
    text = fmt::format("{}{}{}", step.substr(0, 60), separator, text);
    steps.emplace(steps.begin(), step);
}

Error UnknownName(std::string_view what, std::string_view name, const std::vector<std::string_view>& known)
{
    const auto distance = [name](std::string_view other) { return EditDistance(name, other); };
    const auto nearest = std::ranges::min_element(known, {}, distance);
    std::string text = fmt::format("unknown {} \"{}\"", what, name);
    // The allowed distance grows with the name: 1 for up to three letters, 3 for eight. If nothing
    // is that near, a list of at most 32 known names is shown instead. The comparison with the end
    // comes first, since an empty `known` has no nearest name.
    if (nearest != known.end() && distance(*nearest) <= 1 + name.size() / 4)
        text += fmt::format("; did you mean \"{}\"?", *nearest);
    else if (!known.empty() && known.size() <= 32)
        text += fmt::format("; there are: {}", fmt::join(known, ", "));
    return Error(std::move(text));
}

} // namespace Json
