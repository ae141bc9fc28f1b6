import type { ReactNode } from 'react';

export interface LegalDocument {
  title: string;
  summary: string;
  /** The id is the anchor on the page, the same in every language. */
  sections: readonly { id: string; title: string; content: ReactNode }[];
}

type LegalKind = 'privacy' | 'terms';

export type LegalDocuments = Record<LegalKind, LegalDocument>;
