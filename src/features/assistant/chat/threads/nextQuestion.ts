import type { MomentContext } from '#routing/assistantTask.ts';

/** A file of the assistant that the next question is about. */
export interface DocumentReference {
  id: string;
  title: string;
}

/** What the user prepares in a thread. */
export interface NextQuestion {
  text: string;
  attachments: File[];
  moments: MomentContext[];
  document?: DocumentReference;
  /** The name of the skill that it asks for. */
  skill?: string;
  /** The question before, until the service has it: it may never arrive. */
  sent?: string;
  /** Stops what makes this one ready to be sent. */
  preparing?: AbortController;
}

export const nothingNext: NextQuestion = { text: '', attachments: [], moments: [] };

/** Different texts that have come to the same place, one below the other. */
export const joinedTexts = (texts: readonly string[]): string =>
  [...new Set(texts.map((text) => text.trim()))].filter(Boolean).join('\n\n');

/** The words and files of another question beside those of this one. */
export const joinedQuestion = (
  next: NextQuestion,
  { text, attachments }: Pick<NextQuestion, 'text' | 'attachments'>,
): NextQuestion => ({
  ...next,
  text: next.text && text ? joinedTexts([next.text, text]) : next.text || text,
  attachments: [...next.attachments, ...attachments],
});
