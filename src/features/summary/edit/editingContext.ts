import { createContext } from 'react';
import type { CaretTarget } from '#ui/markdownEditor/caretTarget.ts';
import type { SummaryDocument } from '#models/summary/records.ts';
import type { WrittenSection } from './templateSaver.ts';

/** The text that is being edited in place. */
export interface EditSelection {
  sectionId: string;
  /** Key of the text within its section, made from its path. */
  key: string;
  /** Place where the user clicked. Undefined if the user opened the text with the keyboard. */
  at?: CaretTarget;
}

/** The state and actions that all editors within a summary share. */
export interface SummaryEditing extends Pick<WrittenSection, 'save' | 'onNewer' | 'shownDocument'> {
  document: SummaryDocument;
  /** Language of a translation. Empty for the original document. */
  language: string;
  /** Revision of the document when editing began. A new revision would reset the open editor. */
  revision: number;
  selection?: EditSelection;
  select: (selection: EditSelection) => Promise<void>;
  /** Ends the editing. With `saved`, the page loads the document again. */
  close: (saved: boolean) => Promise<void>;
}

export const SummaryEditingContext = createContext<SummaryEditing | null>(null);
