import { stripBidiMarks } from '#base/stripBidiMarks.ts';
import { useMomentStore } from '#features/moments/momentStore.ts';
import { assetFileRules } from '#models/assets/fileRules.ts';
import type { MomentContext } from '#routing/assistantTask.ts';
import type { Draft } from '../drafts/draft.ts';
import type { ChatInputReference } from '../input.ts';

/** The limits for one question. A meeting that is attached to the thread counts as a moment. */
export const maxAttachments = 10;
export const maxMoments = 5;

/** Returns the current title of a moment, which may have changed after the moment was attached. */
const currentTitle = ({ id, title }: MomentContext): string =>
  useMomentStore.getState().moments.find((moment) => moment.id === id)?.title || title || `#${id}`;

export const momentReference = (moment: MomentContext): ChatInputReference => ({
  kind: 'moment',
  moment_id: moment.id,
  title: currentTitle(moment),
});

/** Returns the attachments of a draft, as the thread will show them. */
export const turnReferences = ({ attachments, moments, document }: Draft): ChatInputReference[] => [
  ...attachments.map((file): ChatInputReference => ({
    kind: assetFileRules.isImage(file) ? 'image' : 'file',
    title: stripBidiMarks(file.name),
  })),
  ...moments.map(momentReference),
  ...(document ? [{ kind: 'file' as const, title: document.title }] : []),
];

/** Returns the change that removes an attachment. `index` is its place in the list from `turnReferences`. */
export function withoutReference(draft: Draft, index: number): Partial<Draft> {
  const { attachments, moments } = draft;
  if (index < attachments.length) return { attachments: attachments.toSpliced(index, 1) };
  const momentIndex = index - attachments.length;
  return momentIndex < moments.length
    ? { moments: moments.toSpliced(momentIndex, 1) }
    : { document: undefined };
}

/** Puts the default moment first, and drops moments beyond the limit. */
export const withDefaultMoment = (moments: MomentContext[], first: MomentContext) =>
  [first, ...moments.filter(({ id }) => id !== first.id)].slice(0, maxMoments);
