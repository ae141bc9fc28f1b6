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

/** Returns the time zone, or UTC if the client has sent none or one that this machine doesn't know. */
export function knownTimeZone(timeZone: string): string {
  try {
    new Intl.DateTimeFormat('en', { timeZone });
    return timeZone;
  } catch {
    return 'UTC';
  }
}
