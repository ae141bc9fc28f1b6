import type { ReactNode } from 'react';
import { onSessionReset } from '#transport/session/generation.ts';
import { drawMarkdown } from '#ui/markdown/drawMarkdown.tsx';
import type { ChatMessageView } from '../chat/threads/thread.ts';
import { AnswerAnchor } from './AnswerAnchor.tsx';
import { answerParts } from './answerParts.ts';
import { citationMarkers } from './citationMarkers.ts';
import { answerDisplayText } from './displayText.ts';

const mostKept = 500;
/** Parts that will not change, by the number of their citations and their text. The newest come last. */
const kept = new Map<string, ReactNode>();
const read = new WeakSet<ChatMessageView>();
onSessionReset(() => kept.clear());

const ownComponents = { a: AnswerAnchor };

/** A part of an answer that is still written, and cites nothing yet. */
export const drawGrowingPart = (text: string): ReactNode => drawMarkdown(text, { ownComponents });

const keyOf = (text: string, count: number) => `${count} ${text}`;

/** A part of an answer that cites so many sources. It is read once, and drawn whenever it comes into view. */
export function drawAnswerPart(text: string, count: number): ReactNode {
  const key = keyOf(text, count);
  const part =
    kept.get(key) ??
    drawMarkdown(text, { furtherPlugins: [[citationMarkers, { count }]], ownComponents });
  kept.delete(key);
  kept.set(key, part);
  if (kept.size > mostKept) kept.delete(kept.keys().next().value!);
  return part;
}

/** How many of the sources of an answer a part of it may cite. */
export const citationCount = (part: string, references: ChatMessageView['references']): number =>
  part.includes('[') ? (references?.length ?? 0) : 0;

/** What reads an answer before it comes into view, part by part. */
export function readAhead(message: ChatMessageView): (() => void)[] {
  const { role, text, pending, references } = message;
  if (role === 'user' || pending || read.has(message)) return [];
  const unread = answerParts(text).flatMap((part) => {
    const shown = answerDisplayText(part, { pending: false, isEnd: false });
    const count = citationCount(part, references);
    return kept.has(keyOf(shown, count)) ? [] : [() => void drawAnswerPart(shown, count)];
  });
  if (unread.length === 0) read.add(message);
  return unread;
}
