/*
 * Checks how the date and time span objects read, change, calculate with and print their values.
 * The tests make objects from tables of inputs through New and compare the VALUE text, which is
 * YYYYMMDDHHMMSS for a date and DDDDHHMMSS for a span. A date that doesn't exist is still an
 * object, with STATUS 1 and a fixed text, whereas a value of an unsuitable kind is refused with
 * -2511. Only the last test needs the folder, for a file whose times it sets.
 */
#include "base/windows_api.h"

#include "tests/unit/corvak/fake_engine.h"
#include "tests/unit/support/test_folder.h"

using DatesTest = WithFolder<CorvakTest>;

// Every part is -1 here, printed in the usual widths: four places make -001 of it and two places
// -1.
static const char* const noDate = "-001-1-1-1-1-1";

TEST_F(DatesTest, ReadsDates) {
    // Text of digits is read from the left, and digits after the fourteenth are dropped. Years run
    // from 100 to 9999. The number after SystemTime: counts steps of 100 nanoseconds since 1601 in
    // UTC: 133500000000000000 is 21:20 on 17 January 2024. A plain number is no date, not even
    // 2024.
    const struct {
        Thing value;
        Thing text;  // YYYYMMDDHHMMSS
    } cases[] = {
        {"20240229", "20240229000000"},
        {"202402291", "20240229100000"},  // a ninth digit stands for tens of hours
        {"2024022923595999", "20240229235959"},
        {"20230229", noDate},
        {"00990101", noDate},
        {"01000101", "01000101000000"},
        {"99991231235959", "99991231235959"},
        {"SystemTime:133500000000000000", "20240117212000"},
        {"SYSTEMTIME:12x", noDate},
        {"SYSTEMTIME:99999999999999999999999", noDate},
        {"2024-02-29 13:14:15", "20240229131415"},
        {"2024-2-9 1:14 PM", "20240209131400"},
        {"2024-13-01", noDate},  // not 13 January
        {"2024/02/31", noDate},
        {"2024-02-29 rubbish", noDate},
        {"2/29/2024", "20240229000000"},
        {"no date", noDate},
        {"", noDate},
        {2024, noDate},
    };
    for (const auto& [value, text] : cases)
        EXPECT_EQ(New("eDateTime", {{"VALUE", value}})["Value"], text) << value;
    const Object now = New("EDATETIME");
    EXPECT_EQ(now["STATUS"], 0);
    // A date can be made from another date object as well as from text.
    EXPECT_EQ(New("EDATETIME", {{"VALUE", now}})["VALUE"], now["VALUE"]);
    EXPECT_EQ(now.Set("VALUE", 1.5), -2511);
    // A value that can't be had makes no object.
    EXPECT_FALSE(New("EDATETIME", {{"VALUE", 1.5}}).Handle());
    EXPECT_EQ(lastStatus, -2511);
    EXPECT_FALSE(New("ETIMESPAN", {{"VALUE", "365"}}).Handle());
    EXPECT_EQ(lastStatus, -2511);
}

