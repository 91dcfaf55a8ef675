#include "frmSelectFileType.h"

#include "ChoiceDialog.h"

PhotoFiles::Form frmSelectFileType::choose(QWidget* owner) {
    const int choice =
        ChoiceDialog::choose(owner, "ファイルの種類の選択", "変換するファイルの種類を選択してください。",
                             {"&JPEG 形式に変換", "&TIFF(G4) 形式に変換"}, 1);
    return choice == 2 ? PhotoFiles::Form::TiffG4 : PhotoFiles::Form::Jpeg;
}
