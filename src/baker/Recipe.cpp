/*
 * Reads a model's text into a recipe: parts with their shapes, paints and marks, joints, motions
 * and placed models. After expansion, the statements are handled in order, each by its keyword or,
 * if that is unknown, as a track of the open clip or a shape of the open part. A part stays open
 * until the next part, clip or amendment, or the end of the script; its bones are placed and its
 * twin is made when it closes. Statements therefore depend on state that earlier ones left. A
 * placed model is read by a nested reader of its own.
 */
#include "baker/Recipe.h"

#include "baker/Motions.h"
#include "json/Find.h"

#include <fmt/ranges.h>
#include <glm/gtc/matrix_transform.hpp>

#include <algorithm>
#include <random>
#include <utility>

namespace Baker {
namespace {

// Stands in for a search for cycles: a model that places itself would otherwise be read without
// end.
constexpr int DEEPEST_PLACEMENT = 6;
const glm::mat4 MIRROR_X = glm::scale(glm::mat4(1), {-1, 1, 1});

// Scales first, then turns, then moves, so neither the turn nor the scale affects the position.
glm::mat4 Frame(glm::vec3 position, glm::vec3 turn, float scale)
{
    return glm::scale(glm::translate(glm::mat4(1), position) * glm::mat4(Rotation(turn)), glm::vec3(scale));
}

// Takes the colour, which is the second word, and the options that go with it.
Finish TakeFinish(Statement& statement, Finish finish = {})
{
    const std::string text = statement.Word(1);
    // Once the colour is gone, the words after it begin at index 1, which is where the callers
    // look for them.
    statement.words.erase(statement.words.begin() + 1);
    finish.team = text == "team";
    const size_t arrow = text.find('>');
    // Without an arrow, `find` returns `npos`, and `npos + 1` wraps to 0. Both calls of `substr`
    // then give the whole word, so one colour serves for both ends. A team's finish is grey
    // instead, slightly darker at the bottom, because the game multiplies it by the team's colour.
    finish.bottom = finish.team ? glm::vec3(.84f) : statement.ToColour(text.substr(0, arrow));
    finish.top = finish.team ? glm::vec3(1) : statement.ToColour(text.substr(arrow + 1));
    finish.glow = statement.TakeNumber("glow", finish.glow);
    finish.gloss = statement.TakeNumber("gloss", finish.gloss);
    return finish;
}

// Reads pairs of numbers up to the end of the statement. The loop goes on asking for numbers past
// the last word while there are fewer than `least` points, and an odd count also asks for one
// more.
std::vector<glm::vec4> FlatPoints(const Statement& statement, size_t from, size_t least)
{
    std::vector<glm::vec4> points;
    for (size_t i = from; i < statement.words.size() || points.size() < least; i += 2)
        points.push_back({statement.Number(i), statement.Number(i + 1), 0, 0});
    return points;
}

// Good for one script, since `Read` moves the recipe out at the end. The sources must outlive the
// reader.
class RecipeReader
{
public:
    RecipeReader(const Sources& sources, int depth) : sources(sources), depth(depth) {}

    Recipe Read(const Script& script)
    {
        using Handler = void (RecipeReader::*)(Statement&);
        static const std::map<std::string_view, Handler> handlers = {
            {"size", &RecipeReader::ReadSize},       {"scale", &RecipeReader::ReadScale},
            {"budget", &RecipeReader::ReadBudget},   {"floats", &RecipeReader::ReadFloats},
            {"seen", &RecipeReader::ReadSeen},       {"origin", &RecipeReader::ReadOrigin},
            {"bone", &RecipeReader::ReadBone},       {"joint", &RecipeReader::ReadJoint},
            {"part", &RecipeReader::ReadPart},       {"paint", &RecipeReader::ReadPaint},
            {"eyes", &RecipeReader::ReadEyes},       {"spot", &RecipeReader::ReadSpot},
            {"stroke", &RecipeReader::ReadStroke},   {"patch", &RecipeReader::ReadPatch},
            {"place", &RecipeReader::ReadPlace},     {"scatter", &RecipeReader::ReadScatter},
            {"row", &RecipeReader::ReadRow},         {"clip", &RecipeReader::ReadClip},
            {"amend", &RecipeReader::ReadAmendment},
        };
        for (Statement statement : script) {
            // Must come before the handler, which removes words and options from its copy of the
            // statement. What is digested is the expanded text, so a changed setting changes the
            // digest as well.
            Digest(fmt::format("{};", fmt::join(statement.words, " ")));
            for (const auto& [name, value] : statement.options)
                Digest(name + "=" + value);

            // `both` may stand before the keyword. It is left in the statement for the handler to
            // take.
            const bool mirrored = statement.Word(0) == "both";
            const auto handler = handlers.find(statement.Word(mirrored ? 1 : 0));
            const bool movesEyes = motion && statement.Word(0) == "eyes"; // here "eyes" is the bone, not the mark
            // Keywords win over the names of bones and shapes, even while a clip is open. Apart
            // from `eyes`, a bone that shares its name with a keyword can't be moved by a track.
            if (handler != handlers.end() && !movesEyes)
                (this->*handler->second)(statement);
            else if (motion)
                ReadTracks(statement, recipe, recipe.motions[*motion].tracks);
            else
                AddShapes(CurrentPart(statement).solid, statement);
        }
        // No later statement closes the last part.
        ClosePart();
        return std::move(recipe);
    }

private:
    void Digest(std::string_view text)
    {
        for (const unsigned char letter : text)
            recipe.digest = (recipe.digest ^ letter) * 0x100000001b3 + 1;
    }

