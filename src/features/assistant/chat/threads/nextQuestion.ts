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

/** What a question is about, but for its files. */
export type References = Partial<Pick<NextQuestion, 'moments' | 'document' | 'skill'>>;

/** What its writer would miss of a question. */
export type WrittenQuestion = Pick<NextQuestion, 'text' | 'attachments'> & References;

export const joinedReferences = (
  { moments = [], document, skill }: References,
  other: References,
) => ({
  moments: [
    ...moments,
    ...(other.moments ?? []).filter(({ id }) => !moments.some((moment) => moment.id === id)),
  ],
  document: document ?? other.document,
  skill: skill ?? other.skill,
});

/** What was written in another question beside what is in this one. */
export const joinedQuestion = (next: NextQuestion, other: WrittenQuestion): NextQuestion => ({
  ...next,
  ...joinedReferences(next, other),
  text: next.text && other.text ? joinedTexts([next.text, other.text]) : next.text || other.text,
  attachments: [...next.attachments, ...other.attachments],
});
