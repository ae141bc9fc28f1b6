const kana = /[\p{sc=Hira}\p{sc=Kana}]/gu;
const han = /\p{sc=Han}/gu;

/**
 * Whether a text is Japanese rather than Chinese. Japanese has many kana, while Chinese only borrows a name or a “の”.
 */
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

/** Returns fonts for the Chinese characters of a text. Japanese draws the same characters differently. */
export const hanFonts = (text: string) => (isJapanese(text) ? japanese : chinese);

/** Returns the CSS font list for plain text in a picture. */
export const pictureFonts = (text: string): string => `Arial,${hanFonts(text).sans},sans-serif`;
