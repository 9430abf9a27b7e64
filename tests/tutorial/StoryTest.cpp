/*
 * Checks how slot transitions are read from "slot:name" texts, and how a speaker's key is matched
 * to the name of a portrait.
 */
#include "tutorial/story/DialogController.h"

#include <gtest/gtest.h>

using namespace Dialogs;

TEST(Story, TransitionsThatMakeNoSenseAreLeftOut)
{
    Tzor::Client::Gamedata::DialogueData line;
    // Slots 0 to 3 exist. "1:in" and "3:out" fit; the others have a slot out of range, no number,
    // no name or a part too many.
    line.slideTransitions = {"1:in", "3:out", "4:in", "-1:in", "x:in", "0", "2:in:out", ""};
    EXPECT_EQ(TransitionsOf(line), (SlotTexts{"", "in", "", "out"}));
}

TEST(Story, TheThirdPartOfASpeakersKeyNamesHisPortraits)
{
    EXPECT_TRUE(IsSpeaking("ID_SPEAKER_MOSS", "moss_elder"));
    EXPECT_TRUE(IsSpeaking("ID_SPEAKER_MOSS_ANGRY", "moss"));
    EXPECT_FALSE(IsSpeaking("ID_SPEAKER_MOSS", "thorn_guard"));
    EXPECT_FALSE(IsSpeaking("ID_MOSS", "moss_elder"));
    EXPECT_FALSE(IsSpeaking("ID_SPEAKER_", ""));
}
