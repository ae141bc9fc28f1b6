import type { ReactNode } from 'react';
import type { ConversationFunction } from '#features/profile/conversationComposition.ts';
import { twoDigits } from '#i18n/twoDigits.ts';

/** The parts of a user's profile that a poster can show. */
export interface Portrait {
  name: string;
  personality: { title: string; sentence: string; tags: string[] };
  /**
   * Picture of the personality. Needs the attribute `data-export-pending` until it has loaded, so that an export waits
   * for it.
   */
  image: ReactNode;
  /** Name of the colours for this personality, if it has its own. */
  tone?: string;
  /** Sentence that summarises the user's goals. */
  startingPoint?: string;
  /** Purposes of the user's conversations with their percentages, largest first. */
  shares?: { function: ConversationFunction; percent: number }[];
  focus?: string[];
  keywords?: string[];
}

/** Returns a month in the form "2024.05", for the top of a poster. */
export const monthStamp = (date = new Date()): string =>
  `${date.getFullYear()}.${twoDigits(date.getMonth() + 1)}`;

/** The parts of a poster that the user can leave out, in the order of the settings. */
export const portraitParts = ['convo', 'start', 'focus', 'words'] as const;

export type PortraitPart = (typeof portraitParts)[number];

/** Returns for each optional part whether the profile has content for it. */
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
