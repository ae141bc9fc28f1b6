declare module 'virtual:text-tables' {
  import type { LanguageCode } from '#texts/supportedLanguages.ts';
  import type { TextTable } from '#texts/tables.ts';

  /** Where some of the texts of a language are fetched from. */
  export const addressOf: (language: LanguageCode, texts: string) => string;
  export const allTexts: string;
  /** Those of all that the application starts with. */
  export const startTexts: string;
  /** What needs no fetching. */
  export const tablesAtHand: Partial<Record<LanguageCode, TextTable>>;
}
