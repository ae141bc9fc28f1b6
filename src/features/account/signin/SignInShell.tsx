import type { ReactNode } from 'react';
import { PageFrame } from '#ui/page/PageFrame.tsx';
import { PublicPageShell } from '#ui/page/PublicPageShell.tsx';
import './login.css';

/** The surroundings of every page on the way in. */
export function SignInShell({ children }: { children: ReactNode }) {
  return (
    <PublicPageShell>
      <PageFrame width="read" className="vl-login">
        {children}
      </PageFrame>
    </PublicPageShell>
  );
}