    static float Positive(const Statement& statement, float number)
    {
        if (number <= 0)
            statement.Fail("the number must be above 0");
        return number;
    }

    void ReadSize(Statement& statement)
    {
        statement.ExpectEnd(2);
        recipe.size = Positive(statement, statement.Number(1));
    }

    void ReadScale(Statement& statement)
    {
        statement.ExpectEnd(2);
        recipe.scale = Positive(statement, statement.Number(1));
    }

    void ReadBudget(Statement& statement)
    {
        statement.ExpectEnd(3);
        recipe.budget = {Positive(statement, statement.Number(1)), Positive(statement, statement.Number(2))};
    }

    void ReadFloats(Statement& statement)
    {
        statement.ExpectEnd(1);
        recipe.floats = true;
    }

    void ReadSeen(Statement& statement)
    {
        statement.ExpectEnd(4);
        // A direction of 0 0 0 has length 0 and fails here instead of dividing by 0.
        recipe.seenFrom = statement.Vector(1) / Positive(statement, glm::length(statement.Vector(1)));
    }

    void ReadOrigin(Statement& statement)
    {
        const float scale = Positive(statement, statement.TakeNumber("scale", 1));
        statement.ExpectEnd(7);
        // Replaces the previous origin and doesn't build on it. It applies to the joints, parts
        // and placements that follow; a part that is already open keeps the frame it began with.
        origin = Frame(statement.Vector(1), statement.words.size() > 4 ? statement.Vector(4) : glm::vec3(0), scale);
    }

    Joint& KnownJoint(const Statement& statement, const std::string& name)
    {
        const auto joint = std::ranges::find(recipe.joints, name, &Joint::name);
        if (joint == recipe.joints.end())
            statement.Fail(fmt::format("there is no bone \"{}\"", name));
        return *joint;
    }

    void ReadBone(Statement& statement)
    {
        const bool hidden = statement.TakeFlag("hidden");
        const std::string parent = statement.TakeText("on");
        const float height = statement.TakeNumber("height", -1);
        statement.ExpectEnd(2);
        // A second `bone` line for the same name changes the joint that is there. It sets the
        // parent and `hidden` anew, so without `on` the bone becomes a root. The push comes before
        // the reference is taken, because it may move the joints.
        if (!recipe.FindJoint(statement.Word(1)))
            recipe.joints.push_back({statement.Word(1)});
        Joint& joint = KnownJoint(statement, statement.Word(1));
        // Walks up from the new parent. Each link is checked before it is stored, and `KnownJoint`
        // fails for a parent that hasn't been declared, so parents have to come first in the text.
        for (std::string above = parent; !above.empty(); above = KnownJoint(statement, above).parent)
            if (above == joint.name)
                statement.Fail("a bone can't hang on itself");
        joint.parent = parent;
        joint.hidden = hidden;
        // The zero position makes the joint count as placed, so `Attach` won't move it to the
        // first thing on it.
        if (height >= 0) {
            joint.position = glm::vec3(0);
            joint.height = height;
        }
    }

