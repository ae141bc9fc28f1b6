import { createContext } from 'react';
import type { CaretTarget } from '#ui/markdownEditor/caretTarget.ts';
import type { SummaryDocument } from '#models/summary/records.ts';
import type { WrittenSection } from './templateSaver.ts';

/** The text that is being edited. */
export interface EditSelection {
  sectionId: string;
  /** Which text of the section it is. */
  key: string;
  /** Where it was clicked; absent when the user came by the keyboard. */
  at?: CaretTarget;
}

/** What the editors within a summary share. */
export interface SummaryEditing extends Pick<WrittenSection, 'save' | 'onNewer'> {
  document: SummaryDocument;
  /** Of a translation; empty for the document in its own language. */
  language: string;
  /** Of the document when the editing began: what it changes to meanwhile leaves an open editor alone. */
  revision: number;
  selection?: EditSelection;
  select: (selection: EditSelection) => Promise<void>;
  /** Ends the editing. `saved` says that the page no longer shows what is stored. */
  close: (saved: boolean) => Promise<void>;
}

export const SummaryEditingContext = createContext<SummaryEditing | null>(null);
