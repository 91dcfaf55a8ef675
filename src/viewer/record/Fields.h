// Short ways to write the fields of a record that is only looked at.
#pragma once

#include "RecordForm.h"

namespace Fields {

constexpr Field page(QStringView caption, Codes standards = allCodes) {
    return {.kind = Field::Page, .standards = standards, .caption = caption};
}
constexpr Field heading(QStringView caption) {
    return {.kind = Field::Heading, .caption = caption};
}
// Name and column get the same text, so the column of the database is also the name the field goes
// by.
constexpr Field field(Field::Kind kind, QStringView caption, const char* column, Codes required = 0,
                      Codes standards = allCodes) {
    return {.kind = kind,
            .standards = standards,
            .name = column,
            .caption = caption,
            .required = required,
            .column = column};
}
// field() fills the record first, then the limit is set on the local copy. The amount comes from
// ContractPrice and is required under allCodes, so two prices in one table show the same value and
// need different standards to keep apart.
constexpr Field price(QStringView caption, Codes standards) {
    Field price = field(Field::Price, caption, "ContractPrice", allCodes, standards);
    price.limit = 16;
    return price;
}
constexpr Field text(QStringView caption, const char* column, Codes required = 0,
                     Codes standards = allCodes) {
    return field(Field::FixedText, caption, column, required, standards);
}

} // namespace Fields