    void ReadJoint(Statement& statement)
    {
        statement.ExpectEnd(5);
        const std::string& name = statement.Word(1);
        const glm::vec4 position = origin * glm::vec4(statement.Vector(2), 1);
        // A name without a side, such as `arm`, can stand for `armL` and `armR`, but a bone with
        // the exact name comes first. A position of (.3, 1, 0) goes to the left one, and the right
        // one gets (-.3, 1, 0).
        const bool twoSided = !recipe.FindJoint(name) && recipe.FindJoint(name + "L");
        Joint& joint = KnownJoint(statement, twoSided ? name + "L" : name);
        joint.position = position;
        // An exact point replaces a height from an earlier `bone` line.
        joint.height.reset();
        if (twoSided)
            KnownJoint(statement, name + "R").position = MIRROR_X * position;
    }

    // A bone that no `joint` has placed turns around the point where the first thing on it begins. Only models with a
    // `joint` have bones.
    void Attach(const Statement& statement, const std::string& bone, glm::vec3 position)
    {
        if (recipe.joints.empty())
            return;
        Joint& joint = KnownJoint(statement, bone);
        // The first position stays: later parts, marks and placements on the same bone don't move
        // it.
        joint.position = joint.position.value_or(position);
    }

    Part& CurrentPart(const Statement& statement)
    {
        if (!part)
            statement.Fail("a `part` must come first");
        return *part;
    }

    void ReadPart(Statement& statement)
    {
        // Must run before `paired` is set below, since closing the previous part still needs that
        // part's value.
        ClosePart();
        // From here on, unknown words are shapes again, not tracks.
        motion.reset();
        part = Part{.place = statement.place, .finish = TakeFinish(statement), .frame = origin};
        Solid& solid = part->solid;
        solid.blend = Positive(statement, statement.TakeNumber("blend", solid.blend));
        solid.lumps = statement.TakeNumber("lumps", 0);
        solid.ribs = statement.TakeNumber("ribs", 0);
        solid.ribDepth = statement.TakeNumber("depth", solid.ribDepth);
        solid.ribTwist = statement.TakeNumber("twist", 0);
        part->bone = statement.TakeText("bone", part->bone);
        part->soft = statement.TakeNumber("soft", 0);
        part->bare = statement.TakeFlag("bare");
        part->fine = statement.TakeFlag("fine");
        paired = statement.TakeFlag("pair");
        statement.ExpectEnd(1);
    }

    // Adds a finished part to the recipe and places the bones that it and its marks hang on. The
    // first shape must add material, because its root is where the part's bone turns.
    void Keep(Part kept)
    {
        const Statement where{kept.place};
        if (kept.solid.shapes.empty() || kept.solid.shapes[0].role != Shape::Role::ADD)
            where.Fail("a part must begin with a shape");
        Attach(where, kept.bone, kept.frame * glm::vec4(kept.solid.shapes[0].root, 1));
        for (Mark& mark : kept.marks) {
            // The first eyes of a model blink, if its rig has a bone for that.
            const auto eyes = std::ranges::find(recipe.joints, "eyes", &Joint::name);
            // The first eyes find the bone without a position, and attaching them below gives it
            // one. Their mirrored mark comes from the same statement and so has the same place,
            // which lets it through as well. Later eyes fail both tests and don't blink. The same
            // goes for all eyes if a `joint` has placed the bone.
            if (mark.kind == Mark::Kind::EYE && mark.bone.empty() && eyes != recipe.joints.end() && !paired &&
                (!eyes->position || mark.place == blinking)) {
                eyes->parent = kept.bone;
                mark.bone = eyes->name;
                blinking = mark.place;
            }
            // The pivot is at the mark's height but in the middle of the part, so a pair of eyes
            // shares one and closes evenly.
            if (!mark.bone.empty())
                Attach({mark.place}, mark.bone, kept.frame * glm::vec4(0, mark.points[0].y, 0, 1));
        }
        recipe.parts.push_back(std::move(kept));
    }

    void ClosePart()
    {
        if (!part)
            return;
        // Empties `part` first, so that closing again does nothing. Clips and amendments can thus
        // close without checking whether a part is open.
        Part left = *std::exchange(part, std::nullopt);
        if (!paired)
            return Keep(std::move(left));
        Part right = left;
        // The mirror is applied after the whole frame, origin included, so the twin lies across
        // the model's own middle plane.
        right.frame = MIRROR_X * left.frame;
        right.twin = true;
        // If a bone has the plain name, both twins hang on it. Otherwise `arm` becomes `armL` for
        // the part as written and `armR` for its twin.
        if (!recipe.FindJoint(left.bone)) {
            left.bone += "L";
            right.bone += "R";
        }
        Keep(std::move(left));
        Keep(std::move(right));
    }

