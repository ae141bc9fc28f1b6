import { createContext, type ReactNode } from 'react';
import type { SummarySection } from '#models/summary/records.ts';

/** Opens a dialog that makes a poster of a quote. Null if the page offers no posters. */
export const QuotePosterContext = createContext<((text: string) => void) | null>(null);

/** Gives a speaker another name. Returns whether the name was saved. */
export type RenameSpeaker = (name: string) => Promise<boolean>;

/** Returns the function that renames a speaker, or undefined if this speaker can't be renamed. */
export const SpeakerRenameContext = createContext<
  ((speakerId: string) => RenameSpeaker | undefined) | null
>(null);

/**
 * Returns a replacement for a section, or undefined to show the section as usual. The replacement may contain the
 * result of `renderDefault`, which shows the section or another `version` of it.
 */
export type RenderSection = (
  section: SummarySection,
  renderDefault: (version?: SummarySection) => ReactNode,
) => ReactNode;
export const SectionRenderContext = createContext<RenderSection | null>(null);

/** Wraps the content of a section, without its header. */
export type WrapSectionContent = (content: ReactNode) => ReactNode;
export const SectionContentWrapperContext = createContext<WrapSectionContent | null>(null);

/** Opens the form of the section with this id. Resolves when the form opens. */
type OpenSectionEditor = (sectionId: string) => Promise<void> | void;
export const SectionEditOpenerContext = createContext<OpenSectionEditor | null>(null);

/** A text in a summary that can be edited in place. */
export interface EditDescriptor {
  /** Path to the text in the section's `template_json`. */
  path: readonly (string | number)[];
  /** The text as it is stored. */
  text: string;
  /** Maximum number of characters. */
  limit: number;
  /** Whether the text is a heading: a single line without Markdown. */
  plain?: boolean;
  /** Whether the text may be empty. */
  optional?: boolean;
  /** Whether the item's title is the same text, and must change together with it. */
  mirrorTitle?: boolean;
  /** Id of the element, if another element refers to it. */
  id?: string;
}

/** Returns the element that is shown for an editable text, such as an input field. */
export type RenderEditableText = (descriptor: EditDescriptor, content: ReactNode) => ReactNode;
export const SummaryFieldEditContext = createContext<RenderEditableText | null>(null);
