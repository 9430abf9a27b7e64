/*
 * Holds the table from which StepFor picks the longest ending that fits a file, so the order of
 * the rows doesn't matter.
 */
#include "pack/Step.h"
#include "pack/steps/CopySteps.h"
#include "pack/steps/ModelSteps.h"
#include "pack/steps/SoundStep.h"
#include "pack/steps/SvgSteps.h"

namespace Pack {

std::span<const Step> Steps()
{
    // Static, since StepFor returns pointers into it. The empty step for .abc keeps BakeFiles from
    // reporting such files as ones that no step packs.
    static const std::vector<Step> steps = {
        {".svg", BakeSvgSprite, SvgCode()},
        {".texture.svg", BakeSvgTexture, SvgCode()},
        {".sounds", BakeSounds, {"synth/", "pack/steps/SoundStep"}},
        {".abc", [](Job&) {}}, // makes no asset; .sounds files play it
        {".model", BakeModel, {"baker/", "pack/steps/ModelSteps"}},
        {".pictures", BakePictures, {"baker/", "pack/steps/ModelSteps", "pack/pictures/"}},
        {".copy.yaml", CopyFromPackages},
        {".png", CopyFile},
        {".glb", CopyFile},
        {".ogg", CopyFile},
        {".ttf", CopyFile},
        {".json", CopyFile},
        {".txt", CopyFile},
    };
    return steps;
}

} // namespace Pack
