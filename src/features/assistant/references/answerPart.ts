import type { ReactNode } from 'react';
import { drawMarkdown } from '#ui/markdown/drawMarkdown.tsx';
import type { ChatMessageView } from '../chat/threads/thread.ts';
import { AnswerAnchor } from './AnswerAnchor.tsx';
import { answerParts } from './answerParts.ts';
import { citationMarkers } from './citationMarkers.ts';
import { answerDisplayText } from './displayText.ts';

const mostKept = 500;
/** What has been read ahead, by the number of its citations and its text. */
const kept = new Map<string, ReactNode>();
const read = new WeakSet<ChatMessageView>();

const ownComponents = { a: AnswerAnchor };
const keyOf = (text: string, count: number) => `${count} ${text}`;

/** A part of an answer that cites so many sources. */
export const drawAnswerPart = (text: string, count: number): ReactNode =>
  kept.get(keyOf(text, count)) ??
  drawMarkdown(text, { furtherPlugins: [[citationMarkers, { count }]], ownComponents });

/** How many of the sources of an answer a part of it may cite. */
export const citationCount = (part: string, references: ChatMessageView['references']): number =>
  part.includes('[') ? (references?.length ?? 0) : 0;

/** What reads an answer before it comes into view, part by part. */
export function readAhead(message: ChatMessageView): (() => void)[] {
  const { role, text, pending, references } = message;
  if (role === 'user' || pending || read.has(message)) return [];
  const pieces = answerParts(text).map((part) => () => {
    const count = citationCount(part, references);
    const shown = answerDisplayText(part, { pending: false, isEnd: false });
    kept.set(keyOf(shown, count), drawAnswerPart(shown, count));
    if (kept.size > mostKept) kept.delete(kept.keys().next().value!);
  });
  return [...pieces, () => void read.add(message)];
}
