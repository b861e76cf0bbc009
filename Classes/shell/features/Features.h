#pragma once

#include "shell/Feature.h"
#include "shell/KemlinDictAppDelegate.h"

using FeatureMaker = std::unique_ptr<Feature>(KemlinDictAppDelegate& app);

FeatureMaker makeStatisticsFeature;
FeatureMaker makeAccountFeature;
FeatureMaker makeCameraFeature;
FeatureMaker makePronunciationFeature;
FeatureMaker makeShareFeature;
FeatureMaker makeHomeFeature;
FeatureMaker makeAdsFeature;
FeatureMaker makeFeedbackFeature;
FeatureMaker makeResultFeature;
FeatureMaker makeSettingsFeature;
FeatureMaker makeLookupFeature;
FeatureMaker makeWordBookFeature;
FeatureMaker makeTranslationFeature;
FeatureMaker makeReaderFeature;
FeatureMaker makeLessonFeature;
FeatureMaker makeStoreFeature;
