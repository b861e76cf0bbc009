#include "kit/Routes.h"
#include "result/DictResultViewController.h"
#include "shell/features/Features.h"

namespace {

class ResultFeature : public Feature {
public:
    using Feature::Feature;

    void launch() override
    {
        routes().openWord = [](ViewController& from, const QString& word) {
            DictResultViewController::openWord(from, word);
        };
        routes().openSearch = [](ViewController& from, const QString& word) {
            DictResultViewController::openWord(from, word, DictResultViewController::Style::Search);
        };
        routes().openWordBook = [this] { app.tabViewController().gotoTab(Tab::WordBook); };
    }
};

} // namespace

std::unique_ptr<Feature> makeResultFeature(KemlinDictAppDelegate& app)
{
    return std::make_unique<ResultFeature>(app);
}
