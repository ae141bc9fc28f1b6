export type LanguageCode = 'zh' | 'en' | 'ja' | 'ko' | 'es' | 'fr';

export interface LanguageInfo {
  /** The name of the language in that language. */
  label: string;
  locale: string;
}

/** In the order of the menus. */
export const SUPPORTED_LANGUAGES: Record<LanguageCode, LanguageInfo> = {
  zh: { label: '中文', locale: 'zh-CN' },
  en: { label: 'English', locale: 'en-US' },
  ja: { label: '日本語', locale: 'ja-JP' },
  ko: { label: '한국어', locale: 'ko-KR' },
  es: { label: 'Español', locale: 'es-ES' },
  fr: { label: 'Français', locale: 'fr-FR' },
};
