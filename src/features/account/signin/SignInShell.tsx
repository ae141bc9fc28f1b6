import type { ReactNode } from 'react';
import { PageFrame } from '#ui/page/PageFrame.tsx';
import { PublicPageShell } from '#ui/page/PublicPageShell.tsx';
import './login.css';

/** Layout of all pages that belong to the sign-in. */
export function SignInShell({ children }: { children: ReactNode }) {
  return (
    <PublicPageShell>
      <PageFrame width="read" className="vl-login">
        {children}
      </PageFrame>
    </PublicPageShell>
  );
}
