#include "datafiles/DiagInfoFileAccessor.h"

#include <gtest/gtest.h>
#include <boost/make_shared.hpp>

#include "support/TextFileInMemory.h"

namespace {

TEST(DiagInfoFileAccessorTest, ReadsSectionsAndIgnoresTheRest) {
    const DiagInfoFileAccessor accessor(boost::make_shared<TextFileInMemory>(
        "early=1\n[General]\nName = Box 7 \n  Indented=1\n[Bad Section]\na=b=c\nempty=\n# note\n"
        "[Other]\n[General]\nempty=x"));
    const DiagInfo::Data expected = {{"", {{"early", "1"}}},
                                     {"General", {{"Name", "Box 7 "}, {"a", "b=c"}, {"empty", "x"}}}};
    EXPECT_EQ(accessor.read().getData(), expected);
}

TEST(DiagInfoFileAccessorTest, WhatIsWrittenReadsBack) {
    const auto file = boost::make_shared<TextFileInMemory>("[old]\na=1\n");
    const DiagInfoFileAccessor accessor(file);
    DiagInfo info;
    info.add("beta", "b", "2");
    info.add("alpha", "z", "=3 ");
    info.add("alpha", "a", "");
    info.add("", "c", "4");
    accessor.write(info);
    EXPECT_EQ(file->contents, "[]\nc=4\n\n[alpha]\na=\nz==3 \n\n[beta]\nb=2\n\n");
    EXPECT_EQ(accessor.read().getData(), info.getData());
}

}  // namespace
