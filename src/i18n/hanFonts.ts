const kana = /[\p{sc=Hira}\p{sc=Kana}]/u;

/** Kana tell it from Chinese: no other language has them. */
export const isJapanese = (text: string): boolean => kana.test(text);

const chinese = {
  sans: "'Microsoft YaHei'",
  serif: "'Songti SC','Noto Serif CJK SC'",
};
const japanese = {
  sans: "'Yu Gothic','Hiragino Sans','Noto Sans CJK JP'",
  serif: "'Yu Mincho','Hiragino Mincho ProN','Noto Serif CJK JP'",
};

/** What the Chinese characters of a text are drawn with outside the page: Japanese draws the same ones differently. */
export const hanFonts = (text: string) => (isJapanese(text) ? japanese : chinese);
