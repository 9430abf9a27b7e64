/*
 * Runs the baker on the job's file: a model recipe becomes two GLB files, and a list of shots
 * becomes pictures. Both steps do their work inside WithModelSources, which lets the baker read
 * other models through the job.
 */
#include "pack/steps/ModelSteps.h"

#include "baker/Baker.h"
#include "pack/Packer.h"
#include "pack/pictures/Retouch.h"
#include "pack/pictures/Studio.h"

#include <regex>

namespace Pack {
namespace {

// Calls the work with the models' texts, and reports the baker's errors as mistakes of the content.
template <class Work> void WithModelSources(Job& job, const Work& work)
{
    try {
        work(Baker::Sources(job.FilesIn("models"), [&](const std::string& file) { return job.Read(file); }));
    } catch (const Baker::Error& error) {
        std::cmatch place;
        if (!std::regex_match(error.what(), place, std::regex("([^:]+):([0-9]+): (.*)")))
            throw;
        throw Mistake(std::stoi(place[2]), place[3], place[1]);
    }
}

// Makes the job depend on a shader and on all files that it includes.
void DependOnShader(Job& job, const std::string& file)
{
    static const std::regex include(R"((?:^|\n)@include (\S+))");
    const std::string code = job.Read("shaders/" + file);
    // Included names are relative to shaders/include/, wherever the including file lies.
    for (std::sregex_iterator found(code.begin(), code.end(), include), end; found != end; ++found)
        DependOnShader(job, "include/" + found->str(1));
}

} // namespace

void BakeModel(Job& job)
{
    WithModelSources(job, [&](const Baker::Sources& sources) {
        // Reading comes before the check of the id, so mistakes in a part are reported although
        // nothing is baked from it.
        const Baker::Recipe recipe = Baker::ReadRecipe(Baker::Split({job.File(), job.Bytes()}), sources);
        if (IdOfFile(job.File()).empty())
            return;
        // The levels come back in the order asked for, on which the indices below rely.
        const std::vector<Baker::Model> levels = Baker::Bake(recipe, {Baker::Level::BATTLE, Baker::Level::LOW});
        if (levels[0].mesh.indices.empty() || levels[1].mesh.indices.empty())
            throw Mistake(0, "the model has no triangles at one of its levels");
        job.Add(job.Id() + ".glb", Baker::WriteGlb(levels[0]));
        // The low model gets just the mesh and the bones; whatever else a model holds is in the
        // first file.
        job.Add(job.Id() + ".low.glb", Baker::WriteGlb({levels[1].mesh, levels[1].bones}));
    });
}

void BakePictures(Job& job)
{
    WithModelSources(job, [&](const Baker::Sources& sources) {
        // Photograph isn't given the job, so these reads are what ties the pictures to the
        // shaders.
        for (const char* shader : {"character/ultimate.shader", "character/shadow_map.shader"}) // Photograph uses these
            DependOnShader(job, shader);
        const std::vector<Baker::Shot> shots = Baker::ReadShots({job.File(), job.Bytes()}, sources);
        const std::vector<Engine::Picture> photographs = Photograph(shots);
        const std::string folder = job.Id().substr(0, job.Id().rfind('/') + 1);
        for (size_t i = 0; i < shots.size(); ++i) {
            std::string png = Retouched(photographs[i], shots[i]).EncodePng();
            // An atlas called "none" means a plain PNG asset instead of a sprite.
            if (shots[i].atlas == "none")
                job.Add(folder + shots[i].name + ".png", std::move(png));
            else
                job.AddSprite(folder + shots[i].name, std::move(png),
                              {.atlas = shots[i].atlas, .pixelsPerUnit = shots[i].pixelsPerUnit});
        }
    });
}

} // namespace Pack
