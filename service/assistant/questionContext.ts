import type { LanguageCode } from '#i18n/supportedLanguages.ts';

/** Who asks, and where. */
export interface QuestionContext {
  uid: number;
  projectId: string;
  timeZone: string;
  language: LanguageCode;
  /** The thread of the question. */
  sessionId: string;
}
