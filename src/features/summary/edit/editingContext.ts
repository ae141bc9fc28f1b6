import { createContext } from 'react';
import type { SummaryDocument } from '#models/summary/records.ts';
import type { CaretTarget } from '#ui/markdownEditor/caretTarget.ts';
import type { WrittenSection } from './writtenSection.ts';

/** A text that is being edited in place. */
export interface EditSelection {
  sectionId: string;
  /** Key of the text within its section, made from its path. */
  key: string;
  /** Place where the user clicked. Undefined if the user opened the text with the keyboard. */
  at?: CaretTarget;
  /** Whether the code of the editor is still loading. */
  isLoading?: () => boolean;
}

/** The state and actions that all editors within a summary share. */
export interface SummaryEditing extends Pick<WrittenSection, 'save' | 'onNewer' | 'shownDocument'> {
  document: SummaryDocument;
  /** Language of a translation. Empty for the original document. */
  language: string;
  /** The texts that are being edited, at most one of each section. */
  texts: readonly EditSelection[];
  /** Opens the editor of a text. */
  select: (selection: EditSelection) => void;
  /** Closes the editor of a section's text. With `saved`, the page loads the document again. */
  close: (sectionId: string, saved: boolean) => void;
}

export const SummaryEditingContext = createContext<SummaryEditing | null>(null);
