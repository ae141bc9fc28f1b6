const kana = /[\p{sc=Hira}\p{sc=Kana}]/gu;
const han = /\p{sc=Han}/gu;

/** Kana tell it from Chinese, which borrows a name or a “の” at most. */
export function isJapanese(text: string): boolean {
  const kanaCount = text.match(kana)?.length ?? 0;
  return kanaCount > 0 && 20 * kanaCount >= (text.match(han)?.length ?? 0);
}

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

/** What a picture writes a plain text with. */
export const pictureFonts = (text: string): string => `Arial,${hanFonts(text).sans},sans-serif`;
