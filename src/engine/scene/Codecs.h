#pragma once
// The JSON forms of the engine's own types.
//
//     vectors     [x, y, z]; one number for all parts; [x, y] leaves z as it is
//     rotations   Euler angles [x, y, z]; one number for z alone; a quaternion [x, y, z, w]
//     Color       "#rgb", "#rrggbb", "#rrggbbaa", or [r, g, b] and [r, g, b, a] from 0 to 1
//     Rect        [x, y, width, height]
//     AssetRef    the id; "" for none
//     Handle      a reference, only within a template (engine/scene/Template.h); false for none
//     Event       bindings, only within a template (engine/events/Event.h)

#include "engine/Asset.h"
#include "engine/Math.h"
#include "engine/events/Event.h"
#include "engine/scene/SceneObject.h"
#include "json/Json.h"

#include <type_traits>

namespace Engine {

// An asset that a document names.
struct AssetUse
{
    std::string id;
    std::string kind;
    std::vector<std::string> location; // in a template: the path to the key that holds the id, as in TemplateError
};

// What Json::ReadOptions::context points to while the engine reads a template or an asset's file.
class ReadContext
{
public:
    std::vector<AssetUse>* uses = nullptr;

    virtual ~ReadContext() = default;
    Json::ReadOptions Options() { return {.context = this, .strict = true}; }

    // Adds to `uses`. To be called by every Codec whose value names an asset without being an AssetRef.
    static void NoteUse(const Json::ReadOptions& options, std::string_view id, std::string_view kind);

    // The object or component that a reference names. Throws Json::Error.
    virtual Tracked& Resolve(std::string_view reference) const;
};

// Reads an asset's file: strictly, and listing the assets that it names. Throws Json::Error.
template <class T> void ReadStrictly(const Json::Value& json, T& into, std::vector<AssetUse>* uses = nullptr)
{
    ReadContext context;
    context.uses = uses;
    Json::Read(json, into, context.Options());
}

// These do the work of the codecs below. The readers throw Json::Error.
Tracked* ReadReference(const Json::Value& json, const Json::ReadOptions& options, bool (*fits)(Tracked&),
                       const std::type_info& wanted);
Json::Value WriteReference(const Tracked* target);
Tracked* CopyOf(const Tracked* original, void* copies); // null if the original isn't in the copied tree
std::vector<Binding> ReadBindings(const Json::Value& json, const Json::ReadOptions& options,
                                  std::span<const std::type_index> valueTypes);
Json::Value WriteBindings(const std::vector<Binding>& bindings);
void CopyBindings(const std::vector<Binding>& from, std::vector<Binding>& to, void* copies);

template <class T> struct ValueCodec
{
    static void Read(const Json::Value& json, T& into, const Json::ReadOptions& options);
    static Json::Value Write(const T& value, const Json::WriteOptions& options);
};

} // namespace Engine

template <class T> struct Json::Codec<Engine::Handle<T>>
{
    static Reference Refers() { return {Reference::OBJECT, typeid(T)}; }

    static void Read(const Value& json, Engine::Handle<T>& into, const ReadOptions& options)
    {
        const auto fits = [](Engine::Tracked& candidate) { return dynamic_cast<T*>(&candidate) != nullptr; };
        into = dynamic_cast<T*>(Engine::ReadReference(json, options, fits, typeid(T)));
    }

    static Value Write(const Engine::Handle<T>& reference, const WriteOptions&)
    {
        return Engine::WriteReference(dynamic_cast<const Engine::Tracked*>(reference.Get()));
    }

    // A reference to something in the copied tree becomes one to its copy.
    static void Copy(const Engine::Handle<T>& from, Engine::Handle<T>& to, void* context)
    {
        if (Engine::Tracked* copy = Engine::CopyOf(dynamic_cast<const Engine::Tracked*>(from.Get()), context))
            to = dynamic_cast<T*>(copy);
        else
            to = from;
    }
};

template <class T> struct Json::Codec<Engine::AssetRef<T>>
{
    static Reference Refers() { return {Reference::ASSET, typeid(T)}; }

    static void Read(const Value& json, Engine::AssetRef<T>& into, const ReadOptions& options)
    {
        if constexpr (requires { T::FromJson(json, options); }) {
            if (!json.is_string()) {
                into = T::FromJson(json, options);
                return;
            }
        }
        into = Engine::AssetRef<T>(Json::Read<std::string>(json));
        Engine::ReadContext::NoteUse(options, into.Id(), T::KIND);
    }

    static Value Write(const Engine::AssetRef<T>& reference, const WriteOptions&)
    {
        return reference.Id().empty() ? Value() : Value(boost::json::string(reference.Id()));
    }
};

template <class... Args> struct Json::Codec<Engine::Event<Args...>>
{
    static void Read(const Value& json, Engine::Event<Args...>& into, const ReadOptions& options)
    {
        into.authored = Engine::ReadBindings(json, options, Engine::MessageWith<std::decay_t<Args>...>::Types());
    }

    static Value Write(const Engine::Event<Args...>& event, const WriteOptions&)
    {
        return Engine::WriteBindings(event.authored);
    }

    static void Copy(const Engine::Event<Args...>& from, Engine::Event<Args...>& to, void* context)
    {
        Engine::CopyBindings(from.authored, to.authored, context);
    }
};

// clang-format off
template <> struct Json::Codec<glm::vec2> : Engine::ValueCodec<glm::vec2> {};
template <> struct Json::Codec<glm::vec3> : Engine::ValueCodec<glm::vec3> {};
template <> struct Json::Codec<glm::vec4> : Engine::ValueCodec<glm::vec4> {};
template <> struct Json::Codec<glm::quat> : Engine::ValueCodec<glm::quat> {};
template <> struct Json::Codec<Engine::Color> : Engine::ValueCodec<Engine::Color> {};
template <> struct Json::Codec<Engine::Rect> : Engine::ValueCodec<Engine::Rect> {};
// clang-format on
