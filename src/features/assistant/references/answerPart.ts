import type { ReactNode } from 'react';
import { onSessionReset } from '#transport/session/generation.ts';
import { drawMarkdown } from '#ui/markdown/drawMarkdown.tsx';
import type { ChatMessageView } from '../chat/threads/thread.ts';
import { AnswerAnchor } from './AnswerAnchor.tsx';
import { answerParts } from './answerParts.ts';
import { citationMarkers } from './citationMarkers.ts';
import { answerDisplayText } from './displayText.ts';

const maxCached = 500;
/** Rendered parts of finished answers, with the newest entries last. `keyOf` returns the keys. */
const cache = new Map<string, ReactNode>();
const fullyCached = new WeakSet<ChatMessageView>();
onSessionReset(() => cache.clear());

const ownComponents = { a: AnswerAnchor };

/** Renders a part of an unfinished answer, without citations. */
export const drawGrowingPart = (text: string): ReactNode => drawMarkdown(text, { ownComponents });

const keyOf = (text: string, count: number) => `${count} ${text}`;

/** Renders a part of a finished answer that may cite the sources 1 to `count`. The result is cached. */
export function drawAnswerPart(text: string, count: number): ReactNode {
  const key = keyOf(text, count);
  const part =
    cache.get(key) ??
    drawMarkdown(text, { furtherPlugins: [[citationMarkers, { count }]], ownComponents });
  cache.delete(key);
  cache.set(key, part);
  if (cache.size > maxCached) cache.delete(cache.keys().next().value!);
  return part;
}

/** Returns how many sources a part of an answer may cite. */
export const citationCount = (part: string, references: ChatMessageView['references']): number =>
  part.includes('[') ? (references?.length ?? 0) : 0;

/** Returns tasks that render a finished answer in advance, one task for each part that isn't cached yet. */
export function renderAhead(message: ChatMessageView): (() => void)[] {
  const { role, text, pending, references } = message;
  if (role === 'user' || pending || fullyCached.has(message)) return [];
  const uncached = answerParts(text).flatMap((part) => {
    const shown = answerDisplayText(part, 'finished');
    const count = citationCount(part, references);
    return cache.has(keyOf(shown, count)) ? [] : [() => void drawAnswerPart(shown, count)];
  });
  if (uncached.length === 0) fullyCached.add(message);
  return uncached;
}
