import type { ReactNode } from 'react';
import { PageHeader } from '#ui/page/PageHeader.tsx';
import { SignInShell } from '../SignInShell.tsx';

/** Tells how a sign-in goes on that began somewhere else. */
export function HandoffScreen({ title, children }: { title: string; children?: ReactNode }) {
  return (
    <SignInShell>
      <PageHeader hero title={title} />
      <output className="grid justify-items-start gap-4">{children}</output>
    </SignInShell>
  );
}
