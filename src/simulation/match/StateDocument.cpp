#include "simulation/match/StateDocument.h"

#include "simulation/match/Match.h"
#include "simulation/match/StateFields.h"

#include <fmt/format.h>

#include <bit>
#include <type_traits>

namespace Tzor::Simulation {

namespace {

template <class T> constexpr bool isOptional = false;
template <class T> constexpr bool isOptional<std::optional<T>> = true;
template <class T> constexpr bool isArray = false;
template <class T, size_t N> constexpr bool isArray<std::array<T, N>> = true;
template <class T> constexpr bool isList = isArray<T>;
template <class T> constexpr bool isList<std::vector<T>> = true;
template <class T> constexpr bool isShared = false;
template <class T> constexpr bool isShared<std::shared_ptr<const T>> = true;

// The agents of a state by their number in a document: those in the register in its order, then those that only
// something queued still names.
struct Numbers
{
    std::vector<int> places;

    explicit Numbers(const MatchState& state)
    {
        for (const AIAgent& agent : state.agents)
            places.push_back(agent.place);
        const std::vector<int>& others = state.agents.Unregistered();
        places.insert(places.end(), others.begin(), others.end());
    }
    int Of(int place) const
    {
        const auto found = std::ranges::find(places, place);
        return found == places.end() ? -1 : static_cast<int>(found - places.begin());
    }
};

// Visitors that only look get the state without const, like the reader, and leave it alone.
template <class T> T& Look(const T& value)
{
    return const_cast<T&>(value);
}

class Writer
{
public:
    Writer(const Numbers& numbers, bool decisiveOnly) : numbers(numbers), decisiveOnly(decisiveOnly) {}

    template <class T> void operator()(std::string_view name, T& value) { members[name] = Write(value); }
    template <class T> void Local(std::string_view name, T& value)
    {
        if (!decisiveOnly)
            (*this)(name, value);
    }
    void Place(std::string_view name, int& place) { members[name] = numbers.Of(place); }

    template <class T> Json::Value Write(T& value) const
    {
        if constexpr (std::is_arithmetic_v<T> || std::is_same_v<T, std::string>)
            return Json::Value(value);
        else if constexpr (std::is_same_v<T, IntVector2>)
            return {value.x, value.y};
        else if constexpr (std::is_same_v<T, AgentDataPtr>)
            return value ? Json::Value{{"CardID", value->cardID}, {"DataID", value->dataID}, {"Level", value->level}}
                         : Json::Value();
        else if constexpr (isOptional<T> || isShared<T>)
            return value ? Write(Look(*value)) : Json::Value();
        else if constexpr (isList<T> || std::is_same_v<T, AgentIndexList>) {
            boost::json::array list;
            for (const auto& element : value)
                list.push_back(Write(Look(element)));
            return list;
        } else if constexpr (std::is_same_v<T, SeededRandom>)
            return {{"values", Write(Look(value.Values()))}, {"position", value.Position()}};
        else if constexpr (std::is_same_v<T, AICardLoadout>)
            return WriteLoadout(value);
        else {
            Writer inner(numbers, decisiveOnly);
            List(inner, value);
            return std::move(inner.members);
        }
    }

    boost::json::object members;

private:
    Json::Value WriteLoadout(AICardLoadout& loadout) const
    {
        boost::json::array ids;
        boost::json::array levels;
        for (const AICardData& card : loadout.Cards()) {
            ids.emplace_back(card.model->id);
            levels.emplace_back(card.level);
        }
        return {{"AllCardIDs", ids},           {"AllCardLevels", levels},      {"Deck", Write(loadout.deck)},
                {"Tray", Write(loadout.tray)}, {"NextCard", loadout.nextCard}, {"SpecialCard", loadout.specialCard}};
    }

    const Numbers& numbers;
    bool decisiveOnly;
};

class Reader
{
public:
    Reader(const Json::Value& json, const Match& match, const std::vector<int>& places)
        : members(json.is_object() ? json.get_object() : throw Json::Error("no object")), match(match), places(places)
    {
    }

    template <class T> void operator()(std::string_view name, T& value) { Read(Member(name), value); }
    template <class T> void Local(std::string_view name, T& value) { (*this)(name, value); }
    void Place(std::string_view name, int& place) { place = PlaceOf(Member(name)); }
    int PlaceOf(const Json::Value& json) const
    {
        const int number = Json::Read<int>(json);
        if (number >= static_cast<int>(places.size()))
            throw Json::Error("no such agent");
        return number < 0 ? -1 : places[number];
    }