    void ReadPaint(Statement& statement)
    {
        Part& painted = CurrentPart(statement);
        // Glow and gloss start from the part's own values, so a paint line needs to give them just
        // where they differ.
        Paint paint{TakeFinish(statement, painted.finish)};
        paint.fade = statement.TakeNumber("fade", 0);
        // With `paint` and the colour removed, the rest reads like a plain shape statement.
        statement.words.erase(statement.words.begin());
        AddShapes(paint.area, statement);
        painted.paints.push_back(std::move(paint));
    }

    // Reads and removes the options that all marks have. The statement's numbers then begin at the second word.
    Mark TakeMark(Statement& statement, Mark::Kind kind)
    {
        // Has to come before `TakeFinish`, which expects the colour as the second word. With
        // `both` still in front, that would be the keyword.
        bothSides = statement.TakeFlag("both");
        return {kind, statement.place, statement.TakeText("bone"), TakeFinish(statement)};
    }

    void AddMark(const Statement& statement, Mark mark)
    {
        CurrentPart(statement).marks.push_back(mark);
        if (!bothSides)
            return;
        // Mirrors within the part's own space, whereas `pair` mirrors the whole part. The two
        // marks keep the same place, by which `Keep` recognises a pair of eyes.
        for (glm::vec4& point : mark.points)
            point.x = -point.x;
        part->marks.push_back(std::move(mark));
    }

    void ReadEyes(Statement& statement)
    {
        Mark mark = TakeMark(statement, Mark::Kind::EYE);
        mark.lid = statement.TakeNumber("lid", 0);
        mark.slant = statement.TakeNumber("slant", 0);
        mark.iris = statement.TakeNumber("iris", mark.iris);
        const std::vector<float> pupil = statement.TakeNumbers("pupil", {mark.pupil.x, mark.pupil.y});
        mark.pupil = {pupil[0], pupil[1]};
        if (statement.options.contains("white"))
            mark.white = statement.ToColour(statement.TakeText("white"));
        // Eyes come in pairs unless `single` is given. At x = 0 the mirrored eye would cover the
        // first one, so there is just one. This overrides what `TakeMark` stored.
        bothSides = !statement.TakeFlag("single") && statement.Number(1) != 0;
        statement.ExpectEnd(4);
        mark.points = {{statement.Number(1), statement.Number(2), 0, 0}};
        mark.size.x = Positive(statement, statement.Number(3));
        AddMark(statement, std::move(mark));
    }

    void ReadSpot(Statement& statement)
    {
        Mark mark = TakeMark(statement, Mark::Kind::SPOT);
        statement.ExpectEnd(6);
        mark.points = {{statement.Number(1), statement.Number(2), 0, 0}};
        mark.size = {statement.Number(3), statement.Number(4), statement.words.size() > 5 ? statement.Number(5) : 0};
        AddMark(statement, std::move(mark));
    }

    void ReadStroke(Statement& statement)
    {
        Mark mark = TakeMark(statement, Mark::Kind::STROKE);
        statement.ExpectEnd(statement.words.size());
        mark.size.x = Positive(statement, statement.Number(1));
        // The width is the first number, so the points begin at the third word. A line needs two
        // of them.
        mark.points = FlatPoints(statement, 2, 2);
        AddMark(statement, std::move(mark));
    }

    void ReadPatch(Statement& statement)
    {
        Mark mark = TakeMark(statement, Mark::Kind::PATCH);
        const bool sharp = statement.TakeFlag("sharp");
        statement.ExpectEnd(statement.words.size());
        mark.points = FlatPoints(statement, 1, 3);
        // The points form a closed outline, which is rounded unless the statement says `sharp`.
        if (!sharp)
            mark.points = Smoothed(mark.points, true);
        AddMark(statement, std::move(mark));
    }

