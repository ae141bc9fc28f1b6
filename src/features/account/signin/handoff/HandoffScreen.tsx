import type { ReactNode } from 'react';
import { PageHeader } from '#ui/page/PageHeader.tsx';
import { SignInShell } from '../SignInShell.tsx';

interface HandoffScreenProps {
  title: string;
  description?: string;
  children?: ReactNode;
}

/** Tells how a sign-in goes on that began somewhere else. */
export function HandoffScreen({ title, description, children }: HandoffScreenProps) {
  return (
    <SignInShell>
      <PageHeader hero title={title} description={description} />
      <output className="grid justify-items-start gap-4">{children}</output>
    </SignInShell>
  );
}
