/*
 * Turns the state of a match into a JSON document and back, condenses it into a 64-bit digest, and
 * tells where two states differ. Writing, reading and digesting are three visitors that walk the
 * same lists of fields, so a field is described once for all of them. Places in the pools may
 * differ between states that are otherwise equal, so agents are named by numbers that follow their
 * order. Reading restores the agents first, then whatever refers to them, and finally checks that
 * a match could be in such a state.
 */
#include "simulation/match/StateDocument.h"

#include "simulation/match/Match.h"
#include "simulation/match/StateFields.h"

#include <fmt/format.h>

#include <bit>
#include <type_traits>

namespace Tzor::Simulation {

namespace {

// Numbers the agents of a state as in its document: first the registered ones, in their order, then all others.
struct Numbers
{
    // The position in this list is the agent's number, and the value is its place.
    std::vector<int> places;

    explicit Numbers(const MatchState& state)
    {
        for (const AIAgent& agent : state.agents)
            places.push_back(agent.place);
        const std::vector<int>& others = state.agents.Unregistered();
        places.insert(places.end(), others.begin(), others.end());
    }
    // With the places {4, 0, 2}, place 0 has number 1. A place that isn't listed, such as the -1
    // for "none", gives -1. Reader::PlaceOf goes the other way.
    int Of(int place) const
    {
        const auto found = std::ranges::find(places, place);
        return found == places.end() ? -1 : static_cast<int>(found - places.begin());
    }
};

// StateFields.h passes members without const, since Reader sets them. Other visitors only read them.
template <class T> T& Look(const T& value)
{
    return const_cast<T&>(value);
}

// Builds the JSON value of whatever it visits. The fields of a record collect in members, and
// other values are returned directly. With decisiveOnly, the fields passed to Local are left out.
// It keeps a reference to the numbers, which must outlive it.
class Writer
{
public:
    Writer(const Numbers& numbers, bool decisiveOnly) : numbers(numbers), decisiveOnly(decisiveOnly) {}

    template <class T> Json::Value Write(const T& value) const { return Visit(*this, Look(value)); }

    template <class T> void operator()(std::string_view name, T& value) { members[name] = Write(value); }
    template <class T> void Local(std::string_view name, T& value)
    {
        if (!decisiveOnly)
            (*this)(name, value);
    }
    void Place(std::string_view name, int& place) { members[name] = numbers.Of(place); }
    // A loadout is stored as two lists of equal length, matched by position. The stats of the
    // cards aren't stored, since Reader gets them from the game data.
    void Cards(AICardLoadout& loadout)
    {
        boost::json::array ids;
        boost::json::array levels;
        for (const AICardData& card : loadout.Cards()) {
            ids.emplace_back(card.model->id);
            levels.emplace_back(card.level);
        }
        members["AllCardIDs"] = std::move(ids);
        members["AllCardLevels"] = std::move(levels);
    }

    template <class T> Json::Value Plain(const T& value) const { return Json::Value(value); }
    Json::Value Point(IntVector2 point) const { return {point.x, point.y}; }
    // Stores only what is needed to find the stats again, not the stats themselves. A unit without
    // stats becomes null.
    Json::Value Stats(const AgentDataPtr& data) const
    {
        return data ? Json::Value{{"CardID", data->cardID}, {"DataID", data->dataID}, {"Level", data->level}}
                    : Json::Value();
    }
    template <class T> Json::Value Holder(const T& holder) const { return holder ? Write(*holder) : Json::Value(); }
    template <class T> Json::Value Elements(const T& list) const
    {
        boost::json::array elements;
        for (const auto& element : list)
            elements.push_back(Write(element));
        return elements;
    }
    template <class T> Json::Value Record(T& record) const
    {
        // Each record gets a writer of its own, otherwise its fields would land among those of the
        // record around it.
        Writer inner(numbers, decisiveOnly);
        List(inner, record);
        return std::move(inner.members);
    }

    boost::json::object members;

private:
    const Numbers& numbers;
    bool decisiveOnly;
};

// Reads one value of the document, with all that it holds.
class Reader
{
public:
    // The list of places is held by reference and may still grow. ReadState relies on that, as it
    // creates the reader before it knows any agent.
    Reader(const Json::Value& json, const Match& match, const std::vector<int>& places)
        : json(json), match(match), places(places)
    {
    }

    template <class T> void Read(const Json::Value& from, T& value) const
    {
        Reader inner(from, match, places);
        Visit(inner, value);
    }

