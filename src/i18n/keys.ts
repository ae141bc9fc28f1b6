/** All texts of a language, in groups. */
export type TextTables = typeof import('../../locales/zh.json');

type KeysOf<Texts> = {
  [Key in keyof Texts & string]: Texts[Key] extends string ? Key : `${Key}.${KeysOf<Texts[Key]>}`;
}[keyof Texts & string];

/** The key of a text, for example "common.retry". */
export type TextKey = KeysOf<TextTables>;

/** An English search word. The text tables translate it. */
export type SearchWord = keyof TextTables['searchWords'];

/** The type of the group of texts that a key names. */
export type TextsAt<Key extends string, Texts = TextTables> = Key extends keyof Texts
  ? Texts[Key]
  : Key extends `${infer Name extends keyof Texts & string}.${infer Below}`
    ? TextsAt<Below, Texts[Name]>
    : never;
