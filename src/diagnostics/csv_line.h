// Reports as CSV files.
#pragma once

#include <iosfwd>
#include <locale>
#include <sstream>
#include <string>

// Names and values are given side by side, so that the header always fits the rows.
class CsvLine {
  public:
    enum Kind { Header, Row };
    explicit CsvLine(Kind kind, int digits = 13) : kind_(kind) {
        text_.imbue(std::locale::classic());
        text_.precision(digits);
    }

    // Columns as name, value, name, value ...
    template <typename Value, typename... Rest>
    void add(const char* name, const Value& value, const Rest&... rest) {
        if (!first_) text_ << ',';
        first_ = false;
        if (kind_ == Header)
            text_ << name;
        else if constexpr (std::is_arithmetic_v<Value>)
            text_ << +value;  // flags as numbers
        else if constexpr (std::is_enum_v<Value>)
            text_ << static_cast<std::underlying_type_t<Value>>(value);
        else
            text_ << value;
        if constexpr (sizeof...(rest) > 0) add(rest...);
    }

    std::string text() const { return text_.str() + '\n'; }

  private:
    Kind kind_;
    bool first_ = true;
    std::ostringstream text_;
};

// Throws with a sentence unless all of the report is in the file: a lost measurement is no success.
void closeReport(std::ofstream& file, const std::string& path);