    template <class T> void operator()(std::string_view name, T& value) const { Read(Member(name), value); }
    template <class T> void Local(std::string_view name, T& value) const { (*this)(name, value); }
    void Place(std::string_view name, int& place) const { place = PlaceOf(Member(name)); }
    void Cards(AICardLoadout& loadout) const
    {
        std::vector<std::string> ids;
        std::vector<int> levels;
        (*this)("AllCardIDs", ids);
        (*this)("AllCardLevels", levels);
        std::vector<AICardData> cards;
        // If the lists differ in length, the surplus is ignored. An unknown card makes the whole
        // document fail.
        for (size_t i = 0; i < ids.size() && i < levels.size(); ++i) {
            const auto model = match.GameData().GetCardModel(ids[i]);
            if (!model)
                throw Json::Error("unknown card " + ids[i]);
            cards.emplace_back(match.Cache(), match.GameData(), model, levels[i]);
        }
        // The loadout asks for a random generator. This one is thrown away, so the match's own
        // generator isn't touched.
        SeededRandom unused;
        loadout = AICardLoadout(std::move(cards), {}, false, unused);
    }

    template <class T> void Plain(T& value) const { Json::Read(json, value); }
    void Point(IntVector2& point) const
    {
        point = {Json::Read<int>(ListIn(json, 2)[0]), Json::Read<int>(ListIn(json, 2)[1])};
    }
    void Stats(AgentDataPtr& data) const
    {
        data = nullptr;
        if (json.is_null())
            return;
        const auto unitID = Json::Read<std::string>(Member("DataID"));
        // The stats come from the game data of the match that reads the document, so that match
        // has to know the unit.
        data =
            match.CreateAgentData(Json::Read<std::string>(Member("CardID")), Json::Read<int>(Member("Level")), unitID);
        if (!data)
            throw Json::Error("unknown unit " + unitID);
    }
    template <class T> void Holder(std::optional<T>& holder) const
    {
        holder.reset();
        if (!json.is_null())
            Read(json, holder.emplace());
    }
    template <class T> void Holder(std::shared_ptr<const T>& holder) const
    {
        holder = nullptr;
        if (json.is_null())
            return;
        // Filled while it can still be changed, and only then shared as constant.
        const auto held = std::make_shared<T>();
        Read(json, *held);
        holder = held;
    }
    // Adds to what the list holds, so the list has to be empty beforehand.
    void Elements(AgentIndexList& list) const
    {
        for (const Json::Value& element : ListIn(json))
            list.Add(Json::Read<int>(element));
    }
    template <class T, size_t N> void Elements(std::array<T, N>& list) const
    {
        // An array accepts only exactly N elements, while the vector below takes its length from
        // the document.
        const boost::json::array& elements = ListIn(json, N);
        for (size_t i = 0; i < N; ++i)
            Read(elements[i], list[i]);
    }
    template <class T> void Elements(std::vector<T>& list) const
    {
        const boost::json::array& elements = ListIn(json);
        list.resize(elements.size());
        for (size_t i = 0; i < list.size(); ++i)
            Read(elements[i], list[i]);
    }
    template <class T> void Record(T& record) const { List(*this, record); }

    const Json::Value& Member(std::string_view name) const
    {
        if (!json.is_object())
            throw Json::Error("no object");
        const Json::Value* found = json.get_object().if_contains(name);
        // A missing field is an error and never silently becomes a default. That is different from
        // null, which stands for an empty holder.
        return found ? *found : throw Json::Error(fmt::format("{} is missing", name));
    }
    int PlaceOf(const Json::Value& agent) const
    {
        const int number = Json::Read<int>(agent);
        // Only agents that have been read so far can be named. Any negative number means "none".
        if (number >= static_cast<int>(places.size()))
            throw Json::Error("no such agent");
        return number < 0 ? -1 : places[number];
    }
    static const boost::json::array& ListIn(const Json::Value& json, std::optional<size_t> size = {})
    {
        if (!json.is_array() || (size && json.get_array().size() != *size))
            throw Json::Error("no such list");
        return json.get_array();
    }

private:
    const Json::Value& json;
    const Match& match;
    const std::vector<int>& places; // each agent's place in MatchState::agents, by its number in the document
};

// Follows the same fields as Writer but mixes their values into one number. Names don't count, so
// the order of the fields does. Card loadouts and the fields passed to Local are left out.
class Digester
{
public:
    explicit Digester(const Numbers& numbers) : numbers(numbers) {}

    template <class T> void Add(const T& value) { Visit(*this, Look(value)); }

    template <class T> void operator()(std::string_view, T& value) { Add(value); }
    template <class T> void Local(std::string_view, T&) {}
    // Mixes the agent's number and not its place, which may differ between two equal states.
    void Place(std::string_view, int& place) { Mix(static_cast<uint64_t>(numbers.Of(place))); }
    void Cards(AICardLoadout&) {}

