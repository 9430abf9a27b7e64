#pragma once
// A long list or grid of cells of one size. Only the cells in view exist; those that leave it are used again.
//
// All cells have the aspect ratio that the AspectFitter on the template of item 0 gives. With `forceFitCells`,
// `lineCount` cells fill the breadth of the view.

#include "ui/framework/lists/ListView.h"

namespace Tzor::Trevane::UI {

class ScrollView : public ListView
{
public:
    int lineCount = 1;       // the number of cells in each line
    bool centerCells = true; // if all cells fit, they form one centred page; this overrides `paged`
    bool paged = false;
    int groupsPerPage = 1;     // the number of lines of cells on a page
    float inertiaCutoff = 800; // canvas units per second; a faster release turns the page

    void ScrollToIndex(int index, bool immediate = false);
    void ScrollToPage(int page); // does nothing for a page that doesn't exist
    int PageCount() const { return pageCount; }
    int CurrentPage() const { return currentPage; }

    void OnDrag(Engine::PointerEvent& event) override;
    void OnEndDrag(Engine::PointerEvent& event) override;

    template <class F> static void Fields(F& f)
    {
        ListView::Fields(f);
        f("lineCount", &ScrollView::lineCount);
        f("centerCells", &ScrollView::centerCells);
        f("paged", &ScrollView::paged);
        f("groupsPerPage", &ScrollView::groupsPerPage);
        f("inertiaCutoff", &ScrollView::inertiaCutoff);
    }

private:
    void OnUpdate() override;

    void LayOut();
    glm::vec2 MeasureCell() const;
    float LayOutPages(int lines);
    float LineStep() const { return axis.Along(cellSize + cellMargins); }
    std::pair<int, int> LinesInView() const; // the first line in view, and the one after the last
    void UpdateCells();
    Engine::Routine GoToIndex(int index, bool immediate);

    glm::vec2 cellSize{0};
    std::optional<float> updatedAt; // how far the list was scrolled when UpdateCells last ran
    std::vector<float> lineDepths;  // how far from the list's start each line is; only used if paged
    std::vector<float> pagePoints;
    int pageCount = 0;
    int currentPage = 0;
    std::optional<int> dragStartPage;
};

} // namespace Tzor::Trevane::UI
