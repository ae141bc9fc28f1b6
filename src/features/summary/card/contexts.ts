import { createContext } from 'react';

/** Opens the poster of a quote; null where none can be made. */
export const QuotePosterContext = createContext<((text: string) => void) | null>(null);

/** Gives another name to a speaker. Tells whether it was taken. */
export type RenameSpeaker = (name: string) => Promise<boolean>;

/** Gives the way to rename a speaker, for those who can be renamed. */
export const SpeakerRenameContext = createContext<
  ((speakerId: string) => RenameSpeaker | undefined) | null
>(null);