    template <class T> void Plain(T value) { Mix(static_cast<uint64_t>(value)); }
    // Takes the bits of the number, since a conversion to an integer would drop the fraction. Even
    // the smallest deviation changes what is mixed in.
    void Plain(float value) { Mix(std::bit_cast<uint32_t>(value)); }
    void Plain(const std::string& text) { Elements(text); }
    void Point(IntVector2 point)
    {
        Plain(point.x);
        Plain(point.y);
    }
    void Stats(const AgentDataPtr& data)
    {
        Plain(data ? data->cardID + ' ' + data->dataID : std::string());
        Plain(data ? data->level : 0);
    }
    template <class T> void Holder(const T& holder)
    {
        // An empty holder adds a 0, one that holds a 0 adds 1 and then 0, so the two don't look
        // alike.
        Plain(static_cast<bool>(holder));
        if (holder)
            Add(*holder);
    }
    template <class T> void Elements(const T& list)
    {
        // The length goes first, so that neighbouring lists can't blend: {1} and {2, 3} add 1, 1,
        // 2, 2, 3, but {1, 2} and {3} add 2, 1, 2, 1, 3.
        Mix(static_cast<uint64_t>(std::size(list)));
        for (const auto& element : list)
            Add(element);
    }
    template <class T> void Record(T& record) { List(*this, record); }

    uint64_t digest = 0;

private:
    void Mix(uint64_t value)
    {
        // A multiplication carries differences only towards the higher bits, so the shift brings
        // them back down. As each step builds on the last, the order of the values matters.
        digest = (digest ^ value) * 0x9E3779B97F4A7C15;
        digest ^= digest >> 32;
    }

    const Numbers& numbers;
};

bool IsSlot(int slot)
{
    return slot == 0 || slot == 1;
}

// Orders that are neither executed nor called off. Only these still have an effect.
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
    // The plain fields go straight into the writer's members. The lists that need the agents'
    // numbers or a filter are added below.
    List(writer, Look(state));

    boost::json::object agents;
    boost::json::array others;
    for (int place : numbers.places) {
        const AIAgent& agent = state.agents.At(place);
        // Only a registered agent is certain to have an id that can serve as a key. The order
        // within both groups is that of the numbers, and ReadState depends on it to number the
        // agents alike.
        if (agent.registered)
            agents[*agent.registers.agentID] = writer.Write(agent);
        else
            others.push_back(writer.Write(agent));
    }
    boost::json::array orders;
    for (int place : PendingOrders(state))
        orders.push_back(writer.Write(state.orders[place]));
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
                if constexpr (!std::is_same_v<T, DamageAISystemCommand>) // such a command never waits for a later tick
                    commands.push_back({{"tick", pending.tick},
                                        {"kind", std::is_same_v<T, CreateAgentAISystemCommand> ? "create" : "spawn"},
                                        {"command", writer.Write(command)}});
            },
            pending.command);

    boost::json::object& document = writer.members;
    document["damageOrders"] = std::move(orders);
    document["agents"] = std::move(agents);
    document["otherAgents"] = std::move(others);
    document["freePositions"] = writer.Write(state.agents.FreePositions());
    document["towers"] = std::move(towers);
    document["commands"] = std::move(commands);
    return std::move(document);
}

} // namespace

