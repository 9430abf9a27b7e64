#pragma once
// Effects that belong to a scene: each plays when the scene starts, or when an effect broadcasts "TriggerECAction" with
// its id. A set answers only one broadcast. No scene of this game has one.

#include "engine/scene/Template.h"
#include "fx/messages/FXMessageListener.h"

enum class ECDependencyReqs
{
    TRIGGERED,
    NOT_TRIGGERED,
};
JSON_ENUM(ECDependencyReqs, TRIGGERED, NOT_TRIGGERED)

class ECActionSet final : public FXMessageListener
{
public:
    struct ECAction
    {
        using DependencyReqs = ECDependencyReqs;

        struct DependencyInfo
        {
            std::string DependencyID;                                         // the UniqueID of another action
            DependencyReqs DependencyRequirement = DependencyReqs::TRIGGERED; // for tools; the game ignores it

            const std::string& DisplayName() const { return DependencyID; } // for tools

            template <class F> static void Fields(F& f)
            {
                f("DependencyID", &DependencyInfo::DependencyID);
                f("DependencyRequirement", &DependencyInfo::DependencyRequirement);
            }
        };

        std::string UniqueID = NewUniqueID();
        Engine::Handle<Engine::SceneObject> ECTarget;
        Engine::AssetRef<Engine::Template> EC;
        std::string BroadcastID;
        bool Persistent = false; // the effect loops
        bool PlayOnAwake = false;

        // If set, the action plays only if each of its dependencies is in a set that has started. The dependencies
        // needn't have played.
        bool HasDependency = false;
        std::vector<DependencyInfo> Dependencies;

        void Activate() const;
        std::string DisplayName() const;

        template <class F> static void Fields(F& f)
        {
            f("UniqueID", &ECAction::UniqueID);
            f("ECTarget", &ECAction::ECTarget);
            f("EC", &ECAction::EC);
            f("BroadcastID", &ECAction::BroadcastID);
            f("Persistent", &ECAction::Persistent);
            f("PlayOnAwake", &ECAction::PlayOnAwake);
            f("HasDependency", &ECAction::HasDependency);
            f("Dependencies", &ECAction::Dependencies);
        }
    };

    std::vector<ECAction> ECActions;

    void TriggerECAction(const std::string& id);

    template <class F> static void Fields(F& f)
    {
        f("ECActions", &ECActionSet::ECActions);
        f.Method("TriggerECAction", &ECActionSet::TriggerECAction);
    }

private:
    static std::string NewUniqueID();
    static bool IsPresent(const std::string& uniqueId);

    void OnStart() override;
    Engine::Routine PlayFirstActions();

    bool broadcastReceived = false;
};
