import type { LanguageCode } from '#i18n/supportedLanguages.ts';

/** Who asks, and where. */
export interface QuestionContext {
  uid: number;
  projectId: string;
  timeZone: string;
  language: LanguageCode;
  /** What the question is about. */
  momentIds?: bigint[];
}
