export type LanguageCode = 'zh' | 'en' | 'ja' | 'ko' | 'es' | 'fr';

export interface LanguageInfo {
  /** The language's own name, the same in every menu. */
  label: string;
  locale: string;
  monthStyle: 'long' | 'short';
}

/** In the order in which menus list them. */
export const SUPPORTED_LANGUAGES: Record<LanguageCode, LanguageInfo> = {
  zh: { label: '中文', locale: 'zh-CN', monthStyle: 'long' },
  en: { label: 'English', locale: 'en-US', monthStyle: 'short' },
  ja: { label: '日本語', locale: 'ja-JP', monthStyle: 'long' },
  ko: { label: '한국어', locale: 'ko-KR', monthStyle: 'long' },
  es: { label: 'Español', locale: 'es-ES', monthStyle: 'short' },
  fr: { label: 'Français', locale: 'fr-FR', monthStyle: 'short' },
};
