/*
 * Feeds Dear ImGui a scripted mouse for six frames and checks that one click on the profile panel
 * changes both the profile and the render globals.
 */
#include "extras/render/RenderProfilePanel.h"

#include "../../render/RenderScene.h"

#include <imgui.h>

using RenderPanels = RenderScene;

TEST_F(RenderPanels, ThePanelAppliesAClickAtOnce)
{
    ImGui::CreateContext();
    ImGuiIO& io = ImGui::GetIO();
    io.DisplaySize = {800, 600};
    io.IniFilename = nullptr;
    io.Fonts->Build();
    RenderProfile profile;
    // The button goes down in frame 3 and up in frame 4. ImGui buttons by default fire on release,
    // so the loop has to run past frame 3.
    for (int frame = 0; frame < 6; ++frame) {
        io.MousePos = {40, 55}; // on the first button
        io.MouseDown[0] = frame == 3;
        ImGui::NewFrame();
        ImGui::SetNextWindowPos({0, 0});
        ImGui::Begin("Profile");
        RenderProfilePanel::Draw(profile);
        ImGui::End();
        ImGui::Render();
    }
    ImGui::DestroyContext();
    EXPECT_TRUE(profile.generalLowest);
    EXPECT_EQ(globals.maximumLod, 101);
}
