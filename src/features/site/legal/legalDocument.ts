import type { ReactNode } from 'react';

export interface LegalDocument {
  title: string;
  summary: string;
  /** `id` is the anchor in the URL, so it is the same in every language. */
  sections: readonly { id: string; title: string; content: ReactNode }[];
}

type LegalKind = 'privacy' | 'terms';

export type LegalDocuments = Record<LegalKind, LegalDocument>;
