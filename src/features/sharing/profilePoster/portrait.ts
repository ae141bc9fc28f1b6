import type { ReactNode } from 'react';
import type { ConversationFunction } from '#features/profile/conversationComposition.ts';
import { twoDigits } from '#i18n/twoDigits.ts';

/** What a user may show of themselves. */
export interface Portrait {
  name: string;
  personality: { title: string; sentence: string; tags: string[] };
  /** Marks itself with `data-export-pending` until it can be drawn. */
  image: ReactNode;
  /** Names the colours of the personality, where it has some of its own. */
  tone?: string;
  /** The sentence that sums up the user's goals. */
  startingPoint?: string;
  /** What the user's conversations are for, the largest part first. */
  shares?: { function: ConversationFunction; percent: number }[];
  focus?: string[];
  keywords?: string[];
}

/** A month as it stands at the top of a poster. */
export const monthStamp = (date = new Date()): string =>
  `${date.getFullYear()}.${twoDigits(date.getMonth() + 1)}`;

/** The parts of a portrait that its owner can leave out, in the order of their choice. */
export const portraitParts = ['convo', 'start', 'focus', 'words'] as const;

export type PortraitPart = (typeof portraitParts)[number];

/** The parts of which there is something to show. */
export const partsOf = ({
  startingPoint,
  shares = [],
  focus = [],
  keywords = [],
}: Portrait): Record<PortraitPart, boolean> => ({
  convo: shares.length > 0,
  start: Boolean(startingPoint),
  focus: focus.length > 0,
  words: keywords.length > 0,
});
