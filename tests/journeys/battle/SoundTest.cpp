// The sound of battles, as the mixer plays it.

#include "../player/Fighter.h"
#include "../player/Rehearsal.h"
#include "assets/AssetManager.h"
#include "audio/AudioCategory.h"
#include "audio/AudioEmitter.h"
#include "audio/AudioManager.h"
#include "data/player/CardManager.h"
#include "model/player/UserSettings.h"
#include "sound/SoundOutput.h"
#include "synth/Samples.h"
#include "ui/battle/hud/BattleHudManager.h"
#include "ui/battle/results/NextBattle.h"
#include "ui/cards/popups/CardLevelUpScreenController.h"
#include "ui/common/hud/GlobalHudController.h"
#include "ui/framework/windows/WindowsManager.h"

#include <gtest/gtest.h>

#include <map>

namespace Journeys {

namespace {

// The order counts: Recording turns the number of the current half second, modulo 4, into one of
// these. A new part needs that 4 changed too.
enum class Part
{
    ALL,
    MUSIC,
    EFFECTS,
    AMBIENCE,
};

// Indexed by AudioType, so the entries have to follow the order of that enumeration.
constexpr Part PART_OF_TYPE[AUDIO_TYPE_COUNT] = {Part::EFFECTS, Part::AMBIENCE, Part::MUSIC,
                                                 Part::EFFECTS, Part::AMBIENCE, Part::EFFECTS};

// Sets the volume of every type, to 1 or to 0, so a call fully replaces the one before. With MUSIC
// only the third type stays audible; ALL opens them all again.
void Solo(Part part)
{
    for (int type = 0; type < AUDIO_TYPE_COUNT; ++type)
        AudioManager::Instance()
            .Category(static_cast<AudioType>(type))
            ->SetVolumeScalar(part == Part::ALL || part == PART_OF_TYPE[type] ? 1 : 0);
}

// Records the sound from now on: the whole mix, the music, the effects and the ambience by turns, half a second each.
// So one battle tells how loud each of them is.
class Recording : public Engine::Tracked
{
public:
    // Takes part in every frame from here on, so it is created when the battle already runs and
    // what came before stays off the record.
    Recording() { Engine::World::Instance().At(Engine::FramePhase::GUI).Add({this, &Recording::TakeFrame}); }
    // Called in this destructor, while the members that TakeFrame writes to still exist.
    ~Recording() override { EndLife(); }

    // Throws if the part hasn't had its turn yet. The ambience, the last in the round, has its
    // first samples after about 1.6 s.
    const Synth::Samples& Heard(Part part) const { return heard.at(part); }
    float Loudness(Part part) const { return Synth::MeanLoudness(Heard(part)); }

private:
    // What was audible in the previous turn still sounds for a moment after the switch. The first
    // 0.13 s of a turn are dropped and about 0.37 s are kept.
    static constexpr double TURN = 0.5, SETTLING = 0.13; // seconds

    void TakeFrame()
    {
        const double seconds = Engine::Clock::Instance().RealFrameTime();
        // Renders as much sound as the frame lasted, so the recording keeps step with the game at
        // any frame rate.
        const std::vector<float> mix = output.Render(static_cast<int>(Synth::FramesIn(seconds)));
        // At 1.2 s this is turn 2, the effects; at 2.1 s it is turn 4, which is the whole mix
        // again.
        const auto part = static_cast<Part>(static_cast<int>(time / TURN) % 4);
        Solo(part);
        // The mix holds left and right samples in alternation, so even places go to the first
        // channel and odd ones to the second. The two channels are made when a part is heard for
        // the first time.
        if (std::fmod(time, TURN) > SETTLING)
            for (size_t i = 0; i < mix.size(); ++i)
                heard.try_emplace(part, 2).first->second[i % 2].push_back(mix[i]);
        time += seconds;
    }

    Engine::SoundOutput output{Engine::SoundOutput::Kind::LOOPBACK};
    std::map<Part, Synth::Samples> heard;
    double time = 0; // since the start
};

// Silences all but the music, and records it. A fourth of the samples is enough to find a position in a piece.
class MusicTape : public Engine::Tracked
{
public:
    // The tape and the piece are both thinned to this rate, so a position on one can be compared
    // with a position on the other, and a second has RATE samples on both.
    static constexpr size_t RATE = Synth::SAMPLE_RATE / 4;

