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

/** Returns the time zone, or UTC if the client has sent none or an unknown one. */
export function knownTimeZone(timeZone: string): string {
  try {
    new Intl.DateTimeFormat('en', { timeZone });
    return timeZone;
  } catch {
    return 'UTC';
  }
}
