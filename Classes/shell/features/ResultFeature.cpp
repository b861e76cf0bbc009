#include "kit/Routes.h"
#include "result/DictResultViewController.h"
#include "shell/features/Features.h"

namespace {

class ResultFeature : public Feature {
public:
    using Feature::Feature;

    void launch() override
    {
        routes().openWord = DictResultViewController::openWord;
        routes().openWordBook = [this] { app.tabViewController().gotoTab(Tab::WordBook); };

        app.tabViewController().setRoot(Tab::Dictionary, [] { return makeScreen<DictResultViewController>(); });
        routes().lookUp = [this](const QString& word) {
            app.tabViewController().gotoTab(Tab::Dictionary).popToRoot(false);
            app.tabViewController().existingRoot<DictResultViewController>(Tab::Dictionary)->directQueryDict(word);
        };
    }

    void didAppear() override
    {
        if (auto* search = app.tabViewController().existingRoot<DictResultViewController>(Tab::Dictionary))
            search->preloadResultCells();
    }
};

} // namespace

std::unique_ptr<Feature> makeResultFeature(KemlinDictAppDelegate& app)
{
    return std::make_unique<ResultFeature>(app);
}