    MusicTape()
    {
        Solo(Part::MUSIC);
        Engine::World::Instance().At(Engine::FramePhase::GUI).Add({this, &MusicTape::TakeFrame});
    }
    ~MusicTape() override { EndLife(); }

    // Whether the music has played without a break. A break would delay what follows, so this compares the last second
    // on the tape with the part of the piece that belongs there.
    bool PlaysOnSinceItsBeginning() const
    {
        // Finds the start of the piece on the tape first, by moving forward sample by sample until
        // a quarter of a second, taken half a second into the piece, matches.
        const Synth::Channel piece = PieceThatPlays();
        constexpr double ALIKE = 0.95;
        constexpr size_t HEAD = RATE / 2, LENGTH = RATE / 4;
        size_t begin = 0; // where the piece begins on the tape, found by the part that follows its fade-in
        while (begin + HEAD + LENGTH < heard.size() && Likeness(begin, HEAD, LENGTH, piece) < ALIKE)
            ++begin;
        // If the piece begins 0.2 s into a tape of 8 s, the tape's last second must be the piece
        // from 6.8 to 7.8 s. After a break the tape would hold an earlier passage there, and the
        // likeness would drop.
        return Likeness(begin, heard.size() - begin - RATE, RATE, piece) > ALIKE;
    }

private:
    void TakeFrame()
    {
        const double seconds = Engine::Clock::Instance().RealFrameTime();
        // Of the alternating left and right samples every eighth is kept, which is the left one of
        // every fourth pair. The count runs on from frame to frame, so the spacing stays even
        // where two frames meet.
        for (const float sample : output.Render(static_cast<int>(Synth::FramesIn(seconds))))
            if (taken++ % 8 == 0)
                heard.push_back(sample);
    }

    static Synth::Channel PieceThatPlays()
    {
        // Music has to be playing, and its first clip is taken to be the piece.
        const auto clip = AudioManager::Instance().GetMusicAudioEvent()->audioClips.front().Get();
        std::vector<int16_t> samples(clip->Frames() * clip->Channels());
        Engine::AudioClip::Reader(*clip).Read(samples);
        Synth::Channel left;
        // Every fourth frame's left sample, spaced as on the tape. For a clip with two channels
        // that is a step of 8.
        for (size_t i = 0; i < samples.size(); i += 4 * clip->Channels())
            left.push_back(samples[i]);
        return left;
    }

    // 1 if the tape and the piece sound the same, whatever their volumes are.
    double Likeness(size_t begin, size_t at, size_t length, const Synth::Channel& piece) const
    {
        // The products are divided by the strength of both signals, so volume cancels out: a tape
        // at half volume halves the upper sum and the root below alike. The tiny start values keep
        // silence from dividing by zero and give it 0.
        double both = 0, tape = 1e-9, score = 1e-9;
        for (size_t i = at; i < at + length && i < piece.size() && begin + i < heard.size(); ++i) {
            both += double{heard[begin + i]} * piece[i];
            tape += double{heard[begin + i]} * heard[begin + i];
            score += double{piece[i]} * piece[i];
        }
        return both / std::sqrt(tape * score);
    }

