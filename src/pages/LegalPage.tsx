/*
 * Shows the not-built page; 'terms' gives the key `legal.termsTitle`.
 */
import '#unbuilt.ts';
import { NotBuiltPage } from '#ui/page/NotBuiltPage.tsx';

export default function LegalPage({ kind }: { kind: 'privacy' | 'terms' }) {
  return <NotBuiltPage titleKey={`legal.${kind}Title`} />;
}
