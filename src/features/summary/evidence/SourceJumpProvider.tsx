import '#base/unbuilt.ts';
import type { ReactNode } from 'react';
import type { JumpToSource } from '#features/moments/playback/useSourceJump.ts';
import { SourceJumpContext } from './sourceJump.ts';

interface SourceJumpProviderProps {
  jump: JumpToSource | null;
  children: ReactNode;
}

/** Leads from the evidence below it to the transcript. */
export const SourceJumpProvider = ({ jump, children }: SourceJumpProviderProps) => (
  <SourceJumpContext value={jump}>{children}</SourceJumpContext>
);