    // Places the model that the second word names. Options that this function doesn't know become the placed model's
    // settings.
    void Place(Statement& statement, std::vector<glm::mat4> frames)
    {
        Placement placement;
        // `count` is fixed up front because mirrored frames are added at the end: with 3 frames,
        // the twins get indices 3 to 5. Each twin is made before its original gets the origin, or
        // the origin would be applied twice. The mirror comes before the origin here, so copies
        // lie across the origin's middle plane, not the model's.
        for (size_t i = 0, count = frames.size(); i < count; ++i) {
            if (bothSides)
                frames.push_back(origin * MIRROR_X * frames[i]);
            frames[i] = origin * frames[i];
        }
        placement.frames = std::move(frames);
        // Every option of the placement itself has to be taken before `Expand` below, which
        // receives those that are left as settings.
        placement.bone = statement.TakeText("bone", placement.bone);
        placement.pose = statement.TakeText("pose");
        placement.poseTime = statement.TakeNumber("at", 0);
        placement.tint = statement.ToColour(statement.TakeText("tint", "ffffff"));
        if (statement.options.contains("team"))
            placement.team = statement.ToColour(statement.TakeText("team"));
        if (const std::vector<float> budget = statement.TakeNumbers("budget", {0, 0}); budget[0] > 0)
            placement.budget = glm::ivec2(budget[0], budget[1]);

        const Sources::File* file = sources.Find(statement.Word(1) + ".model");
        if (!file)
            statement.Fail(fmt::format("there is no model \"{}\"", statement.Word(1)));
        // The outermost reader has depth 0, so placements can nest six deep and the seventh fails.
        if (depth == DEEPEST_PLACEMENT)
            statement.Fail(fmt::format("\"{}\" is placed inside itself", statement.Word(1)));
        try {
            const Script script = Expand(Split(*file), sources, statement.options);
            placement.recipe = std::make_shared<Recipe>(RecipeReader(sources, depth + 1).Read(script));
        } catch (const Error& error) {
            // Raises the error again from the statement that places the model, at each level of
            // nesting on the way out.
            statement.Fail(error.what());
        }
        if (!placement.pose.empty() && !placement.recipe->FindMotion(placement.pose))
            statement.Fail(fmt::format("\"{}\" has no clip \"{}\"", statement.Word(1), placement.pose));
        // A change inside a placed model changes this digest too, and so on outwards.
        Digest(std::to_string(placement.recipe->digest));
        // Column 3 of a frame is its position. There is always a first frame: `ReadPlace` passes
        // one, and `PlaceMany` accepts its first attempt because there is nothing to be too close
        // to.
        Attach(statement, placement.bone, placement.frames.at(0)[3]);
        recipe.placements.push_back(std::move(placement));
    }

    void ReadPlace(Statement& statement)
    {
        bothSides = statement.TakeFlag("both");
        const size_t count = statement.words.size();
        if (count != 2 && count != 5 && count != 8)
            statement.Fail("place takes a model, then x y z, then three angles");
        const float scale = Positive(statement, statement.TakeNumber("scale", 1));
        Place(statement, {Frame(count > 2 ? statement.Vector(2) : glm::vec3(0),
                                count > 5 ? statement.Vector(5) : glm::vec3(0), scale)});
    }

    // Places copies in the box between two points. `choose` gives each copy's position in the box, from 0 to 1 on each
    // axis.
    template <class Choose> void PlaceMany(Statement& statement, Choose choose)
    {
        bothSides = statement.TakeFlag("both");
        if (statement.words.size() != 9)
            statement.Fail(fmt::format("{} takes a model, a count and two points", statement.Word(0)));
        // Rounds up, so a count worked out from settings may be a fraction: 2.2 gives 3 copies,
        // and there is at least one.
        const int count = int(std::ceil(Positive(statement, statement.Number(2))));
        const std::vector<float> scale = statement.TakeNumbers("scale", {1, 1});
        const std::vector<float> turn = statement.TakeNumbers("turn", {0, 360});
        const float apart = statement.TakeNumber("apart", 0);
        const float jitter = statement.TakeNumber("jitter", 0);
        std::mt19937 generator(unsigned(statement.TakeNumber("seed", 1)));
        // Keeps 24 bits, which a float holds exactly, so the result is at least 0 and below 1. The
        // standard fixes the generator's sequence but not that of its distributions, so this gives
        // the same layout with each library.
        const auto random = [&] { return float(generator() >> 8) / (1 << 24); };

        std::vector<glm::mat4> frames;
        // Gives up after 30 attempts for each copy, so with a large `apart` there may be fewer
        // copies than asked for. For 10 copies it tries at most 300 times.
        for (int attempt = 0; attempt < count * 30 && int(frames.size()) < count; ++attempt) {
            const glm::vec3 chance{random(), random(), random()};
            const glm::vec3 position =
                glm::mix(statement.Vector(3), statement.Vector(6), choose(frames.size(), count, chance)) +
                (chance * 2.f - 1.f) * glm::vec3(jitter, 0, jitter);
            const auto tooClose = [&](const glm::mat4& other) {
                return glm::distance(glm::vec3(other[3]), position) < apart;
            };
            // Drawn even if the attempt is then rejected. Adding, removing or moving a draw shifts
            // all later numbers and so changes the layout of existing models.
            const float yaw = glm::mix(turn[0], turn[1], random());
            if (std::ranges::none_of(frames, tooClose))
                frames.push_back(Frame(position, {0, yaw, 0}, glm::mix(scale[0], scale[1], random())));
        }
        Place(statement, std::move(frames));
    }