TEST_F(DatesTest, TakesDatesApart) {
    const Object date = New("EDATETIME", {{"VALUE", "20241231235958"}});
    // 31 December 2024 was a Tuesday, so day 3 means that the week starts with Sunday as 1. The
    // year is a leap year, hence 366 days.
    const NamedThings parts = {{"YEAR", 2024}, {"MONTH", 12},    {"DAY", 31},
                               {"HOUR", 23},   {"MINUTE", 59},   {"SECOND", 58},
                               {"STATUS", 0},  {"DAYOFWEEK", 3}, {"DAYOFYEAR", 366}};
    for (const auto& [name, value] : parts) EXPECT_EQ(date[name.c_str()], value) << name;

    EXPECT_EQ(date.Set("YEAR", 2023), 0);
    EXPECT_EQ(date["DAYOFYEAR"], 365);
    // The parts are kept even when together they are no date. That is why setting DAY to 28 is
    // enough to make the date valid again, with its time unchanged.
    EXPECT_EQ(date.Set("MONTH", 2), 0);  // 31 February doesn't roll over
    EXPECT_EQ(date["STATUS"], 1);
    EXPECT_EQ(date["DAYOFYEAR"], -1);
    EXPECT_EQ(date["DATESTRING"], "Invalid DateTime");
    EXPECT_EQ(date.Set("DAY", 28), 0);  // now there is such a day
    EXPECT_EQ(date["VALUE"], "20230228235958");
    date.Set("STATUS", -1);
    EXPECT_EQ(date["STATUS"], -1);
    EXPECT_EQ(date["DATESTRING"], "");
    // DAYOFWEEK follows from the date and can't be set. An unknown property gives -2527 when set
    // but -2506 when read.
    EXPECT_EQ(date.Set("DAYOFWEEK", 1), -2523);
    EXPECT_EQ(date.Set("Century", 1), -2527);
    EXPECT_EQ(date["Century"], Nothing());
    EXPECT_EQ(lastStatus, -2506);
    EXPECT_EQ(date["Format"], Routine{"Format"});
}

TEST_F(DatesTest, Calculates) {
    const auto date = [](const char* text) { return New("EDATETIME", {{"VALUE", text}}); };
    // A number counts days, so 1.5 is a day and twelve hours, and text is read as a span. For the
    // cases before 1900: 29 December 1899, 18:00 is stored as -1.75. Simply adding 0.5 would give
    // -1.25, which is 06:00 of the same day and not of the next. A result outside the years 100 to
    // 9999 is an invalid date, but an unusable argument gives nothing at all.
    const struct {
        const char* date;
        const char* method;
        Thing value;
        Thing result;
    } cases[] = {
        {"20240228", "ADD", "0001000000", "20240229000000"},
        {"20240228", "ADD", 2, "20240301000000"},
        {"20240228", "ADD", 1.5, "20240229120000"},
        {"20240101", "SUBTRACT", "0000000001", "20231231235959"},
        // Before 1900 days count backwards, hours don't.
        {"18991230060000", "SUBTRACT", 1, "18991229060000"},
        {"18991229180000", "ADD", "0000120000", "18991230060000"},
        {"99991231", "ADD", 1, noDate},
        {"01000101", "SUBTRACT", 1, noDate},
        {"20240228", "ADD", New("EDATETIME", {{"VALUE", 1}}), noDate},
        {"20240228", "ADD", "365", Nothing()},
        {"20240228", "SUBTRACT", "2024-01-01", Nothing()},
    };
    for (const auto& [text, method, value, result] : cases) {
        EXPECT_EQ(date(text).Call(method, {{"FuncArg1", value}}), result) << text << method;
        EXPECT_EQ(lastStatus, result == Thing(Nothing()) ? -2511 : 0) << value;
    }

    const Object noon = date("20240228120000");
    // Subtracting a date gives a span and not a date, and fourteen digits count as a date just
    // like the object. From noon on 28 February to 1 March 2024 it is a day and a half, because of
    // the 29th.
    for (const Thing& other : {Thing(noon), noon["VALUE"]}) {
        const Object span = date("20240301").Call("SUBTRACT", {{"VALUE", other}});
        EXPECT_EQ(span["VALUE"], "0001120000");
        EXPECT_EQ(span["ObjectName"], "ETIMESPAN");
    }
    EXPECT_EQ(date("20240228").Call("Nonsense"), Nothing());
    EXPECT_EQ(lastStatus, 0);

    // Whole days stay whole, though a minute has no exact place among the fractions of a day.
    for (int32_t minute = 0; minute < 24 * 60; ++minute) {
        char time[7];
        snprintf(time, sizeof time, "%02d%02d00", minute / 60, minute % 60);
        const Object later = date(("20240301" + std::string(time)).c_str());
        const Object days =
            later.Call("SUBTRACT", {{"VALUE", date(("19850301" + std::string(time)).c_str())}});
        ASSERT_EQ(days["DAYS"], 14245) << time;
        ASSERT_EQ(days["TIMESTRING"], "14245(00:00:00)") << time;
        days.Set("HOURS", 1);
        ASSERT_EQ(days["TOTALHOURS"], 14245 * 24 + 1) << time;
    }
}

