#include "saves/save_text.h"

#include <gtest/gtest.h>

#include "foundation/noise.h"

namespace {

TEST(SaveText, AFreshJourney) {
    const std::string text = formatJourneySave(JourneyState{}, 0);
    EXPECT_TRUE(text.starts_with("KELVA-TIRUN.7 740831 0 0 ")) << text;
    EXPECT_TRUE(text.ends_with(" -1 -1 0 0 0 0 0 0 16000440891149497388")) << text;
    EXPECT_EQ(text.rfind(' '), 285u);
}

}  // namespace
