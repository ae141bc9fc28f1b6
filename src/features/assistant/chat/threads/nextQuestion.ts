import type { MomentContext } from '#routing/assistantTask.ts';

/** A file of the assistant that is attached to a question. */
export interface DocumentReference {
  id: string;
  title: string;
}

/** The question that the user is preparing in a thread. */
export interface NextQuestion {
  text: string;
  attachments: File[];
  moments: MomentContext[];
  document?: DocumentReference;
  /** The name of the skill that the question calls. */
  skill?: string;
  /**
   * The text of the previous question. It is kept until the service has received the question, so that a lost question
   * can be restored.
   */
  sent?: string;
  /** Aborts the uploads and other preparations of the question. Set only while they are running. */
  preparing?: AbortController;
}

export const nothingNext: NextQuestion = { text: '', attachments: [], moments: [] };

/** Joins the different texts, with blank lines between them. */
export const joinedTexts = (texts: readonly string[]): string =>
  [...new Set(texts.map((text) => text.trim()))].filter(Boolean).join('\n\n');

/** What a question refers to, except for its files. */
export type References = Partial<Pick<NextQuestion, 'moments' | 'document' | 'skill'>>;

/** The parts of a question that are moved to another thread if its own thread is deleted. */
export type WrittenQuestion = Pick<NextQuestion, 'text' | 'attachments'> & References;

/** What a question takes from the text field when it is sent. */
export type AskedQuestion = Omit<NextQuestion, 'sent' | 'preparing'>;

/** Returns the content of the text field without the question: what the user has added after pressing Send. */
export const withoutAsked = (now: NextQuestion, asked: AskedQuestion): AskedQuestion => ({
  text: now.text === asked.text ? '' : now.text,
  attachments: now.attachments.filter((file) => !asked.attachments.includes(file)),
  moments: now.moments.filter((moment) => !asked.moments.includes(moment)),
  skill: now.skill === asked.skill ? undefined : now.skill,
  document: now.document === asked.document ? undefined : now.document,
});

/** Whether the question is still in the text field, with all its attachments. */
export const holds = (now: NextQuestion, asked: AskedQuestion): boolean =>
  now.text.includes(asked.text) &&
  asked.attachments.every((file) => now.attachments.includes(file)) &&
  asked.moments.every((moment) => now.moments.includes(moment)) &&
  [undefined, now.skill].includes(asked.skill) &&
  [undefined, now.document].includes(asked.document);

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

/** Adds the content of another question to `next`. */
export const joinedQuestion = (next: NextQuestion, other: WrittenQuestion): NextQuestion => ({
  ...next,
  ...joinedReferences(next, other),
  text: next.text && other.text ? joinedTexts([next.text, other.text]) : next.text || other.text,
  attachments: [...next.attachments, ...other.attachments],
});
