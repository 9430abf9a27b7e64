#pragma once
// One section of the store's page: its heading, its countdown and a cell for each offer. The page makes it once, and
// initialises it again after every rebuild. Whatever its template lacks is skipped.

#include "animation/ClipPlayer.h"
#include "canvas/Image.h"
#include "ui/framework/widgets/TimerWidgetController.h"
#include "ui/store/cells/StoreTiles.h"

namespace Krel::UI {

class StoreDisplayController : public Engine::Component
{
public:
    // What the section shows. Texts are given by their ids. Without a header or description, the label keeps its text.
    struct ViewConfig
    {
        Section section = Section::CARDS;
        std::vector<StoreProductPtr> products;
        std::string prefab;
        std::string headerTxt;
        std::string descriptionTxt;
        std::string headerImagePath;          // a path below Krel/CommonIcons
        std::string infoTxt;                  // the text behind the info button; empty: no such button
        double expireTimestamp = -1;          // the end of the section, in UTC seconds; 0 or less: no countdown
        std::function<void()> onTimerExpired; // called a second after the end

        // These two are only for the section of subscriptions.
        StoreProductPtr activeSubscription;
        int subscriptionNextClaimAt = -1; // UTC seconds
    };

    // Fills the section. If there are as many offers as before, the cells are kept; else new ones are made, one in each
    // frame.
    void Init(ViewConfig newConfig);
    bool Initialized() const { return initialized; } // whether all cells have been made
    const ViewConfig& Config() const { return config; }

    virtual void OnIntroToStore();
    void OnClickInfo();
    void OnClickShowProbabilities();

    template <class F> static void Fields(F& f)
    {
        f("displayAnimation", &StoreDisplayController::displayAnimation);
        f("headerImage", &StoreDisplayController::headerImage);
        f("headerText", &StoreDisplayController::headerText);
        f("descriptionText", &StoreDisplayController::descriptionText);
        f("cells", &StoreDisplayController::cellContainer);
        f("largeCell", &StoreDisplayController::largeCellContainer);
        f("info", &StoreDisplayController::infoButton);
        f("timer", &StoreDisplayController::timer);
        f.Method("OnClickInfo", &StoreDisplayController::OnClickInfo);
        f.Method("OnClickShowProbabilities", &StoreDisplayController::OnClickShowProbabilities);
    }

protected:
    virtual const char* DefaultCellPrefab() const { return StoreBaseCellController::TEMPLATE; }
    virtual void SortProducts(std::vector<StoreProductPtr>& products) const; // by price, the cheapest first
    virtual void SetView();                                                  // shows everything but the cells

private:
    void OnEnable() override;
    Engine::Routine InternalInit();
    void TimerCallback();

    Engine::Handle<Engine::ClipPlayer> displayAnimation;
    Engine::Handle<Engine::Image> headerImage;
    Engine::Handle<Engine::Label> headerText;
    Engine::Handle<Engine::Label> descriptionText;
    Engine::Handle<Engine::SceneObject> cellContainer;
    Engine::Handle<Engine::SceneObject> largeCellContainer; // holds the cell if there is only one offer
    Engine::Handle<Engine::SceneObject> infoButton;
    Engine::Handle<::UI::TimerWidgetController> timer;

    ViewConfig config;
    std::vector<Engine::Handle<StoreBaseCellController>> cells;
    Engine::RoutineHandle building;
    bool initialized = false;
};

} // namespace Krel::UI
