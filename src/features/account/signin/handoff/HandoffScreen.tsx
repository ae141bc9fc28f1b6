import type { ReactNode } from 'react';
import { PageHeader } from '#ui/page/PageHeader.tsx';
import { SignInShell } from '../SignInShell.tsx';

interface HandoffScreenProps {
  title: string;
  description?: string;
  children?: ReactNode;
}

/** Shows the next step of a sign-in that involves another program, such as a command-line tool. */
export function HandoffScreen({ title, description, children }: HandoffScreenProps) {
  return (
    <SignInShell>
      <PageHeader hero title={title} description={description} />
      <output className="grid justify-items-start gap-4">{children}</output>
    </SignInShell>
  );
}