TEST_F(DatesTest, FormatsDates) {
    const Object date = New("EDATETIME", {{"VALUE", "20240229130405"}});
    // An unknown or unfinished placeholder is left in the text as it stands, and # drops leading
    // zeros. The last case makes a result of more than a thousand characters.
    const struct {
        std::string format;
        Thing text;
    } cases[] = {
        {"%Y-%m-%d %H:%M:%S", "2024-02-29 13:04:05"},
        {"%F %T %D %R", "2024-02-29 13:04:05 02/29/24 13:04"},
        {"%A, %d. %B, %I %p, %j %%", "Thursday, 29. February, 01 PM, 060 %"},
        {"%#m/%#d", "2/29"},
        {"%Q %", "%Q %"},
        {"%", "%"},
        {"%#", "%#"},
        {"", ""},
        {"\xFC %y", "\xFC 24"},
        {std::string(1000, 'x') + "%y", std::string(1000, 'x') + "24"},
    };
    // When an argument is given twice, the first one counts.
    for (const auto& [format, text] : cases)
        EXPECT_EQ(date.Call("FORMAT", {{"FORMATSTR", format}, {"FORMATSTR", "second"}}), text);
    EXPECT_EQ(New("EDATETIME", {{"VALUE", 1}}).Call("FORMAT", {{"FuncArg1", "%Y"}}),
              "Invalid DateTime");

    EXPECT_EQ(date.Call("FORMAT", {{"FORMATSTR", "%B"}, {"LANG", "German"}}), "Februar");
    // The Greek name needs an encoding that has these letters.
    fakeEngine.encoding = 16;
    EXPECT_EQ(date.Call("FORMAT", {{"FORMATSTR", "%B"}, {"LANG", "Greek"}}),
              "\u03A6\u03B5\u03B2\u03C1\u03BF\u03C5\u03AC\u03C1\u03B9\u03BF\u03C2");
    EXPECT_EQ(date.Call("FORMAT", {{"FORMATSTR", "%B"}, {"LANGUAGE", "C"}}), "February");
    EXPECT_EQ(New("EDATETIME", {{"VALUE", "18990101"}}).Call("FORMAT", {{"FORMATSTR", "%y"}}),
              "99");
}

TEST_F(DatesTest, ReadsSpans) {
    // Short digits are filled up from the left: 20304 is 02:03:04. Of 123456789012 the last six
    // digits are 78 hours, 90 minutes and 12 seconds, which carry over to 123459 days and
    // 07:30:12. Fourteen digits are a date, of which the day of the month and the time are taken.
    const struct {
        Thing value;
        Thing text;  // DDDDHHMMSS
    } cases[] = {
        {"0002030405", "0002030405"},
        {"20304", "0000020304"},
        {"123456789012", "123459073012"},  // 78 hours are more than three days
        {"20240229130405", "0029130405"},
        {"-8238-15-35-36", "-8238-15-35-36"},
        {"13:14:15", "0000131415"},
        {"Clear", "0000000000"},
        {"", "0000000000"},
        {3, "0003000000"},
        {1.5, "0001120000"},
        {New("EDATETIME", {{"VALUE", "20240229130405"}}), "0029130405"},
    };
    for (const auto& [value, text] : cases) {
        const Object span = New("ETIMESPAN");
        EXPECT_EQ(span.Set("VALUE", value), 0) << value;
        EXPECT_EQ(span["VALUE"], text) << value;
    }
    // A day and a half and 15 hours are 51 hours, or 2 days and 3 hours. Setting HOURS to 30 then
    // keeps the 2 days and carries one more.
    const Object span = New("ETIMESPAN", {{"VALUE", 1}, {"DAYS", 1.5}, {"HOUR", 15}});
    EXPECT_EQ(span["VALUE"], "0002030000");
    EXPECT_EQ(span.Set("HOURS", 30), 0);
    EXPECT_EQ(span["VALUE"], "0003060000");
    EXPECT_EQ(span.Set("VALUE", "rubbish"), -2511);
    EXPECT_EQ(span.Set("DAYS", 3615898), 0);
    // Too many days are accepted by Set but leave the span invalid. It can't be calculated with or
    // printed until CLEAR.
    EXPECT_EQ(span["STATUS"], 1);
    EXPECT_EQ(span.Call("ADD", {{"VALUE", 1}}), -2521);
    EXPECT_EQ(span["TIMESTRING"], Nothing());
    EXPECT_EQ(span.Call("CLEAR"), 0);
    EXPECT_EQ(span["TIMESTRING"], "00:00:00");
}

