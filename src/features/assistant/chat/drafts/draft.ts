import type { MomentContext } from '#routing/assistantTask.ts';

/** A file of the assistant that is attached to a question. */
export interface DocumentReference {
  id: string;
  title: string;
}

/** The content of a thread's text field: a text with its attachments. */
export interface Draft {
  text: string;
  attachments: File[];
  moments: MomentContext[];
  document?: DocumentReference;
  /** The name of the skill that the question calls. */
  skill?: string;
}

export const emptyDraft: Draft = { text: '', attachments: [], moments: [] };

/** Joins the different texts, with blank lines between them. */
export const joinTexts = (texts: readonly string[]): string =>
  [...new Set(texts.map((text) => text.trim()))].filter(Boolean).join('\n\n');

/** Returns what the user has added to the text field since the question was sent. Keeps a question that was changed. */
export const withoutSent = (now: Draft, sent: Draft): Draft => ({
  text: now.text.startsWith(sent.text) ? now.text.slice(sent.text.length).trimStart() : now.text,
  attachments: now.attachments.filter((file) => !sent.attachments.includes(file)),
  moments: now.moments.filter((moment) => !sent.moments.includes(moment)),
  document: now.document === sent.document ? undefined : now.document,
  skill: now.skill === sent.skill ? undefined : now.skill,
});
