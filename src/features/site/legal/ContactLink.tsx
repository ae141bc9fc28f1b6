/*
 * Renders a mail link to the contact address in `legalMeta`, for the legal texts and the facts
 * shown with them.
 */
import type { ReactNode } from 'react';
import { legalMeta } from './legalMeta.ts';

/**
 * Without children, the link shows the address itself. Children replace only the visible text, and
 * the target stays the same address. The default applies to undefined only, so a null child leaves
 * the link without text.
 */
export const ContactLink = ({ children = legalMeta.contactEmail }: { children?: ReactNode }) => (
  <a href={`mailto:${legalMeta.contactEmail}`} className="vl-reach">
    {children}
  </a>
);
