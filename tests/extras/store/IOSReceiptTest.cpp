/*
 * Reads an iOS receipt as a transaction number and refuses other texts.
 */
#include "extras/store/IOSReceipt.h"

#include <gtest/gtest.h>

using Tzor::Client::Model::ParseIOSReceipt;

TEST(IOSReceiptTest, IsTheNumberOfItsTransaction)
{
    EXPECT_EQ(ParseIOSReceipt("1000000123456789").value().transactionId, 1000000123456789);
    // Digits followed by words are refused as a whole, and the last number doesn't fit into 64
    // bits.
    for (const char* text : {"", "receipt", "12 receipts", "99999999999999999999"})
        EXPECT_FALSE(ParseIOSReceipt(text)) << text;
}
