import { createContext, type ReactNode } from 'react';
import type { SummarySection } from '#models/summary/records.ts';

/** Opens the poster of a quote; null where none can be made. */
export const QuotePosterContext = createContext<((text: string) => void) | null>(null);

/** Gives another name to a speaker. Tells whether it was taken. */
export type RenameSpeaker = (name: string) => Promise<boolean>;

/** Gives the way to rename a speaker, for those who can be renamed. */
export const SpeakerRenameContext = createContext<
  ((speakerId: string) => RenameSpeaker | undefined) | null
>(null);

/** Gives what stands in the place of a section; nothing keeps what `drawDefault` draws. */
export type RenderSection = (section: SummarySection, drawDefault: () => ReactNode) => ReactNode;
export const SectionRenderContext = createContext<RenderSection | null>(null);

/** Puts something around all that a section shows below its header. */
export type WrapSectionContent = (content: ReactNode) => ReactNode;
export const SectionContentWrapperContext = createContext<WrapSectionContent | null>(null);

/** Opens the form of a section, by its id. */
export const SectionEditOpenerContext = createContext<((sectionId: string) => void) | null>(null);

/** A text of a summary that can be edited where it stands. */
export interface EditDescriptor {
  /** Where it stands in the section's `template_json`. */
  path: readonly (string | number)[];
  /** As it is stored. */
  text: string;
  /** The most characters that it may have. */
  limit: number;
  /** A heading: one line without Markdown. */
  plain?: boolean;
  /** It may be left empty. */
  optional?: boolean;
  /** The item has this text as its title, too. */
  mirrorTitle?: boolean;
  /** The element's id, where something refers to it. */
  id?: string;
}

/** Gives what stands in the place of an editable text, for example a field. */
export type RenderEditableText = (descriptor: EditDescriptor, content: ReactNode) => ReactNode;
export const SummaryFieldEditContext = createContext<RenderEditableText | null>(null);