    template <class T> void Read(const Json::Value& json, T& value) const
    {
        if constexpr (std::is_arithmetic_v<T> || std::is_same_v<T, std::string>)
            Json::Read(json, value);
        else if constexpr (std::is_same_v<T, IntVector2>)
            value = {Json::Read<int>(Elements(json, 2)[0]), Json::Read<int>(Elements(json, 2)[1])};
        else if constexpr (std::is_same_v<T, AgentDataPtr>)
            value = json.is_null() ? nullptr : ReadStats(json);
        else if constexpr (isOptional<T> || isShared<T>)
            ReadHeld(json, value);
        else if constexpr (std::is_same_v<T, AgentIndexList>)
            for (const Json::Value& element : Elements(json))
                value.Add(Json::Read<int>(element));
        else if constexpr (isArray<T>) {
            for (size_t i = 0; i < value.size(); ++i)
                Read(Elements(json, value.size())[i], value[i]);
        } else if constexpr (isList<T>) {
            value.resize(Elements(json).size());
            for (size_t i = 0; i < value.size(); ++i)
                Read(Elements(json)[i], value[i]);
        } else if constexpr (std::is_same_v<T, SeededRandom>) {
            Reader inner(json, match, places);
            std::array<int, 56> values{};
            inner("values", values);
            value.Restore(values, Json::Read<int>(inner.Member("position")));
        } else if constexpr (std::is_same_v<T, AICardLoadout>)
            ReadLoadout(json, value);
        else {
            Reader inner(json, match, places);
            List(inner, value);
        }
    }

    const Json::Value& Member(std::string_view name) const
    {
        const Json::Value* found = members.if_contains(name);
        return found ? *found : throw Json::Error(fmt::format("{} is missing", name));
    }

    static const boost::json::array& Elements(const Json::Value& json, std::optional<size_t> size = {})
    {
        if (!json.is_array() || (size && json.get_array().size() != *size))
            throw Json::Error("no such list");
        return json.get_array();
    }

private:
    template <class T> void ReadHeld(const Json::Value& json, T& holder) const
    {
        if (json.is_null()) {
            holder = {};
            return;
        }
        if constexpr (isOptional<T>)
            Read(json, holder.emplace());
        else {
            const auto held = std::make_shared<std::remove_const_t<typename T::element_type>>();
            Read(json, *held);
            holder = held;
        }
    }

    AgentDataPtr ReadStats(const Json::Value& json) const
    {
        const Reader stats(json, match, places);
        const auto unitID = Json::Read<std::string>(stats.Member("DataID"));
        AgentDataPtr data = match.CreateAgentData(Json::Read<std::string>(stats.Member("CardID")),
                                                  Json::Read<int>(stats.Member("Level")), unitID);
        return data ? data : throw Json::Error("unknown unit " + unitID);
    }

    void ReadLoadout(const Json::Value& json, AICardLoadout& loadout) const
    {
        Reader inner(json, match, places);
        std::vector<std::string> ids;
        std::vector<int> levels;
        inner("AllCardIDs", ids);
        inner("AllCardLevels", levels);
        std::vector<AICardData> cards;
        for (size_t i = 0; i < ids.size() && i < levels.size(); ++i) {
            const auto model = match.GameData().GetCardModel(ids[i]);
            if (!model)
                throw Json::Error("unknown card " + ids[i]);
            cards.emplace_back(match.Cache(), match.GameData(), model, levels[i]);
        }
        SeededRandom unused;
        loadout = AICardLoadout(std::move(cards), {}, false, unused);
        inner("Deck", loadout.deck);
        inner("Tray", loadout.tray);
        inner("NextCard", loadout.nextCard);
        inner("SpecialCard", loadout.specialCard);
    }

    const boost::json::object& members;
    const Match& match;
    const std::vector<int>& places; // of the document's agents
};

class Digester
{
public:
    explicit Digester(const Numbers& numbers) : numbers(numbers) {}

    template <class T> void operator()(std::string_view, T& value) { Add(value); }
    template <class T> void Local(std::string_view, T&) {}
    void Place(std::string_view, int& place) { Mix(static_cast<uint64_t>(numbers.Of(place))); }

    template <class T> void Add(const T& value)
    {
        if constexpr (std::is_same_v<T, float>)
            Mix(std::bit_cast<uint32_t>(value));
        else if constexpr (std::is_arithmetic_v<T>)
            Mix(static_cast<uint64_t>(value));
        else if constexpr (std::is_same_v<T, std::string>)
            AddAll(value);
        else if constexpr (std::is_same_v<T, IntVector2>) {
            Add(value.x);
            Add(value.y);
        } else if constexpr (std::is_same_v<T, AgentDataPtr>) {
            Add(value ? value->cardID + ' ' + value->dataID : std::string());
            Add(value ? value->level : 0);
        } else if constexpr (isOptional<T> || isShared<T>) {
            Add(static_cast<bool>(value));
            if (value)
                Add(*value);
        } else if constexpr (isList<T> || std::is_same_v<T, AgentIndexList>)
            AddAll(value);
        else if constexpr (std::is_same_v<T, SeededRandom>) {
            AddAll(value.Values());
            Add(value.Position());
        } else if constexpr (std::is_same_v<T, AICardLoadout>) {
            Add(value.deck);
            Add(value.tray);
            Add(value.nextCard);
        } else
            List(*this, Look(value));
    }

