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

/** Leads from the evidence below it to the transcript. */
export const SourceJumpProvider = ({ jump, resolveSource, children }: SourceJumpProviderProps) => (
  <SourceJumpContext value={jump}>
    <SourceResolverContext value={resolveSource ?? null}>{children}</SourceResolverContext>
  </SourceJumpContext>
);
