import type { ReactNode } from 'react';
import {
  type JumpToSource,
  type ResolveSource,
  SourceJumpContext,
  SourceResolverContext,
} from './sourceJump.ts';

interface SourceJumpProviderProps {
  jump: JumpToSource | null;
  resolveSource?: ResolveSource;
  children: ReactNode;
}

/** Gives all evidence in `children` a function that shows its source in the transcript. */
export const SourceJumpProvider = ({ jump, resolveSource, children }: SourceJumpProviderProps) => (
  <SourceJumpContext value={jump}>
    <SourceResolverContext value={resolveSource ?? null}>{children}</SourceResolverContext>
  </SourceJumpContext>
);