    void Mix(uint64_t value)
    {
        digest = (digest ^ value) * 0x9E3779B97F4A7C15;
        digest ^= digest >> 32;
    }

    uint64_t digest = 0;

private:
    template <class T> void AddAll(const T& list)
    {
        Mix(static_cast<uint64_t>(std::size(list)));
        for (const auto& element : list)
            Add(element);
    }

    const Numbers& numbers;
};

bool IsSlot(int slot)
{
    return slot == 0 || slot == 1;
}

// What every tick relies on, and a document may violate.
bool IsPossible(const MatchState& state)
{
    const auto isUnit = [](const AIRegisters& unit) { return unit.data && IsSlot(unit.slot); };
    const auto isAgent = [&](int place) {
        const AIAgent& agent = state.agents.At(place);
        const auto& original = agent.registers.originalRegisters;
        return isUnit(agent.registers) && (agent.registers.agentID || !agent.registered) &&
               agent.registers.agentIndex < state.agentIndex && (!original || isUnit(*original));
    };
    const auto isOrder = [&](int place) {
        const AIDamageOrder& order = state.orders[place];
        return order.sourceConfig.data && order.targetConfig.data && IsSlot(order.sourceConfig.slot);
    };
    const auto isCommand = [&](const PendingCommand& pending) {
        if (const auto* create = std::get_if<CreateAgentAISystemCommand>(&pending.command))
            return create->agent >= 0 && !state.agents.At(create->agent).registered &&
                   (!create->deployed || create->firstAgent >= 0);
        const auto* spawn = std::get_if<SpawnUnitsAISystemCommand>(&pending.command);
        return spawn && spawn->config.parent >= 0 && !spawn->config.spawnLayout.empty() &&
               std::ranges::find(spawn->config.agentDatas, nullptr) == spawn->config.agentDatas.end();
    };
    const auto isPlayer = [&](int slot) {
        const AISystemPlayer& player = state.state.players[slot];
        return player.slot == slot && (!player.bot || player.bot->slot == slot);
    };
    return std::ranges::all_of(Numbers(state).places, isAgent) && std::ranges::all_of(state.damageOrders, isOrder) &&
           std::ranges::all_of(state.commands, isCommand) && isPlayer(0) && isPlayer(1) && state.totalTicks >= 0 &&
           state.agentIndex > 0 && state.agentIndex <= Agents::HIGHEST_INDEX &&
           state.state.manaGenerationInterval > 0 && state.random.Position() >= 0 && state.random.Position() < 56 &&
           std::ranges::find(state.towers[0], -1) == state.towers[0].end() &&
           std::ranges::find(state.towers[1], -1) == state.towers[1].end();
}

// Executed orders no longer decide anything.
std::vector<int> PendingOrders(const MatchState& state)
{
    std::vector<int> orders;
    for (int place : state.damageOrders)
        if (!state.orders[place].IsRetired())
            orders.push_back(place);
    return orders;
}

Json::Value Write(const MatchState& state, bool decisiveOnly)
{
    const Numbers numbers(state);
    Writer writer(numbers, decisiveOnly);
    List(writer, Look(state));

    boost::json::object agents;
    boost::json::array others;
    for (int place : numbers.places) {
        const AIAgent& agent = state.agents.At(place);
        if (agent.registered)
            agents[*agent.registers.agentID] = writer.Write(Look(agent));
        else
            others.push_back(writer.Write(Look(agent)));
    }
    boost::json::array orders;
    for (int place : PendingOrders(state))
        orders.push_back(writer.Write(Look(state.orders[place])));
    boost::json::array towers;
    for (const std::vector<int>& places : state.towers) {
        boost::json::array& side = towers.emplace_back(boost::json::array()).get_array();
        for (int place : places)
            side.emplace_back(numbers.Of(place));
    }
    boost::json::array commands;
    for (const PendingCommand& pending : state.commands)
        std::visit(
            [&]<class T>(const T& command) {
                if constexpr (!std::is_same_v<T, DamageAISystemCommand>) // it never waits for a later tick
                    commands.push_back({{"tick", pending.tick},
                                        {"kind", std::is_same_v<T, CreateAgentAISystemCommand> ? "create" : "spawn"},
                                        {"command", writer.Write(Look(command))}});
            },
            pending.command);

    boost::json::object& document = writer.members;
    document["damageOrders"] = std::move(orders);
    document["agents"] = std::move(agents);
    document["otherAgents"] = std::move(others);
    document["freePositions"] = writer.Write(Look(state.agents.FreePositions()));
    document["towers"] = std::move(towers);
    document["commands"] = std::move(commands);
    return std::move(document);
}

std::string Text(const Json::Value* value)
{
    return value ? Json::ToText(*value) : "nothing";
}

std::string Compare(const std::string& path, const Json::Value* a, const Json::Value* b)
{
    if (a && b && a->is_object() && b->is_object()) {
        for (const auto& [name, value] : a->get_object())
            if (std::string found = Compare(path + '.' + std::string(name), &value, b->get_object().if_contains(name));
                !found.empty())
                return found;
        for (const auto& [name, value] : b->get_object())
            if (!a->get_object().contains(name))
                return Compare(path + '.' + std::string(name), nullptr, &value);
        return {};
    }
    if (a && b && a->is_array() && b->is_array()) {
        const auto& listA = a->get_array();
        const auto& listB = b->get_array();
        for (size_t i = 0; i < std::max(listA.size(), listB.size()); ++i)
            if (std::string found = Compare(fmt::format("{}[{}]", path, i), listA.if_contains(i), listB.if_contains(i));
                !found.empty())
                return found;
        return {};
    }
    if (a && b && *a == *b)
        return {};
    return fmt::format("{}: {} and {}", path.substr(1), Text(a), Text(b));
}

} // namespace

Json::Value WriteState(const MatchState& state)
{
    return Write(state, false);
}

Json::Value WriteState(const AISystemState& state)
{
    const Numbers none{MatchState()};
    return Writer(none, false).Write(Look(state));
}

MatchState ReadState(const Json::Value& json, const Match& match)
{
    MatchState state;
    std::vector<int> places;
    Reader reader(json, match, places);

    // Agents first, since commands name them.
    std::vector<AIAgent*> registered;
    const Json::Value& agents = reader.Member("agents");
    if (!agents.is_object())
        throw Json::Error("agents is no object");
    const auto readAgent = [&](const Json::Value& value) {
        AIAgent& agent = state.agents.Create();
        reader.Read(value, agent);
        if (!agent.registers.data)
            throw Json::Error("an agent without stats");
        places.push_back(agent.place);
        return &agent;
    };
    for (const auto& [agentID, value] : agents.get_object())
        registered.push_back(readAgent(value));
    for (const Json::Value& value : Reader::Elements(reader.Member("otherAgents")))
        readAgent(value);
    std::vector<int> freePositions;
    reader("freePositions", freePositions);
    if (!state.agents.RestoreRegister(registered, freePositions))
        throw Json::Error("agents don't fit the register");

    List(reader, state);
    for (const Json::Value& value : Reader::Elements(reader.Member("damageOrders"))) {
        const int place = state.orders.Take();
        reader.Read(value, state.orders[place]);
        state.damageOrders.push_back(place);
    }
    for (int slot : {0, 1})
        for (const Json::Value& number : Reader::Elements(Reader::Elements(reader.Member("towers"), 2)[slot]))
            state.towers[slot].push_back(reader.PlaceOf(number));
    for (const Json::Value& value : Reader::Elements(reader.Member("commands"))) {
        const Reader command(value, match, places);
        PendingCommand& pending = state.commands.emplace_back();
        pending.tick = Json::Read<int>(command.Member("tick"));
        if (command.Member("kind") == "create")
            reader.Read(command.Member("command"), pending.command.emplace<CreateAgentAISystemCommand>());
        else
            reader.Read(command.Member("command"), pending.command.emplace<SpawnUnitsAISystemCommand>());
    }
    if (!IsPossible(state))
        throw Json::Error("no match can be in this state");
    return state;
}

uint64_t DigestState(const MatchState& state)
{
    const Numbers numbers(state);
    Digester digester(numbers);
    digester.Add(state);
    for (int place : numbers.places)
        digester.Add(state.agents.At(place));
    digester.Add(state.agents.FreePositions());
    for (int place : PendingOrders(state))
        digester.Add(state.orders[place]);
    for (const std::vector<int>& towers : state.towers)
        for (int place : towers)
            digester.Add(numbers.Of(place));
    for (const PendingCommand& pending : state.commands) {
        digester.Add(pending.tick);
        std::visit(
            [&]<class T>(const T& command) {
                if constexpr (!std::is_same_v<T, DamageAISystemCommand>)
                    digester.Add(command);
            },
            pending.command);
    }
    return digester.digest;
}

std::string FindDifference(const MatchState& a, const MatchState& b)
{
    const Json::Value documentA = Write(a, true);
    const Json::Value documentB = Write(b, true);
    return Compare("", &documentA, &documentB);
}

} // namespace Tzor::Simulation
