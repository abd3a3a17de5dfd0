#include "descriptors/TestDescriptorManager.h"

#include "descriptors/TestNames.h"
#include "events/Msg.h"
#include "model/TestParameterNames.h"

template <>
RegisteredDescriptorManager<TestDescriptorManager>::RegisteredDescriptorManager(
    DescriptorManagerHelper& helper)
    : helper(helper) {
#define CAPTION(test, message) helper.insert(TestNames::test, Msg::message);
#define CAPTION_WITH(test, message, parameter) helper.insert(TestNames::test, Msg::message % parameter);
#include "descriptors/TestCaptions.def"
#undef CAPTION
#undef CAPTION_WITH
}

template <>
RegisteredDescriptorManager<TestParameterDescriptorManager>::RegisteredDescriptorManager(
    DescriptorManagerHelper& helper)
    : helper(helper) {
#define CAPTION(parameter, message) helper.insert(TestParameterNames::TestAlgorithm::parameter, Msg::message);
#include "descriptors/TestParameterCaptions.def"
#undef CAPTION
}
