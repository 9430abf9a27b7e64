#pragma once
// The steps of the tutorial and the lines of dialogues. All rows of one sequence have the same id.

#include "json/Fields.h"

#include <map>
#include <string>
#include <vector>

namespace Tzor::Client::Gamedata {

struct FTEData
{
    std::string id;
    int sequence = 0;
    bool checkpoint = false;            // leaving the step completes its sequence
    std::vector<std::string> prereqIds; // on the first step: sequences that must be done before
    std::string eventId;                // the game event that the step waits for, before its dialogue
    bool eventOnly = false;
    std::vector<std::string> componentIds; // what the step points at
    bool forceComponent = false;
    std::string arrowPrefab;
    bool showMask = false;
    bool allowPopup = false;
    std::string popupPrefab;
    bool continueSequence = false; // on the last step: the next sequence follows at once
    std::vector<std::string> skipIds;
    std::map<std::string, Json::Value> contextualConditions; // for the server: when the step counts as done
    std::string speakerId;
    std::string portraitId;
    std::string dialogueId;
    std::string calloutText;

    template <class F> static void Fields(F& f)
    {
        f("id", &FTEData::id);
        f("seq", &FTEData::sequence);
        f("checkpoint", &FTEData::checkpoint);
        f("prereq_ids", &FTEData::prereqIds);
        f("event_id", &FTEData::eventId);
        f("event_only", &FTEData::eventOnly);
        f("component_ids", &FTEData::componentIds);
        f("force_component", &FTEData::forceComponent);
        f("arrow_prefab", &FTEData::arrowPrefab);
        f("mask_bool", &FTEData::showMask);
        f("allow_popup", &FTEData::allowPopup);
        f("popup_prefab", &FTEData::popupPrefab);
        f("continue_sequence", &FTEData::continueSequence);
        f("skippable_ids", &FTEData::skipIds);
        f("contextual_conditions", &FTEData::contextualConditions);
        f("speaker_id", &FTEData::speakerId);
        f("portrait_id", &FTEData::portraitId);
        f("dialogue", &FTEData::dialogueId);
        f("callout_text", &FTEData::calloutText);
    }
};

struct DialogueData
{
    std::string id;
    std::string dialogue;
    std::string background;
    int sequence = 0;
    std::string speaker;
    std::string portraitLeftBack;
    std::string portraitLeftFront;
    std::string portraitRightFront;
    std::string portraitRightBack;
    float lineSpeed = 0;
    std::string effect;
    std::vector<std::string> slideTransitions;
    std::string overrideName;

    template <class F> static void Fields(F& f)
    {
        f("id", &DialogueData::id);
        f("dialogue", &DialogueData::dialogue);
        f("background", &DialogueData::background);
        f("seq", &DialogueData::sequence);
        f("speaker", &DialogueData::speaker);
        f("port_left_back", &DialogueData::portraitLeftBack);
        f("port_left_front", &DialogueData::portraitLeftFront);
        f("port_right_front", &DialogueData::portraitRightFront);
        f("port_right_back", &DialogueData::portraitRightBack);
        f("line_speed", &DialogueData::lineSpeed);
        f("effect", &DialogueData::effect);
        f("slide_transitions", &DialogueData::slideTransitions);
        f("override_name", &DialogueData::overrideName);
    }
};

} // namespace Tzor::Client::Gamedata