    Engine::SoundOutput output{Engine::SoundOutput::Kind::LOOPBACK};
    Synth::Channel heard;
    size_t taken = 0;
};

// Looks for an emitter of that name in the scene and not in the mix, so it tells whether a sound
// is there at this moment, not how loud it is. Emitters without an event are passed over.
bool IsHeard(std::string_view sound)
{
    for (const Engine::SceneObject* root : Engine::World::Instance().Roots())
        for (const AudioEmitter* emitter : root->GetAllBelow<AudioEmitter>())
            if (const AudioEvent* event = emitter->audioEvent.Get(); event && event->Object().name == sound)
                return true;
    return false;
}

// The pan of the blow or shot that is furthest to one side, from -1 to 1.
float SideOfTheFight()
{
    // Sources with pans of -0.2 and 0.35 give 0.35; the sign is kept and tells the side. Without
    // any panned sound the result is 0, the middle.
    float side = 0;
    for (const Engine::SceneObject* root : Engine::World::Instance().Roots())
        for (const AudioEmitter* emitter : root->GetAllBelow<AudioEmitter>())
            if (emitter->usePan)
                for (const Engine::AudioSource* source : emitter->Object().GetAllBelow<Engine::AudioSource>())
                    side = std::abs(source->pan) > std::abs(side) ? source->pan : side;
    return side;
}

} // namespace

TEST(Sound, OfABattleIsAboveItsMusicAndNeverClips)
{
    Fighter player({.seconds = 75, .overtime = 5, .botPlays = true}, {.draws = false});
    player.StartInBattle();
    // Begun after StartInBattle, so the menu's music doesn't count towards the battle's.
    const Recording recording;
    player.AttackUntilTheEnd();

    const float music = recording.Loudness(Part::MUSIC);
    EXPECT_GT(recording.Loudness(Part::EFFECTS), music);
    // The ambience may be quieter than the music, but by less than 15, or it would be lost beneath
    // it.
    EXPECT_GT(recording.Loudness(Part::AMBIENCE), music - 15);
    EXPECT_LT(Synth::PeakDecibels(recording.Heard(Part::ALL)), -0.9) << "the limiter has to step in";

    player.WaitUntil([] { return !AudioManager::Instance().GetMusicAudioEvent(); }, "the end of the battle's music", 5);
}

TEST(Sound, OfABattleHasOnePieceThroughItsIntroAndWhatIsSaid)
{
    for (const bool isFirst : {true, false}) {
        Fighter player({}, {.veteran = !isFirst, .draws = false});
        if (isFirst) {
            player.Start();
            player.Tap("ConsentToggle");
            player.Tap("ConsentButton");
            player.WaitForBattle();
        } else {
            player.StartInMenu();
            player.Search();
        }
        // The tape starts before the intro is over and must go after the player in this order, so
        // that it is destroyed first, while the game still exists.
        const MusicTape tape;
        if (isFirst) {
            player.WaitFor("ButtonHitBox");
            player.Wait(2);
            player.Tap("ButtonHitBox");
        }
        player.WaitForCards();
        // The last second on the tape then lies after the intro and the talk, so a break in either
        // of them shows as a shift.
        player.Wait(3);
        EXPECT_TRUE(tape.PlaysOnSinceItsBeginning()) << isFirst;
    }
}

TEST(Sound, OfAFightComesFromItsSideOfTheArena)
{
    TestPlayer player({.draws = false});
    player.StartInMenu();
    Rehearsal battle(player);
    battle.Play(1, "card_emberants", {-6, -2}); // the opponent's left is the player's right
    // The pan is read right after this, while the blow is still in the scene.
    player.WaitUntil([] { return IsHeard("AudioEvent_unit_emberant_attack"); }, "a blow", 30);
    EXPECT_GT(SideOfTheFight(), 0.1);
    EXPECT_LT(SideOfTheFight(), 0.5) << "the left speaker is nearly silent";
}

TEST(Sound, OfALostTowerIsDarkerThanThatOfAFelledOne)
{
    TestPlayer player({.draws = false});
    player.StartInMenu();
    const Rehearsal battle(player);
    // Who scores, what must be heard and what must not. A point for the opponent is a tower the
    // player has lost.
    for (const auto& [side, sound, other] :
         {std::tuple(Krel::PlayerTags::OPPONENT, "AudioEvent_battle_stars_lost", "AudioEvent_battle_stars"),
          std::tuple(Krel::PlayerTags::PLAYER, "AudioEvent_battle_stars", "AudioEvent_battle_stars_lost")}) {
        Krel::UI::BattleHudManager::Instance().Hud()->OnPlayerScored(side, 1, "");
        player.WaitUntil([&, heard = sound] { return IsHeard(heard); }, sound, 2);
        EXPECT_FALSE(IsHeard(other)) << sound;
        // Lets the sound end, because the next round expects that very sound to be absent.
        player.Wait(3);
    }
}

TEST(Sound, OfTheResultFadesOutWhenItsScreenIsLeft)
{
    // Looks the sound up anew on each call, since its object is gone once it has ended. Null means
    // that it no longer plays.
    const auto jingle = [] {
        const Engine::SceneObject* object = AudioManager::InstanceRoot().Find("AudioEvent_battle_win");
        return object ? object->Get<Engine::AudioSource>() : nullptr;
    };
    for (const bool continues : {true, false}) {
        Fighter player({.seconds = 8, .overtime = 1}, {.draws = false});
        player.StartInBattle();
        player.WaitFor("ContinueButton");
        ASSERT_TRUE(jingle());
        if (continues)
            player.Tap("ContinueButton");
        else
            Krel::UI::StartNextBattle(Rehearsal::Record()); // as a revenge does
        // First quieter, then gone: a sound that was simply cut off would never be seen below 0.8
        // and would fail here.
        player.WaitUntil([&] { return jingle() && jingle()->volume < 0.8f; }, "the fade", 1);
        player.WaitUntil([&] { return !jingle(); }, "its end", 1);
    }
}

TEST(Sound, OfGoldIsHeardAsItArrivesAndThatOfEmotesEachTime)
{
    Fighter player({}, {.draws = false});
    player.StartInMenu();
    Krel::UI::GlobalHudController::TopBar()->PlayFlyFX({}, Krel::UI::FXStatType::SOFT_CURRENCY, {});
    player.WaitUntil([] { return IsHeard("AudioEvent_fx_gain_sc"); }, "the gold", 2);

    player.Search();
    player.WaitForCards();
    for (const char* emote : {"id_text_hello", "id_text_thanks"}) {
        player.Tap("EmoteButton");
        // Nothing may be left of the previous emote, or the check after the tap would hear the old
        // sound and pass without a new one.
        EXPECT_FALSE(IsHeard("AudioEvent_fx_emote")) << emote;
        player.Tap(emote);
        player.WaitUntil([] { return IsHeard("AudioEvent_fx_emote"); }, emote, 0.3);
        player.Wait(5); // the bot answers
    }
}

TEST(Sound, OfTheLastMinuteAlsoBeginsIfTheDeviceSleptThroughItsStart)
{
    Fighter player({.seconds = 75}, {.draws = false});
    player.StartInBattle();
    for (const char* piece : {"60_seconds", "30_seconds"}) {
        // Loaded for comparison only. The piece that plays is recognised by its list of clips.
        const auto stream = Tzor::AssetManager::Instance().LoadAsset<Engine::Template>(
            fmt::format("AudioStream_Bundle/Music/AudioEvent_{}.prefab", piece), Tzor::AssetStorage::TEMPORARY);
        const auto plays = [&] {
            return AudioManager::Instance().GetMusicAudioEvent()->audioClips ==
                   stream->Root().Get<AudioEvent>()->audioClips;
        };
        EXPECT_FALSE(plays());
        // Each jump passes a threshold without stopping at it: from at most 75 s left to 45 or
        // less, beyond the 60, and then to 15 or less, beyond the 30.
        player.Clock().Advance(30);
        player.WaitUntil(plays, piece, 2);
    }
}

TEST(Sound, OfCountingNumbersIsAlikeOnAllDisplays)
{
    const auto ticksAt = [](int framesASecond) {
        TestPlayer player({.draws = false});
        player.EditAccount([](Tzor::Server::Account& account) {
            account.stat.Change().softCurrency = 1'000'000;
            account.cards.Change().userCards = {std::make_shared<Krel::UserCard>(
                Krel::UserCard{.id = "card_thornguard", .level = 9, .accumulated = 5000})};
        });
        player.StartInMenu();
        using Screen = Krel::UI::CardLevelUpScreenController;
        Krel::UI::WindowsManager::Open<Screen>(Screen::PATH, Krel::UI::UILayer::POPUP)
            ->Init(Krel::CardManager::Instance().GetUserCardById("card_thornguard"), {}, {});
        std::set<int> ticks;
        // Gives the screen 10 s of game time at any rate, which is 300 frames at 30 a second and
        // 1440 at 144, and ends sooner when the button to continue appears.
        for (int frame = 0; frame < 10 * framesASecond && !player.Sees("Stage/Continue"); ++frame) {
            player.Step(1.0 / framesASecond);
            for (const Engine::SceneObject* sound : AudioManager::InstanceRoot().Children())
                if (sound->name == "AudioEvent_ui_progress")
                    ticks.insert(sound->Id());
        }
        return static_cast<double>(ticks.size());
    };
    const double usual = ticksAt(30);
    EXPECT_GT(usual, 30);
    // The number of ticks should depend on time and not on frames. If 50 are heard at 30 frames a
    // second, 40 to 60 are accepted at the higher rates.
    for (const int framesASecond : {60, 144})
        EXPECT_NEAR(ticksAt(framesASecond), usual, 0.2 * usual) << framesASecond;
}

TEST(Sound, OfStepsIsHeardWhereASwarmWalks)
{
    TestPlayer player({.draws = false});
    player.StartInMenu();
    Rehearsal battle(player);
    battle.Play(1, "card_emberants", {0, -5});
    player.WaitUntil([] { return IsHeard("AudioEvent_unit_emberant_movement"); }, "a step", 5);
}

} // namespace Journeys