    void ReadScatter(Statement& statement)
    {
        PlaceMany(statement, [](size_t, int, glm::vec3 chance) { return chance; });
    }

    void ReadRow(Statement& statement)
    {
        // Spreads copies evenly from the first point to the second: 5 copies lie at 0, .25, .5,
        // .75 and 1. A single copy lies at the first point, as `max` avoids 0 / 0. The index
        // counts accepted copies, so a rejected one is tried again at the same step.
        PlaceMany(statement,
                  [](size_t index, int count, glm::vec3) { return glm::vec3(float(index) / std::max(count - 1, 1)); });
    }

    void ReadClip(Statement& statement)
    {
        ClosePart();
        Motion clip{statement.Word(1), Positive(statement, statement.Number(2)), statement.TakeFlag("loop")};
        if (statement.options.contains("hit"))
            clip.hit = statement.TakeNumber("hit", 0);
        // Copies the tracks before the old clip of the same name is erased below, so a clip can be
        // like its own earlier version. Tracks that follow are added to the copied ones and
        // combine with them.
        if (statement.options.contains("like"))
            clip.tracks = recipe.motions[MotionIndex(statement, statement.TakeText("like"))].tracks;
        statement.ExpectEnd(3);
        std::erase_if(recipe.motions, [&](const Motion& other) { return other.name == clip.name; });
        // Set after the erasure, which shifts indices. It is an index and not a pointer because
        // the list may move as it grows.
        motion = recipe.motions.size();
        recipe.motions.push_back(std::move(clip));
    }

    void ReadAmendment(Statement& statement)
    {
        ClosePart();
        statement.ExpectEnd(2);
        // Tracks that follow are added to the existing clip, whose length, loop and hit stay as
        // they were.
        motion = MotionIndex(statement, statement.Word(1));
    }

    size_t MotionIndex(const Statement& statement, const std::string& name) const
    {
        const Motion* found = recipe.FindMotion(name);
        if (!found)
            statement.Fail(fmt::format("there is no clip \"{}\"", name));
        // Relies on `FindMotion` returning a pointer into `recipe.motions` itself.
        return found - recipe.motions.data();
    }

    const Sources& sources;
    const int depth;
    Recipe recipe;
    glm::mat4 origin{1};
    std::optional<Part> part;     // the part that shapes are added to
    bool paired = false;          // whether that part has a twin
    bool bothSides = false;       // whether the mark or placement being read has a twin
    std::string blinking;         // the eyes that blink, by their statement's "file:line"
    std::optional<size_t> motion; // the motion that tracks are added to
};

} // namespace

glm::vec3 Finish::ColourAt(glm::vec3 point, const Bounds& whole) const
{
    // The small term avoids dividing by 0 for something flat.
    const float height = (point.y - whole.low.y) / (whole.high.y - whole.low.y + 1e-6f);
    // Below about 12% of the height the colour is all `bottom`, above about 88% all `top`. Halfway
    // up, .5 * 1.3 - .15 gives .5, an even mix.
    return glm::mix(bottom, top, std::clamp(height * 1.3f - .15f, 0.f, 1.f));
}

const Joint* Recipe::FindJoint(std::string_view name) const
{
    return Json::FindRow(joints, name, &Joint::name);
}

const Motion* Recipe::FindMotion(std::string_view name) const
{
    return Json::FindRow(motions, name, &Motion::name);
}

Recipe ReadRecipe(const std::string& name, const Sources& sources)
{
    const Sources::File* file = sources.Find(name + ".model");
    if (!file)
        throw Error(fmt::format("there is no model \"{}\"", name));
    return ReadRecipe(Split(*file), sources);
}

Recipe ReadRecipe(const Script& script, const Sources& sources)
{
    // Settings come from placements, so the outermost model is expanded without any.
    return RecipeReader(sources, 0).Read(Expand(script, sources));
}

} // namespace Baker