// Checks what the rest of the simulation takes for granted, such as stats for each unit and slots
// that can serve as an index. ReadState calls it last, so a document that breaks one of these
// rules never becomes a state.
bool IsPossible(const MatchState& state)
{
    const auto isUnit = [](const AIRegisters& unit) { return unit.data && IsSlot(unit.slot); };
    const auto isAgent = [&](int place) {
        const AIAgent& agent = state.agents.At(place);
        const auto& original = agent.registers.originalRegisters;
        // Writing a registered agent dereferences its id, so it must have one. Its index must
        // already have been handed out, or a later agent would get the same.
        return isUnit(agent.registers) && (agent.registers.agentID || !agent.registered) &&
               agent.registers.agentIndex < state.agentIndex && (!original || isUnit(*original));
    };
    const auto isOrder = [&](int place) {
        const AIDamageOrder& order = state.orders[place];
        return order.sourceConfig.data && order.targetConfig.data && IsSlot(order.sourceConfig.slot);
    };
    const auto isCommand = [&](const PendingCommand& pending) {
        // The agent of such a command still has to enter, so it can't be registered yet. If the
        // command reports a deployment, it also needs the first agent.
        if (const auto* create = std::get_if<CreateAgentAISystemCommand>(&pending.command))
            return create->agent >= 0 && !state.agents.At(create->agent).registered &&
                   (!create->deployed || create->firstAgent >= 0);
        // A damage command fails here, because it is neither of the two kinds and the pointer is
        // null. None is left between ticks.
        const auto* spawn = std::get_if<SpawnUnitsAISystemCommand>(&pending.command);
        return spawn && spawn->config.parent >= 0 && !spawn->config.spawnLayout.empty() &&
               std::ranges::find(spawn->config.agentDatas, nullptr) == spawn->config.agentDatas.end();
    };
    const auto isPlayer = [&](int slot) {
        const AISystemPlayer& player = state.standing.players[slot];
        return player.slot == slot && (!player.bot || player.bot->slot == slot);
    };
    return std::ranges::all_of(Numbers(state).places, isAgent) && std::ranges::all_of(state.damageOrders, isOrder) &&
           std::ranges::all_of(state.commands, isCommand) && isPlayer(0) && isPlayer(1) && state.totalTicks >= 0 &&
           state.agentIndex > 0 && state.agentIndex <= Agents::HIGHEST_INDEX &&
           state.standing.manaGenerationInterval > 0 && state.random.IsPossible() &&
           std::ranges::find(state.towers[0], -1) == state.towers[0].end() &&
           std::ranges::find(state.towers[1], -1) == state.towers[1].end();
}

Json::Value WriteState(const MatchState& state)
{
    return Write(state, false);
}

Json::Value WriteState(const AISystemState& state)
{
    // There are no agents here, so any place in this record would be written as -1.
    const Numbers none{MatchState()};
    return Writer(none, false).Write(state);
}

MatchState ReadState(const Json::Value& json, const Match& match)
{
    // Throws Json::Error if anything is missing, of the wrong kind or contradictory. The state is
    // local until the end, so a failure leaves nothing half restored.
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
        // Checked this early because the agents go into the register before IsPossible sees them.
        if (!agent.registers.data)
            throw Json::Error("an agent without stats");
        places.push_back(agent.place);
        return &agent;
    };
    // The keys are ignored and only the order counts: it gives the agents their numbers. The other
    // agents follow and continue the count, as in Numbers.
    for (const auto& [agentID, value] : agents.get_object())
        registered.push_back(readAgent(value));
    for (const Json::Value& value : Reader::ListIn(reader.Member("otherAgents")))
        readAgent(value);
    std::vector<int> freePositions;
    reader("freePositions", freePositions);
    if (!state.agents.RestoreRegister(registered, freePositions))
        throw Json::Error("agents don't fit the register");

    List(reader, state);
    for (const Json::Value& value : Reader::ListIn(reader.Member("damageOrders"))) {
        // The orders get new places, but keep their sequence, on which FindDamageOrder depends
        // when it looks for the newest.
        const int place = state.orders.Take();
        reader.Read(value, state.orders[place]);
        state.damageOrders.push_back(place);
    }
    // A negative number would become -1 here, which IsPossible rejects.
    for (int slot : {0, 1})
        for (const Json::Value& number : Reader::ListIn(Reader::ListIn(reader.Member("towers"), 2)[slot]))
            state.towers[slot].push_back(reader.PlaceOf(number));
    for (const Json::Value& value : Reader::ListIn(reader.Member("commands"))) {
        const Reader command(value, match, places);
        PendingCommand& pending = state.commands.emplace_back();
        pending.tick = Json::Read<int>(command.Member("tick"));
        // Anything but "create" is read as a spawn, the only other kind that Write produces.
        if (command.Member("kind") == "create")
            reader.Read(command.Member("command"), pending.command.emplace<CreateAgentAISystemCommand>());
        else
            reader.Read(command.Member("command"), pending.command.emplace<SpawnUnitsAISystemCommand>());
    }
    if (!IsPossible(state))
        throw Json::Error("no match can be in this state");
    return state;
}

// Two states with the same decisive content get the same digest, even if their agents and orders
// lie at different places in the pools. Equal digests are strong evidence of equal states, but no
// proof.
uint64_t DigestState(const MatchState& state)
{
    const Numbers numbers(state);
    Digester digester(numbers);
    digester.Add(state);
    for (int place : numbers.places)
        digester.Add(state.agents.At(place));
    digester.Add(state.agents.FreePositions());
    // Retired orders are passed over, since they may linger in one state and be gone from the
    // other without any effect on the match.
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

// Compares the documents without the fields passed to Local, so that such fields and pool places
// aren't reported as differences.
std::string FindDifference(const MatchState& a, const MatchState& b)
{
    return Json::Difference(Write(a, true), Write(b, true));
}

} // namespace Tzor::Simulation
