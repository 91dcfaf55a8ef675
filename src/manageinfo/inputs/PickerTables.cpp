/*
 * Describes the windows of the code pickers, and the levels of code tables that they step through,
 * as constant data. Each function builds its table at the first call and returns a reference to
 * that one object, which lives until the program ends. The values stand in the order of the
 * members of PickerTable and PickerLevel, so a member inserted there shifts the meaning of those
 * after it. Levels run from the top down, and their digits add up to the length of a whole code.
 */
#include "PickerTables.h"

// At 1440 twips to the inch these are 244 and 304 pixels on a 96 dpi screen. Tables whose levels
// have labels use High, those without labels Low.
constexpr int Low = 3660, High = 4560; // lists

// A whole code has 1 + 2 + 2 + 3 = 8 digits. Codes aren't shown here, so an entry without a name
// needs the substitute text to be recognisable.
const PickerTable& PickerTables::orderers() {
    static const PickerTable table{"発注者選択",
                                   "大分類、中分類、小分類、細分類を順に選択してください",
                                   High,
                                   false,
                                   "(空白)",
                                   false,
                                   {{"tOrder1", "Order1", "Code1", 1, 2640, "大分類(&D):"},
                                    {"tOrder2", "Order2", "Code2", 2, 3240, "中分類(&L):"},
                                    {"tOrder3", "order3", "Code3", 2, 2760, "小分類(&M):"},
                                    {"tOrder4", "order4", "Code4", 3, 3780, "細分類(&S):"}}};
    return table;
}

// Two levels make up the same 8 digits as the four of orderers(), here as 2 + 6.
const PickerTable& PickerTables::agricultureOrderers() {
    static const PickerTable table{"発注者選択 - 農林水産省農村振興局",
                                   "局名、事業名を順に選択してください。",
                                   High,
                                   false,
                                   "(空白)",
                                   false,
                                   {{"tOrder1", "Order1", "Code1", 2, 2640, "局名(&D):"},
                                    {"tOrder2", "Order2", "Code2", 6, 4140, "事業名(&L):"}}};
    return table;
}

// The second level keeps the master's order; the empty braces before its false only hold the place
// of the label. Whole codes have 2 + 3 = 5 digits.
const PickerTable& PickerTables::addresses() {
    static const PickerTable table{"住所選択",
                                   {},
                                   Low,
                                   true,
                                   {},
                                   false,
                                   {{"tAddress1", "Address1", "code1", 2, 2160},
                                    {"tAddress2", "Address2", "code2", 3, 4800, {}, false}}};
    return table;
}

// A whole code has 2 + 1 + 3 + 1 = 7 digits. Codes are shown, so entries without a name need no
// substitute text.
const PickerTable& PickerTables::engagementFields() {
    static const PickerTable table{"業務分野コードの選択",
                                   "部門、詳細部門、業務段階・内容、業務対照を順に選択してください。",
                                   High,
                                   true,
                                   {},
                                   false,
                                   {{"tBunya1", "bunya1", "code1", 2, 3240, "部門(&D):"},
                                    {"tBunya2", "bunya2", "code2", 1, 2760, "詳細部門(&L):"},
                                    {"tBunya3", "bunya3", "code3", 3, 3240, "業務段階・内容(&M):"},
                                    {"tBunya4", "bunya4", "code4", 1, 1800, "業務対象(&S):"}}};
    return table;
}

// Also 7 digits, but divided differently: 1234567 is 12, 34 and 567 here, and 12, 3, 456 and 7 in
// engagementFields(). A code therefore has to be read with the table it was picked from.
const PickerTable& PickerTables::agricultureFields() {
    static const PickerTable table{"業務分野コードの選択 - 農林水産省農村振興局",
                                   "大分類、中分類、小分類を順に選択してください。",
                                   High,
                                   true,
                                   {},
                                   false,
                                   {{"tBunya1", "bunya1", "code1", 2, 2640, "大分類(&L):"},
                                    {"tBunya2", "bunya2", "code2", 2, 2760, "中部類(&M):"},
                                    {"tBunya3", "bunya3", "code3", 3, 3960, "小分類(&S):"}}};
    return table;
}

// Codes have 2 + 3 = 5 digits and aren't shown; the second level follows the order of the master.
const PickerTable& PickerTables::engagementKeywords() {
    static const PickerTable table{"業務キーワードの選択",
                                   {},
                                   Low,
                                   false,
                                   {},
                                   false,
                                   {{"tKeyword1", "keyword1", "code1", 2, 3330},
                                    {"tKeyword2", "keyword2", "code2", 3, 3450, {}, false}}};
    return table;
}

// Here alone endsAnywhere is set: a word with nothing below it can be chosen, so a choice may end
// before the fourth level. One that goes through all four has 2 + 2 + 3 + 3 = 10 digits.
const PickerTable& PickerTables::agricultureKeywords() {
    static const PickerTable table{"業務キーワードの選択",
                                   "大分類、中分類、小分類、細分類を順に選択してください",
                                   High,
                                   false,
                                   {},
                                   true,
                                   {{"tKeyword1", "keyword1", "code1", 2, 2760, "キーワード区分(&D):"},
                                    {"tKeyword2", "keyword2", "code2", 2, 2760, "大分類(&L):"},
                                    {"tKeyword3", "keyword3", "code3", 3, 2760, "中分類(&M):"},
                                    {"tKeyword4", "keyword4", "code4", 3, 2760, "小分類(&S):"}}};
    return table;
}

// Only the middle level keeps the master's order. A whole code has 1 + 1 + 3 = 5 digits, so 12345
// is made of 1, 2 and 345.
const PickerTable& PickerTables::routes() {
    static const PickerTable table{"対象水系路線の選択",
                                   "区分、種別、水系・路線名を順に選択してください",
                                   High,
                                   true,
                                   {},
                                   false,
                                   {{"tRosen1", "rosen1", "code1", 1, 2640, "区分(&D):"},
                                    {"tRosen2", "rosen2", "code2", 1, 2760, "種別(&L):", false},
                                    {"tRosen3", "rosen3", "code3", 3, 2760, "水系・路線名(&M):"}}};
    return table;
}

// Codes have 2 + 3 = 5 digits. Rows of the second table are found below a code of the first, so
// they carry code1 as well as their own code2.
const PickerTable& PickerTables::workTypes() {
    static const PickerTable table{
        "工種、工法・型式の選択",
        {},
        Low,
        true,
        {},
        false,
        {{"tKoshu", "Koshu1", "code1", 2, 3330}, {"tKoho", "Koshu2", "code2", 3, 3450, {}, false}}};
    return table;
}
