import '#base/unbuilt.ts';
import type { ReactNode } from 'react';
import type { SummaryDocument, SummarySection } from '../../model/records.ts';
import type { SaveTemplate } from '../templateSaver.ts';

export interface SummaryTemplateEditorProps {
  document: SummaryDocument;
  section: SummarySection;
  /** Of a translation; empty for the document in its own language. */
  language: string;
  /** The section to read, which stays hidden beside the form. */
  readView: ReactNode;
  onClose: (saved: boolean) => Promise<void>;
  saveTemplate?: SaveTemplate;
}

/** Every field of a section in a form. */
export const SummaryTemplateEditor = ({ readView }: SummaryTemplateEditorProps) => readView;
