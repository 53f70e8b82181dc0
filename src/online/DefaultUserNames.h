#pragma once

#include <array>
#include <string_view>

namespace Orvane::Network {

/// Players who pass by while somebody looks for an opponent.
inline constexpr std::array<std::string_view, 163> DefaultUserNamesForDebug = {
    "Pip", "Marlo", "Sunny", "Odette", "Birk", "Tamsin", "Juno", "Rafferty", "Wren", "Caspian", "Lumi", "Bram", "Fenna", "Otto", "Isolde",
    "Koa", "Mirabel", "Tycho", "Saskia", "Noor", "Piet", "Amaru", "Linnea", "Cosmo", "Yara", "Dov", "Petra", "Rune", "Salma", "Timo",
    "Veda", "Zeb", "Elowen", "Hugo", "Inka", "Jory", "Kalle", "Luz", "Mette", "Nils", "Oona", "Pavel", "Quill", "Ravi", "Signe", "Tove",
    "Ulla", "Viggo", "Wanda", "Xanthe", "Yves", "Zora", "Puddles", "Backyard", "OldBoots", "RedSocks", "Larks FC", "HillNine",
    "Tin Cans", "MolesFC", "Lamps FC", "Rovers 7", "Mud Pies", "Kites", "アケビ", "アセロラ", "アボカド", "アンズ", "イチゴ", "イチジク",
    "ウメ", "オレンジ", "カキ", "カリン", "キウイ", "キワノ", "クリ", "グアバ", "グレープ", "さくらんぼ", "ザクロ", "すいか", "すもも",
    "ドリアン", "ナシ", "バナナ", "パイン", "パッション", "パパイア", "びわ", "ぶどう", "ブルーベリー", "プルーン", "ベリー", "マルメロ",
    "メロン", "もも", "ライチ", "りんご", "レモン", "マロン", "チョコ", "ココ", "レオ", "そら", "モカ", "きなこ", "あずき", "ルーク",
    "ノア", "クッキー", "ショコラ", "さくら", "はな", "まる", "まめ", "こたろう", "こむぎ", "リン", "はる", "トラ", "メイ", "ルナ", "なな",
    "ミルク", "カバ", "アルパカ", "ポニー", "ペンギン", "チーター", "リス", "シカ", "パンダ", "さる", "カピパラ", "バク", "カンガルー",
    "ヘビ", "ヒツジ", "ヤギ", "うさぎ", "ヒヨコ", "アヒル", "モルモット", "かめ", "イヌ", "クジャク", "ゾウ", "エミュー", "フラミンゴ",
    "くま", "ライオン", "ねこ", "フクロウ", "たぬき", "オオワシ", "カモ", "アザラシ", "ペリカン", "ラマ", "キリン", "シマウマ",
    "ハリネズミ",
};

}  // namespace Orvane::Network