TEST_F(DatesTest, FormatsSpans) {
    const Object span = New("ETIMESPAN", {{"DAY", 1}, {"HOUR", 12}, {"SECOND", 7}});
    EXPECT_EQ(span["TOTALHOURS"], 36);
    EXPECT_EQ(span["TOTALSECONDS"], 36 * 3600 + 7);
    EXPECT_EQ(span["TIMESTRING"], "1(12:00:07)");
    EXPECT_EQ(span.Call("FORMAT", {{"FORMATSTR", "%D %D %H"}}), "1 1 12");
    // SUBTRACT changes the span itself, so the next line starts from 35:00:07, and 48 hours less
    // leave -12:59:53.
    EXPECT_EQ(span.Call("SUBTRACT", {{"VALUE", "1:00"}}), "0001110007");
    EXPECT_EQ(span.Call("SUBTRACT", {{"VALUE", 2}}), "0000-12-59-53");
    EXPECT_EQ(span["TIMESTRING"], "-12:59:53");
    EXPECT_EQ(span.Set("DAYS", 3000000), 0);
    EXPECT_EQ(span["TIMESTRING"], "");  // no date is that far away
    // The hours, minutes and seconds keep their minus sign beside the new days.
    EXPECT_EQ(span["TOTALSECONDS"], 3000000.0 * 24 * 3600 - 12 * 3600 - 59 * 60 - 53);
}

TEST_F(DatesTest, KnowsTheTimesOfFiles) {
    Store("old.txt", "1234567890");
    const std::string path = Path("old.txt");
    const HANDLE file = CreateFileA(path.c_str(), GENERIC_WRITE, 0, nullptr, OPEN_EXISTING, 0, {});
    // Gives 12:30 on the 15th of a month in local time. File times are kept in UTC, so it is
    // converted first, and the date object has to convert it back.
    const auto day = [](WORD month) {
        const SYSTEMTIME time{2023, month, 0, 15, 12, 30, 0, 0};
        SYSTEMTIME world;
        FILETIME stamp;
        TzSpecificLocalTimeToSystemTime(nullptr, &time, &world);
        SystemTimeToFileTime(&world, &stamp);
        return stamp;
    };
    const FILETIME access = day(2), write = day(3);
    SetFileTime(file, nullptr, &access, &write);
    // The file was opened without sharing, so it is closed before its times are read.
    CloseHandle(file);

    const Object date = New("EDATETIME");
    // A Null for DATETYPE counts as not given, and the time of the last write is taken.
    date.Call("SETFROMFILENAME", {{"FILENAME", path}, {"DATETYPE", std::monostate()}});
    EXPECT_EQ(date["VALUE"], "20230315123000");
    date.Call("SETFROMFILENAME", {{"FuncArg1", Path("*.txt")}, {"FuncArg2", "Access"}});
    EXPECT_EQ(date["VALUE"], "20230215123000");
    date.Call("SETFROMFILENAME", {{"FILENAME", Path("missing")}});
    EXPECT_EQ(date["VALUE"], noDate);  // and not that of the file before
    EXPECT_EQ(Object(New("EFILEINFO", {{"FILENAME", path}})["MODTIME"])["VALUE"], "20230315123000");
}
