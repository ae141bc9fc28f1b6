import { stripBidiMarks } from '#base/stripBidiMarks.ts';
import { useMomentStore } from '#features/moments/momentStore.ts';
import { assetFileRules } from '#models/assets/fileRules.ts';
import type { MomentContext } from '#routing/assistantTask.ts';
import type { ChatInputReference } from '../input.ts';
import type { NextQuestion } from '../threads/nextQuestion.ts';

/** In one turn. A meeting that the thread is about counts as one of the moments. */
export const maxAttachments = 10;
export const maxMoments = 5;

/** The title may have changed, or come, since the moment was chosen. */
const currentTitle = ({ id, title }: MomentContext): string =>
  useMomentStore.getState().moments.find((moment) => moment.id === id)?.title || title || `#${id}`;

export const momentReference = (moment: MomentContext): ChatInputReference => ({
  kind: 'moment',
  moment_id: moment.id,
  title: currentTitle(moment),
});

/** What the next turn takes along, as the thread shows it. */
export const turnReferences = ({
  attachments,
  moments,
  document,
}: NextQuestion): ChatInputReference[] => [
  ...attachments.map((file): ChatInputReference => ({
    kind: assetFileRules.isImage(file) ? 'image' : 'file',
    title: stripBidiMarks(file.name),
  })),
  ...moments.map(momentReference),
  ...(document ? [{ kind: 'file' as const, title: document.title }] : []),
];

/** Takes back what stands in that place of the references. */
export function withoutReference(input: NextQuestion, index: number): Partial<NextQuestion> {
  const { attachments, moments } = input;
  if (index < attachments.length) return { attachments: attachments.toSpliced(index, 1) };
  const place = index - attachments.length;
  return place < moments.length
    ? { moments: moments.toSpliced(place, 1) }
    : { document: undefined };
}

/** The default moment comes first. */
export const withDefaultMoment = (moments: MomentContext[], first: MomentContext) =>
  [first, ...moments.filter(({ id }) => id !== first.id)].slice(0, maxMoments);
