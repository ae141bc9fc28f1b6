declare module 'virtual:text-tables' {
  /** Where the table of each language is fetched from. */
  export const tableAddresses: Record<'zh' | 'en' | 'ja' | 'ko' | 'es' | 'fr', string>;
}
