import type { ReactNode } from 'react';
import { onSessionReset } from '#transport/session/generation.ts';
import { drawMarkdown } from '#ui/markdown/drawMarkdown.tsx';
import type { ChatMessageView } from '../chat/threads/thread.ts';
import { AnswerAnchor } from './AnswerAnchor.tsx';
import { answerParts } from './answerParts.ts';
import { citationMarkers } from './citationMarkers.ts';
import { answerDisplayText } from './displayText.ts';

const mostKept = 500;
/**
 * A cache of rendered parts of finished answers. A key consists of the number of citable sources and the text. The
 * newest entries come last.
 */
const kept = new Map<string, ReactNode>();
const read = new WeakSet<ChatMessageView>();
onSessionReset(() => kept.clear());

const ownComponents = { a: AnswerAnchor };

/** Renders a part of an unfinished answer, without citations. */
export const drawGrowingPart = (text: string): ReactNode => drawMarkdown(text, { ownComponents });

const keyOf = (text: string, count: number) => `${count} ${text}`;

/** Renders a part of a finished answer that may cite the sources 1 to `count`. The result is cached. */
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

/** Returns how many sources a part of an answer may cite. */
export const citationCount = (part: string, references: ChatMessageView['references']): number =>
  part.includes('[') ? (references?.length ?? 0) : 0;

/** Returns tasks that render a finished answer in advance, one task for each part that isn't cached yet. */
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
