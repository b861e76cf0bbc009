/*
 * Creates the features in one fixed order. That order matters to the shell, which walks this list
 * for every life step and for each link or notice.
 */
#include "shell/features/Features.h"

// An earlier entry launches first and is asked first about a link: sharing before the account, the
// account before the ads. Moving a line changes both.
std::vector<std::unique_ptr<Feature>> makeFeatures(KemlinDictAppDelegate& app)
{
    std::vector<std::unique_ptr<Feature>> features;
    features.push_back(makeStatisticsFeature(app));
    features.push_back(makeShareFeature(app));
    features.push_back(makeAccountFeature(app));
    features.push_back(makeResultFeature(app));
    features.push_back(makePronunciationFeature(app));
    features.push_back(makeCameraFeature(app));
    features.push_back(makeHomeFeature(app));
    features.push_back(makeAdsFeature(app));
    features.push_back(makeFeedbackFeature(app));
    features.push_back(makeWordBookFeature(app));
    features.push_back(makeSettingsFeature(app));
    features.push_back(makeLookupFeature(app));
    features.push_back(makeTranslationFeature(app));
    features.push_back(makeReaderFeature(app));
    features.push_back(makeLessonFeature(app));
    features.push_back(makeStoreFeature(app));
    return features;
}
