import type { LanguageCode } from '#i18n/supportedLanguages.ts';

/** The user who asks a question, with the project, the thread and the settings of the client. */
export interface QuestionContext {
  uid: number;
  projectId: string;
  timeZone: string;
  language: LanguageCode;
  /** Id of the thread. */
  sessionId: string;
}
