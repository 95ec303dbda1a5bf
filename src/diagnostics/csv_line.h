// A line of a CSV file. Names and values are given side by side, so that the header always fits the rows.
#pragma once

#include <locale>
#include <sstream>
#include <string>

class CsvLine {
  public:
    enum Kind { Header, Row };
    explicit CsvLine(Kind kind) : kind_(kind) {
        text_.imbue(std::locale::classic());
        text_.precision(13);
    }

    // Columns as name, value, name, value ...
    template <typename Value, typename... Rest>
    void add(const char* name, Value value, Rest... rest) {
        if (!first_) text_ << ',';
        first_ = false;
        if (kind_ == Header)
            text_ << name;
        else
            text_ << +value;  // flags and bytes as numbers
        if constexpr (sizeof...(rest) > 0) add(rest...);
    }

    std::string text() const { return text_.str() + '\n'; }

  private:
    Kind kind_;
    bool first_ = true;
    std::ostringstream text_;
};
